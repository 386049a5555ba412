// What happens first when somebody dies, such as a fall from a roof. Kinds make themselves known by name:
//
//     [[maybe_unused]] const bool known = DieWays::Add<AIFallDie>("AIFallDie");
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
    virtual Routine OnDie() { co_return; } // he lies still when it ends
};
using DieWays = Registry<AIDieWayBase>;

} // namespace game
