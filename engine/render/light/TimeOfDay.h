// Lights a place for one time of day while it is active: a scene has one for morning, dusk and night, of
// which the game switches on the one it wants.
#pragma once

#include <string>

#include "engine/scene/SceneObject.h"

namespace engine {

class TimeOfDay : public Component {
  public:
    Ref<SceneObject> place; // the model with the lights, "light_dusk" and so on
    std::string light;      // "dusk"
    // Where shadows fall, for a small place in a large one: the middle and the side of a square. 0: as the
    // place has it.
    Vector3 shadowCentre{0};
    float shadowSize = 0;

    void OnEnabled() override;

    REFLECT(TimeOfDay, Component, place, light, shadowCentre, shadowSize)
};

} // namespace engine
