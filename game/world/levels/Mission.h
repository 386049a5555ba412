// One level of a chapter: what it asks of a weapon, how far the player is with it, and its description.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/player/weapons/WeaponProperty.h"
#include "game/world/levels/LevelInfo.h"

namespace game {

class Chapter;
class PlayMode;

REFLECT_ENUM(ModeType, MainUI, Main, BlackList, DailyMission, PlayerGovern, Reward, PrecisionKill, BloodyBattle,
             MultipleHits, SneakIn, PVP, BossGovern, Gamble, GVE, Christmas, HunterMode)
REFLECT_ENUM(MissionStation, Locked = 1, Running, Complete)

struct GameTaskResult {
    TaskID taskName{};
    std::string param1;
};

class Mission : public engine::Object, public IWeaponProperty {
  public:
    Mission(PlayMode& mode, std::shared_ptr<MissionData> row, int index);

    const std::shared_ptr<MissionData> missionData; // texts, rewards and the like are read from here
    const int missionID; // also the number of its level file
    const int index;     // 1 for the first of its mode
    const ModeType modeType;
    PlayMode& mode;
    Chapter& chapter;

    MissionStation station;
    bool adsSkip = false; // failed once: a video may skip it
    std::vector<TaskID> completeTaskIDs; // of the best try
    std::vector<std::string> completeTaskParas;

    // ---- What it asks ----
    std::vector<WeaponType> needWeapon; // None first: any kind
    int needLevel = 0;
    WeaponProperties Properties() const override;

    // Read once it is asked for; none while the file is missing or faulty.
    std::shared_ptr<LevelInfo> levelData();

    int SkipGold() const;
    float passedGold() const;
    bool IsBranchline() const { return modeType >= ModeType::Reward && modeType <= ModeType::SneakIn; }
    bool ADSSkip() const { return modeType == ModeType::Main && adsSkip && station == MissionStation::Running; }

    // ---- Progress; each change is written at once ----
    void InitMission(const std::vector<std::shared_ptr<PlayerProgressData>>& progress);
    void Complete(const std::vector<GameTaskResult>& successedTasks);
    void SkipMission();
    void AdsSkipMission();
    void UnlockMission();
    void FailResult();

  private:
    void Finish(); // the first time, or once more
    void Store(MissionStation newStation);
    void StartModeOver(); // branch lines begin again behind their last mission
    std::shared_ptr<LevelInfo> level_;
};

} // namespace game
