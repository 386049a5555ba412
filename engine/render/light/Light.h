// The sun of a scene. While this component is active, sunlight shines along its object's forward axis.
#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {

class Light : public Component {
  public:
    Color color{1, 1, 1, 1};
    float strength = 1;
    bool shadows = true;

    void OnEnabled() override { OnLateUpdate(); }
    void OnLateUpdate() override;
    void OnDisabled() override;

    REFLECT(Light, Component, color, strength, shadows)
};

} // namespace engine
