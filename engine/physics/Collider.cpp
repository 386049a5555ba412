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

float Largest(Vector3 scale) {
    return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
}

// Calculates the axis-aligned bounds of a transformed box.
void TransformBounds(const Matrix4& placement, Vector3 low, Vector3 high, Vector3& min, Vector3& max) {
    Vector3 middle = Vector3(placement * Vector4((low + high) * 0.5f, 1)), half = (high - low) * 0.5f,
            reach(0);
    for (int axis = 0; axis < 3; ++axis) reach += glm::abs(Vector3(placement[axis])) * half[axis];
    min = middle - reach;
    max = middle + reach;
}

Vector3 ToWorld(const Matrix4& toLocal, Vector3 normal) {
    return glm::transpose(glm::mat3(toLocal)) * normal;
}

// Returns whether a ray hits a sphere. Calculates with the ray's distance from the centre. The usual
// quadratic formula isn't precise enough for a heart of 5 cm that is 500 m away.
bool IntersectSphere(Vector3 from, Vector3 ray, Vector3 centre, float radius, float& fraction) {
    Vector3 toCentre = centre - from;
    float squaredLength = glm::dot(ray, ray), nearest = glm::dot(toCentre, ray) / squaredLength;
    Vector3 offset = toCentre - ray * nearest;
    float squaredDepth = radius * radius - glm::dot(offset, offset);
    if (!(squaredDepth >= 0)) return false;
    fraction = nearest - std::sqrt(squaredDepth / squaredLength);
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
    const Matrix4& placement = transform->LocalToWorld();
    toLocal_ = transform->WorldToLocal();
    TransformBounds(placement, center - size * 0.5f, center + size * 0.5f, min_, max_);
}

bool BoxCollider::Intersect(Vector3 worldFrom, Vector3 worldRay, Intersection& found) const {
    Vector3 from = Vector3(toLocal_ * Vector4(worldFrom, 1)) - center, ray = glm::mat3(toLocal_) * worldRay;
    Vector3 half = glm::abs(size) * 0.5f;
    float enter = -1, leave = 2;
    int side = -1;
    for (int axis = 0; axis < 3; ++axis) {
        if (ray[axis] == 0) {
            if (std::abs(from[axis]) > half[axis]) return false;
            continue;
        }
        float entry = -std::copysign(half[axis], ray[axis]);
        float in = (entry - from[axis]) / ray[axis], out = (-entry - from[axis]) / ray[axis];
        if (in > enter) enter = in, side = axis;
        leave = std::min(leave, out);
    }
    if (side < 0 || !(enter >= 0 && enter <= 1 && enter <= leave)) return false;
    Vector3 normal(0);
    normal[side] = -std::copysign(1.0f, ray[side]);
    found = {enter, ToWorld(toLocal_, normal)};
    return true;
}

std::shared_ptr<btCollisionShape> BoxCollider::MakeShape(bool, Vector3& middle) const {
    middle = center;
    return std::make_shared<btBoxShape>(Bt(glm::abs(size * transform->LossyScale()) * 0.5f));
}

// ---- Sphere ----

void SphereCollider::UpdateBounds() {
    middle_ = transform->TransformPoint(center);
    scaledRadius_ = radius * Largest(transform->LossyScale());
    min_ = middle_ - Vector3(scaledRadius_);
    max_ = middle_ + Vector3(scaledRadius_);
}

bool SphereCollider::Intersect(Vector3 from, Vector3 ray, Intersection& found) const {
    if (!IntersectSphere(from, ray, middle_, scaledRadius_, found.fraction)) return false;
    found.normal = from + ray * found.fraction - middle_;
    return true;
}

std::shared_ptr<btCollisionShape> SphereCollider::MakeShape(bool, Vector3& middle) const {
    middle = center;
    return std::make_shared<btSphereShape>(radius * Largest(transform->LossyScale()));
}

// ---- Capsule ----

void CapsuleCollider::UpdateBounds() {
    Vector3 scale = glm::abs(transform->LossyScale()), halfSpine(0);
    int lengthwise = std::clamp(axis, 0, 2);
    scaledRadius_ = radius * std::max(scale[(lengthwise + 1) % 3], scale[(lengthwise + 2) % 3]);
    halfSpine[lengthwise] = std::max(height * scale[lengthwise] * 0.5f - scaledRadius_, 0.0f);
    halfSpine = transform->Rotation() * halfSpine;
    Vector3 middle = transform->TransformPoint(center);
    low_ = middle - halfSpine;
    high_ = middle + halfSpine;
    min_ = glm::min(low_, high_) - Vector3(scaledRadius_);
    max_ = glm::max(low_, high_) + Vector3(scaledRadius_);
}

bool CapsuleCollider::Intersect(Vector3 from, Vector3 ray, Intersection& found) const {
    Vector3 spine = high_ - low_;
    float length = glm::dot(spine, spine);
    auto nearest = [&](Vector3 point) {
        return low_ + spine * (length > 0 ? Clamp01(glm::dot(point - low_, spine) / length) : 0);
    };
    Vector3 inside = from - nearest(from);
    if (glm::dot(inside, inside) < scaledRadius_ * scaledRadius_) return false;

    float best = 2, fraction;
    if (IntersectSphere(from, ray, low_, scaledRadius_, fraction)) best = fraction;
    if (IntersectSphere(from, ray, high_, scaledRadius_, fraction)) best = std::min(best, fraction);
    if (length > 0) { // the cylinder between the ends: a circle when seen along the spine
        Vector3 to = low_ - from;
        Vector3 flatRay = ray - spine * (glm::dot(ray, spine) / length);
        Vector3 flatTo = to - spine * (glm::dot(to, spine) / length);
        if (IntersectSphere(Vector3(0), flatRay, flatTo, scaledRadius_, fraction)) {
            float at = glm::dot(from + ray * fraction - low_, spine);
            if (at >= 0 && at <= length) best = std::min(best, fraction);
        }
    }
    if (best > 1) return false;
    Vector3 point = from + ray * best;
    found = {best, point - nearest(point)};
    return true;
}

std::shared_ptr<btCollisionShape> CapsuleCollider::MakeShape(bool, Vector3& middle) const {
    middle = center;
    Vector3 scale = glm::abs(transform->LossyScale());
    int lengthwise = std::clamp(axis, 0, 2);
    float scaledRadius = radius * std::max(scale[(lengthwise + 1) % 3], scale[(lengthwise + 2) % 3]);
    float spine = std::max(height * scale[lengthwise] - 2 * scaledRadius, 0.0f);
    if (lengthwise == 0) return std::make_shared<btCapsuleShapeX>(scaledRadius, spine);
    if (lengthwise == 2) return std::make_shared<btCapsuleShapeZ>(scaledRadius, spine);
    return std::make_shared<btCapsuleShape>(scaledRadius, spine);
}

// ---- Mesh ----

bool MeshCollider::Outdated() const {
    if (!mesh) return false;
    return !tree_ || tree_->Source() != mesh || meshVersion_ != mesh->version;
}

void MeshCollider::UpdateBounds() {
    if (mesh && (!tree_ || tree_->Source() != mesh)) tree_ = MeshTree::Of(mesh);
    if (mesh && tree_->Outdated()) tree_->Update();
    if (mesh) meshVersion_ = mesh->version;
    toLocal_ = transform->WorldToLocal();
    if (mesh)
        TransformBounds(transform->LocalToWorld(), tree_->Min(), tree_->Max(), min_, max_);
    else
        min_ = max_ = transform->Position();
}

bool MeshCollider::Intersect(Vector3 from, Vector3 ray, Intersection& found) const {
    if (!mesh || !tree_) return false;
    Vector3 start = Vector3(toLocal_ * Vector4(from, 1));
    MeshTree::Hit hit;
    if (!tree_->Ray(start, start + glm::mat3(toLocal_) * ray, hit)) return false;
    found = {hit.fraction, ToWorld(toLocal_, hit.normal)};
    return true;
}

std::shared_ptr<btCollisionShape> MeshCollider::MakeShape(bool moves, Vector3& middle) const {
    if (!mesh || !tree_ || tree_->Empty()) return nullptr;
    Vector3 scale = transform->LossyScale();
    if (moves) { // moving shapes must be convex, so use the bounding box
        middle = (tree_->Min() + tree_->Max()) * 0.5f;
        return std::make_shared<btBoxShape>(Bt(glm::abs((tree_->Max() - tree_->Min()) * scale) * 0.5f));
    }
    middle = Vector3(0);
    auto shape = std::static_pointer_cast<btBvhTriangleMeshShape>(tree_->Shape());
    auto* scaled = new btScaledBvhTriangleMeshShape(shape.get(), Bt(scale));
    return {scaled, [shape](btCollisionShape* pointer) { delete pointer; }};
}

} // namespace engine
