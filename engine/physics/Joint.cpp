#include "engine/physics/Joint.h"

#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {

REGISTER_COMPONENT(Joint)

void Joint::OnEnabled() {
    PhysicsWorld::Current().GetBodies().Join(*this);
}
void Joint::OnDisabled() {
    PhysicsWorld::Current().GetBodies().Leave(*this);
}

} // namespace engine
