// Lets a model drop as a body does: its clips move it until it falls, and then its weight.
//
//     puppet->Fall(arm, bullet.velocity * 70.0f);
//     if (puppet->AtRest()) puppet->Lie();
//
// Stands on the model's root. Until then its bodies sleep and cost nothing; their colliders are there for
// rays.
#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/physics/Rigidbody.h"

namespace engine {

class Puppet : public Component {
  public:
    std::vector<Ref<Rigidbody>> muscles; // switched off in the model; the first carries the others

    void Fall(Ref<Rigidbody> hit, Vector3 push); // newtons, for a moment. also on the whole body
    void Lie();                                  // for good, as it lies there: nothing moves it any more
    bool HasFallen() const { return fallen_; }
    bool AtRest() const; // the worst is over; it may still settle a little

    REFLECT(Puppet, Component, muscles)

  private:
    bool fallen_ = false;
};

} // namespace engine
