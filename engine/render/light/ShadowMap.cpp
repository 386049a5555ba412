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
// Objects within this distance cast shadows, in metres towards the sun and away from it.
constexpr float kMaxCasterDistance = 400;
constexpr float kMaxScopeAngle = 25; // the widest field of view of a scope, in degrees
} // namespace

ShadowMap::Area ShadowMap::MapAreaOf(const Bounds& bounds) const {
    Bounds clipBounds{Vector3(1), Vector3(-1)};
    for (int corner = 0; corner < 8; ++corner) {
        const Vector4 clipPoint =
            currentBox_->layout.toClip * Vector4(corner & 1 ? bounds.max.x : bounds.min.x,
                                                 corner & 2 ? bounds.max.y : bounds.min.y,
                                                 corner & 4 ? bounds.max.z : bounds.min.z, 1);
        clipBounds.Add(Vector3(clipPoint) / std::max(clipPoint.w, 0.01f));
    }
    auto pixelAt = [](float clipCoordinate, int mapSize, int pixelOffset) {
        return std::clamp(static_cast<int>((clipCoordinate * 0.5f + 0.5f) * static_cast<float>(mapSize)) +
                              pixelOffset,
                          0, mapSize);
    };
    return {pixelAt(clipBounds.min.x, currentBox_->layout.width, -2),
            pixelAt(clipBounds.min.y, currentBox_->layout.height, -2),
            pixelAt(clipBounds.max.x, currentBox_->layout.width, 3),
            pixelAt(clipBounds.max.y, currentBox_->layout.height, 3)};
}

void ShadowMap::CopyStillMap(const Area& area) {
    if (area.left >= area.right || area.bottom >= area.top) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, currentBox_->stillMap.ReadFramebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, currentBox_->combinedMap.ReadFramebuffer());
    glBlitFramebuffer(area.left, area.bottom, area.right, area.top, area.left, area.bottom, area.right,
                      area.top, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

// Returns the layout for wide views. The box is the environment's square, seen from the sun.
static ShadowMap::Layout WideBoxLayout(const Environment& environment, int mapSize) {
    Vector3 toSun = environment.ToSun();
    Matrix4 toSunSpace = glm::lookAtLH(Vector3(0), -toSun, std::abs(toSun.y) > 0.99f ? kForward : kUp);
    // The box moves in steps of whole pixels. Otherwise the edges of the shadows would flicker.
    float pixelSize = environment.shadowSize / static_cast<float>(mapSize),
          halfSize = environment.shadowSize / 2;
    Vector3 centre = Vector3(toSunSpace * Vector4(environment.shadowCentre, 1));
    centre.x = std::round(centre.x / pixelSize) * pixelSize;
    centre.y = std::round(centre.y / pixelSize) * pixelSize;
    centre.z = std::round(centre.z);
    Matrix4 projection =
        glm::orthoLH(centre.x - halfSize, centre.x + halfSize, centre.y - halfSize, centre.y + halfSize,
                     centre.z - kMaxCasterDistance, centre.z + kMaxCasterDistance);
    return {projection * toSunSpace, mapSize, mapSize, pixelSize};
}

// Computes the layout for a scope. The box is the long, narrow part of the ground that it sees. It widens
// with the distance like the view, so that shadows are as detailed as the animals that cast them. It begins a
// little in front of the nearest animal. The scope can turn and zoom a little before the map must be drawn
// again. Returns false if the view needs the wide box.
static bool ComputeScopeBoxLayout(const Camera& camera, const Environment& environment, int mapSize,
                                  float animalDistance, ShadowMap::Layout& layout) {
    if (camera.orthographic || camera.fieldOfView > kMaxScopeAngle) return false;
    float viewAngle = kMaxScopeAngle;
    while (viewAngle / 1.25f >= camera.fieldOfView && viewAngle > 1) viewAngle /= 1.25f;
    float angleStep = viewAngle / 4;
    Vector3 angles = camera.transform->EulerAngles();
    Quaternion snappedRotation = FromEuler(
        {std::round(angles.x / angleStep) * angleStep, std::round(angles.y / angleStep) * angleStep, 0});
    Vector3 eye = camera.transform->Position(), forward = snappedRotation * kForward,
            toSun = environment.ToSun();
    float centreDistance = glm::dot(environment.shadowCentre - eye, forward),
          halfRange = environment.shadowSize * 0.75f;
    float farDistance = centreDistance + halfRange,
          nearDistance = std::max(centreDistance - halfRange, farDistance / 16);
    while (nearDistance * 1.25f < animalDistance * 0.7f) nearDistance *= 1.25f;
    if (farDistance <= nearDistance || std::abs(glm::dot(forward, toSun)) > 0.98f) return false;

    // The map's top is in the camera's direction.
    Matrix4 toSunSpace = glm::lookAtLH(Vector3(0), -toSun, forward);
    float margin = std::tan(glm::radians(angleStep) / 2), halfHeight = std::tan(glm::radians(viewAngle) / 2);
    float halfWidth = halfHeight * camera.Aspect() + margin;
    halfHeight += margin;
    std::array<Vector3, 8> corners;
    for (unsigned corner = 0; corner < 8; ++corner) {
        Vector3 cornerRay(corner & 1 ? halfWidth : -halfWidth, corner & 2 ? halfHeight : -halfHeight, 1);
        corners[corner] = Vector3(
            toSunSpace *
            Vector4(eye + snappedRotation * cornerRay * (corner & 4 ? farDistance : nearDistance), 1));
    }
    Bounds boxBounds{corners[0], corners[0]};
    for (Vector3 corner : corners) boxBounds.Add(corner);
    const Vector3 boxSize = boxBounds.Size(), boxCentre = boxBounds.Centre();
    // The box gets wider with the distance. As fractions of its width at the far end, `nearWidth` is the
    // width at the near end, `widening` the growth per metre, and `widthAtZero` the width at y = 0.
    const float nearWidth = nearDistance / farDistance, widening = (1 - nearWidth) / boxSize.y,
                widthAtZero = nearWidth - widening * boxBounds.min.y;
    const float viewAxisX = Vector3(toSunSpace * Vector4(eye, 1)).x;
    float farHalfWidth = 0;
    for (Vector3 corner : corners)
        farHalfWidth =
            std::max(farHalfWidth, std::abs(corner.x - viewAxisX) / (widthAtZero + widening * corner.y));
    const float halfDepth = (boxSize.z / 2 + kMaxCasterDistance) / nearWidth;
    const Matrix4 projection{{1 / farHalfWidth, 0, 0, 0},
                             {0, 2 / boxSize.y - widening, 0, widening},
                             {0, 0, 1 / halfDepth, 0},
                             {-viewAxisX / farHalfWidth, -2 * boxBounds.min.y / boxSize.y - widthAtZero,
                              -boxCentre.z / halfDepth, widthAtZero}};
    // The map's width and height in pixels. Both are powers of two, like those of the map for wide views. For
    // other sizes, the software renderer would compile more shaders.
    const int mapWidth = mapSize / 4, mapHeight = mapSize * 4;
    layout = {projection * toSunSpace, mapWidth, mapHeight,
              std::max(2 * farHalfWidth / static_cast<float>(mapWidth),
                       boxSize.y / nearWidth / static_cast<float>(mapHeight))};
    return true;
}

// Returns the distance of the nearest animal in view, or `fallbackDistance` if there is none.
static float DistanceToAnimal(const Camera& camera, const std::vector<Renderer*>& movingRenderers,
                              float fallbackDistance) {
    Sight sight;
    sight.SetClip(camera.Projection() * camera.View());
    float nearestDistance = 1e9f;
    for (const Renderer* renderer : movingRenderers)
        if (const Bounds bounds = renderer->WorldBounds(); renderer->Moves() && sight.Sees(bounds))
            nearestDistance =
                std::min(nearestDistance, glm::distance(bounds.Centre(), camera.transform->Position()));
    return nearestDistance < 1e9f ? nearestDistance : fallbackDistance;
}

bool ShadowMap::Draw(const Camera& camera, const Environment& environment, int mapSize,
                     uint64_t stillRenderersHash, const std::vector<Renderer*>& stillRenderers,
                     const std::vector<Renderer*>& movingRenderers, const Drawing& paintList) {
    Layout layout;
    // Uses the wide box while the view zooms. The narrow one would have to be drawn again in each frame.
    const float previousFieldOfView = std::exchange(lastFieldOfView_, camera.fieldOfView);
    const bool isZoomSteady = previousFieldOfView < 0 || previousFieldOfView == camera.fieldOfView;
    animalDistance_ = DistanceToAnimal(camera, movingRenderers, animalDistance_);
    const bool usesScopeBox =
        isZoomSteady && ComputeScopeBoxLayout(camera, environment, mapSize, animalDistance_, layout);
    if (!usesScopeBox) layout = WideBoxLayout(environment, mapSize);
    currentBox_ = usesScopeBox ? &scopeBox_ : &wideBox_;

    Sight sunSight;
    sunSight.SetClip(layout.toClip);
    sunSight.eye = environment.shadowCentre + environment.ToSun() * kMaxCasterDistance;
    sunSight.ofSun = true;
    auto isInBox = [&](const Renderer* renderer) { return sunSight.Sees(renderer->WorldBounds()); };
    if (std::ranges::none_of(stillRenderers, isInBox) && std::ranges::none_of(movingRenderers, isInBox))
        return false;

    currentBox_->stillMap.Resize(layout.width, layout.height);
    currentBox_->combinedMap.Resize(layout.width, layout.height);
    bool areMapsNew = !currentBox_->stillMap.Exists() || !currentBox_->combinedMap.Exists();

    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 4);
    glViewport(0, 0, layout.width, layout.height);
    auto drawRenderers = [&](const std::vector<Renderer*>& renderers, RenderTexture& target) {
        DrawList list(sunSight);
        for (Renderer* renderer : renderers)
            if (sunSight.Sees(renderer->WorldBounds())) renderer->Draw(list);
        glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer());
        // Keeps the outermost pixels free of shadows, because everything outside the box reads them.
        glEnable(GL_SCISSOR_TEST);
        glScissor(1, 1, layout.width - 2, layout.height - 2);
        paintList(list);
        glDisable(GL_SCISSOR_TEST);
    };

    if (areMapsNew || layout.toClip != currentBox_->layout.toClip ||
        stillRenderersHash != currentBox_->stillRenderersHash) {
        currentBox_->layout = layout;
        currentBox_->stillRenderersHash = stillRenderersHash;
        glBindFramebuffer(GL_FRAMEBUFFER, currentBox_->stillMap.Framebuffer());
        glDisable(GL_SCISSOR_TEST);
        glClear(GL_DEPTH_BUFFER_BIT);
        drawRenderers(stillRenderers, currentBox_->stillMap);
        currentBox_->movingAreas = {{0, 0, layout.width, layout.height}};
        if (areMapsNew) {
            currentBox_->combinedMap.Bind(0);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        }
    }
    for (const Area& area : currentBox_->movingAreas) CopyStillMap(area);
    currentBox_->movingAreas.clear();
    if (!movingRenderers.empty()) {
        drawRenderers(movingRenderers, currentBox_->combinedMap);
        for (Renderer* renderer : movingRenderers)
            if (Bounds bounds = renderer->WorldBounds(); sunSight.Sees(bounds))
                currentBox_->movingAreas.push_back(MapAreaOf(bounds));
    }
    glDisable(GL_POLYGON_OFFSET_FILL);

    worldToMap_ = glm::translate(Matrix4(1), Vector3(0.5f)) * glm::scale(Matrix4(1), Vector3(0.5f)) *
                  currentBox_->layout.toClip;
    return true;
}

} // namespace engine
