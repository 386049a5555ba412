// A game mode of a chapter: its missions in order, the current one, and what they require of a weapon.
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
REFLECT_ENUM(ModeEnterType, Green, Yellow, Red) // met; not met, but allowed; not met
REFLECT_ENUM(ModeEnterTip, Yes, Tips, No)

struct ModeResult {
    ModeResultType modeResultType{};
    ModeEnterType type{};
};

struct EnterModeResult {
    ModeEnterTip tip{};
    std::vector<WeaponType> needWeapons;
    std::vector<ModeResult> result;
    bool MaxWeaponNotSatisfy = false; // the weapon doesn't suffice even at its highest level
};

class PlayMode : public Object {
  public:
    PlayMode(Chapter& chapter, ModeType type, const std::vector<std::shared_ptr<MissionData>>& missionRows);

    Chapter& chapter;
    const ModeType type;
    std::vector<std::unique_ptr<Mission>> missionList;
    Mission* currentMission = nullptr;

    void InitPlayerMode(const std::vector<std::shared_ptr<PlayerProgressData>>& progressRows);
    void InitMission() { currentMission = GetLastMission(); }
    Mission* GetLastMission() const; // the first that isn't completed, or the last
    int GetCompleteMissionCount() const;
    int levelPassTimes = 0;
    void SaveModeMissionPassedTime();

    virtual bool haveStarTask() const { return false; } // whether missions save which tasks were fulfilled
    virtual void OnMissionComplete(Mission& mission) = 0;
    virtual bool CanSelectNextMission() const = 0;
    virtual bool CanSelectPreviousMission() const = 0;
    virtual Mission* SelectAMission(Mission* mission) = 0;
    virtual Mission* SelectNextMission() = 0; // null at the end
    virtual Mission* SelectPreviousMission() = 0;
    virtual Mission* SkipMission() = 0;
    virtual bool IsFirstMission() const = 0;
    virtual bool IsLatestMission() const = 0;
    virtual bool IsComplete() const = 0;
    virtual bool IsLocked() const = 0;

    // ---- Weapon requirements ----
    virtual bool HavePropertyLimit() const { return true; }
    virtual bool IsRecommendProperty() const { return false; }
    virtual bool ConstraintProperty() const = 0;      // whether an unmet requirement keeps the player out
    virtual EnterModeResult CanEnterGame() const = 0; // with the current weapon
    bool CanEnterGame(const WeaponInfo& weapon) const;
    bool MaxCanEnterGame(const WeaponInfo& weapon) const; // with `weapon` at its highest level
    bool JudgeUpdateWeaponPartCanEnterGame(const WeaponInfo& weapon, const WeaponPartInfo& currentPart,
                                           const WeaponPartInfo& nextPart) const;
    float GetLimitProperty(WeaponPropertyType property) const;

  protected:
    // Adds to `results` whether `value` meets the requirement `limit`; 0 = no requirement. `revert` means
    // that lower is better.
    void Caculte(std::vector<ModeResult>& results, int propertyType, float limit, float value,
                 bool revert) const;
    static bool CaculteMax(float limit, float value, bool revert); // whether `value` fails the requirement
    static bool IsOfLaterChapter(const WeaponInfo& weapon); // unlocked by a chapter that can't be played yet

  private:
    template <class F>
    bool MeetsRequirements(F&& getPropertyValue) const;
};

} // namespace game
