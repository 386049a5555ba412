#include "engine/physics/Bodies.h"

#include <algorithm>

#include <btBulletDynamicsCommon.h>

#include "engine/base/Guard.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Joint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Puppet.h"
#include "engine/physics/Rigidbody.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// A collider's data for the physics library.
struct ColliderSolid {
    std::shared_ptr<btCollisionShape> shape;
    btCollisionObject object;
    Vector3 middle{0}, scale{0};
    uint32_t shapeVersion = 0;
    Rigidbody* owner = nullptr; // the body that moves it; null if it stands still or follows its transform
    bool inWorld = false;
};

// A rigid body's data for the physics library.
struct RigidbodyState {
    btCompoundShape compound;
    std::vector<std::shared_ptr<btCollisionShape>> shapes; // in `compound`; one for each of `colliders`
    std::vector<Collider*> colliders;
    std::unique_ptr<btRigidBody> body;
    uint32_t place = 0; // the transform's version when it last matched `body`
    float mass = 0;
    bool kinematic = false;
    // The centre of mass, relative to the object: the middle of the colliders for a limb of a ragdoll
    // (`Puppet`), the object's own position for all other bodies.
    Vector3 middle{0};
};

// The constraint between two bodies. Exists only while both bodies do.
struct JointTie {
    std::unique_ptr<btTypedConstraint> constraint;
    const Rigidbody *body = nullptr, *above = nullptr;
};

namespace {
constexpr float kRadian = 57.29577951308232f;

Vector3 From(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
btTransform PlaceOf(const Transform& transform, Vector3 middle = Vector3(0)) {
    return btTransform(Bt(transform.Rotation()), Bt(transform.TransformPoint(middle)));
}
btTransform PlaceOf(const Rigidbody& body, const RigidbodyState& state) {
    const Quaternion turned = body.transform->Rotation();
    return btTransform(Bt(turned), Bt(body.transform->Position() + turned * state.middle));
}
// The collision group of ragdolls' limbs. They don't collide with each other, so that they can lie across
// each other.
constexpr int kLimb = 1 << 8;

template <class F>
void Notify(Collider& collider, const char* what, F&& call) {
    std::vector<Ref<Component>> hearers = collider.object->All<Component>();
    if (auto body = collider.object->NearestAbove<Rigidbody>(); body && body->object != collider.object)
        for (const Ref<Component>& more : body->object->All<Component>()) hearers.push_back(more);
    for (const Ref<Component>& hearer : hearers)
        if (hearer) Guarded(what, hearer.Get(), [&] { call(*hearer); });
}

template <class Pairs>
bool Has(const Pairs& pairs, const typename Pairs::value_type& pair) {
    return std::ranges::find(pairs, pair) != pairs.end();
}
} // namespace

struct Bodies::Simulation {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
};

Bodies::Bodies(PhysicsWorld& world) : world_(world) {}
Bodies::~Bodies() = default;

void Bodies::Join(Rigidbody& body) {
    if (!simulation_) simulation_ = std::make_unique<Simulation>();
    bodies_.push_back(&body);
    body.state_ = std::make_shared<RigidbodyState>();
    regroup_ = true;
}

void Bodies::Leave(Rigidbody& body) {
    std::erase(bodies_, &body);
    Detach(body);
    if (body.state_ && body.state_->body) simulation_->world.removeRigidBody(body.state_->body.get());
    body.state_ = nullptr;
    for (Collider* collider : world_.Colliders())
        if (collider->solid_ && collider->solid_->owner == &body) collider->solid_->owner = nullptr;
    regroup_ = true;
}

void Bodies::Forget(Collider& collider) {
    if (!collider.solid_) return;
    if (collider.solid_->inWorld) simulation_->world.removeCollisionObject(&collider.solid_->object);
    if (Rigidbody* owner = collider.solid_->owner; owner && owner->state_) owner->state_->colliders.clear();
    collider.solid_ = nullptr;
    regroup_ = true;
}

void Bodies::FindOwners() {
    for (Collider* collider : world_.Colliders()) {
        if (!collider->solid_) collider->solid_ = std::make_shared<ColliderSolid>();
        Ref<Rigidbody> owner = collider->object->NearestAbove<Rigidbody>();
        collider->solid_->owner = owner && owner->state_ ? owner.Get() : nullptr;
    }
    for (Rigidbody* body : bodies_) body->state_->colliders.clear(); // makes `PrepareBody` build them again
    std::ranges::stable_sort(bodies_, {}, [](const Rigidbody* body) {
        int above = 0;
        for (const SceneObject* at = body->object->Parent(); at; at = at->Parent())
            above += bool(at->Get<Rigidbody>());
        return above;
    });
    regroup_ = false;
}

// Updates the collider's own collision object, which is used for static colliders and for triggers.
void Bodies::PrepareCollider(Collider& collider) {
    ColliderSolid& solid = *collider.solid_;
    Vector3 scale = collider.transform->LossyScale();
    if (solid.shapeVersion != collider.shapeVersion_ || glm::length(solid.scale - scale) > 1e-4f) {
        solid.shapeVersion = collider.shapeVersion_;
        solid.scale = scale;
        if (solid.inWorld) simulation_->world.removeCollisionObject(&solid.object);
        solid.inWorld = false;
        solid.shape = collider.MakeShape(false, solid.middle);
        solid.object.setCollisionShape(solid.shape.get());
        solid.object.setUserPointer(&collider);
    }
    if (!solid.shape) return;
    solid.object.setWorldTransform(PlaceOf(*collider.transform, solid.middle));
    bool stands = !solid.owner && !collider.trigger;
    if (stands && !solid.inWorld)
        simulation_->world.addCollisionObject(&solid.object, btBroadphaseProxy::StaticFilter,
                                              btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
    else if (!stands && solid.inWorld)
        simulation_->world.removeCollisionObject(&solid.object);
    else if (stands)
        simulation_->world.updateSingleAabb(&solid.object);
    solid.inWorld = stands;
}

void Bodies::Build(Rigidbody& body) {
    RigidbodyState& state = *body.state_;
    Detach(body);
    if (state.body) simulation_->world.removeRigidBody(state.body.get());
    state.body = nullptr;
    while (state.compound.getNumChildShapes() > 0) state.compound.removeChildShapeByIndex(0);
    state.shapes.clear();
    state.colliders.clear();
    const bool isLimb = bool(body.object->NearestAbove<Puppet>());
    std::vector<btTransform> places;
    state.middle = Vector3(0);
    for (Collider* collider : world_.Colliders()) {
        if (collider->solid_->owner != &body || collider->trigger) continue;
        Vector3 middle;
        auto shape = collider->MakeShape(!body.kinematic, middle);
        if (!shape) continue;
        places.push_back(PlaceOf(*collider->transform, middle));
        if (isLimb)
            state.middle += body.transform->InverseTransformDirection(From(places.back().getOrigin()) -
                                                                      body.transform->Position());
        state.shapes.push_back(shape);
        state.colliders.push_back(collider);
    }
    if (!places.empty()) state.middle /= static_cast<float>(places.size());
    const btTransform place = PlaceOf(body, state);
    for (size_t i = 0; i < places.size(); ++i)
        state.compound.addChildShape(place.inverse() * places[i], state.shapes[i].get());
    state.mass = std::max(body.mass, 1e-3f);
    state.kinematic = body.kinematic;
    btVector3 inertia(state.mass, state.mass, state.mass);
    if (!state.shapes.empty()) state.compound.calculateLocalInertia(state.mass, inertia);
    btRigidBody::btRigidBodyConstructionInfo info(body.kinematic ? 0 : state.mass, nullptr, &state.compound,
                                                  inertia);
    info.m_startWorldTransform = place;
    state.body = std::make_unique<btRigidBody>(info);
    state.body->setUserPointer(&body);
    state.body->setActivationState(DISABLE_DEACTIVATION);
    state.body->setFlags(state.body->getFlags() | BT_DISABLE_WORLD_GRAVITY);
    int flags = state.body->getCollisionFlags();
    if (body.kinematic) flags |= btCollisionObject::CF_KINEMATIC_OBJECT;
    if (state.shapes.empty()) flags |= btCollisionObject::CF_NO_CONTACT_RESPONSE;
    state.body->setCollisionFlags(flags);
    simulation_->world.addRigidBody(state.body.get(), isLimb ? kLimb : btBroadphaseProxy::DefaultFilter,
                                    isLimb ? btBroadphaseProxy::AllFilter ^ kLimb
                                           : btBroadphaseProxy::AllFilter);
    state.place = body.transform->Version();
}

// ---- Joints ----

void Bodies::Detach(const Rigidbody& body) {
    for (Joint* joint : joints_)
        if (joint->tie_ && (joint->tie_->body == &body || joint->tie_->above == &body)) {
            simulation_->world.removeConstraint(joint->tie_->constraint.get());
            joint->tie_ = nullptr;
        }
}

void Bodies::Leave(Joint& joint) {
    std::erase(joints_, &joint);
    if (joint.tie_) simulation_->world.removeConstraint(joint.tie_->constraint.get());
    joint.tie_ = nullptr;
}

void Bodies::Connect(Joint& joint) {
    if (joint.tie_) return;
    const Ref<Rigidbody> body = joint.Get<Rigidbody>();
    const SceneObject* parent = joint.object->Parent();
    const Ref<Rigidbody> above = parent ? parent->NearestAbove<Rigidbody>() : nullptr;
    if (!body || !above || !body->state_ || !above->state_) return;
    // The joint has the same axes in the space of both bodies, because their rotation at rest is the same.
    const btQuaternion axes = shortestArcQuat(
        joint.kind == JointKind::Cone ? btVector3(1, 0, 0) : btVector3(0, 0, 1), Bt(Normalized(joint.axis)));
    const Vector3 from = above->transform->InverseTransformDirection(joint.transform->Position() -
                                                                     above->transform->Position());
    const btTransform its(axes, Bt(from - above->state_->middle)), mine(axes, Bt(-body->state_->middle));
    auto tie = std::make_shared<JointTie>();
    tie->body = body.Get();
    tie->above = above.Get();
    btRigidBody &upper = *above->state_->body, &lower = *body->state_->body;
    if (joint.kind == JointKind::Cone) {
        auto cone = std::make_unique<btConeTwistConstraint>(upper, lower, its, mine);
        cone->setLimit(joint.swing / kRadian, joint.swing / kRadian, joint.twist / kRadian);
        tie->constraint = std::move(cone);
    } else {
        auto hinge = std::make_unique<btHingeConstraint>(upper, lower, its, mine);
        hinge->setLimit(-joint.swing / kRadian, 0); // the library counts angles in the other direction
        tie->constraint = std::move(hinge);
    }
    tie->constraint->setOverrideNumSolverIterations(30); // with the usual ten, limbs would come off
    simulation_->world.addConstraint(tie->constraint.get(), true);
    joint.tie_ = std::move(tie);
}

void Bodies::PrepareBody(Rigidbody& body) {
    RigidbodyState& state = *body.state_;
    size_t solids = 0;
    for (Collider* collider : world_.Colliders())
        solids += collider->solid_->owner == &body && !collider->trigger && collider->solid_->shape;
    if (!state.body || state.colliders.size() != solids || state.kinematic != body.kinematic ||
        state.mass != std::max(body.mass, 1e-3f))
        Build(body);
    if (state.place != body.transform->Version()) { // the game has moved the object
        state.body->setWorldTransform(PlaceOf(body, state));
        state.place = body.transform->Version();
    }
    if (body.kinematic) return;
    state.body->setGravity(body.gravity ? Bt(Physics::gravity) : btVector3(0, 0, 0));
    state.body->setDamping(Clamp01(body.drag), Clamp01(body.angularDrag));
    state.body->setLinearVelocity(Bt(body.velocity_));
    state.body->setAngularVelocity(Bt(body.angularVelocity_ / kRadian));
}

void Bodies::Step(float seconds) {
    if (bodies_.empty() && inTriggers_.empty() && colliding_.empty()) return;
    world_.UpdateColliders();
    if (regroup_) FindOwners();
    for (Collider* collider : world_.Colliders()) PrepareCollider(*collider);
    for (Rigidbody* body : bodies_) PrepareBody(*body);
    for (Joint* joint : joints_) Connect(*joint);
    simulation_->world.stepSimulation(seconds, 0);
    for (Rigidbody* body : bodies_) {
        if (body->kinematic) continue;
        RigidbodyState& state = *body->state_;
        const btTransform& place = state.body->getWorldTransform();
        btQuaternion turned = place.getRotation();
        body->transform->SetRotation({turned.w(), turned.x(), turned.y(), turned.z()});
        body->transform->SetPosition(From(place * -Bt(state.middle)));
        state.place = body->transform->Version();
        body->velocity_ = From(state.body->getLinearVelocity());
        body->angularVelocity_ = From(state.body->getAngularVelocity()) * kRadian;
    }

    // Callbacks may destroy any object, so all pairs are collected before the first call.
    std::vector<Pair> before = std::exchange(inTriggers_, Overlaps()), now = inTriggers_;
    std::vector<Pair> touched = std::exchange(colliding_, Collisions()), touching = colliding_;
    auto tellBoth = [](const Pair& pair, const char* what, void (Component::*callback)(Collider&)) {
        auto tell = [&](const Ref<Collider>& to, const Ref<Collider>& of) {
            if (to && of)
                Notify(*to, what, [&](Component& hearer) {
                    if (of) (hearer.*callback)(*of);
                });
        };
        tell(pair.first, pair.second);
        tell(pair.second, pair.first);
    };
    for (const Pair& pair : now)
        if (!Has(before, pair)) tellBoth(pair, "OnTriggerEnter", &Component::OnTriggerEnter);
    for (const Pair& pair : before)
        if (!Has(now, pair)) tellBoth(pair, "OnTriggerExit", &Component::OnTriggerExit);
    for (const Pair& pair : touching)
        if (!Has(touched, pair)) tellBoth(pair, "OnCollisionEnter", &Component::OnCollisionEnter);
}

std::vector<Bodies::Pair> Bodies::Overlaps() {
    struct Touch : btCollisionWorld::ContactResultCallback {
        bool found = false;
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                                 const btCollisionObjectWrapper*, int, int) override {
            found |= point.getDistance() <= 0;
            return 0;
        }
    };
    std::vector<Pair> pairs;
    world_.UpdateColliders();
    for (Collider* trigger : world_.Colliders()) {
        if (!trigger->trigger || !trigger->solid_->shape) continue;
        for (Collider* other : world_.Near(trigger->min_, trigger->max_)) {
            ColliderSolid &solid = *trigger->solid_, &otherSolid = *other->solid_;
            if (other == trigger || !otherSolid.shape || (!solid.owner && !otherSolid.owner) ||
                solid.owner == otherSolid.owner)
                continue;
            if (other->trigger && other < trigger) continue; // two triggers find each other; count them once
            for (Collider* each : {trigger, other})
                each->solid_->object.setWorldTransform(PlaceOf(*each->transform, each->solid_->middle));
            Touch touch;
            simulation_->world.contactPairTest(&solid.object, &otherSolid.object, touch);
            if (touch.found) pairs.emplace_back(trigger, other);
        }
    }
    return pairs;
}

std::vector<Bodies::Pair> Bodies::Collisions() {
    auto colliderOf = [](const btCollisionObject* object, int index) -> Collider* {
        if (!btRigidBody::upcast(object)) return static_cast<Collider*>(object->getUserPointer());
        const auto& all = static_cast<Rigidbody*>(object->getUserPointer())->state_->colliders;
        if (all.empty()) return nullptr;
        return all[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(all.size()) - 1))];
    };
    std::vector<Pair> pairs;
    for (int i = 0; i < simulation_->dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold* contact = simulation_->dispatcher.getManifoldByIndexInternal(i);
        if (contact->getNumContacts() == 0) continue;
        const btManifoldPoint& point = contact->getContactPoint(0);
        Collider* one = colliderOf(contact->getBody0(), point.m_index0);
        Collider* other = colliderOf(contact->getBody1(), point.m_index1);
        if (!one || !other) continue;
        Pair pair(std::min(one, other), std::max(one, other));
        if (!Has(pairs, pair)) pairs.push_back(pair);
    }
    return pairs;
}

std::vector<Ref<Collider>> Bodies::TouchedBy(const Rigidbody& body) const {
    std::vector<Ref<Collider>> found;
    auto isOwn = [&](const Ref<Collider>& collider) {
        return collider && collider->solid_ && collider->solid_->owner == &body;
    };
    for (const auto& [one, other] : colliding_)
        if (isOwn(one) && other)
            found.push_back(other);
        else if (isOwn(other) && one)
            found.push_back(one);
    return found;
}

} // namespace engine
