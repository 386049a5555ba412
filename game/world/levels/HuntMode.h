// The hunt as a game mode of a chapter.
#pragma once

#include "game/world/levels/PlayMode.h"

namespace game {

class HuntMode : public PlayMode {
  public:
    using PlayMode::CanEnterGame;
    using PlayMode::PlayMode;

    bool haveStarTask() const override { return true; }
    void OnMissionComplete(Mission& mission) override;

    bool CanSelectNextMission() const override;
    bool CanSelectPreviousMission() const override { return !IsFirstMission(); }
    Mission* SelectAMission(Mission* mission) override;
    Mission* SelectNextMission() override { return StepMission(1); }
    Mission* SelectPreviousMission() override { return StepMission(-1); }
    Mission* SkipMission() override { return nullptr; }
    bool IsFirstMission() const override { return currentMission && currentMission->index == 1; }
    bool IsLatestMission() const override;
    bool IsComplete() const override;
    bool IsLocked() const override { return false; }
    // Index of the first mission that can be played; the number of missions if there is none.
    int GetCurrentMissionIndex() const;

    bool IsRecommendProperty() const override { return true; }
    bool ConstraintProperty() const override { return false; }
    EnterModeResult CanEnterGame() const override;
    // Whether the mission only allows some types of weapons.
    static bool JudgeWeaponTypeHaveLimit(const Mission& mission);

  private:
    Mission* StepMission(int step); // without a current mission, 1 selects the first and -1 the last
};

} // namespace game
