// Ties its rigid body to the next one above it, where its object stands. At rest both objects are turned
// alike, as the joints of our models are.
#pragma once

#include <memory>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

struct JointTie;

REFLECT_ENUM(JointKind, Cone, Hinge)

class Joint : public Component {
  public:
    JointKind kind{};
    Vector3 axis = -kUp;          // Cone: along the limb. Hinge: it bends round this one
    float swing = 40, twist = 20; // degrees to either side. Hinge: from straight to `swing`, never back

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(Joint, Component, kind, axis, swing, twist)

  private:
    friend class Bodies;
    std::shared_ptr<JointTie> tie_; // while both bodies are there
};

} // namespace engine
