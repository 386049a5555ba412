#include "game/world/levels/Chapter.h"

#include <algorithm>

#include "game/data/Rows.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/resources/ResMgr.h"
#include "game/world/levels/HuntMode.h"

namespace game {

static std::vector<WeaponInfo*> WeaponsUnlockedIn(int chapterNumber) {
    std::vector<WeaponInfo*> weapons;
    for (const auto& weapon : CultivateSystem::Instance().weaponSystem->weaponList)
        if (weapon->weaponData->unlock_chapter == chapterNumber) weapons.push_back(weapon.get());
    return weapons;
}

Chapter::Chapter(const ChapterData& row, bool isPlayable)
    : chapterID(row.ID), chapterName(row.name), index(row.num), k2(row.k2), pg(row.pg),
      levelBreak(row.levelBreak), made(isPlayable), BloodyBattleLock(IsLockMode(row, ModeType::BloodyBattle)),
      MultipleHitsBattleLock(IsLockMode(row, ModeType::MultipleHits)),
      SneakINBattleLock(IsLockMode(row, ModeType::SneakIn)),
      rewardBattleLock(IsLockMode(row, ModeType::Reward)),
      PrecisionKillLock(IsLockMode(row, ModeType::PrecisionKill)), missionWeapon(WeaponsUnlockedIn(row.num)) {
    auto missionRows = [this](int playMode) {
        return Table<MissionData>().WhereList([=, this](const MissionData& missionRow) {
            return missionRow.chapterID == chapterID && missionRow.playMode == playMode;
        });
    };
    for (const auto& missionRow : Table<MissionData>().tableList()) {
        auto type = static_cast<ModeType>(missionRow->playMode);
        // The other modes aren't played any more. `MainUI` is the scene behind the menu.
        const bool isPlayed =
            type == ModeType::HunterMode || type == ModeType::Main || type == ModeType::MainUI;
        if (missionRow->chapterID == chapterID && isPlayed && !GetMode(type))
            modeList.push_back(std::make_unique<HuntMode>(*this, type, missionRows(missionRow->playMode)));
    }
}

bool Chapter::IsLockMode(const ChapterData& row, ModeType mode) {
    return row.rewardMode1 != static_cast<int>(mode) && row.rewardMode2 != static_cast<int>(mode);
}

PlayMode* Chapter::GetMode(ModeType type) const {
    for (const auto& mode : modeList)
        if (mode->type == type) return mode.get();
    return nullptr;
}

bool Chapter::MissionUnlock(ModeType type) const {
    PlayMode* mode = GetMode(type);
    return mode && !mode->missionList.empty() && mode->missionList.front()->station != MissionStation::Locked;
}

void Chapter::RefMissionData(std::unique_ptr<Mission> mission) {
    PlayMode* mainMode = GetMode(ModeType::Main);
    if (!mainMode || !mission) return;
    const auto oldMission = std::ranges::find(mainMode->missionList, mission->missionID,
                                              [](const auto& each) { return each->missionID; });
    if (oldMission == mainMode->missionList.end()) return;
    if (mainMode->currentMission == oldMission->get()) mainMode->currentMission = mission.get();
    *oldMission = std::move(mission);
}

void Chapter::InitPlayerData(const std::vector<std::shared_ptr<PlayerProgressData>>& progressRows) {
    for (const auto& mode : modeList) mode->InitPlayerMode(progressRows);
}

void Chapter::InitCurrentMission() {
    for (const auto& mode : modeList) mode->InitMission();
    currentMode = GetMode(ModeType::Main);
}

bool Chapter::CheckNeedDownload() {
    return AssetKit::ResMgr::Instance().NeedsDownload(
        resourceDownloaderOperation, {"Default Group", "Chapter" + std::to_string(index), "General"});
}

} // namespace game
