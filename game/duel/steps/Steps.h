// What sets up a turn, in this order, each file a step. A step ends when the next one may begin.
//
// All turns run all steps. In the first turn of a match (`Open`) they bring hunter, rifle and HUD; later ones
// only place them anew.
#pragma once

#include <utility>

#include "engine/frame/Routine.h"
#include "game/duel/match/HuntMatch.h"

namespace game {

using HuntStep = Routine(HuntMatch& match, const NodeInfo& node, E_RunPlace place);

HuntStep InitHuntPlayer;             // the hunter stands where the node wants him
HuntStep HuntTakeWeapon;             // with a bullet in his rifle
HuntStep HuntProcessEnterUI;         // prey list and dice, or the tutorial's pages
HuntStep HuntOpenHUDUI;              // the banner of the round
HuntStep HuntShowBttleStartTimeline; // a scene that some nodes begin with
HuntStep InitHuntNPC;                // the animals set off, and the clock runs

inline constexpr std::pair<const char*, HuntStep*> kHuntSteps[] = {
    {"InitHuntPlayer", InitHuntPlayer},
    {"HuntTakeWeapon", HuntTakeWeapon},
    {"HuntProcessEnterUI", HuntProcessEnterUI},
    {"HuntOpenHUDUI", HuntOpenHUDUI},
    {"HuntShowBttleStartTimeline", HuntShowBttleStartTimeline},
    {"InitHuntNPC", InitHuntNPC},
};

inline bool IsFirstTurn(E_RunPlace place) {
    return (static_cast<int>(place) & static_cast<int>(E_RunPlace::Open)) != 0;
}

} // namespace game
