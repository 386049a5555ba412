#include "engine/render/Sight.h"

#include <glm/gtc/matrix_access.hpp>

namespace engine {

void Bounds::Add(Vector3 point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
}

void Bounds::Add(const Bounds& other) {
    min = glm::min(min, other.min);
    max = glm::max(max, other.max);
}

Bounds Bounds::Under(const Matrix4& placement) const {
    Vector3 centre = Vector3(placement * Vector4(Centre(), 1)), halfSize = Size() * 0.5f, newHalfSize(0);
    for (int axis = 0; axis < 3; ++axis) newHalfSize += glm::abs(Vector3(placement[axis])) * halfSize[axis];
    return {centre - newHalfSize, centre + newHalfSize};
}

void Sight::SetClip(const Matrix4& worldToClip) {
    toClip = worldToClip;
    for (int i = 0; i < 3; ++i) {
        clipPlanes_[i * 2] = glm::row(toClip, 3) + glm::row(toClip, i);
        clipPlanes_[i * 2 + 1] = glm::row(toClip, 3) - glm::row(toClip, i);
    }
    for (Vector4& plane : clipPlanes_) plane /= glm::length(Vector3(plane));
}

bool Sight::Sees(const Bounds& bounds) const {
    Vector3 centre = bounds.Centre(), halfSize = bounds.Size() * 0.5f;
    for (const Vector4& plane : clipPlanes_)
        if (glm::dot(Vector3(plane), centre) + plane.w < -glm::dot(glm::abs(Vector3(plane)), halfSize))
            return false;
    return true;
}

bool Sight::Sees(Vector3 centre, float radius) const {
    for (const Vector4& plane : clipPlanes_)
        if (glm::dot(Vector3(plane), centre) + plane.w < -radius) return false;
    return true;
}

} // namespace engine
