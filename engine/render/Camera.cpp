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
    Camera* found = nullptr;
    for (Camera* camera : Painter::Current().Cameras()) {
        if (camera->object->tag == "MainCamera") return camera;
        if (!camera->target && !found) found = camera;
    }
    return found;
}

Vector2 Camera::Size() const {
    Vector2 whole(Screen::Width(), Screen::Height()); // used while no display is open
    if (target)
        whole = target->Size();
    else if (Display* display = Display::Current())
        whole = {display->Width(), display->Height()};
    return whole * Vector2(viewport.z, viewport.w);
}

float Camera::Aspect() const {
    Vector2 size = Size();
    return size.y > 0 ? size.x / size.y : 1;
}

Matrix4 Camera::View() const {
    Vector3 eye = transform->Position();
    return glm::lookAtLH(eye, eye + transform->Forward(), transform->Up());
}

Matrix4 Camera::Projection() const {
    if (!orthographic)
        return glm::perspectiveLH(glm::radians(std::clamp(fieldOfView, 0.01f, 179.0f)), Aspect(), nearPlane,
                                  farPlane);
    float up = orthographicSize, right = up * Aspect();
    return glm::orthoLH(-right, right, -up, up, nearPlane, farPlane);
}

namespace {
Vector2 Origin(const Camera& camera) {
    Vector2 size = camera.Size();
    return {size.x / std::max(camera.viewport.z, 1e-6f) * camera.viewport.x,
            size.y / std::max(camera.viewport.w, 1e-6f) * camera.viewport.y};
}
} // namespace

Vector3 Camera::ScreenToWorld(Vector3 point) const {
    Vector2 clip = (Vector2(point) - Origin(*this)) / Size() * 2.0f - 1.0f;
    float up = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * point.z;
    return transform->Position() +
           transform->Rotation() * Vector3(clip.x * up * Aspect(), clip.y * up, point.z);
}

Ray Camera::ScreenRay(Vector2 point) const {
    Vector3 start = ScreenToWorld({point, nearPlane});
    Vector3 direction = orthographic ? transform->Forward() : start - transform->Position();
    return {start, glm::normalize(direction)};
}

Vector3 Camera::WorldToScreen(Vector3 world) const {
    Vector3 local = glm::inverse(transform->Rotation()) * (world - transform->Position());
    float up = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * local.z;
    if (std::abs(up) < 1e-6f) up = 1e-6f;
    Vector2 clip(local.x / (up * Aspect()), local.y / up);
    return {Origin(*this) + (clip * 0.5f + 0.5f) * Size(), local.z};
}

void Camera::Render() {
    Painter::Current().DrawAlone(*this);
}

} // namespace engine
