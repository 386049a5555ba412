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

SqlService<PlayerProgressData>& ProgressRows() {
    return Table<PlayerProgressData>();
}

std::shared_ptr<PlayerProgressData> FindProgressRow(const Mission& mission) {
    return ProgressRows().Where(
        [&](const PlayerProgressData& row) { return row.missionID == mission.missionID; });
}

std::vector<std::string_view> SplitList(const std::string& list) {
    return list.empty() ? std::vector<std::string_view>() : Util::Split(list, '_');
}

template <class T, class F>
std::string JoinList(const std::vector<T>& list, F&& toText) {
    std::string joined;
    for (const T& each : list) joined += (&each == &list.front() ? "" : "_") + toText(each);
    return joined;
}

} // namespace

Mission::Mission(PlayMode& owningMode, std::shared_ptr<MissionData> row, int missionIndex)
    : missionData(std::move(row)), missionID(missionData->missionID), index(missionIndex),
      modeType(static_cast<ModeType>(missionData->playMode)), mode(owningMode), chapter(owningMode.chapter),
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
    auto priceRow = Row<Constant>(3);
    return (priceRow ? Util::ToInt(priceRow->value2) : 0) * static_cast<int>(std::pow(2, chapter.index - 1));
}

float Mission::passedGold() const {
    auto priceRow = Row<Constant>(3);
    return priceRow ? Util::ToFloat(priceRow->value1) : 0;
}

// ---- Progress ----

std::string Mission::GetCompleteTaskIDsSavedStr() const {
    return JoinList(completeTaskIDs, [](TaskID id) { return std::to_string(static_cast<int>(id)); });
}
std::string Mission::GetCompleteTaskParasSavedStr() const {
    return JoinList(completeTaskParas, [](const std::string& parameter) { return parameter; });
}

void Mission::InitMission(const std::vector<std::shared_ptr<PlayerProgressData>>& progressRows) {
    auto progressRow =
        std::ranges::find_if(progressRows, [this](const auto& each) { return each->missionID == missionID; });
    completeTaskIDs.clear();
    completeTaskParas.clear();
    if (progressRow == progressRows.end()) return;
    station = static_cast<MissionStation>((*progressRow)->station);
    adsSkip = (*progressRow)->adsSkip;
    ReadTasks(**progressRow);
}

void Mission::ReadTasks(const PlayerProgressData& row) {
    for (std::string_view id : SplitList(row.completeTaskIDs))
        completeTaskIDs.push_back(static_cast<TaskID>(Util::ToInt(id)));
    for (std::string_view parameter : SplitList(row.completeTaskParas))
        completeTaskParas.emplace_back(parameter);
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

void Mission::SaveState(MissionStation newState) {
    station = newState;
    auto row = FindProgressRow(*this);
    bool isNew = !row;
    if (isNew) {
        row = std::make_shared<PlayerProgressData>();
        row->chapterID = missionData->chapterID;
        row->missionID = missionID;
    }
    row->station = static_cast<int>(newState);
    WriteTasks(*row);
    if (isNew)
        ProgressRows().Insert(row);
    else
        ProgressRows().Update(row);
}

void Mission::OnFirstCompleteMission() {
    ChapterController::Instance().OnMissionComplete(this, {}); // no other missions are unlocked
    SaveState(modeType == ModeType::PlayerGovern ? MissionStation::Running : MissionStation::Complete);
    mode.OnMissionComplete(*this);
}

void Mission::OnCompleteCompletedMission() {
    auto row = FindProgressRow(*this);
    if (!row) return;
    WriteTasks(*row);
    ProgressRows().Update(row);
}

// In the campaign's side modes (`IsBranchline`), the missions start over after the last one.
void Mission::HandleLastMissionComplete() {
    if (!IsBranchline() || mode.missionList.back().get() != this) return;
    for (const auto& mission : mode.missionList) {
        mission->station = mission->index == 1 ? MissionStation::Running : MissionStation::Locked;
        if (auto row = FindProgressRow(*mission)) {
            row->station = static_cast<int>(mission->station);
            ProgressRows().Update(row);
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
    bool isFirstCompletion = CountsAsFirstCompletion();
    SkipMission();
    if (!isFirstCompletion) return;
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
    Chapter* selectedChapter = ChapterController::Instance().currentChapter;
    if (PlayMode* selectedMode = selectedChapter ? selectedChapter->GetMode(modeType) : nullptr)
        for (const auto& mission : selectedMode->missionList) mission->OnFirstCompleteMission();
    EventCenter::Dispatch(ConstKey::Event_RefreshLevelSelect);
}

void Mission::UnlockMission() {
    if (modeType == ModeType::BlackList) Preferences().SetInt("IsPopSelctLevelThree", 1);
    if (modeType == ModeType::Reward) Preferences().SetInt("IsPopSelctLevelTwo", 1);
    if (station != MissionStation::Locked) return;
    SaveState(MissionStation::Running);
    mode.InitMission();
}

void Mission::FailResult() {
    auto row = FindProgressRow(*this);
    if (modeType != ModeType::Main || !row) return;
    GameDebug::Log("failed", missionID);
    row->adsSkip = adsSkip = true;
    ProgressRows().Update(row);
}

void Mission::ConsoleCompleteMission() {
    SaveState(MissionStation::Complete);
}

void Mission::ConsoleUnLockMission() {
    SaveState(MissionStation::Running);
    if (modeType == ModeType::BossGovern) mode.OnMissionComplete(*this);
}

} // namespace game
