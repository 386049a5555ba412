#include "game/player/HunterGuideSystam.h"

#include "game/data/Rows.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"

namespace game {

HunterGuideSystam::HunterGuideSystam() {
    auto row = Table<HunterPlayerData>().Where();
    IsHunterGuideEnd = row->Guide == 1;
    IsChestGuideEnd = row->ChestGuide == 1;
}

void HunterGuideSystam::GuideEnd() {
    IsHunterGuideEnd = true;
    HunterPlayer::hunterPlayer->UpdatePlayerGuide();
}

void HunterGuideSystam::ChestGuideEnd() {
    IsChestGuideEnd = true;
    HunterPlayer::hunterPlayer->ChestGuide = 1;
    HunterPlayer::hunterPlayer->UpdatePlayerChestGuide();
}

void HunterGuideSystam::ChangeChestGuide(ChestGuide chestGuide) {
    if (IsChestGuideEnd) return;
    CurChestGuide = chestGuide;
    if (chestGuide == ChestGuide::End) ChestGuideEnd();
}

bool IsTutorial() {
    const auto& guide = CultivateSystem::Instance().hunterGuideSystam;
    return guide && !guide->IsHunterGuideEnd; // null in tools that draw a hunt without a profile
}

} // namespace game
