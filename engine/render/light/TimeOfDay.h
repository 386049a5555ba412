// Gives a place the light of one time of day when it is enabled. A scene has one for each time of day, and
// the game enables the one it needs.
#pragma once

#include <string>

#include "engine/scene/SceneObject.h"

namespace engine {

class TimeOfDay : public Component {
  public:
    Ref<SceneObject> place; // the model with the lights, "light_dusk" and so on
    std::string light;      // "dusk"
    // Limits the shadows to a square, for a small place within a large one: its centre and the length of its
    // sides. A size of 0 uses the place's own square.
    Vector3 shadowCentre{0};
    float shadowSize = 0;

    void OnEnabled() override;

    REFLECT(TimeOfDay, Component, place, light, shadowCentre, shadowSize)
};

} // namespace engine
