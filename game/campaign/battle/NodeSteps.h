// What sets up a node. Each step is a flag of the node's `nodeQueue`, and they run in the order of the flags.
// A step ends when the next one may begin.
#pragma once

#include <utility>

#include "game/campaign/battle/MissionBattle.h"

namespace game {

using NodeStep = Routine(MissionBattle& battle, const NodeInfo& node);

NodeStep InitNPC;    // who lives there
NodeStep InitPlayer; // the hunter stands where the node wants him
NodeStep TakeWeapon; // and is seen

inline constexpr std::pair<NodeQueue, NodeStep*> kNodeSteps[] = {
    {NodeQueue::InitNPC, InitNPC},
    {NodeQueue::InitPlayer, InitPlayer},
    {NodeQueue::TakeWeapon, TakeWeapon},
};

} // namespace game
