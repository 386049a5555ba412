// One level of a chapter: what it asks of a weapon, how far the player is with it, and its description.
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

class Mission : public engine::Object, public IWeaponProperty {
  public:
    Mission(PlayMode& mode, std::shared_ptr<MissionData> row, int index);

    const std::shared_ptr<MissionData> missionData; // texts, rewards and the like are read from here
    const int missionID;                            // also the number of its level file
    const int index;                                // 1 for the first of its mode
    const ModeType modeType;
    PlayMode& mode;
    Chapter& chapter;

    MissionStation station;
    bool adsSkip = false;                       // failed once: a video may skip it
    std::vector<TaskID> completeTaskIDs;        // of the best try
    std::vector<std::string> completeTaskParas; // their first parameters

    // ---- What it asks ----
    std::vector<WeaponType> needWeapon; // None first: any kind
    int needLevel = 0;                  // the chapter, when a weapon opens with it
    WeaponProperties Properties() const override;

    // Read once it is asked for; none while the file is missing or faulty.
    std::shared_ptr<LevelInfo> levelData();

    int SkipGold() const;
    float passedGold() const;
    bool IsBranchline() const { return modeType >= ModeType::Reward && modeType <= ModeType::SneakIn; }
    bool ADSSkip() const {
        return modeType == ModeType::Main && adsSkip && station == MissionStation::Running;
    }

    // ---- Progress; each change is written at once ----
    void InitMission(const std::vector<std::shared_ptr<PlayerProgressData>>& progress);
    // Tells the windows when it is done for the first time. Of several tries the best one's tasks are kept.
    void Complete(const std::vector<GameTaskResult>& successedTasks);
    void SkipMission();           // done without playing
    void AdsSkipMission();        // the same for a video, which also pays the mission's gold
    void AdsSkipMainMission();    // the same for one that was never done
    void AdsSkipMissionNoMoney(); // all missions of this mode in the chosen chapter
    void UnlockMission();
    void FailResult();             // from now on a video may skip it
    void ConsoleCompleteMission(); // these two are for developers, and tell nobody
    void ConsoleUnLockMission();
    std::string GetCompleteTaskIDsSavedStr() const; // "21_14"
    std::string GetCompleteTaskParasSavedStr() const;

  private:
    void OnFirstCompleteMission();
    void OnCompleteCompletedMission();
    void HandleLastMissionComplete();
    void Store(MissionStation newStation);
    void PutTasks(PlayerProgressData& row) const;
    void ReadTasks(const PlayerProgressData& row);
    bool CompletesAnew() const {
        return station != MissionStation::Complete || modeType == ModeType::PlayerGovern;
    }
    std::shared_ptr<LevelInfo> level_;
};

} // namespace game
