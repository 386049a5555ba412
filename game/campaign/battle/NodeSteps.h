// What sets up a node, by name. Most steps are a flag of the node's `nodeQueue`, and run in the order of the
// flags. A step ends when the next one may begin.
//
//     co_await RunEnumActionQueue(battle, node, node.playerInfo.nodeQueue);
#pragma once

#include <string>

#include "game/campaign/battle/MissionBattle.h"

namespace game {

using NodeStep = Routine(MissionBattle& battle, const NodeInfo& node);

// ---- With a flag ----
NodeStep InitNPC;         // who lives there
NodeStep PlayCG;          // what is to be seen first
NodeStep InitPlayer;      // the hunter stands where the node wants him
NodeStep PlayEnterAnim;   // or comes as it says
NodeStep TakeWeapon;      // and is seen
NodeStep PlayerMove;      // he walks the node's way
NodeStep OpenHUDUI;       // and is the player's
NodeStep CreateGlobalNpc; // who is about for the mood

// ---- By name only ----
NodeStep ShowLoading;
NodeStep OpenSpecialUI; // the window that the node names

// Does nothing, with a log line, for a name that no step has. One that fails ends alone; one that doesn't end
// is named in the log.
Routine RunEnumItem(MissionBattle& battle, const NodeInfo& node, std::string name);
Routine RunEnumActionQueue(MissionBattle& battle, const NodeInfo& node, NodeQueue steps);

void CloseHud(); // if it is open

} // namespace game
