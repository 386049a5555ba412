// The steps that set up a turn, in this order. Each file is one step, which ends when the next one may begin.
//
// Every turn runs all steps. In the first turn of a match (`Open`), the steps create the hunter, the rifle
// and the HUD. In later turns, they only reset them.
#pragma once

#include <utility>

#include "engine/frame/Routine.h"
#include "game/duel/match/HuntMatch.h"

namespace game {

using HuntStep = Routine(HuntMatch& match, const NodeInfo& node, E_RunPlace turnPosition);

HuntStep InitHuntPlayer;             // places the hunter
HuntStep HuntTakeWeapon;             // waits until the rifle has its bullet, then shows the hunter
HuntStep HuntProcessEnterUI;         // shows the animals and the dice, or the tutorial's pages
HuntStep HuntOpenHUDUI;              // shows the round's banner
HuntStep HuntShowBttleStartTimeline; // plays the node's opening timeline
HuntStep InitHuntNPC;                // starts the animals and the clock

inline constexpr std::pair<const char*, HuntStep*> kHuntSteps[] = {
    {"InitHuntPlayer", InitHuntPlayer},
    {"HuntTakeWeapon", HuntTakeWeapon},
    {"HuntProcessEnterUI", HuntProcessEnterUI},
    {"HuntOpenHUDUI", HuntOpenHUDUI},
    {"HuntShowBttleStartTimeline", HuntShowBttleStartTimeline},
    {"InitHuntNPC", InitHuntNPC},
};

inline bool IsFirstTurn(E_RunPlace turnPosition) {
    return (static_cast<int>(turnPosition) & static_cast<int>(E_RunPlace::Open)) != 0;
}

} // namespace game
