#include "engine/physics/Collider.h"

#include <algorithm>
#include <cmath>

#include <btBulletCollisionCommon.h>

#include "engine/physics/Bullet.h"
#include "engine/physics/MeshTree.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER_COMPONENT(BoxCollider)
REGISTER_COMPONENT(SphereCollider)
REGISTER_COMPONENT(CapsuleCollider)
REGISTER_COMPONENT(MeshCollider)

namespace {

float LargestScale(Vector3 scale) {
    return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
}

// Calculates the axis-aligned bounds of a transformed box.
void TransformBounds(const Matrix4& localToWorld, Vector3 localMin, Vector3 localMax, Vector3& worldMin,
                     Vector3& worldMax) {
    Vector3 worldCentre = Vector3(localToWorld * Vector4((localMin + localMax) * 0.5f, 1)),
            localHalfSize = (localMax - localMin) * 0.5f, worldHalfSize(0);
    for (int axis = 0; axis < 3; ++axis)
        worldHalfSize += glm::abs(Vector3(localToWorld[axis])) * localHalfSize[axis];
    worldMin = worldCentre - worldHalfSize;
    worldMax = worldCentre + worldHalfSize;
}

Vector3 NormalToWorld(const Matrix4& worldToLocal, Vector3 normal) {
    return glm::transpose(glm::mat3(worldToLocal)) * normal;
}

// Returns whether a ray hits a sphere. Calculates with the ray's distance from the centre. The usual
// quadratic formula isn't precise enough for a heart of 5 cm that is 500 m away.
bool IntersectSphere(Vector3 from, Vector3 ray, Vector3 centre, float radius, float& fraction) {
    Vector3 toCentre = centre - from;
    float squaredRayLength = glm::dot(ray, ray), nearestFraction = glm::dot(toCentre, ray) / squaredRayLength;
    Vector3 rayToCentre = toCentre - ray * nearestFraction;
    float squaredHalfChord = radius * radius - glm::dot(rayToCentre, rayToCentre);
    if (!(squaredHalfChord >= 0)) return false;
    fraction = nearestFraction - std::sqrt(squaredHalfChord / squaredRayLength);
    return fraction >= 0 && fraction <= 1;
}
} // namespace

void Collider::OnEnabled() {
    PhysicsWorld::Current().Join(*this);
}
void Collider::OnDisabled() {
    PhysicsWorld::Current().Leave(*this);
}

// ---- Box ----

void BoxCollider::UpdateBounds() {
    const Matrix4& localToWorld = transform->LocalToWorld();
    worldToLocal_ = transform->WorldToLocal();
    TransformBounds(localToWorld, center - size * 0.5f, center + size * 0.5f, worldMin_, worldMax_);
}

bool BoxCollider::Intersect(Vector3 worldFrom, Vector3 worldRay, Intersection& intersection) const {
    Vector3 from = Vector3(worldToLocal_ * Vector4(worldFrom, 1)) - center,
            ray = glm::mat3(worldToLocal_) * worldRay;
    Vector3 halfSize = glm::abs(size) * 0.5f;
    float enterFraction = -1, leaveFraction = 2;
    int hitAxis = -1;
    for (int axis = 0; axis < 3; ++axis) {
        if (ray[axis] == 0) {
            if (std::abs(from[axis]) > halfSize[axis]) return false;
            continue;
        }
        float nearFace = -std::copysign(halfSize[axis], ray[axis]);
        float axisEnter = (nearFace - from[axis]) / ray[axis],
              axisLeave = (-nearFace - from[axis]) / ray[axis];
        if (axisEnter > enterFraction) enterFraction = axisEnter, hitAxis = axis;
        leaveFraction = std::min(leaveFraction, axisLeave);
    }
    if (hitAxis < 0 || !(enterFraction >= 0 && enterFraction <= 1 && enterFraction <= leaveFraction))
        return false;
    Vector3 normal(0);
    normal[hitAxis] = -std::copysign(1.0f, ray[hitAxis]);
    intersection = {enterFraction, NormalToWorld(worldToLocal_, normal)};
    return true;
}

std::shared_ptr<btCollisionShape> BoxCollider::MakeShape(bool, Vector3& shapeCentre) const {
    shapeCentre = center;
    return std::make_shared<btBoxShape>(Bt(glm::abs(size * transform->LossyScale()) * 0.5f));
}

// ---- Sphere ----

void SphereCollider::UpdateBounds() {
    worldCentre_ = transform->TransformPoint(center);
    scaledRadius_ = radius * LargestScale(transform->LossyScale());
    worldMin_ = worldCentre_ - Vector3(scaledRadius_);
    worldMax_ = worldCentre_ + Vector3(scaledRadius_);
}

bool SphereCollider::Intersect(Vector3 from, Vector3 ray, Intersection& intersection) const {
    if (!IntersectSphere(from, ray, worldCentre_, scaledRadius_, intersection.fraction)) return false;
    intersection.normal = from + ray * intersection.fraction - worldCentre_;
    return true;
}

std::shared_ptr<btCollisionShape> SphereCollider::MakeShape(bool, Vector3& shapeCentre) const {
    shapeCentre = center;
    return std::make_shared<btSphereShape>(radius * LargestScale(transform->LossyScale()));
}

// ---- Capsule ----

void CapsuleCollider::UpdateBounds() {
    Vector3 scale = glm::abs(transform->LossyScale()), halfSpine(0);
    int spineAxis = std::clamp(axis, 0, 2);
    scaledRadius_ = radius * std::max(scale[(spineAxis + 1) % 3], scale[(spineAxis + 2) % 3]);
    halfSpine[spineAxis] = std::max(height * scale[spineAxis] * 0.5f - scaledRadius_, 0.0f);
    halfSpine = transform->Rotation() * halfSpine;
    Vector3 worldCentre = transform->TransformPoint(center);
    lowerEnd_ = worldCentre - halfSpine;
    upperEnd_ = worldCentre + halfSpine;
    worldMin_ = glm::min(lowerEnd_, upperEnd_) - Vector3(scaledRadius_);
    worldMax_ = glm::max(lowerEnd_, upperEnd_) + Vector3(scaledRadius_);
}

bool CapsuleCollider::Intersect(Vector3 from, Vector3 ray, Intersection& intersection) const {
    Vector3 spine = upperEnd_ - lowerEnd_;
    float squaredSpineLength = glm::dot(spine, spine);
    auto nearestSpinePoint = [&](Vector3 point) {
        return lowerEnd_ + spine * (squaredSpineLength > 0
                                        ? Clamp01(glm::dot(point - lowerEnd_, spine) / squaredSpineLength)
                                        : 0);
    };
    Vector3 offsetFromSpine = from - nearestSpinePoint(from);
    if (glm::dot(offsetFromSpine, offsetFromSpine) < scaledRadius_ * scaledRadius_) return false;

    float nearestFraction = 2, fraction;
    if (IntersectSphere(from, ray, lowerEnd_, scaledRadius_, fraction)) nearestFraction = fraction;
    if (IntersectSphere(from, ray, upperEnd_, scaledRadius_, fraction))
        nearestFraction = std::min(nearestFraction, fraction);
    if (squaredSpineLength > 0) { // the cylinder between the ends: a circle when seen along the spine
        Vector3 toLowerEnd = lowerEnd_ - from;
        Vector3 flatRay = ray - spine * (glm::dot(ray, spine) / squaredSpineLength);
        Vector3 flatEndOffset = toLowerEnd - spine * (glm::dot(toLowerEnd, spine) / squaredSpineLength);
        if (IntersectSphere(Vector3(0), flatRay, flatEndOffset, scaledRadius_, fraction)) {
            float spinePosition = glm::dot(from + ray * fraction - lowerEnd_, spine);
            if (spinePosition >= 0 && spinePosition <= squaredSpineLength)
                nearestFraction = std::min(nearestFraction, fraction);
        }
    }
    if (nearestFraction > 1) return false;
    Vector3 point = from + ray * nearestFraction;
    intersection = {nearestFraction, point - nearestSpinePoint(point)};
    return true;
}

std::shared_ptr<btCollisionShape> CapsuleCollider::MakeShape(bool, Vector3& shapeCentre) const {
    shapeCentre = center;
    Vector3 scale = glm::abs(transform->LossyScale());
    int spineAxis = std::clamp(axis, 0, 2);
    float scaledRadius = radius * std::max(scale[(spineAxis + 1) % 3], scale[(spineAxis + 2) % 3]);
    float spineLength = std::max(height * scale[spineAxis] - 2 * scaledRadius, 0.0f);
    if (spineAxis == 0) return std::make_shared<btCapsuleShapeX>(scaledRadius, spineLength);
    if (spineAxis == 2) return std::make_shared<btCapsuleShapeZ>(scaledRadius, spineLength);
    return std::make_shared<btCapsuleShape>(scaledRadius, spineLength);
}

// ---- Mesh ----

bool MeshCollider::IsOutdated() const {
    if (!mesh) return false;
    return !meshTree_ || meshTree_->Source() != mesh || meshVersion_ != mesh->version;
}

void MeshCollider::UpdateBounds() {
    if (mesh && (!meshTree_ || meshTree_->Source() != mesh)) meshTree_ = MeshTree::Of(mesh);
    if (mesh && meshTree_->IsOutdated()) meshTree_->Update();
    if (mesh) meshVersion_ = mesh->version;
    worldToLocal_ = transform->WorldToLocal();
    if (mesh)
        TransformBounds(transform->LocalToWorld(), meshTree_->Min(), meshTree_->Max(), worldMin_, worldMax_);
    else
        worldMin_ = worldMax_ = transform->Position();
}

bool MeshCollider::Intersect(Vector3 from, Vector3 ray, Intersection& intersection) const {
    if (!mesh || !meshTree_) return false;
    Vector3 localFrom = Vector3(worldToLocal_ * Vector4(from, 1));
    MeshTree::Hit hit;
    if (!meshTree_->Ray(localFrom, localFrom + glm::mat3(worldToLocal_) * ray, hit)) return false;
    intersection = {hit.fraction, NormalToWorld(worldToLocal_, hit.normal)};
    return true;
}

std::shared_ptr<btCollisionShape> MeshCollider::MakeShape(bool mustBeConvex, Vector3& shapeCentre) const {
    if (!mesh || !meshTree_ || meshTree_->Empty()) return nullptr;
    Vector3 scale = transform->LossyScale();
    if (mustBeConvex) { // moving shapes must be convex, so use the bounding box
        shapeCentre = (meshTree_->Min() + meshTree_->Max()) * 0.5f;
        return std::make_shared<btBoxShape>(
            Bt(glm::abs((meshTree_->Max() - meshTree_->Min()) * scale) * 0.5f));
    }
    shapeCentre = Vector3(0);
    auto shape = std::static_pointer_cast<btBvhTriangleMeshShape>(meshTree_->Shape());
    auto* scaledShape = new btScaledBvhTriangleMeshShape(shape.get(), Bt(scale));
    return {scaledShape, [shape](btCollisionShape* pointer) { delete pointer; }};
}

} // namespace engine
