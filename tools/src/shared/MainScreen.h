// Ends the tutorial and opens the main screen, with no other window in front of it.
#pragma once

#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/shared/NoOffers.h"

inline void ToMainScreen() {
    game::HunterGuideSystam& guide = *game::CultivateSystem::Instance().hunterGuideSystam;
    guide.GuideEnd();
    guide.ChestGuideEnd();
    NoOffers();
    game::UIController::Instance().CloseAllShownWin(false);
    game::UIController::Instance().OpenWin(game::WinName::HunterMainUI);
}
