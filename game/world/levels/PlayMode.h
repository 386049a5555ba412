// One way of playing a chapter: its missions in order, the one that is up, and what they ask of a weapon.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Ref.h"
#include "game/world/levels/Mission.h"

namespace game {

class WeaponInfo;
class WeaponPartInfo;

REFLECT_ENUM(ModeResultType, Weapon = -2, Level, Damage, Range, Stability, ReloadTime, FullBowTime,
             ArrowSpeed, MaxArrow, ShotInterval)
REFLECT_ENUM(ModeEnterType, Green, Yellow, Red) // met, not met but allowed, not met
REFLECT_ENUM(ModeEnterTip, Yes, Tips, No)

struct ModeResult {
    ModeResultType modeResultType{};
    ModeEnterType type{};
};

struct EnterModeResult {
    ModeEnterTip tip{};
    std::vector<WeaponType> needWeapons;
    std::vector<ModeResult> result;
    bool MaxWeaponNotSatisfy = false; // no level of the weapon would do
};

class PlayMode : public engine::Object {
  public:
    PlayMode(Chapter& chapter, ModeType type, const std::vector<std::shared_ptr<MissionData>>& rows);

    Chapter& chapter;
    const ModeType type;
    std::vector<std::unique_ptr<Mission>> missionList;
    Mission* currentMission = nullptr;

    void InitPlayerMode(const std::vector<std::shared_ptr<PlayerProgressData>>& progress);
    void InitMission() { currentMission = GetLastMission(); }
    Mission* GetLastMission() const; // the first one that isn't done, else the last one
    int GetCompleteMissionCount() const;
    int levelPassTimes = 0;
    void SaveModeMissionPassedTime();

    virtual bool haveStarTask() const { return false; } // missions store which tasks were fulfilled
    virtual void OnMissionComplete(Mission& mission) = 0;
    virtual bool CanSelectNextMission() const = 0;
    virtual bool CanSelectPreviousMission() const = 0;
    virtual Mission* SelectAMission(Mission* mission) = 0;
    virtual Mission* SelectNextMission() = 0; // none at the end
    virtual Mission* SelectPreviousMission() = 0;
    virtual Mission* SkipMission() = 0;
    virtual bool IsFirstMission() const = 0;
    virtual bool IsLatestMission() const = 0;
    virtual bool IsComplete() const = 0;
    virtual bool IsLocked() const = 0;

    // ---- The weapon gate ----
    virtual bool HavePropertyLimit() const { return true; }
    virtual bool IsRecommendProperty() const { return false; }
    virtual bool ConstraintProperty() const = 0;      // an unmet demand keeps the player out
    virtual EnterModeResult CanEnterGame() const = 0; // with the present weapon
    bool CanEnterGame(const WeaponInfo& weapon) const;
    bool MaxCanEnterGame(const WeaponInfo& weapon) const; // with that weapon at its best
    bool JudgeUpdateWeaponPartCanEnterGame(const WeaponInfo& weapon, const WeaponPartInfo& now,
                                           const WeaponPartInfo& next) const;
    float GetLimitProperty(WeaponPropertyType property) const;

  protected:
    // Adds how well a demand is met; there is none when `limit` is 0. `revert`: less is better.
    void Caculte(std::vector<ModeResult>& results, int type, float limit, float value, bool revert) const;
    static bool CaculteMax(float limit, float value, bool revert); // the demand isn't met
    static bool IsOfLaterChapter(const WeaponInfo& weapon);        // later than the player can be

  private:
    template <class F>
    bool MeetsAll(F&& value) const;
};

} // namespace game
