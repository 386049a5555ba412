#include "engine/render/light/Light.h"

#include "engine/render/Environment.h"

namespace engine {

REGISTER_COMPONENT(Light)

void Light::OnLateUpdate() {
    Environment& environment = *Environment::Current();
    environment.SetSunDirection(transform->Forward());
    environment.sun = color;
    environment.sunStrength = strength;
    environment.shadows = shadows;
}

void Light::OnDisabled() {
    Environment::Current()->sunStrength = 0;
}

} // namespace engine
