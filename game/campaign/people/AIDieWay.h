// What happens before the usual fall when a person dies, such as tumbling from a roof. Each kind registers
// itself by name:
//
//     [[maybe_unused]] const bool isRegistered = DieWays::Add<AIFallDie>("AIFallDie");
#pragma once

#include "engine/frame/Routine.h"
#include "game/core/Common.h"
#include "game/core/Registry.h"

namespace game {

class AIBase;

class AIDieWayBase {
  public:
    virtual ~AIDieWayBase() = default;
    Ref<AIBase> owner;
    virtual Routine OnDie() { co_return; } // the usual fall follows
};
using DieWays = Registry<AIDieWayBase>;

} // namespace game
