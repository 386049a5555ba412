// The steps that set up a node, by name. Most of them are flags of the node's `nodeQueue`, and run in the
// order of the flags. Each step begins when the routine of the previous one has ended.
//
//     co_await RunEnumActionQueue(battle, node, node.playerInfo.nodeQueue);
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "game/campaign/battle/MissionBattle.h"
#include "game/core/FormatText.h"

namespace game {

using NodeStep = Routine(MissionBattle& battle, const NodeInfo& node);

// ---- Steps with a flag ----
NodeStep InitNPC;         // creates the node's people and animals
NodeStep PlayCG;          // shows the node's cut scene
NodeStep InitPlayer;      // puts the hunter where the node says
NodeStep PlayEnterAnim;   // plays the hunter's arrival
NodeStep TakeWeapon;      // shows the hunter and the weapon
NodeStep PlayerMove;      // walks the hunter along the node's path
NodeStep OpenHUDUI;       // opens the HUD, and lets the player aim
NodeStep CreateGlobalNpc; // creates people and animals for the atmosphere; its flag is `InitGlobalNpc`

// ---- Steps without a flag ----
NodeStep ShowLoading;
NodeStep OpenSpecialUI; // opens the window that the node names

NodeStep* StepNamed(std::string_view name); // null if there is none

// Runs a step, and waits for it. Logs an error if there is no such step, or if it takes longer than a minute.
Routine RunEnumItem(MissionBattle& battle, const NodeInfo& node, std::string name);

// Runs the steps whose flags are set. `T` is `NodeQueue`, or any enumeration whose values have the names of
// steps.
template <class T>
Routine RunEnumActionQueue(MissionBattle& battle, const NodeInfo& node, T stepFlags) {
    for (const auto& [name, flag] : DescribeEnum(T{}).Members())
        if (flag != 0 && (static_cast<long long>(stepFlags) & flag) == flag)
            co_await RunEnumItem(battle, node, name);
}
// Runs the steps of all values.
template <class T>
Routine RunEnumActionQueue(MissionBattle& battle, const NodeInfo& node) {
    for (const auto& [name, value] : DescribeEnum(T{}).Members()) co_await RunEnumItem(battle, node, name);
}

template <class T>
struct BattleEnumProcess { // returns the step of a value; throws std::invalid_argument if there is none
    static NodeStep& Create(T step) {
        if (NodeStep* found = StepNamed(ToText(step))) return *found;
        throw std::invalid_argument("there is no step " + ToText(step));
    }
};

void CloseHud(); // if it is open

} // namespace game
