#include "game/world/levels/Mission.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/services/Preferences.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/world/ChapterController.h"
#include "game/world/WorldEvents.h"
#include "game/world/levels/Chapter.h"

namespace game {

namespace {

SqlService<PlayerProgressData>& Rows() {
    return Table<PlayerProgressData>();
}

std::shared_ptr<PlayerProgressData> RowOf(const Mission& mission) {
    return Rows().Where([&](const PlayerProgressData& row) { return row.missionID == mission.missionID; });
}

std::vector<std::string_view> Parts(const std::string& list) {
    return list.empty() ? std::vector<std::string_view>() : Util::Split(list, '_');
}

template <class T, class F>
std::string Joined(const std::vector<T>& list, F&& text) {
    std::string all;
    for (const T& each : list) all += (&each == &list.front() ? "" : "_") + text(each);
    return all;
}

} // namespace

Mission::Mission(PlayMode& theMode, std::shared_ptr<MissionData> row, int theIndex)
    : missionData(std::move(row)), missionID(missionData->missionID), index(theIndex),
      modeType(static_cast<ModeType>(missionData->playMode)), mode(theMode), chapter(theMode.chapter),
      station(missionData->previousMission == "0" ? MissionStation::Running : MissionStation::Locked) {
    for (std::string_view name : Util::Split(missionData->weaponType, '_'))
        needWeapon.push_back(Util::ToEnum<WeaponType>(name));
    for (const auto& weapon : CultivateSystem::Instance().weaponSystem->weaponList)
        if (weapon->weaponData->unlock_chapter == missionData->chapterID) needLevel = missionData->chapterID;
}

WeaponProperties Mission::Properties() const {
    return WeaponProperties::Of(*missionData);
}

std::shared_ptr<LevelInfo> Mission::levelData() {
    if (!level_) level_ = ChapterController::Instance().GetLevelData(static_cast<uint32_t>(missionID));
    return level_;
}

int Mission::SkipGold() const {
    auto prices = Row<Constant>(3);
    return (prices ? Util::ToInt(prices->value2) : 0) * static_cast<int>(std::pow(2, chapter.index - 1));
}

float Mission::passedGold() const {
    auto prices = Row<Constant>(3);
    return prices ? Util::ToFloat(prices->value1) : 0;
}

// ---- Progress ----

std::string Mission::GetCompleteTaskIDsSavedStr() const {
    return Joined(completeTaskIDs, [](TaskID id) { return std::to_string(static_cast<int>(id)); });
}
std::string Mission::GetCompleteTaskParasSavedStr() const {
    return Joined(completeTaskParas, [](const std::string& parameter) { return parameter; });
}

void Mission::InitMission(const std::vector<std::shared_ptr<PlayerProgressData>>& progress) {
    auto row =
        std::ranges::find_if(progress, [this](const auto& each) { return each->missionID == missionID; });
    completeTaskIDs.clear();
    completeTaskParas.clear();
    if (row == progress.end()) return;
    station = static_cast<MissionStation>((*row)->station);
    adsSkip = (*row)->adsSkip;
    ReadTasks(**row);
}

void Mission::ReadTasks(const PlayerProgressData& row) {
    for (std::string_view id : Parts(row.completeTaskIDs))
        completeTaskIDs.push_back(static_cast<TaskID>(Util::ToInt(id)));
    for (std::string_view parameter : Parts(row.completeTaskParas)) completeTaskParas.emplace_back(parameter);
    if (GetCompleteTaskIDsSavedStr() == row.completeTaskIDs) return;
    Log::Error("mission " + std::to_string(missionID) +
               ": its stored tasks are damaged: " + row.completeTaskIDs);
    completeTaskIDs.clear();
    completeTaskParas.clear();
}

void Mission::WriteTasks(PlayerProgressData& row) const {
    if (!mode.haveStarTask()) return;
    row.completeTaskIDs = GetCompleteTaskIDsSavedStr();
    row.completeTaskParas = GetCompleteTaskParasSavedStr();
}

void Mission::Store(MissionStation newStation) {
    station = newStation;
    auto row = RowOf(*this);
    bool isNew = !row;
    if (isNew) {
        row = std::make_shared<PlayerProgressData>();
        row->chapterID = missionData->chapterID;
        row->missionID = missionID;
    }
    row->station = static_cast<int>(newStation);
    WriteTasks(*row);
    if (isNew)
        Rows().Insert(row);
    else
        Rows().Update(row);
}

void Mission::OnFirstCompleteMission() {
    ChapterController::Instance().OnMissionComplete(this, {}); // no other missions are unlocked
    Store(modeType == ModeType::PlayerGovern ? MissionStation::Running : MissionStation::Complete);
    mode.OnMissionComplete(*this);
}

void Mission::OnCompleteCompletedMission() {
    auto row = RowOf(*this);
    if (!row) return;
    WriteTasks(*row);
    Rows().Update(row);
}

// In the campaign's side modes (`IsBranchline`), the missions start over after the last one.
void Mission::HandleLastMissionComplete() {
    if (!IsBranchline() || mode.missionList.back().get() != this) return;
    for (const auto& mission : mode.missionList) {
        mission->station = mission->index == 1 ? MissionStation::Running : MissionStation::Locked;
        if (auto row = RowOf(*mission)) {
            row->station = static_cast<int>(mission->station);
            Rows().Update(row);
        }
    }
    mode.InitMission();
}

void Mission::Complete(const std::vector<GameTaskResult>& successedTasks) {
    GameDebug::Log("complete", missionID, modeType);
    if (successedTasks.size() >= completeTaskIDs.size()) {
        completeTaskIDs.clear();
        completeTaskParas.clear();
        for (const GameTaskResult& task : successedTasks) {
            completeTaskIDs.push_back(task.taskName);
            completeTaskParas.push_back(task.param1);
        }
    }
    if (modeType == ModeType::Christmas) {
        PlayerOtherModes& player = PlayerOtherModes::Instance();
        player.SetChristmasBattleWin(player.ChristmasBattleWinNum + 1);
        player.SetChristmasLevel(player.ChristmasLevel + 1);
    }
    bool isFirst = CountsAsFirstCompletion();
    SkipMission();
    if (!isFirst) return;
    EventCenter::Dispatch(ConstKey::Event_MissionComplete);
    EventCenter::Dispatch(ConstKey::Newbie_PassMission, modeType);
}

void Mission::SkipMission() {
    if (CountsAsFirstCompletion())
        OnFirstCompleteMission();
    else
        OnCompleteCompletedMission();
    HandleLastMissionComplete();
}

void Mission::AdsSkipMission() {
    HunterPlayer::hunterPlayer->HunterGold.Earn(missionData->gold);
    SkipMission();
}

void Mission::AdsSkipMainMission() {
    HunterPlayer::hunterPlayer->HunterGold.Earn(missionData->gold);
    completeTaskIDs = {TaskID::LevelComplete};
    OnFirstCompleteMission();
    HandleLastMissionComplete();
}

void Mission::AdsSkipMissionNoMoney() {
    Chapter* chosen = ChapterController::Instance().currentChapter;
    if (PlayMode* ofChosen = chosen ? chosen->GetMode(modeType) : nullptr)
        for (const auto& mission : ofChosen->missionList) mission->OnFirstCompleteMission();
    EventCenter::Dispatch(ConstKey::Event_RefreshLevelSelect);
}

void Mission::UnlockMission() {
    if (modeType == ModeType::BlackList) Preferences().SetInt("IsPopSelctLevelThree", 1);
    if (modeType == ModeType::Reward) Preferences().SetInt("IsPopSelctLevelTwo", 1);
    if (station != MissionStation::Locked) return;
    Store(MissionStation::Running);
    mode.InitMission();
}

void Mission::FailResult() {
    auto row = RowOf(*this);
    if (modeType != ModeType::Main || !row) return;
    GameDebug::Log("failed", missionID);
    row->adsSkip = adsSkip = true;
    Rows().Update(row);
}

void Mission::ConsoleCompleteMission() {
    Store(MissionStation::Complete);
}

void Mission::ConsoleUnLockMission() {
    Store(MissionStation::Running);
    if (modeType == ModeType::BossGovern) mode.OnMissionComplete(*this);
}

} // namespace game
