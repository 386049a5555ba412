// A front stands before what is behind it. Whatever nobody has built yet says so in the log, once a run, and
// gives back nothing:
//
//     int HuntingChestSystem::BattleGetChest(int) { return StillToCome(), -1; }
//
// Who builds it takes the call out. `grep -r "StillToCome()" game` lists what is left; this file goes with
// the last one.
#pragma once

#include <source_location>

namespace game {

void StillToCome(const std::source_location& where = std::source_location::current());

} // namespace game
