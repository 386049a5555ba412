#include "engine/physics/PhysicsWorld.h"

#include <algorithm>

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/Bullet.h"

namespace engine {

struct PhysicsWorld::Tree {
    btDbvt boundsTree;
};

PhysicsWorld::PhysicsWorld(Runtime& runtime)
    : colliderTree_(std::make_unique<Tree>()), bodies_(std::make_unique<Bodies>(*this)) {
    runtime.Each(Phase::Physics, [this] { bodies_->Step(Time::fixedStep); });
}
PhysicsWorld::~PhysicsWorld() = default;

PhysicsWorld& PhysicsWorld::Current() {
    return Runtime::Current().Part<PhysicsWorld>();
}

void PhysicsWorld::Join(Collider& collider) {
    collider.hasChanged_ = true;
    colliders_.push_back(&collider);
    if (auto* meshCollider = dynamic_cast<MeshCollider*>(&collider)) meshColliders_.push_back(meshCollider);
    lastMovementCount_ = Transform::Movements() - 1; // makes the next update check all colliders
    bodies_->Regroup();
}

void PhysicsWorld::Leave(Collider& collider) {
    std::erase(colliders_, &collider);
    std::erase(meshColliders_, &collider);
    if (collider.treeLeaf_) colliderTree_->boundsTree.remove(collider.treeLeaf_);
    collider.treeLeaf_ = nullptr;
    bodies_->Forget(collider);
}

void PhysicsWorld::UpdateColliders(uint32_t layers) {
    auto isOnLayers = [layers](const Collider* collider) { return collider->object->IsOnOneOf(layers); };
    for (MeshCollider* collider : meshColliders_)
        if (isOnLayers(collider) && collider->IsOutdated()) collider->hasChanged_ = true;
    const bool mayAnyHaveMoved = hasSkippedChanges_ || lastMovementCount_ != Transform::Movements();
    lastMovementCount_ = Transform::Movements();
    hasSkippedChanges_ = false;
    for (Collider* collider : colliders_) {
        if (!collider->hasChanged_ &&
            (!mayAnyHaveMoved || collider->transform->Version() == collider->transformVersion_))
            continue;
        if (!isOnLayers(collider)) {
            hasSkippedChanges_ = true;
            continue;
        }
        collider->transformVersion_ = collider->transform->Version();
        collider->UpdateBounds();
        if (collider->hasChanged_) ++collider->shapeVersion_;
        collider->hasChanged_ = false;
        btDbvtVolume bounds = btDbvtVolume::FromMM(Bt(collider->worldMin_), Bt(collider->worldMax_));
        if (collider->treeLeaf_)
            colliderTree_->boundsTree.update(collider->treeLeaf_, bounds);
        else
            collider->treeLeaf_ = colliderTree_->boundsTree.insert(bounds, collider);
    }
}

std::optional<RayHit> PhysicsWorld::Cast(Vector3 origin, Vector3 direction, float length, uint32_t layers,
                                         std::vector<RayHit>* allHits) {
    UpdateColliders(layers);
    const btDbvtNode* root = colliderTree_->boundsTree.m_root;
    if (!root || direction == Vector3(0) || !(length > 0)) return {};
    // Ends the ray where the scene ends, because long rays lose precision.
    btVector3 toSceneCentre = root->volume.Center() - Bt(origin);
    length = std::min(length, toSceneCentre.length() + root->volume.Extents().length() + 1);

    struct Visitor : btDbvt::ICollide {
        Vector3 from, ray;
        uint32_t layers;
        std::vector<RayHit>* allHits;
        Collider* nearestCollider = nullptr;
        Collider::Intersection nearestIntersection{2};

        RayHit MakeHit(Collider* collider, const Collider::Intersection& intersection) const {
            Vector3 normal =
                Normalized(intersection.normal * (1 / std::max(glm::length(intersection.normal), 1e-30f)));
            return {from + ray * intersection.fraction, normal, glm::length(ray) * intersection.fraction,
                    collider};
        }
        void Process(const btDbvtNode* leaf) override {
            auto* collider = static_cast<Collider*>(leaf->data);
            Collider::Intersection intersection;
            if (!collider->object->IsOnOneOf(layers) || !collider->Intersect(from, ray, intersection)) return;
            if (allHits) allHits->push_back(MakeHit(collider, intersection));
            if (intersection.fraction < nearestIntersection.fraction)
                nearestIntersection = intersection, nearestCollider = collider;
        }
    } visitor;
    visitor.from = origin;
    visitor.ray = direction * length;
    visitor.layers = layers;
    visitor.allHits = allHits;
    btDbvt::rayTest(root, Bt(origin), Bt(origin + visitor.ray), visitor);
    if (!visitor.nearestCollider) return {};
    return visitor.MakeHit(visitor.nearestCollider, visitor.nearestIntersection);
}

std::vector<Collider*> PhysicsWorld::CollidersInBox(Vector3 min, Vector3 max) const {
    struct Visitor : btDbvt::ICollide {
        std::vector<Collider*> colliders;
        void Process(const btDbvtNode* leaf) override {
            colliders.push_back(static_cast<Collider*>(leaf->data));
        }
    } visitor;
    colliderTree_->boundsTree.collideTV(colliderTree_->boundsTree.m_root,
                                        btDbvtVolume::FromMM(Bt(min), Bt(max)), visitor);
    return std::move(visitor.colliders);
}

} // namespace engine
