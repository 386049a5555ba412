// A ragdoll: lets a model fall down. Until then its animation clips move it, afterwards the physics.
//
//     puppet->Fall(arm, bullet.velocity * 70.0f);
//     if (puppet->AtRest()) puppet->Freeze();
//
// Belongs on the model's root. Until the fall, its rigid bodies are disabled and cost nothing, but rays hit
// their colliders.
#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/physics/Rigidbody.h"

namespace engine {

class Puppet : public Component {
  public:
    std::vector<Ref<Rigidbody>> muscles; // disabled in the model; the first one is the parent of the others

    void Fall(Ref<Rigidbody> hitMuscle, Vector3 push); // `push` in newtons, for one physics step
    void Freeze();                                     // freezes it in its current pose
    bool HasFallen() const { return hasFallen_; }
    bool AtRest() const; // it has fallen and hardly moves any more

    REFLECT(Puppet, Component, muscles)

  private:
    bool hasFallen_ = false;
};

} // namespace engine
