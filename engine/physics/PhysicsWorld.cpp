#include "engine/physics/PhysicsWorld.h"

#include <algorithm>

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/Bullet.h"

namespace engine {

struct PhysicsWorld::Tree {
    btDbvt places;
};

PhysicsWorld::PhysicsWorld(Runtime& runtime)
    : tree_(std::make_unique<Tree>()), bodies_(std::make_unique<Bodies>(*this)) {
    runtime.Each(Phase::Physics, [this] { bodies_->Step(Time::fixedStep); });
}
PhysicsWorld::~PhysicsWorld() = default;

PhysicsWorld& PhysicsWorld::Current() {
    return Runtime::Current().Part<PhysicsWorld>();
}

void PhysicsWorld::Join(Collider& collider) {
    collider.touched_ = true;
    colliders_.push_back(&collider);
    if (auto* mesh = dynamic_cast<MeshCollider*>(&collider)) meshes_.push_back(mesh);
    movements_ = Transform::Movements() - 1; // makes the next update check all colliders
    bodies_->Regroup();
}

void PhysicsWorld::Leave(Collider& collider) {
    std::erase(colliders_, &collider);
    std::erase(meshes_, &collider);
    if (collider.leaf_) tree_->places.remove(collider.leaf_);
    collider.leaf_ = nullptr;
    bodies_->Forget(collider);
}

void PhysicsWorld::UpdateColliders(uint32_t layers) {
    auto isAsked = [layers](const Collider* collider) { return collider->object->IsOnOneOf(layers); };
    for (MeshCollider* collider : meshes_)
        if (isAsked(collider) && collider->Outdated()) collider->touched_ = true;
    const bool moved = othersOutdated_ || movements_ != Transform::Movements();
    movements_ = Transform::Movements();
    othersOutdated_ = false;
    for (Collider* collider : colliders_) {
        if (!collider->touched_ && (!moved || collider->transform->Version() == collider->transformVersion_))
            continue;
        if (!isAsked(collider)) {
            othersOutdated_ = true;
            continue;
        }
        collider->transformVersion_ = collider->transform->Version();
        collider->UpdateBounds();
        if (collider->touched_) ++collider->shapeVersion_;
        collider->touched_ = false;
        btDbvtVolume volume = btDbvtVolume::FromMM(Bt(collider->min_), Bt(collider->max_));
        if (collider->leaf_)
            tree_->places.update(collider->leaf_, volume);
        else
            collider->leaf_ = tree_->places.insert(volume, collider);
    }
}

std::optional<RayHit> PhysicsWorld::Cast(Vector3 origin, Vector3 direction, float length, uint32_t layers,
                                         std::vector<RayHit>* all) {
    UpdateColliders(layers);
    const btDbvtNode* root = tree_->places.m_root;
    if (!root || direction == Vector3(0) || !(length > 0)) return {};
    // Ends the ray where the scene ends, because long rays lose precision.
    btVector3 far = root->volume.Center() - Bt(origin);
    length = std::min(length, far.length() + root->volume.Extents().length() + 1);

    struct Visitor : btDbvt::ICollide {
        Vector3 from, ray;
        uint32_t layers;
        std::vector<RayHit>* all;
        Collider* nearest = nullptr;
        Collider::Intersection best{2};

        RayHit Hit(Collider* collider, const Collider::Intersection& found) const {
            Vector3 normal = Normalized(found.normal * (1 / std::max(glm::length(found.normal), 1e-30f)));
            return {from + ray * found.fraction, normal, glm::length(ray) * found.fraction, collider};
        }
        void Process(const btDbvtNode* leaf) override {
            auto* collider = static_cast<Collider*>(leaf->data);
            Collider::Intersection found;
            if (!collider->object->IsOnOneOf(layers) || !collider->Intersect(from, ray, found)) return;
            if (all) all->push_back(Hit(collider, found));
            if (found.fraction < best.fraction) best = found, nearest = collider;
        }
    } visitor;
    visitor.from = origin;
    visitor.ray = direction * length;
    visitor.layers = layers;
    visitor.all = all;
    btDbvt::rayTest(root, Bt(origin), Bt(origin + visitor.ray), visitor);
    if (!visitor.nearest) return {};
    return visitor.Hit(visitor.nearest, visitor.best);
}

std::vector<Collider*> PhysicsWorld::Near(Vector3 min, Vector3 max) const {
    struct Visitor : btDbvt::ICollide {
        std::vector<Collider*> found;
        void Process(const btDbvtNode* leaf) override { found.push_back(static_cast<Collider*>(leaf->data)); }
    } visitor;
    tree_->places.collideTV(tree_->places.m_root, btDbvtVolume::FromMM(Bt(min), Bt(max)), visitor);
    return std::move(visitor.found);
}

} // namespace engine
