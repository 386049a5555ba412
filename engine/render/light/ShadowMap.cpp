#include "engine/render/light/ShadowMap.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace engine {

namespace {
constexpr float kDepth = 400; // metres towards the sun and away from it within which objects cast shadows
constexpr float kScope = 25;  // the widest field of view of a scope, in degrees
} // namespace

ShadowMap::Area ShadowMap::AreaOf(const Bounds& bounds) const {
    Bounds seen{Vector3(1), Vector3(-1)};
    for (int corner = 0; corner < 8; ++corner) {
        const Vector4 at = box_->plan.toClip * Vector4(corner & 1 ? bounds.max.x : bounds.min.x,
                                                       corner & 2 ? bounds.max.y : bounds.min.y,
                                                       corner & 4 ? bounds.max.z : bounds.min.z, 1);
        seen.Add(Vector3(at) / std::max(at.w, 0.01f));
    }
    auto pixel = [](float clip, int size, int margin) {
        return std::clamp(static_cast<int>((clip * 0.5f + 0.5f) * static_cast<float>(size)) + margin, 0,
                          size);
    };
    return {pixel(seen.min.x, box_->plan.width, -2), pixel(seen.min.y, box_->plan.height, -2),
            pixel(seen.max.x, box_->plan.width, 3), pixel(seen.max.y, box_->plan.height, 3)};
}

void ShadowMap::Copy(const Area& area) {
    if (area.left >= area.right || area.bottom >= area.top) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, box_->still.ReadFramebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, box_->now.ReadFramebuffer());
    glBlitFramebuffer(area.left, area.bottom, area.right, area.top, area.left, area.bottom, area.right,
                      area.top, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

// Returns the box for wide views: the environment's square, seen from the sun.
static ShadowMap::Plan WideBox(const Environment& environment, int pixels) {
    Vector3 toSun = environment.ToSun();
    Matrix4 turn = glm::lookAtLH(Vector3(0), -toSun, std::abs(toSun.y) > 0.99f ? kForward : kUp);
    // The box moves in steps of whole pixels. Otherwise the edges of the shadows would flicker.
    float pixel = environment.shadowSize / static_cast<float>(pixels), half = environment.shadowSize / 2;
    Vector3 centre = Vector3(turn * Vector4(environment.shadowCentre, 1));
    centre.x = std::round(centre.x / pixel) * pixel;
    centre.y = std::round(centre.y / pixel) * pixel;
    centre.z = std::round(centre.z);
    Matrix4 box = glm::orthoLH(centre.x - half, centre.x + half, centre.y - half, centre.y + half,
                               centre.z - kDepth, centre.z + kDepth);
    return {box * turn, pixels, pixels, pixel};
}

// Computes the box for a scope: the long, narrow part of the ground that it sees. The box widens with the
// distance like the view, so that shadows are as detailed as the animals that cast them. It begins a little
// in front of the nearest animal. The scope can turn and zoom a little before the map must be drawn again.
// Returns false if the view needs the wide box.
static bool ScopeBox(const Camera& camera, const Environment& environment, int pixels, float nearest,
                     ShadowMap::Plan& plan) {
    if (camera.orthographic || camera.fieldOfView > kScope) return false;
    float open = kScope;
    while (open / 1.25f >= camera.fieldOfView && open > 1) open /= 1.25f;
    float step = open / 4;
    Vector3 angles = camera.transform->EulerAngles();
    Quaternion turned =
        FromEuler({std::round(angles.x / step) * step, std::round(angles.y / step) * step, 0});
    Vector3 eye = camera.transform->Position(), ahead = turned * kForward, toSun = environment.ToSun();
    float middle = glm::dot(environment.shadowCentre - eye, ahead), reach = environment.shadowSize * 0.75f;
    float to = middle + reach, from = std::max(middle - reach, to / 16);
    while (from * 1.25f < nearest * 0.7f) from *= 1.25f;
    if (to <= from || std::abs(glm::dot(ahead, toSun)) > 0.98f) return false;

    Matrix4 turn = glm::lookAtLH(Vector3(0), -toSun, ahead); // the map's top is in the camera's direction
    float margin = std::tan(glm::radians(step) / 2), up = std::tan(glm::radians(open) / 2);
    float right = up * camera.Aspect() + margin;
    up += margin;
    std::array<Vector3, 8> corners;
    for (unsigned corner = 0; corner < 8; ++corner) {
        Vector3 side(corner & 1 ? right : -right, corner & 2 ? up : -up, 1);
        corners[corner] = Vector3(turn * Vector4(eye + turned * side * (corner & 4 ? to : from), 1));
    }
    Bounds seen{corners[0], corners[0]};
    for (Vector3 corner : corners) seen.Add(corner);
    const Vector3 size = seen.Size(), centre = seen.Centre();
    // The box gets wider with the distance. As fractions of its width at the far end, `narrow` is the width
    // at the near end, `widening` the growth per metre, and `atZero` the width at y = 0.
    const float narrow = from / to, widening = (1 - narrow) / size.y, atZero = narrow - widening * seen.min.y;
    const float axis = Vector3(turn * Vector4(eye, 1)).x;
    float half = 0;
    for (Vector3 corner : corners)
        half = std::max(half, std::abs(corner.x - axis) / (atZero + widening * corner.y));
    const float deep = (size.z / 2 + kDepth) / narrow;
    const Matrix4 box{{1 / half, 0, 0, 0},
                      {0, 2 / size.y - widening, 0, widening},
                      {0, 0, 1 / deep, 0},
                      {-axis / half, -2 * seen.min.y / size.y - atZero, -centre.z / deep, atZero}};
    // The map's width and height in pixels. Both are powers of two, like those of the map for wide views. For
    // other sizes, the software renderer would compile more shaders.
    const int across = pixels / 4, along = pixels * 4;
    plan = {box * turn, across, along,
            std::max(2 * half / static_cast<float>(across), size.y / narrow / static_cast<float>(along))};
    return true;
}

// Returns the distance of the nearest animal in view, or `before` if there is none.
static float Nearest(const Camera& camera, const std::vector<Renderer*>& moving, float before) {
    Sight sight;
    sight.SetClip(camera.Projection() * camera.View());
    float nearest = 1e9f;
    for (const Renderer* renderer : moving)
        if (const Bounds bounds = renderer->WorldBounds(); renderer->Moves() && sight.Sees(bounds))
            nearest = std::min(nearest, glm::distance(bounds.Centre(), camera.transform->Position()));
    return nearest < 1e9f ? nearest : before;
}

bool ShadowMap::Draw(const Camera& camera, const Environment& environment, int pixels, uint64_t stamp,
                     const std::vector<Renderer*>& still, const std::vector<Renderer*>& moving,
                     const Drawing& draw) {
    Plan plan;
    // Uses the wide box while the view zooms. The narrow one would have to be drawn again in each frame.
    const float before = std::exchange(fieldOfView_, camera.fieldOfView);
    const bool rests = before < 0 || before == camera.fieldOfView;
    nearest_ = Nearest(camera, moving, nearest_);
    const bool isScope = rests && ScopeBox(camera, environment, pixels, nearest_, plan);
    if (!isScope) plan = WideBox(environment, pixels);
    box_ = isScope ? &scope_ : &wide_;

    Sight sight;
    sight.SetClip(plan.toClip);
    sight.eye = environment.shadowCentre + environment.ToSun() * kDepth;
    sight.ofSun = true;
    auto throws = [&](const Renderer* renderer) { return sight.Sees(renderer->WorldBounds()); };
    if (std::ranges::none_of(still, throws) && std::ranges::none_of(moving, throws)) return false;

    box_->still.Resize(plan.width, plan.height);
    box_->now.Resize(plan.width, plan.height);
    bool fresh = !box_->still.Exists() || !box_->now.Exists();

    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 4);
    glViewport(0, 0, plan.width, plan.height);
    auto drawAll = [&](const std::vector<Renderer*>& renderers, RenderTexture& into) {
        DrawList list(sight);
        for (Renderer* renderer : renderers)
            if (sight.Sees(renderer->WorldBounds())) renderer->Draw(list);
        glBindFramebuffer(GL_FRAMEBUFFER, into.Framebuffer());
        // Keeps the outermost pixels free of shadows, because everything outside the box reads them.
        glEnable(GL_SCISSOR_TEST);
        glScissor(1, 1, plan.width - 2, plan.height - 2);
        draw(list);
        glDisable(GL_SCISSOR_TEST);
    };

    if (fresh || plan.toClip != box_->plan.toClip || stamp != box_->stamp) {
        box_->plan = plan;
        box_->stamp = stamp;
        glBindFramebuffer(GL_FRAMEBUFFER, box_->still.Framebuffer());
        glDisable(GL_SCISSOR_TEST);
        glClear(GL_DEPTH_BUFFER_BIT);
        drawAll(still, box_->still);
        box_->dirty = {{0, 0, plan.width, plan.height}};
        if (fresh) {
            box_->now.Bind(0);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        }
    }
    for (const Area& area : box_->dirty) Copy(area);
    box_->dirty.clear();
    if (!moving.empty()) {
        drawAll(moving, box_->now);
        for (Renderer* renderer : moving)
            if (Bounds bounds = renderer->WorldBounds(); sight.Sees(bounds))
                box_->dirty.push_back(AreaOf(bounds));
    }
    glDisable(GL_POLYGON_OFFSET_FILL);

    fromWorld_ =
        glm::translate(Matrix4(1), Vector3(0.5f)) * glm::scale(Matrix4(1), Vector3(0.5f)) * box_->plan.toClip;
    return true;
}

} // namespace engine
