#include "engine/render/ShadowMap.h"

#include <algorithm>
#include <cmath>

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Environment.h"
#include "engine/render/Renderer.h"

namespace engine {

namespace {
constexpr float kDepth = 400; // metres towards the sun and away from it in which things throw shadows
}

ShadowMap::Area ShadowMap::On(const Bounds& bounds) const {
    Bounds seen = bounds.Under(toClip_); // without perspective boxes stay boxes
    auto pixel = [&](float clip) { return static_cast<int>((clip * 0.5f + 0.5f) * now_.Width()); };
    auto held = [&](int at) { return std::clamp(at, 0, now_.Width()); };
    return {held(pixel(seen.min.x) - 2), held(pixel(seen.min.y) - 2), held(pixel(seen.max.x) + 3),
            held(pixel(seen.max.y) + 3)};
}

void ShadowMap::Copy(const Area& area) {
    if (area.left >= area.right || area.bottom >= area.top) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, still_.ReadFramebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, now_.ReadFramebuffer());
    glBlitFramebuffer(area.left, area.bottom, area.right, area.top, area.left, area.bottom, area.right,
                      area.top, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

void ShadowMap::Draw(const Environment& environment, int pixels, uint64_t stamp,
                     const std::vector<Renderer*>& still, const std::vector<Renderer*>& moving,
                     const Drawing& draw) {
    if (now_.Width() != pixels) {
        still_.Resize(pixels, pixels);
        now_.Resize(pixels, pixels);
        stamp_ = 0;
    }
    bool fresh = !still_.Exists() || !now_.Exists();

    Vector3 toSun = environment.ToSun();
    Matrix4 turn = glm::lookAtLH(Vector3(0), -toSun, std::abs(toSun.y) > 0.99f ? kForward : kUp);
    // The box moves in steps of whole pixels, or the edges of shadows would crawl.
    float pixel = environment.shadowSize / static_cast<float>(pixels), half = environment.shadowSize / 2;
    Vector3 centre = Vector3(turn * Vector4(environment.shadowCentre, 1));
    centre.x = std::round(centre.x / pixel) * pixel;
    centre.y = std::round(centre.y / pixel) * pixel;
    centre.z = std::round(centre.z);
    Matrix4 toClip = glm::orthoLH(centre.x - half, centre.x + half, centre.y - half, centre.y + half,
                                  centre.z - kDepth, centre.z + kDepth) *
                     turn;

    Sight sight;
    sight.SetClip(toClip);
    sight.eye = environment.shadowCentre + toSun * kDepth;
    sight.ofSun = true;

    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 4);
    glViewport(0, 0, pixels, pixels);
    auto drawAll = [&](const std::vector<Renderer*>& renderers, RenderTexture& into) {
        DrawList list(sight);
        for (Renderer* renderer : renderers)
            if (sight.Sees(renderer->WorldBounds())) renderer->Draw(list);
        glBindFramebuffer(GL_FRAMEBUFFER, into.Framebuffer());
        // The outermost pixels stay free: they answer for everything outside the box.
        glEnable(GL_SCISSOR_TEST);
        glScissor(1, 1, pixels - 2, pixels - 2);
        draw(list);
        glDisable(GL_SCISSOR_TEST);
    };

    if (fresh || toClip != toClip_ || stamp != stamp_) {
        toClip_ = toClip;
        stamp_ = stamp;
        glBindFramebuffer(GL_FRAMEBUFFER, still_.Framebuffer());
        glDisable(GL_SCISSOR_TEST);
        glClear(GL_DEPTH_BUFFER_BIT);
        drawAll(still, still_);
        dirty_ = {{0, 0, pixels, pixels}};
        if (fresh) {
            now_.Bind(0);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        }
    }
    for (const Area& area : dirty_) Copy(area);
    dirty_.clear();
    if (!moving.empty()) {
        drawAll(moving, now_);
        for (Renderer* renderer : moving)
            if (Bounds bounds = renderer->WorldBounds(); sight.Sees(bounds)) dirty_.push_back(On(bounds));
    }
    glDisable(GL_POLYGON_OFFSET_FILL);

    fromWorld_ = glm::translate(Matrix4(1), Vector3(0.5f)) * glm::scale(Matrix4(1), Vector3(0.5f)) * toClip_;
}

} // namespace engine
