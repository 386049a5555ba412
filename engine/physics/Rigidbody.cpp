#include "engine/physics/Rigidbody.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {

REGISTER_COMPONENT(Rigidbody)

void Rigidbody::OnEnabled() {
    PhysicsWorld::Current().GetBodies().Join(*this);
}
void Rigidbody::OnDisabled() {
    PhysicsWorld::Current().GetBodies().Leave(*this);
}

void Rigidbody::AddForce(Vector3 newtons) {
    velocity_ += newtons * (Time::fixedStep / std::max(mass, 1e-3f));
}

std::vector<Ref<Collider>> Rigidbody::Touching() const {
    return PhysicsWorld::Current().GetBodies().TouchedBy(*this);
}

} // namespace engine
