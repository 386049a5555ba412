#include "engine/render/Camera.h"

#include <algorithm>
#include <cmath>

#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Display.h"
#include "engine/render/Painter.h"
#include "engine/services/Screen.h"

namespace engine {

REGISTER_COMPONENT(Camera)

void Camera::OnEnabled() {
    Painter::Current().Add(this);
}
void Camera::OnDisabled() {
    Painter::Current().Remove(this);
}

Ref<Camera> Camera::Main() {
    Camera* screenCamera = nullptr;
    for (Camera* camera : Painter::Current().Cameras()) {
        if (camera->object->tag == "MainCamera") return camera;
        if (!camera->target && !screenCamera) screenCamera = camera;
    }
    return screenCamera;
}

Vector2 Camera::Size() const {
    Vector2 targetSize(Screen::Width(), Screen::Height()); // used while no display is open
    if (target)
        targetSize = target->Size();
    else if (Display* display = Display::Current())
        targetSize = {display->Width(), display->Height()};
    return targetSize * Vector2(viewport.z, viewport.w);
}

float Camera::Aspect() const {
    Vector2 size = Size();
    return size.y > 0 ? size.x / size.y : 1;
}

Matrix4 Camera::View() const {
    Vector3 position = transform->Position();
    return glm::lookAtLH(position, position + transform->Forward(), transform->Up());
}

Matrix4 Camera::Projection() const {
    if (!orthographic)
        return glm::perspectiveLH(glm::radians(std::clamp(fieldOfView, 0.01f, 179.0f)), Aspect(), nearPlane,
                                  farPlane);
    float halfHeight = orthographicSize, halfWidth = halfHeight * Aspect();
    return glm::orthoLH(-halfWidth, halfWidth, -halfHeight, halfHeight, nearPlane, farPlane);
}

namespace {
Vector2 ViewportOrigin(const Camera& camera) {
    Vector2 size = camera.Size();
    return {size.x / std::max(camera.viewport.z, 1e-6f) * camera.viewport.x,
            size.y / std::max(camera.viewport.w, 1e-6f) * camera.viewport.y};
}
} // namespace

Vector3 Camera::ScreenToWorld(Vector3 point) const {
    Vector2 clipPoint = (Vector2(point) - ViewportOrigin(*this)) / Size() * 2.0f - 1.0f;
    float halfHeight = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * point.z;
    return transform->Position() + transform->Rotation() * Vector3(clipPoint.x * halfHeight * Aspect(),
                                                                   clipPoint.y * halfHeight, point.z);
}

Ray Camera::ScreenRay(Vector2 point) const {
    Vector3 start = ScreenToWorld({point, nearPlane});
    Vector3 direction = orthographic ? transform->Forward() : start - transform->Position();
    return {start, glm::normalize(direction)};
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
    Vector3 localPoint = glm::inverse(transform->Rotation()) * (point - transform->Position());
    float halfHeight =
        orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * localPoint.z;
    if (std::abs(halfHeight) < 1e-6f) halfHeight = 1e-6f;
    Vector2 clipPoint(localPoint.x / (halfHeight * Aspect()), localPoint.y / halfHeight);
    return {ViewportOrigin(*this) + (clipPoint * 0.5f + 0.5f) * Size(), localPoint.z};
}

void Camera::Render() {
    Painter::Current().DrawAlone(*this);
}

} // namespace engine
