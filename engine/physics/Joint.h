// Connects the rigid body of its object to the nearest one above it in the hierarchy, at the object's
// position. Both objects must have the same rotation at rest, as the joints of our models do.
#pragma once

#include <memory>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

struct JointConstraint;

REFLECT_ENUM(JointKind, Cone, Hinge)

class Joint : public Component {
  public:
    JointKind kind{};
    Vector3 axis = -kUp;          // Cone: the limb's direction. Hinge: the axis of rotation
    float swing = 40, twist = 20; // degrees to each side. Hinge: bends from 0 to `swing`

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Joint, Component, kind, axis, swing, twist)

  private:
    friend class Bodies;
    std::shared_ptr<JointConstraint> constraint_; // null unless both bodies are active
};

} // namespace engine
