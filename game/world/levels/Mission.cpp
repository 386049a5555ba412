#include "game/world/levels/Mission.h"

#include <cmath>

#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/DataMgr.h"
#include "game/data/config/GeneralTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/world/ChapterController.h"
#include "game/world/levels/Chapter.h"

namespace game {

namespace {

SqlService<PlayerProgressData>& Rows() { return DataMgr::Instance().GetSqlService<PlayerProgressData>(); }

std::shared_ptr<Constant> Prices() {
    return DataMgr::Instance().GetSqlService<Constant>().Where([](const Constant& row) { return row.ID == 3; });
}

std::vector<std::string_view> Parts(const std::string& list) {
    return list.empty() ? std::vector<std::string_view>() : Util::Split(list, '_');
}

template <class T, class F>
std::string Joined(const std::vector<T>& list, F&& text) {
    std::string all;
    for (const T& each : list) all += (all.empty() ? "" : "_") + text(each);
    return all;
}

} // namespace

Mission::Mission(PlayMode& theMode, std::shared_ptr<MissionData> row, int theIndex)
    : missionData(std::move(row)), missionID(missionData->missionID), index(theIndex),
      modeType(static_cast<ModeType>(missionData->playMode)), mode(theMode), chapter(theMode.chapter),
      station(missionData->previousMission == "0" ? MissionStation::Running : MissionStation::Locked) {
    for (std::string_view name : Util::Split(missionData->weaponType, '_')) needWeapon.push_back(Util::ToEnum<WeaponType>(name));
    if (auto& weapons = CultivateSystem::Instance().weaponSystem)
        for (const auto& weapon : weapons->weaponList)
            if (weapon->weaponData->unlock_chapter == missionData->chapterID) {
                needLevel = weapon->weaponData->unlock_chapter;
                break;
            }
}

WeaponProperties Mission::Properties() const {
    const MissionData& row = *missionData;
    return {static_cast<float>(row.damage), static_cast<float>(row.range), row.stability, row.reloadTime, row.fullBowTime,
            row.zoom, row.maxArrow, row.shotInterval};
}

std::shared_ptr<LevelInfo> Mission::levelData() {
    if (!level_) level_ = ChapterController::Instance().GetLevelData(static_cast<uint32_t>(missionID));
    return level_;
}

int Mission::SkipGold() const {
    auto prices = Prices();
    return (prices ? Util::ToInt(prices->value2) : 0) * static_cast<int>(std::pow(2, chapter.index - 1));
}

float Mission::passedGold() const {
    auto prices = Prices();
    return prices ? Util::ToFloat(prices->value1) : 0;
}

// ---- Progress ----

void Mission::InitMission(const std::vector<std::shared_ptr<PlayerProgressData>>& progress) {
    for (const auto& row : progress) {
        if (row->missionID != missionID) continue;
        station = static_cast<MissionStation>(row->station);
        adsSkip = row->adsSkip;
        for (std::string_view id : Parts(row->completeTaskIDs)) completeTaskIDs.push_back(static_cast<TaskID>(Util::ToInt(id)));
        for (std::string_view parameter : Parts(row->completeTaskParas)) completeTaskParas.emplace_back(parameter);
        return;
    }
}

void Mission::Store(MissionStation newStation) {
    station = newStation;
    auto row = Rows().Where([this](const PlayerProgressData& each) { return each.missionID == missionID; });
    bool isNew = !row;
    if (isNew) {
        row = std::make_shared<PlayerProgressData>();
        row->chapterID = missionData->chapterID;
        row->missionID = missionID;
    }
    row->station = static_cast<int>(newStation);
    row->adsSkip = adsSkip;
    if (mode.haveStarTask()) {
        row->completeTaskIDs = Joined(completeTaskIDs, [](TaskID id) { return std::to_string(static_cast<int>(id)); });
        row->completeTaskParas = Joined(completeTaskParas, [](const std::string& parameter) { return parameter; });
    }
    if (isNew)
        Rows().Insert(row);
    else
        Rows().Update(row);
}

void Mission::Finish() {
    bool first = station != MissionStation::Complete || modeType == ModeType::PlayerGovern;
    if (first) ChapterController::Instance().onMissionComplete.Raise(this);
    Store(modeType == ModeType::PlayerGovern ? MissionStation::Running : MissionStation::Complete);
    if (first) mode.OnMissionComplete(*this);
    if (IsBranchline() && mode.missionList.back().get() == this) StartModeOver();
}

void Mission::StartModeOver() {
    for (const auto& mission : mode.missionList)
        mission->Store(mission->index == 1 ? MissionStation::Running : MissionStation::Locked);
    mode.InitMission();
}

void Mission::Complete(const std::vector<GameTaskResult>& successedTasks) {
    if (successedTasks.size() >= completeTaskIDs.size()) {
        completeTaskIDs.clear();
        completeTaskParas.clear();
        for (const GameTaskResult& task : successedTasks) {
            completeTaskIDs.push_back(task.taskName);
            completeTaskParas.push_back(task.param1);
        }
    }
    bool first = station != MissionStation::Complete || modeType == ModeType::PlayerGovern;
    Finish();
    if (!first) return;
    EventCenter::Dispatch(ConstKey::Event_MissionComplete);
    EventCenter::Dispatch(ConstKey::Newbie_PassMission, modeType);
}

void Mission::SkipMission() { Finish(); }

void Mission::AdsSkipMission() {
    HunterPlayer::hunterPlayer->HunterGold.Earn(missionData->gold);
    SkipMission();
}

void Mission::UnlockMission() {
    if (station != MissionStation::Locked) return;
    Store(MissionStation::Running);
    mode.InitMission();
}

void Mission::FailResult() {
    if (modeType != ModeType::Main || !Rows().Where([this](const PlayerProgressData& row) { return row.missionID == missionID; })) return;
    adsSkip = true;
    Store(station);
}

} // namespace game
