// How the hunter arrives in a node: he runs, jumps, comes down a rope. A kind derives from this and makes
// itself known by its `PlayerEnterAnim`:
//
//     [[maybe_unused]] const bool known = EnterKinds::Add<RopeEnter>("Rope");
#pragma once

#include "engine/frame/Routine.h"
#include "game/core/Registry.h"

namespace game {

class Role;

class PlayerEnterKind {
  public:
    virtual ~PlayerEnterKind() = default;
    // `self` lives as long as the routine does.
    virtual engine::Routine Enter(Role& role, std::shared_ptr<PlayerEnterKind> self) = 0;
};
using EnterKinds = Registry<PlayerEnterKind>;

} // namespace game
