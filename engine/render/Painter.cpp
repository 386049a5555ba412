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
constexpr float kMinRadiusPixels = 0.7f; // smaller things would only flicker
// Reflections in water change to the animal's coarse mesh at this fraction of the usual distance, because
// ripples hide the details.
constexpr float kReflectionRangeFactor = 0.12f;
constexpr int kFramesUntilStill = 30; // after so many without movement, an object counts as still
constexpr int kMaxNewObjects = 8; // if more appear in one frame, they are scenery and count as still at once

// A sphere around the camera, for skies that have a material but no mesh.
const Mesh& SkyDome() {
    static const Mesh dome = [] {
        constexpr uint32_t kColumns = 24, kRows = 12;
        Mesh mesh;
        for (uint32_t row = 0; row <= kRows; ++row)
            for (uint32_t column = 0; column <= kColumns; ++column) {
                Vector2 uv(static_cast<float>(column) / kColumns, static_cast<float>(row) / kRows);
                mesh.positions.push_back(FromEuler({90 - uv.y * 180, uv.x * 360 - 180, 0}) * kForward *
                                         1000.0f);
                mesh.uvs.push_back(uv);
                if (row == kRows || column == kColumns) continue;
                uint32_t a = row * (kColumns + 1) + column, b = a + 1, c = a + kColumns + 1, d = c + 1;
                for (uint32_t corner : {a, c, d, a, d, b}) mesh.indices.push_back(corner);
            }
        mesh.UpdateBounds();
        return mesh;
    }();
    return dome;
}

bool AnyWantsSmoothEdges(const std::vector<Ref<Camera>>& cameras) {
    return std::ranges::any_of(cameras,
                               [](const Ref<Camera>& camera) { return camera && camera->samples > 1; });
}

double SecondsNow() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

bool IsInRange(const Renderer& renderer, const Bounds& bounds, Vector3 eye, float rangeFactor) {
    float nearestDistance = glm::length(bounds.Centre() - eye) - glm::length(bounds.Size()) / 2;
    return (renderer.seenUpTo <= 0 || nearestDistance <= renderer.seenUpTo * rangeFactor) &&
           (renderer.seenFrom <= 0 || nearestDistance > renderer.seenFrom * rangeFactor);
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
    qualityLevel_ = std::clamp(level, 0, 3);
    Display* display = Display::Current();
    if (!display) return;
    // The software renderer draws the whole picture with fewer pixels and one sample per pixel, because
    // several samples would cost more than everything else together. On a graphics card, the UI costs next to
    // nothing, so only the scene gets fewer pixels, in `DrawFrame`.
    const bool isSoftwareRendering = Hardware::This().softwareRendering;
    display->LimitWidth(isSoftwareRendering ? CurrentQuality().width : 0);
    display->SetSamples(isSoftwareRendering ? 1 : CurrentQuality().samples);
}

const Painter::Quality& Painter::CurrentQuality() const {
    return kQualities[qualityLevel_];
}

void Painter::DrawFrame() {
    Display* display = Display::Current();
    if (!Display::Draws()) return;
    ++frameNumber_;
    drawCounts_ = {};
    lastCamera_ = {};
    std::vector<Camera*> sortedCameras = cameras_;
    std::ranges::stable_sort(sortedCameras, {}, &Camera::depth);
    // Starts with the topmost camera. Cameras that are hidden by the UI are skipped; so is the whole frame if
    // nothing has changed.
    bool isSceneHidden = false, isFrameUnchanged = display->ShowsLast();
    Rect visibleArea{0, 0, 1, 1};
    std::vector<Ref<Camera>> visibleCameras;
    for (Camera* camera : sortedCameras | std::views::reverse) {
        if (isSceneHidden && !camera->target) continue;
        // A full-screen effect also reads pixels outside the visible part, so everything must be drawn.
        if (!camera->target && !camera->over && !camera->onDrawn.Empty()) visibleArea = {0, 0, 1, 1};
        camera->visibleArea = camera->target ? Rect{0, 0, 1, 1} : visibleArea;
        const Camera::Over overlay = camera->over && !camera->target ? camera->over(*camera) : Camera::Over();
        if (camera->viewport == Vector4(0, 0, 1, 1)) {
            isSceneHidden |= overlay.hidesAll;
            visibleArea = visibleArea.Common(overlay.open);
        }
        isFrameUnchanged &= overlay.isUnchanged && !camera->layerMask;
        visibleCameras.emplace_back(camera);
    }
    if (isFrameUnchanged && visibleCameras == lastScreenCameras_) return;
    std::vector<Ref<Camera>> screenCameras = visibleCameras;
    std::erase_if(screenCameras, [](const Ref<Camera>& camera) { return camera->target != nullptr; });
    // Whether to draw only the changes of the UI, over its last picture. Not on a graphics card: the UI costs
    // next to nothing there, and all samples of the last picture would have to be kept.
    const bool drawsOnlyChanges = isSceneHidden && screenCameras.size() == 1 &&
                                  screenCameras == lastScreenCameras_ && display->ShowsLast() &&
                                  Hardware::This().softwareRendering;
    if (drawsOnlyChanges) screenCameras.front()->continues = true;
    const double drawingStart = SecondsNow();
    // The last camera in `screenCameras` is the lowest. It draws the scene, unless only the UI is visible.
    const bool hasScene =
        !screenCameras.empty() && screenCameras.back()->layerMask && !screenCameras.back()->over;
    const bool wantsSmoothEdges = AnyWantsSmoothEdges(hasScene ? screenCameras : visibleCameras);
    Pace* pace = !MayLowerQuality() ? nullptr
                 : hasScene         ? &sceneQuality_
                 : wantsSmoothEdges ? &pictureQuality_
                                    : nullptr;
    if (hasScene && pace)
        LowerQuality(pace->FinenessOf(wantsSmoothEdges), wantsSmoothEdges);
    else if (const int maxWidth = CurrentQuality().width;
             hasScene && maxWidth && !Hardware::This().softwareRendering)
        LowerQuality({.scale = static_cast<float>(maxWidth) / static_cast<float>(display->Width())},
                     wantsSmoothEdges);
    for (const Ref<Camera>& camera : visibleCameras | std::views::reverse) {
        if (!camera) continue;
        // The UI keeps the full resolution, and so does everything in front of it.
        if (currentLowResTarget_ && !camera->target && (!camera->layerMask || camera->over))
            ScaleUpToScreen();
        Guarded("drawing", camera.Get(), [&] { Draw(*camera); });
    }
    if (currentLowResTarget_) ScaleUpToScreen();
    if (drawsOnlyChanges && screenCameras.front()) screenCameras.front()->continues = false;
    if (pace) {
        glFinish();
        pace->AddFrame(wantsSmoothEdges, (SecondsNow() - drawingStart) * 1000);
    }
    currentFineness_ = {};
    lastScreenCameras_ = std::move(screenCameras);
    std::erase_if(shadowMaps_, [&](const auto& cameraAndMap) {
        return cameraAndMap.second->usedInFrame < frameNumber_ - 60;
    });
    display->Swap();
    lastDrawCounts_ = drawCounts_;
}

bool Painter::MayLowerQuality() const {
    return isQualityAdaptive_ && Hardware::This().softwareRendering;
}

void Painter::LowerQuality(Pace::Fineness fineness, bool wantsSmoothEdges) {
    currentFineness_ = fineness;
    if (fineness.scale >= 1) return;
    const RenderTexture& screen = Display::Current()->Screen();
    auto scaledDown = [&](int pixels) {
        return static_cast<int>(std::lround(fineness.scale * static_cast<float>(pixels)));
    };
    std::unique_ptr<RenderTexture>& lowResTarget = lowResTargets_[wantsSmoothEdges];
    if (!lowResTarget) lowResTarget = std::make_unique<RenderTexture>(1, 1);
    lowResTarget->Resize(scaledDown(screen.Width()), scaledDown(screen.Height()));
    currentLowResTarget_ = lowResTarget.get();
}

void Painter::ScaleUpToScreen() {
    RenderTexture &lowResPicture = *std::exchange(currentLowResTarget_, nullptr),
                  &screen = Display::Current()->Screen();
    lowResPicture.Resolve();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, lowResPicture.ReadFramebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen.Framebuffer());
    glBlitFramebuffer(0, 0, lowResPicture.Width(), lowResPicture.Height(), 0, 0, screen.Width(),
                      screen.Height(), GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

RenderTexture& Painter::TargetOf(const Camera& camera) const {
    if (camera.target) return *camera.target;
    return currentLowResTarget_ ? *currentLowResTarget_ : Display::Current()->Screen();
}

void Painter::DrawAlone(Camera& camera) {
    ++frameNumber_;
    lastScreenCameras_.clear(); // the UI may show this picture, so the next frame must be drawn
    camera.visibleArea = {0, 0, 1, 1};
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
    sight.rangeFactor = CurrentQuality().drawDistance;
    if (camera.orthographic) return sight;
    const Environment& environment = *camera.Surroundings();
    sight.magnified = camera.fieldOfView < environment.closeView;
    // More than 30 degrees away from the sun or the moon, its glow is too faint to be seen.
    sight.glows = environment.paintedSky.glow != Vector3(0) &&
                  sight.Sees(sight.eye + environment.paintedSky.toDisc * 100.0f, 50);
    float halfHeightPerMetre = std::tan(glm::radians(std::max(camera.fieldOfView, 1.0f)) / 2);
    // A scope extends the range by its magnification.
    sight.rangeFactor *= std::tan(glm::radians(30.0f)) / halfHeightPerMetre;
    const float viewportHeightPixels = TargetOf(camera).Size().y * camera.viewport.w;
    sight.minRadius = kMinRadiusPixels * 2 * halfHeightPerMetre / std::max(viewportHeightPixels, 1.0f) /
                      CurrentQuality().drawDistance;
    return sight;
}

int Painter::SamplesOf(const Camera& camera, const RenderTexture& target) const {
    if (!camera.target && !currentFineness_.hasSmoothEdges) return 1;
    if (camera.target && MayLowerQuality() && !pictureQuality_.FinenessOf(true).hasSmoothEdges) return 1;
    // In the software renderer, the screen has only one sample per pixel (see `SetQuality`).
    if (camera.target && !camera.samples && Hardware::This().softwareRendering) return 1;
    return std::max(camera.samples, target.Samples());
}

// Binds the camera's target and clears it as far as `camera.clear` demands.
void Painter::BindAndClearTarget(const Camera& camera, RenderTexture& target,
                                 const Environment& environment) {
    auto toPixels = [&](const Rect& fractions) {
        return Rect::Between(glm::round(fractions.Min() * target.Size()),
                             glm::round(fractions.Max() * target.Size()));
    };
    const Rect viewport =
        toPixels({camera.viewport.x, camera.viewport.y, camera.viewport.z, camera.viewport.w});
    const Rect visibleRect = viewport.Common(toPixels(camera.visibleArea));
    auto setScissor = [](const Rect& rect) {
        glScissor(static_cast<int>(rect.x), static_cast<int>(rect.y), static_cast<int>(rect.width),
                  static_cast<int>(rect.height));
    };

    // Only a camera that starts a new picture may raise the number of samples. If a camera needs the existing
    // depth, the number must stay the same, because changing it loses the depth.
    int samplesPerPixel = SamplesOf(camera, target);
    if (viewport.Size() != target.Size() || camera.clear == Clear::Nothing)
        samplesPerPixel = target.SamplesNow();
    if (camera.clear == Clear::Depth) samplesPerPixel = std::min(samplesPerPixel, target.SamplesNow());
    glEnable(GL_SCISSOR_TEST);
    setScissor(visibleRect);
    // `Framebuffer` merges the samples if their number changes. The scissor limits this to the visible part.
    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer(samplesPerPixel));
    glViewport(static_cast<int>(viewport.x), static_cast<int>(viewport.y), static_cast<int>(viewport.width),
               static_cast<int>(viewport.height));
    const bool isFlat = !camera.layerMask && camera.clear == Clear::Depth; // 2D, which needs no depth
    if (camera.clear != Clear::Nothing && !isFlat && !camera.continues) {
        Color clearColor = camera.clear == Clear::Sky ? environment.horizon : camera.background;
        glClearColor(clearColor.r, clearColor.g, clearColor.b, clearColor.a);
        glDepthMask(GL_TRUE);
        // With several samples per pixel, clearing the whole viewport is faster than clearing a part.
        setScissor(viewport);
        // Depth and stencil share a buffer. Clearing only one of them would be slow: it masks each pixel.
        glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT |
                (camera.clear == Clear::Depth ? 0u : unsigned{GL_COLOR_BUFFER_BIT}));
    }
    setScissor(visibleRect);
    samplesPerPixel_ = samplesPerPixel;
}

void Painter::Draw(Camera& camera) {
    Display* display = Display::Current();
    if (!display) return;
    std::shared_ptr<RenderTexture> ownTarget = camera.target;
    RenderTexture& target = TargetOf(camera);
    std::shared_ptr<Environment> environment = camera.Surroundings();
    ++drawCounts_.cameras;
    Sight sight = SightOf(camera);
    // A camera that draws over the last camera's picture, such as the rifle's camera, uses the same shadows.
    bool isOverlay = camera.clear == Clear::Depth || camera.clear == Clear::Nothing;
    if (!isOverlay || lastCamera_.environment != environment.get() || lastCamera_.target != &target)
        lastCamera_ = {environment.get(), &target, DrawShadowMap(camera, *environment, sight)};

    BindAndClearTarget(camera, target, *environment);

    DrawList list(sight);
    auto found = std::ranges::find_if(waters_, [&](const StillWater* water) { return water->IsSeen(sight); });
    const StillWater* water = found == waters_.end() ? nullptr : *found;
    for (Renderer* renderer : std::vector<Renderer*>(renderers_)) {
        if (!renderer->object->IsOnOneOf(camera.layerMask)) continue;
        Bounds bounds = renderer->WorldBounds();
        bool isSky = renderer->SharedMaterial() && renderer->SharedMaterial()->Shader() == "Sky";
        if (!isSky) {
            if (glm::length(bounds.Size()) / 2 < sight.minRadius * glm::length(bounds.Centre() - sight.eye))
                continue;
            // The reflection may be visible even if the object isn't.
            if (water && renderer->Moves() &&
                IsInRange(*renderer, bounds, sight.eye, sight.rangeFactor * kReflectionRangeFactor))
                water->Mirror(list, *renderer, bounds);
            if (!sight.Sees(bounds)) continue;
            if (!IsInRange(*renderer, bounds, sight.eye, sight.rangeFactor)) continue;
        }
        renderer->lastSeenFrame_ = Time::frame;
        size_t firstItem = list.Size();
        renderer->Draw(list);
        if (water && renderer->Moves()) water->Immerse(list, firstItem, bounds);
        if (environment->probes && renderer->Moves())
            list.SetAmbientLight(firstItem, environment->probes->At(bounds.Centre()));
    }
    if (environment->skyMaterial && camera.clear == Clear::Sky) {
        const Mesh& dome = SkyDome();
        list.Add(MeshBuffers::Of(dome).buffer, 0, static_cast<uint32_t>(dome.indices.size()),
                 *environment->skyMaterial, Matrix4(1), 0);
    }
    PaintList(list, *environment, lastCamera_.shadows);

    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    camera.onDrawn.Raise(camera);
    glDisable(GL_SCISSOR_TEST);
    if (ownTarget) ownTarget->Resolve();
}

ShadowMap* Painter::DrawShadowMap(const Camera& camera, const Environment& environment, const Sight& sight) {
    int mapPixels = CurrentQuality().shadowPixels;
    if (!environment.shadows || !mapPixels || environment.sunStrength <= 0) return nullptr;
    // The shadows are out of view, for example if the camera shows a stage far away from the ground.
    if (!sight.Sees(environment.shadowCentre, environment.shadowSize)) return nullptr;

    uint64_t stillRenderersHash = 1469598103934665603u;
    auto addToHash = [&stillRenderersHash](uint64_t value) {
        stillRenderersHash = (stillRenderersHash ^ value) * 1099511628211u;
    };
    std::vector<Renderer*> stillRenderers, movingRenderers;
    // If many renderers are new in this frame, they are scenery, and count as still from the start. A few new
    // ones, such as a bullet, will soon move, so they count as moving; otherwise all still shadows would have
    // to be drawn again.
    bool isNewScenery = std::ranges::count_if(renderers_, [](const Renderer* renderer) {
                            return !renderer->lastTransformVersion_;
                        }) > kMaxNewObjects;
    for (Renderer* renderer : renderers_) {
        if (!renderer->throwsShadow || !renderer->object->IsOnOneOf(camera.layerMask)) continue;
        // Only the mesh that is visible at this distance casts a shadow. The coarse and the fine mesh of an
        // animal would shade each other.
        if (renderer->Moves() && !IsInRange(*renderer, renderer->WorldBounds(), sight.eye, sight.rangeFactor))
            continue;
        uint32_t transformVersion = renderer->transform->Version();
        if (transformVersion != renderer->lastTransformVersion_) {
            renderer->lastMovedFrame_ = isNewScenery && !renderer->lastTransformVersion_
                                            ? frameNumber_ - kFramesUntilStill
                                            : frameNumber_;
            renderer->lastTransformVersion_ = transformVersion;
        }
        if (renderer->Moves() || frameNumber_ - renderer->lastMovedFrame_ < kFramesUntilStill) {
            movingRenderers.push_back(renderer);
            continue;
        }
        stillRenderers.push_back(renderer);
        addToHash(reinterpret_cast<uintptr_t>(renderer));
        addToHash(transformVersion);
        addToHash(renderer->materials.empty() ? 0
                                              : reinterpret_cast<uintptr_t>(renderer->materials[0].get()));
    }
    std::unique_ptr<ShadowMap>& shadowMap = shadowMaps_[&camera];
    if (!shadowMap) shadowMap = std::make_unique<ShadowMap>();
    shadowMap->usedInFrame = frameNumber_;
    bool hasShadows =
        shadowMap->Draw(camera, environment, mapPixels, stillRenderersHash, stillRenderers, movingRenderers,
                        [&](DrawList& list) { PaintList(list, environment, nullptr); });
    return hasShadows ? shadowMap.get() : nullptr;
}

void Painter::PaintList(DrawList& list, const Environment& environment, ShadowMap* shadows) {
    const bool hasSoftShadows = CurrentQuality().softShadows && !Hardware::This().softwareRendering;
    ListPainter(list, {environment, shadows, hasSoftShadows}, samplesPerPixel_, drawCounts_).Paint();
}

} // namespace engine
