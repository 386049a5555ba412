// The hunt as a way of playing a chapter.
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
    Mission* SelectNextMission() override { return Step(1); }
    Mission* SelectPreviousMission() override { return Step(-1); }
    Mission* SkipMission() override { return nullptr; }
    bool IsFirstMission() const override { return currentMission && currentMission->index == 1; }
    bool IsLatestMission() const override;
    bool IsComplete() const override;
    bool IsLocked() const override { return false; }
    int GetCurrentMissionIndex() const; // of the first that can be played, from 0; beyond the last: none

    bool IsRecommendProperty() const override { return true; }
    bool ConstraintProperty() const override { return false; }
    EnterModeResult CanEnterGame() const override;
    static bool JudgeWeaponTypeHaveLimit(const Mission& mission); // not any kind will do

  private:
    Mission* Step(int by); // from none to the first or the last
};

} // namespace game
