#include "game/world/levels/Chapter.h"

#include "game/data/DataMgr.h"
#include "game/player/CultivateSystem.h"
#include "game/world/levels/HuntMode.h"

namespace game {

Chapter::Chapter(const ChapterData& row, bool isMade)
    : chapterID(row.ID), chapterName(row.name), index(row.num), k2(row.k2), pg(row.pg), levelBreak(row.levelBreak),
      made(isMade) {
    auto locked = [&row](ModeType mode) {
        return row.rewardMode1 != static_cast<int>(mode) && row.rewardMode2 != static_cast<int>(mode);
    };
    BloodyBattleLock = locked(ModeType::BloodyBattle);
    MultipleHitsBattleLock = locked(ModeType::MultipleHits);
    SneakINBattleLock = locked(ModeType::SneakIn);
    rewardBattleLock = locked(ModeType::Reward);
    PrecisionKillLock = locked(ModeType::PrecisionKill);

    auto missions = DataMgr::Instance().GetSqlService<MissionData>().WhereList(
        [this](const MissionData& mission) { return mission.chapterID == chapterID; });
    for (const auto& first : missions) {
        auto type = static_cast<ModeType>(first->playMode);
        bool hunted = type == ModeType::HunterMode || type == ModeType::Main; // the others are played no more
        if (!hunted || GetMode(type)) continue;
        std::vector<std::shared_ptr<MissionData>> ofMode;
        for (const auto& mission : missions)
            if (mission->playMode == first->playMode) ofMode.push_back(mission);
        modeList.push_back(std::make_unique<HuntMode>(*this, type, ofMode));
    }
    if (auto& weapons = CultivateSystem::Instance().weaponSystem)
        for (const auto& weapon : weapons->weaponList)
            if (weapon->weaponData->unlock_chapter == index) missionWeapon.push_back(weapon.get());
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

void Chapter::InitPlayerData(const std::vector<std::shared_ptr<PlayerProgressData>>& progress) {
    for (const auto& mode : modeList) mode->InitPlayerMode(progress);
}

void Chapter::InitCurrentMission() {
    for (const auto& mode : modeList) mode->InitMission();
    currentMode = GetMode(ModeType::Main);
}

} // namespace game
