// How the hunter arrives in a node, such as running, jumping or down a rope. Each kind derives from this
// class and registers itself by its `PlayerEnterAnim`:
//
//     [[maybe_unused]] const bool isRegistered = EnterKinds::Add<RopeEnter>("Rope");
#pragma once

#include "engine/frame/Routine.h"
#include "game/core/Common.h"
#include "game/core/Registry.h"

namespace game {

class Role;

class PlayerEnterKind {
  public:
    virtual ~PlayerEnterKind() = default;
    // `self` is this object. The routine holds it, so that it lives until the routine ends.
    virtual Routine Enter(Role& role, std::shared_ptr<PlayerEnterKind> self) = 0;
};
using EnterKinds = Registry<PlayerEnterKind>;

} // namespace game
