#include "engine/render/Painter.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ranges>
#include <string_view>
#include <utility>

#include <epoxy/gl.h>

#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/DrawList.h"
#include "engine/render/ListPainter.h"
#include "engine/render/Renderer.h"
#include "engine/render/land/StillWater.h"
#include "engine/render/light/ShadowMap.h"
#include "engine/render/models/MeshBuffers.h"
#include "engine/render/pictures/RenderTexture.h"
#include "engine/services/Hardware.h"

namespace engine {

namespace {

constexpr Painter::Quality kQualities[] = {
    {0, 0.4f, 1280, 1, false},
    {1024, 0.7f, 1280, 1, false},
    {2048, 1, 1920, 1, false},
    {2048, 1, 0, 4, true},
};
constexpr float kSmallestPixels = 0.7f; // radius on the screen; smaller things would only flicker
// Reflections in water change to the animal's coarse mesh at this fraction of the usual distance, because
// ripples hide the details.
constexpr float kReflectionRange = 0.12f;
constexpr int kStillAfter = 30;    // frames without movement after which an object counts as still
constexpr int kMostNewObjects = 8; // if more appear in one frame, they are scenery and count as still at once

// A sphere around the camera, for skies that have a material but no mesh.
const Mesh& SkyDome() {
    static const Mesh dome = [] {
        constexpr uint32_t kAround = 24, kUpwards = 12;
        Mesh mesh;
        for (uint32_t row = 0; row <= kUpwards; ++row)
            for (uint32_t column = 0; column <= kAround; ++column) {
                Vector2 part(static_cast<float>(column) / kAround, static_cast<float>(row) / kUpwards);
                mesh.positions.push_back(FromEuler({90 - part.y * 180, part.x * 360 - 180, 0}) * kForward *
                                         1000.0f);
                mesh.uvs.push_back(part);
                if (row == kUpwards || column == kAround) continue;
                uint32_t a = row * (kAround + 1) + column, b = a + 1, c = a + kAround + 1, d = c + 1;
                for (uint32_t corner : {a, c, d, a, d, b}) mesh.indices.push_back(corner);
            }
        mesh.UpdateBounds();
        return mesh;
    }();
    return dome;
}

bool AskForSmoothEdges(const std::vector<Ref<Camera>>& cameras) {
    return std::ranges::any_of(cameras,
                               [](const Ref<Camera>& camera) { return camera && camera->samples > 1; });
}

double Now() { // seconds
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

bool IsInRange(const Renderer& renderer, const Bounds& bounds, Vector3 eye, float reach) {
    float nearest = glm::length(bounds.Centre() - eye) - glm::length(bounds.Size()) / 2;
    return (renderer.seenUpTo <= 0 || nearest <= renderer.seenUpTo * reach) &&
           (renderer.seenFrom <= 0 || nearest > renderer.seenFrom * reach);
}

} // namespace

Painter::Painter(Runtime& runtime) {
    runtime.Each(Phase::Render, [this] { DrawFrame(); });
}
Painter::~Painter() = default;

Painter& Painter::Current() {
    return Runtime::Current().Part<Painter>();
}

void Painter::SetQuality(int level) {
    level_ = std::clamp(level, 0, 3);
    Display* display = Display::Current();
    if (!display) return;
    // The software renderer draws the whole picture with fewer pixels and one sample per pixel, because
    // several samples would cost more than everything else together. On a graphics card, the UI costs next to
    // nothing, so only the scene gets fewer pixels, in `DrawFrame`.
    const bool softwareRendering = Hardware::This().softwareRendering;
    display->LimitWidth(softwareRendering ? CurrentQuality().width : 0);
    display->SetSamples(softwareRendering ? 1 : CurrentQuality().samples);
}

const Painter::Quality& Painter::CurrentQuality() const {
    return kQualities[level_];
}

void Painter::DrawFrame() {
    Display* display = Display::Current();
    if (!Display::Draws()) return;
    ++frame_;
    counts_ = {};
    lastCamera_ = {};
    std::vector<Camera*> order = cameras_;
    std::ranges::stable_sort(order, {}, &Camera::depth);
    // Starts with the topmost camera. Cameras that are hidden by the UI are skipped; so is the whole frame if
    // nothing has changed.
    bool isHidden = false, isUnchanged = display->ShowsLast();
    Rect open{0, 0, 1, 1};
    std::vector<Ref<Camera>> seen;
    for (Camera* camera : order | std::views::reverse) {
        if (isHidden && !camera->target) continue;
        // A full-screen effect also reads pixels outside the visible part, so everything must be drawn.
        if (!camera->target && !camera->over && !camera->onDrawn.Empty()) open = {0, 0, 1, 1};
        camera->open = camera->target ? Rect{0, 0, 1, 1} : open;
        const Camera::Over over = camera->over && !camera->target ? camera->over(*camera) : Camera::Over();
        if (camera->viewport == Vector4(0, 0, 1, 1)) {
            isHidden |= over.hidesAll;
            open = open.Common(over.open);
        }
        isUnchanged &= over.isUnchanged && !camera->layerMask;
        seen.emplace_back(camera);
    }
    if (isUnchanged && seen == seen_) return;
    std::vector<Ref<Camera>> shown = seen;
    std::erase_if(shown, [](const Ref<Camera>& camera) { return camera->target != nullptr; });
    // Whether to draw only the changes of the UI, over its last picture. Not on a graphics card: the UI costs
    // next to nothing there, and all samples of the last picture would have to be kept.
    const bool continues = isHidden && shown.size() == 1 && shown == seen_ && display->ShowsLast() &&
                           Hardware::This().softwareRendering;
    if (continues) shown.front()->continues = true;
    const double start = Now();
    // The last camera in `shown` is the lowest. It draws the scene, unless only the UI is visible.
    const bool hasScene = !shown.empty() && shown.back()->layerMask && !shown.back()->over;
    const bool smooth = AskForSmoothEdges(hasScene ? shown : seen);
    Pace* pace = !AdaptsQuality() ? nullptr : hasScene ? &pace_ : smooth ? &picturePace_ : nullptr;
    if (hasScene && pace)
        LowerQuality(pace->Of(smooth), smooth);
    else if (const int most = CurrentQuality().width; hasScene && most && !Hardware::This().softwareRendering)
        LowerQuality({.size = static_cast<float>(most) / static_cast<float>(display->Width())}, smooth);
    for (const Ref<Camera>& camera : seen | std::views::reverse) {
        if (!camera) continue;
        // The UI keeps the full resolution, and so does everything in front of it.
        if (smallTarget_ && !camera->target && (!camera->layerMask || camera->over)) ScaleUp();
        Guarded("drawing", camera.Get(), [&] { Draw(*camera); });
    }
    if (smallTarget_) ScaleUp();
    if (continues && shown.front()) shown.front()->continues = false;
    if (pace) {
        glFinish();
        pace->AddFrame(smooth, (Now() - start) * 1000);
    }
    fineness_ = {};
    seen_ = std::move(shown);
    std::erase_if(shadowMaps_, [&](const auto& each) { return each.second->usedInFrame < frame_ - 60; });
    display->Swap();
    lastCounts_ = counts_;
}

bool Painter::AdaptsQuality() const {
    return adaptsQuality_ && Hardware::This().softwareRendering;
}

void Painter::LowerQuality(Pace::Fineness fineness, bool smooth) {
    fineness_ = fineness;
    if (fineness.size >= 1) return;
    const RenderTexture& screen = Display::Current()->Screen();
    auto part = [&](int pixels) {
        return static_cast<int>(std::lround(fineness.size * static_cast<float>(pixels)));
    };
    std::unique_ptr<RenderTexture>& small = small_[smooth];
    if (!small) small = std::make_unique<RenderTexture>(1, 1);
    small->Resize(part(screen.Width()), part(screen.Height()));
    smallTarget_ = small.get();
}

void Painter::ScaleUp() {
    RenderTexture &from = *std::exchange(smallTarget_, nullptr), &screen = Display::Current()->Screen();
    from.Resolve();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.ReadFramebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen.Framebuffer());
    glBlitFramebuffer(0, 0, from.Width(), from.Height(), 0, 0, screen.Width(), screen.Height(),
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

RenderTexture& Painter::TargetOf(const Camera& camera) const {
    if (camera.target) return *camera.target;
    return smallTarget_ ? *smallTarget_ : Display::Current()->Screen();
}

void Painter::DrawAlone(Camera& camera) {
    ++frame_;
    seen_.clear(); // the UI may show this picture, so the next frame must be drawn
    camera.open = {0, 0, 1, 1};
    lastCamera_ = {};
    Draw(camera);
}

Sight Painter::SightOf(const Camera& camera) const {
    Sight sight;
    sight.SetClip(camera.Projection() * camera.View());
    sight.eye = camera.transform->Position();
    sight.right = camera.transform->Right();
    sight.up = camera.transform->Up();
    sight.layerMask = camera.layerMask;
    sight.reach = CurrentQuality().drawDistance;
    if (camera.orthographic) return sight;
    const Environment& air = *camera.Surroundings();
    sight.magnified = camera.fieldOfView < air.closeView;
    // More than 30 degrees away from the sun or the moon, its glow is too faint to be seen.
    sight.glows = air.painted.glow != Vector3(0) && sight.Sees(sight.eye + air.painted.toDisc * 100.0f, 50);
    float open = std::tan(glm::radians(std::max(camera.fieldOfView, 1.0f)) / 2);
    sight.reach *= std::tan(glm::radians(30.0f)) / open; // a scope extends the range by its magnification
    const float lines = TargetOf(camera).Size().y * camera.viewport.w;
    sight.smallest = kSmallestPixels * 2 * open / std::max(lines, 1.0f) / CurrentQuality().drawDistance;
    return sight;
}

int Painter::SamplesOf(const Camera& camera, const RenderTexture& target) const {
    if (!camera.target && !fineness_.hasSmoothEdges) return 1;
    if (camera.target && AdaptsQuality() && !picturePace_.Of(true).hasSmoothEdges) return 1;
    // In the software renderer, the screen has only one sample per pixel (see `SetQuality`).
    if (camera.target && !camera.samples && Hardware::This().softwareRendering) return 1;
    return std::max(camera.samples, target.Samples());
}

// Binds the camera's target and clears it as far as `camera.clear` demands.
void Painter::BindAndClear(const Camera& camera, RenderTexture& target, const Environment& environment) {
    auto part = [&](const Rect& share) {
        return Rect::Between(glm::round(share.Min() * target.Size()),
                             glm::round(share.Max() * target.Size()));
    };
    const Rect viewport = part({camera.viewport.x, camera.viewport.y, camera.viewport.z, camera.viewport.w});
    const Rect seen = viewport.Common(part(camera.open));
    auto cut = [](const Rect& to) {
        glScissor(static_cast<int>(to.x), static_cast<int>(to.y), static_cast<int>(to.width),
                  static_cast<int>(to.height));
    };

    // Only a camera that starts a new picture may raise the number of samples. If a camera needs the existing
    // depth, the number must stay the same, because changing it loses the depth.
    int samples = SamplesOf(camera, target);
    if (viewport.Size() != target.Size() || camera.clear == Clear::Nothing) samples = target.SamplesNow();
    if (camera.clear == Clear::Depth) samples = std::min(samples, target.SamplesNow());
    glEnable(GL_SCISSOR_TEST);
    cut(seen);
    // `Framebuffer` merges the samples if their number changes. The scissor limits this to the visible part.
    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer(samples));
    glViewport(static_cast<int>(viewport.x), static_cast<int>(viewport.y), static_cast<int>(viewport.width),
               static_cast<int>(viewport.height));
    const bool isFlat = !camera.layerMask && camera.clear == Clear::Depth; // 2D, which needs no depth
    if (camera.clear != Clear::Nothing && !isFlat && !camera.continues) {
        Color back = camera.clear == Clear::Sky ? environment.horizon : camera.background;
        glClearColor(back.r, back.g, back.b, back.a);
        glDepthMask(GL_TRUE);
        cut(viewport); // with several samples per pixel, clearing all of it is faster than clearing a part
        // Depth and stencil share a buffer. Clearing only one of them would be slow: it masks each pixel.
        glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT |
                (camera.clear == Clear::Depth ? 0u : unsigned{GL_COLOR_BUFFER_BIT}));
    }
    cut(seen);
    samples_ = samples;
}

void Painter::Draw(Camera& camera) {
    Display* display = Display::Current();
    if (!display) return;
    std::shared_ptr<RenderTexture> kept = camera.target;
    RenderTexture& target = TargetOf(camera);
    std::shared_ptr<Environment> environment = camera.Surroundings();
    ++counts_.cameras;
    Sight sight = SightOf(camera);
    // A camera that draws over the last camera's picture, such as the rifle's camera, uses the same shadows.
    bool over = camera.clear == Clear::Depth || camera.clear == Clear::Nothing;
    if (!over || lastCamera_.environment != environment.get() || lastCamera_.target != &target)
        lastCamera_ = {environment.get(), &target, ShadowsFor(camera, *environment, sight)};

    BindAndClear(camera, target, *environment);

    DrawList list(sight);
    auto seen = std::ranges::find_if(waters_, [&](const StillWater* water) { return water->IsSeen(sight); });
    const StillWater* water = seen == waters_.end() ? nullptr : *seen;
    for (Renderer* renderer : std::vector<Renderer*>(renderers_)) {
        if (!renderer->object->IsOnOneOf(camera.layerMask)) continue;
        Bounds bounds = renderer->WorldBounds();
        bool around = renderer->SharedMaterial() && renderer->SharedMaterial()->Shader() == "Sky";
        if (!around) {
            if (glm::length(bounds.Size()) / 2 < sight.smallest * glm::length(bounds.Centre() - sight.eye))
                continue;
            // The reflection may be visible even if the object isn't.
            if (water && renderer->Moves() &&
                IsInRange(*renderer, bounds, sight.eye, sight.reach * kReflectionRange))
                water->Mirror(list, *renderer, bounds);
            if (!sight.Sees(bounds)) continue;
            if (!IsInRange(*renderer, bounds, sight.eye, sight.reach)) continue;
        }
        renderer->seenInFrame_ = Time::frame;
        size_t first = list.Size();
        renderer->Draw(list);
        if (water && renderer->Moves()) water->Immerse(list, first, bounds);
        if (environment->probes && renderer->Moves())
            list.SetAround(first, environment->probes->At(bounds.Centre()));
    }
    if (environment->skyMaterial && camera.clear == Clear::Sky) {
        const Mesh& dome = SkyDome();
        list.Add(MeshBuffers::Of(dome).buffer, 0, static_cast<uint32_t>(dome.indices.size()),
                 *environment->skyMaterial, Matrix4(1), 0);
    }
    Paint(list, *environment, lastCamera_.shadows);

    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    camera.onDrawn.Raise(camera);
    glDisable(GL_SCISSOR_TEST);
    if (kept) kept->Resolve();
}

ShadowMap* Painter::ShadowsFor(const Camera& camera, const Environment& environment, const Sight& sight) {
    int pixels = CurrentQuality().shadowPixels;
    if (!environment.shadows || !pixels || environment.sunStrength <= 0) return nullptr;
    // The shadows are out of view, for example if the camera shows a stage far away from the ground.
    if (!sight.Sees(environment.shadowCentre, environment.shadowSize)) return nullptr;

    uint64_t stamp = 1469598103934665603u;
    auto mix = [&stamp](uint64_t value) { stamp = (stamp ^ value) * 1099511628211u; };
    std::vector<Renderer*> still, moving;
    // If many renderers are new in this frame, they are scenery, and count as still from the start. A few new
    // ones, such as a bullet, will soon move, so they count as moving; otherwise all still shadows would have
    // to be drawn again.
    bool crowd = std::ranges::count_if(renderers_, [](const Renderer* renderer) {
                     return !renderer->placement_;
                 }) > kMostNewObjects;
    for (Renderer* renderer : renderers_) {
        if (!renderer->throwsShadow || !renderer->object->IsOnOneOf(camera.layerMask)) continue;
        // Only the mesh that is visible at this distance casts a shadow. The coarse and the fine mesh of an
        // animal would shade each other.
        if (renderer->Moves() && !IsInRange(*renderer, renderer->WorldBounds(), sight.eye, sight.reach))
            continue;
        uint32_t placement = renderer->transform->Version();
        if (placement != renderer->placement_) {
            renderer->movedInFrame_ = crowd && !renderer->placement_ ? frame_ - kStillAfter : frame_;
            renderer->placement_ = placement;
        }
        if (renderer->Moves() || frame_ - renderer->movedInFrame_ < kStillAfter) {
            moving.push_back(renderer);
            continue;
        }
        still.push_back(renderer);
        mix(reinterpret_cast<uintptr_t>(renderer));
        mix(placement);
        mix(renderer->materials.empty() ? 0 : reinterpret_cast<uintptr_t>(renderer->materials[0].get()));
    }
    std::unique_ptr<ShadowMap>& map = shadowMaps_[&camera];
    if (!map) map = std::make_unique<ShadowMap>();
    map->usedInFrame = frame_;
    bool any = map->Draw(camera, environment, pixels, stamp, still, moving,
                         [&](DrawList& list) { Paint(list, environment, nullptr); });
    return any ? map.get() : nullptr;
}

void Painter::Paint(DrawList& list, const Environment& environment, ShadowMap* shadows) {
    const bool isSoft = CurrentQuality().softShadows && !Hardware::This().softwareRendering;
    ListPainter(list, {environment, shadows, isSoft}, samples_, counts_).Paint();
}

} // namespace engine
