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
    btCollisionObject collisionObject;
    Vector3 shapeCentre{0}, shapeScale{0};
    uint32_t shapeVersion = 0;
    Rigidbody* ownerBody = nullptr; // moves it; null if it stands still or follows its transform
    bool isInWorld = false;
};

// A rigid body's data for the physics library.
struct RigidbodyState {
    btCompoundShape compoundShape;
    std::vector<std::shared_ptr<btCollisionShape>> shapes; // in `compoundShape`; one for each of `colliders`
    std::vector<Collider*> colliders;
    std::unique_ptr<btRigidBody> libraryBody;
    uint32_t transformVersion = 0; // when the transform last matched `libraryBody`
    float mass = 0;
    bool isKinematic = false;
    // The centre of mass, relative to the object: the middle of the colliders for a limb of a ragdoll
    // (`Puppet`), the object's own position for all other bodies.
    Vector3 centreOfMass{0};
};

// The constraint between two bodies. Exists only while both bodies do.
struct JointConstraint {
    std::unique_ptr<btTypedConstraint> libraryConstraint;
    const Rigidbody *body = nullptr, *parentBody = nullptr;
};

namespace {
constexpr float kDegreesPerRadian = 57.29577951308232f;

Vector3 ToVector3(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
btTransform PhysicsTransform(const Transform& transform, Vector3 shapeCentre = Vector3(0)) {
    return btTransform(Bt(transform.Rotation()), Bt(transform.TransformPoint(shapeCentre)));
}
btTransform PhysicsTransform(const Rigidbody& body, const RigidbodyState& state) {
    const Quaternion rotation = body.transform->Rotation();
    return btTransform(Bt(rotation), Bt(body.transform->Position() + rotation * state.centreOfMass));
}
// The collision group of ragdolls' limbs. They don't collide with each other, so that they can lie across
// each other.
constexpr int kLimbGroup = 1 << 8;

template <class F>
void NotifyComponents(Collider& collider, const char* callbackName, F&& callback) {
    std::vector<Ref<Component>> receivers = collider.object->All<Component>();
    if (auto body = collider.object->NearestAbove<Rigidbody>(); body && body->object != collider.object)
        for (const Ref<Component>& component : body->object->All<Component>()) receivers.push_back(component);
    for (const Ref<Component>& receiver : receivers)
        if (receiver) Guarded(callbackName, receiver.Get(), [&] { callback(*receiver); });
}

template <class Pairs>
bool ContainsPair(const Pairs& pairs, const typename Pairs::value_type& pair) {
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
    body.physicsState_ = std::make_shared<RigidbodyState>();
    mustAssignColliders_ = true;
}

void Bodies::Leave(Rigidbody& body) {
    std::erase(bodies_, &body);
    DetachJoints(body);
    if (body.physicsState_ && body.physicsState_->libraryBody)
        simulation_->world.removeRigidBody(body.physicsState_->libraryBody.get());
    body.physicsState_ = nullptr;
    for (Collider* collider : world_.Colliders())
        if (collider->physicsSolid_ && collider->physicsSolid_->ownerBody == &body)
            collider->physicsSolid_->ownerBody = nullptr;
    mustAssignColliders_ = true;
}

void Bodies::Forget(Collider& collider) {
    if (!collider.physicsSolid_) return;
    if (collider.physicsSolid_->isInWorld)
        simulation_->world.removeCollisionObject(&collider.physicsSolid_->collisionObject);
    if (Rigidbody* ownerBody = collider.physicsSolid_->ownerBody; ownerBody && ownerBody->physicsState_)
        ownerBody->physicsState_->colliders.clear();
    collider.physicsSolid_ = nullptr;
    mustAssignColliders_ = true;
}

void Bodies::AssignColliders() {
    for (Collider* collider : world_.Colliders()) {
        if (!collider->physicsSolid_) collider->physicsSolid_ = std::make_shared<ColliderSolid>();
        Ref<Rigidbody> ownerBody = collider->object->NearestAbove<Rigidbody>();
        collider->physicsSolid_->ownerBody =
            ownerBody && ownerBody->physicsState_ ? ownerBody.Get() : nullptr;
    }
    for (Rigidbody* body : bodies_)
        body->physicsState_->colliders.clear(); // makes `PrepareBody` build them again
    std::ranges::stable_sort(bodies_, {}, [](const Rigidbody* body) {
        int ancestorBodyCount = 0;
        for (const SceneObject* ancestor = body->object->Parent(); ancestor; ancestor = ancestor->Parent())
            ancestorBodyCount += bool(ancestor->Get<Rigidbody>());
        return ancestorBodyCount;
    });
    mustAssignColliders_ = false;
}

// Updates the collider's own collision object, which is used for static colliders and for triggers.
void Bodies::PrepareCollider(Collider& collider) {
    ColliderSolid& solid = *collider.physicsSolid_;
    Vector3 scale = collider.transform->LossyScale();
    if (solid.shapeVersion != collider.shapeVersion_ || glm::length(solid.shapeScale - scale) > 1e-4f) {
        solid.shapeVersion = collider.shapeVersion_;
        solid.shapeScale = scale;
        if (solid.isInWorld) simulation_->world.removeCollisionObject(&solid.collisionObject);
        solid.isInWorld = false;
        solid.shape = collider.MakeShape(false, solid.shapeCentre);
        solid.collisionObject.setCollisionShape(solid.shape.get());
        solid.collisionObject.setUserPointer(&collider);
    }
    if (!solid.shape) return;
    solid.collisionObject.setWorldTransform(PhysicsTransform(*collider.transform, solid.shapeCentre));
    bool isStatic = !solid.ownerBody && !collider.trigger;
    if (isStatic && !solid.isInWorld)
        simulation_->world.addCollisionObject(&solid.collisionObject, btBroadphaseProxy::StaticFilter,
                                              btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
    else if (!isStatic && solid.isInWorld)
        simulation_->world.removeCollisionObject(&solid.collisionObject);
    else if (isStatic)
        simulation_->world.updateSingleAabb(&solid.collisionObject);
    solid.isInWorld = isStatic;
}

void Bodies::BuildBody(Rigidbody& body) {
    RigidbodyState& state = *body.physicsState_;
    DetachJoints(body);
    if (state.libraryBody) simulation_->world.removeRigidBody(state.libraryBody.get());
    state.libraryBody = nullptr;
    while (state.compoundShape.getNumChildShapes() > 0) state.compoundShape.removeChildShapeByIndex(0);
    state.shapes.clear();
    state.colliders.clear();
    const bool isLimb = bool(body.object->NearestAbove<Puppet>());
    std::vector<btTransform> shapeTransforms;
    state.centreOfMass = Vector3(0);
    for (Collider* collider : world_.Colliders()) {
        if (collider->physicsSolid_->ownerBody != &body || collider->trigger) continue;
        Vector3 shapeCentre;
        auto shape = collider->MakeShape(!body.kinematic, shapeCentre);
        if (!shape) continue;
        shapeTransforms.push_back(PhysicsTransform(*collider->transform, shapeCentre));
        if (isLimb)
            state.centreOfMass += body.transform->InverseTransformDirection(
                ToVector3(shapeTransforms.back().getOrigin()) - body.transform->Position());
        state.shapes.push_back(shape);
        state.colliders.push_back(collider);
    }
    if (!shapeTransforms.empty()) state.centreOfMass /= static_cast<float>(shapeTransforms.size());
    const btTransform bodyTransform = PhysicsTransform(body, state);
    for (size_t i = 0; i < shapeTransforms.size(); ++i)
        state.compoundShape.addChildShape(bodyTransform.inverse() * shapeTransforms[i],
                                          state.shapes[i].get());
    state.mass = std::max(body.mass, 1e-3f);
    state.isKinematic = body.kinematic;
    btVector3 inertia(state.mass, state.mass, state.mass);
    if (!state.shapes.empty()) state.compoundShape.calculateLocalInertia(state.mass, inertia);
    btRigidBody::btRigidBodyConstructionInfo constructionInfo(body.kinematic ? 0 : state.mass, nullptr,
                                                              &state.compoundShape, inertia);
    constructionInfo.m_startWorldTransform = bodyTransform;
    state.libraryBody = std::make_unique<btRigidBody>(constructionInfo);
    state.libraryBody->setUserPointer(&body);
    state.libraryBody->setActivationState(DISABLE_DEACTIVATION);
    state.libraryBody->setFlags(state.libraryBody->getFlags() | BT_DISABLE_WORLD_GRAVITY);
    int collisionFlags = state.libraryBody->getCollisionFlags();
    if (body.kinematic) collisionFlags |= btCollisionObject::CF_KINEMATIC_OBJECT;
    if (state.shapes.empty()) collisionFlags |= btCollisionObject::CF_NO_CONTACT_RESPONSE;
    state.libraryBody->setCollisionFlags(collisionFlags);
    simulation_->world.addRigidBody(
        state.libraryBody.get(), isLimb ? kLimbGroup : btBroadphaseProxy::DefaultFilter,
        isLimb ? btBroadphaseProxy::AllFilter ^ kLimbGroup : btBroadphaseProxy::AllFilter);
    state.transformVersion = body.transform->Version();
}

// ---- Joints ----

void Bodies::DetachJoints(const Rigidbody& body) {
    for (Joint* joint : joints_)
        if (joint->constraint_ &&
            (joint->constraint_->body == &body || joint->constraint_->parentBody == &body)) {
            simulation_->world.removeConstraint(joint->constraint_->libraryConstraint.get());
            joint->constraint_ = nullptr;
        }
}

void Bodies::Leave(Joint& joint) {
    std::erase(joints_, &joint);
    if (joint.constraint_) simulation_->world.removeConstraint(joint.constraint_->libraryConstraint.get());
    joint.constraint_ = nullptr;
}

void Bodies::ConnectJoint(Joint& joint) {
    if (joint.constraint_) return;
    const Ref<Rigidbody> body = joint.Get<Rigidbody>();
    const SceneObject* parent = joint.object->Parent();
    const Ref<Rigidbody> parentBody = parent ? parent->NearestAbove<Rigidbody>() : nullptr;
    if (!body || !parentBody || !body->physicsState_ || !parentBody->physicsState_) return;
    // The joint has the same axes in the space of both bodies, because their rotation at rest is the same.
    const btQuaternion axisRotation = shortestArcQuat(
        joint.kind == JointKind::Cone ? btVector3(1, 0, 0) : btVector3(0, 0, 1), Bt(Normalized(joint.axis)));
    const Vector3 jointOffset = parentBody->transform->InverseTransformDirection(
        joint.transform->Position() - parentBody->transform->Position());
    const btTransform upperFrame(axisRotation, Bt(jointOffset - parentBody->physicsState_->centreOfMass)),
        lowerFrame(axisRotation, Bt(-body->physicsState_->centreOfMass));
    auto constraint = std::make_shared<JointConstraint>();
    constraint->body = body.Get();
    constraint->parentBody = parentBody.Get();
    btRigidBody &upperBody = *parentBody->physicsState_->libraryBody,
                &lowerBody = *body->physicsState_->libraryBody;
    if (joint.kind == JointKind::Cone) {
        auto cone = std::make_unique<btConeTwistConstraint>(upperBody, lowerBody, upperFrame, lowerFrame);
        cone->setLimit(joint.swing / kDegreesPerRadian, joint.swing / kDegreesPerRadian,
                       joint.twist / kDegreesPerRadian);
        constraint->libraryConstraint = std::move(cone);
    } else {
        auto hinge = std::make_unique<btHingeConstraint>(upperBody, lowerBody, upperFrame, lowerFrame);
        // The library counts angles in the other direction.
        hinge->setLimit(-joint.swing / kDegreesPerRadian, 0);
        constraint->libraryConstraint = std::move(hinge);
    }
    // With the usual ten iterations, limbs would come off.
    constraint->libraryConstraint->setOverrideNumSolverIterations(30);
    simulation_->world.addConstraint(constraint->libraryConstraint.get(), true);
    joint.constraint_ = std::move(constraint);
}

void Bodies::PrepareBody(Rigidbody& body) {
    RigidbodyState& state = *body.physicsState_;
    size_t colliderCount = 0;
    for (Collider* collider : world_.Colliders())
        colliderCount += collider->physicsSolid_->ownerBody == &body && !collider->trigger &&
                         collider->physicsSolid_->shape;
    if (!state.libraryBody || state.colliders.size() != colliderCount ||
        state.isKinematic != body.kinematic || state.mass != std::max(body.mass, 1e-3f))
        BuildBody(body);
    if (state.transformVersion != body.transform->Version()) { // the game has moved the object
        state.libraryBody->setWorldTransform(PhysicsTransform(body, state));
        state.transformVersion = body.transform->Version();
    }
    if (body.kinematic) return;
    state.libraryBody->setGravity(body.gravity ? Bt(Physics::gravity) : btVector3(0, 0, 0));
    state.libraryBody->setDamping(Clamp01(body.drag), Clamp01(body.angularDrag));
    state.libraryBody->setLinearVelocity(Bt(body.velocity_));
    state.libraryBody->setAngularVelocity(Bt(body.angularVelocity_ / kDegreesPerRadian));
}

void Bodies::Step(float seconds) {
    if (bodies_.empty() && triggerOverlaps_.empty() && collisions_.empty()) return;
    world_.UpdateColliders();
    if (mustAssignColliders_) AssignColliders();
    for (Collider* collider : world_.Colliders()) PrepareCollider(*collider);
    for (Rigidbody* body : bodies_) PrepareBody(*body);
    for (Joint* joint : joints_) ConnectJoint(*joint);
    simulation_->world.stepSimulation(seconds, 0);
    for (Rigidbody* body : bodies_) {
        if (body->kinematic) continue;
        RigidbodyState& state = *body->physicsState_;
        const btTransform& bodyTransform = state.libraryBody->getWorldTransform();
        btQuaternion rotation = bodyTransform.getRotation();
        body->transform->SetRotation({rotation.w(), rotation.x(), rotation.y(), rotation.z()});
        body->transform->SetPosition(ToVector3(bodyTransform * -Bt(state.centreOfMass)));
        state.transformVersion = body->transform->Version();
        body->velocity_ = ToVector3(state.libraryBody->getLinearVelocity());
        body->angularVelocity_ = ToVector3(state.libraryBody->getAngularVelocity()) * kDegreesPerRadian;
    }

    // Callbacks may destroy any object, so all pairs are collected before the first call.
    std::vector<Pair> previousOverlaps = std::exchange(triggerOverlaps_, FindTriggerOverlaps()),
                      currentOverlaps = triggerOverlaps_;
    std::vector<Pair> previousCollisions = std::exchange(collisions_, FindCollisions()),
                      currentCollisions = collisions_;
    auto notifyBoth = [](const Pair& pair, const char* callbackName, void (Component::*callback)(Collider&)) {
        auto notifyCollider = [&](const Ref<Collider>& receiver, const Ref<Collider>& other) {
            if (receiver && other)
                NotifyComponents(*receiver, callbackName, [&](Component& component) {
                    if (other) (component.*callback)(*other);
                });
        };
        notifyCollider(pair.first, pair.second);
        notifyCollider(pair.second, pair.first);
    };
    for (const Pair& pair : currentOverlaps)
        if (!ContainsPair(previousOverlaps, pair))
            notifyBoth(pair, "OnTriggerEnter", &Component::OnTriggerEnter);
    for (const Pair& pair : previousOverlaps)
        if (!ContainsPair(currentOverlaps, pair))
            notifyBoth(pair, "OnTriggerExit", &Component::OnTriggerExit);
    for (const Pair& pair : currentCollisions)
        if (!ContainsPair(previousCollisions, pair))
            notifyBoth(pair, "OnCollisionEnter", &Component::OnCollisionEnter);
}

std::vector<Bodies::Pair> Bodies::FindTriggerOverlaps() {
    struct TouchTest : btCollisionWorld::ContactResultCallback {
        bool isTouching = false;
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                                 const btCollisionObjectWrapper*, int, int) override {
            isTouching |= point.getDistance() <= 0;
            return 0;
        }
    };
    std::vector<Pair> pairs;
    world_.UpdateColliders();
    for (Collider* trigger : world_.Colliders()) {
        if (!trigger->trigger || !trigger->physicsSolid_->shape) continue;
        for (Collider* other : world_.CollidersInBox(trigger->worldMin_, trigger->worldMax_)) {
            ColliderSolid &triggerSolid = *trigger->physicsSolid_, &otherSolid = *other->physicsSolid_;
            if (other == trigger || !otherSolid.shape || (!triggerSolid.ownerBody && !otherSolid.ownerBody) ||
                triggerSolid.ownerBody == otherSolid.ownerBody)
                continue;
            if (other->trigger && other < trigger) continue; // two triggers find each other; count them once
            for (Collider* each : {trigger, other})
                each->physicsSolid_->collisionObject.setWorldTransform(
                    PhysicsTransform(*each->transform, each->physicsSolid_->shapeCentre));
            TouchTest touchTest;
            simulation_->world.contactPairTest(&triggerSolid.collisionObject, &otherSolid.collisionObject,
                                               touchTest);
            if (touchTest.isTouching) pairs.emplace_back(trigger, other);
        }
    }
    return pairs;
}

std::vector<Bodies::Pair> Bodies::FindCollisions() {
    auto colliderOf = [](const btCollisionObject* object, int shapeIndex) -> Collider* {
        if (!btRigidBody::upcast(object)) return static_cast<Collider*>(object->getUserPointer());
        const auto& colliders = static_cast<Rigidbody*>(object->getUserPointer())->physicsState_->colliders;
        if (colliders.empty()) return nullptr;
        return colliders[static_cast<size_t>(
            std::clamp(shapeIndex, 0, static_cast<int>(colliders.size()) - 1))];
    };
    std::vector<Pair> pairs;
    for (int i = 0; i < simulation_->dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold* contact = simulation_->dispatcher.getManifoldByIndexInternal(i);
        if (contact->getNumContacts() == 0) continue;
        const btManifoldPoint& point = contact->getContactPoint(0);
        Collider* first = colliderOf(contact->getBody0(), point.m_index0);
        Collider* second = colliderOf(contact->getBody1(), point.m_index1);
        if (!first || !second) continue;
        Pair pair(std::min(first, second), std::max(first, second));
        if (!ContainsPair(pairs, pair)) pairs.push_back(pair);
    }
    return pairs;
}

std::vector<Ref<Collider>> Bodies::TouchedBy(const Rigidbody& body) const {
    std::vector<Ref<Collider>> touchedColliders;
    auto belongsToBody = [&](const Ref<Collider>& collider) {
        return collider && collider->physicsSolid_ && collider->physicsSolid_->ownerBody == &body;
    };
    for (const auto& [first, second] : collisions_)
        if (belongsToBody(first) && second)
            touchedColliders.push_back(second);
        else if (belongsToBody(second) && first)
            touchedColliders.push_back(first);
    return touchedColliders;
}

} // namespace engine
