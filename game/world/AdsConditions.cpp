// Conditions that must be met before some video ads are offered.
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/ads/AdsItem.h"
#include "game/world/ChapterController.h"

namespace game {
namespace {

class PassedMissionCondition : public IAdsCondition {
  public:
    PassedMissionCondition() {
        EventCenter::GetEvent(ConstKey::Event_BattleResult)
            ->Register(this, &PassedMissionCondition::OnResult);
    }
    bool Passed() const override { return passed; } // this condition allows the ad
    void OnAfterPlay() override { passed = false; } // resets the condition

  private:
    void OnResult(bool isWon, int) { passed |= isWon; }
    bool passed = false; // a mission was won since the last ad
};

class PassedPVPCondition : public IAdsCondition {
  public:
    PassedPVPCondition() {
        EventCenter::GetEvent(ConstKey::Event_PVP_CompletePVP)
            ->Register(this, &PassedPVPCondition::OnComplete);
    }
    bool Passed() const override { return passed; } // this condition allows the ad
    void OnAfterPlay() override { passed = false; } // resets the condition

  private:
    void OnComplete(bool) { passed = true; }
    bool passed = false; // such a match was completed since the last ad
};

std::optional<bool> IsMissionComplete(int missionID) {
    const Mission* mission = ChapterController::Instance().FindMission(missionID);
    if (!mission) return {};
    return mission->station == MissionStation::Complete;
}

[[maybe_unused]] const bool areConditionsRegistered =
    AdsConditions::Add<PassedMissionCondition>(AdsItem::kPassedMission) &&
    AdsConditions::Add<PassedPVPCondition>(AdsItem::kPassedPVP) &&
    (AdsItem::isMissionComplete = IsMissionComplete);

} // namespace
} // namespace game
