#include "engine/physics/Rigidbody.h"

#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {

REGISTER_COMPONENT(Rigidbody)

void Rigidbody::OnEnabled() {
    PhysicsWorld::Current().Moving().Join(*this);
}
void Rigidbody::OnDisabled() {
    PhysicsWorld::Current().Moving().Leave(*this);
}

} // namespace engine
