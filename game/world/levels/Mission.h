// A mission: its level, what it requires of a weapon, and the player's progress.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "game/data/config/WorldTables.h"
#include "game/data/levels/LevelInfo.h"
#include "game/data/player/ProfileTables.h"
#include "game/player/weapons/WeaponProperty.h"

namespace game {

class Chapter;
class PlayMode;

REFLECT_ENUM(ModeType, MainUI, Main, BlackList, DailyMission, PlayerGovern, Reward, PrecisionKill,
             BloodyBattle, MultipleHits, SneakIn, PVP, BossGovern, Gamble, GVE, Christmas, HunterMode)
REFLECT_ENUM(MissionStation, Locked = 1, Running, Complete)

struct GameTaskResult {
    TaskID taskName{};
    std::string param1;
};

class Mission : public Object, public IWeaponProperty {
  public:
    Mission(PlayMode& mode, std::shared_ptr<MissionData> row, int index);

    const std::shared_ptr<MissionData> missionData; // also read directly, for texts, rewards and the like
    const int missionID;                            // also the name of its level file
    const int index;                                // 1 for the first of its mode
    const ModeType modeType;
    PlayMode& mode;
    Chapter& chapter;

    MissionStation station;
    bool adsSkip = false;                       // the player has failed; a video may skip the mission
    std::vector<TaskID> completeTaskIDs;        // tasks fulfilled in the best attempt
    std::vector<std::string> completeTaskParas; // the first parameter of each task

    // ---- Requirements ----
    std::vector<WeaponType> needWeapon; // `None` in front means any type
    int needLevel = 0;                  // ID of the mission's chapter if a weapon is unlocked there, else 0
    WeaponProperties Properties() const override;

    // Reads the level on the first call. Returns null if the file is missing, faulty or not downloaded yet.
    std::shared_ptr<LevelInfo> levelData();

    int SkipGold() const;
    float passedGold() const;
    bool IsBranchline() const { return modeType >= ModeType::Reward && modeType <= ModeType::SneakIn; }
    bool ADSSkip() const {
        return modeType == ModeType::Main && adsSkip && station == MissionStation::Running;
    }

    // ---- Progress; each change is saved at once ----
    void InitMission(const std::vector<std::shared_ptr<PlayerProgressData>>& progressRows);
    // Completes the mission. Dispatches events the first time only. Keeps the tasks of the best attempt.
    void Complete(const std::vector<GameTaskResult>& successedTasks);
    void SkipMission();           // completes it without playing
    void AdsSkipMission();        // completes it for a watched video, and pays the mission's gold
    void AdsSkipMainMission();    // the same, but always counts as the first completion
    void AdsSkipMissionNoMoney(); // completes all missions of this mode in the selected chapter
    void UnlockMission();
    void FailResult();             // from now on, a video may skip the mission
    void ConsoleCompleteMission(); // for developers, like the next one; dispatches no events
    void ConsoleUnLockMission();
    std::string GetCompleteTaskIDsSavedStr() const; // "21_14"
    std::string GetCompleteTaskParasSavedStr() const;

  private:
    void OnFirstCompleteMission();     // saves the completion and selects the next mission
    void OnCompleteCompletedMission(); // the mission was completed again: only saves its tasks
    void HandleLastMissionComplete();  // in a side mode, the missions start over after the last one
    void SaveState(MissionStation newState);
    void WriteTasks(PlayerProgressData& row) const;
    void ReadTasks(const PlayerProgressData& row);
    bool CountsAsFirstCompletion() const {
        return station != MissionStation::Complete || modeType == ModeType::PlayerGovern;
    }
    std::shared_ptr<LevelInfo> level_;
};

} // namespace game
