// What sets up a node, by name. Most steps are a flag of the node's `nodeQueue`, and run in the order of the
// flags. A step ends when the next one may begin.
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

NodeStep* StepNamed(std::string_view name); // none when no step has it

// Does nothing, with a log line, for a name that no step has. One that fails ends alone; one that doesn't end
// is named in the log.
Routine RunEnumItem(MissionBattle& battle, const NodeInfo& node, std::string name);

// `NodeQueue`, or any enumeration whose values are named like steps: those whose flags are set …
template <class T>
Routine RunEnumActionQueue(MissionBattle& battle, const NodeInfo& node, T steps) {
    for (const auto& [name, flag] : DescribeEnum(T{}).Members())
        if (flag != 0 && (static_cast<long long>(steps) & flag) == flag)
            co_await RunEnumItem(battle, node, name);
}
// … or all of them.
template <class T>
Routine RunEnumActionQueue(MissionBattle& battle, const NodeInfo& node) {
    for (const auto& [name, value] : DescribeEnum(T{}).Members()) co_await RunEnumItem(battle, node, name);
}

template <class T>
struct BattleEnumProcess { // the step of one value; throws std::invalid_argument when there is none
    static NodeStep& Create(T step) {
        if (NodeStep* found = StepNamed(ToText(step))) return *found;
        throw std::invalid_argument("there is no step " + ToText(step));
    }
};

void CloseHud(); // if it is open

} // namespace game
