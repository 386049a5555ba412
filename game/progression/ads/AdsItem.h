// A slot for ads: one place in the game that can show ads, with its rules. They limit the number of ads per
// day, demand a cool-down between two ads, and may name a condition.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/reflect/Type.h"
#include "engine/services/Kept.h"
#include "game/core/Common.h"
#include "game/core/Registry.h"

namespace game {

class Clock;

REFLECT_ENUM(RewardAdsType, DoubleMainReward, DoubleSideReward, Energy, DiamondWindow, UIButton,
             SkipLevel = 6, Shop, CompleteInterstitial, SealChest, Holiday, PVPWinInterstitial, PVPEnergy,
             PVPMainAds, PVPResultAds, PVPMainWindow, PVPAdsmilepost, MagickaChest, GambleFree, PlayerGoven,
             GVEResultAds, GVEUIButton, GVEEnergy, PveEnergyNew, PvpEnergyNew, UAV, SkipMainLevel,
             HunterMoneyDeficit, HunterReduceChestTime, HunterShopGetChest, HunterShopGetDiamonds)

REFLECT_ENUM(AdsType, Reward, Interstitial) // a video with a reward; an ad without one

// Something that must happen before the slot can show an ad, and again before each further ad.
class IAdsCondition : public Object {
  public:
    virtual bool Passed() const = 0;
    virtual void OnAfterPlay() = 0; // resets the condition
};
// The conditions by name. `game/world/AdsConditions.cpp` registers them, because they depend on later
// modules.
using AdsConditions = Registry<IAdsCondition>;

class AdsItem {
  public:
    static constexpr const char *kPassedMission = "PassedMission", *kPassedPVP = "PassedPVP";
    static constexpr int kEndless = 2147483647;

    struct Rules {
        RewardAdsType type;
        int limitTime;                      // ads per day
        int totalTimer;                     // seconds between two ads
        int limitMission = 0;               // ID of a mission that must be complete; ignored if unknown
        const char* adsCondition = nullptr; // name in `AdsConditions`
        AdsType adsType = AdsType::Reward;
        bool isFixed = false; // A/B tests don't change `limitTime`
    };
    explicit AdsItem(const Rules& rules);

    const RewardAdsType type;
    const AdsType adsType;
    const int limitTime, totalTimer, limitMission;
    Event<> onRefresh; // the result of `CanPlay` may have changed

    bool CanPlay() const; // checks the rules, not whether an ad is loaded; logs a refusal
    bool IsUsedUp() const { return currentPlayTime() >= limitTime; }
    int currentPlayTime() const; // number of ads shown today
    void AddPlayTime();
    void Reset();      // for a new day
    void ResetTimer(); // restarts the cool-down and the condition without counting an ad
    // Not called. For slots with the condition `kPassedMission`: the player has to complete one more mission
    // before the next ad.
    void SetPassedCondition();
    void Refresh() { onRefresh.Raise(); }

    // Returns whether a mission is complete; empty if it is unknown. Set by `game/world/AdsConditions.cpp`.
    static inline std::optional<bool> (*isMissionComplete)(int mission) = nullptr;

  private:
    bool IsWithoutLimits() const;
    void StartCooldown();
    void ResetCondition();
    Clock* CooldownClock() const;

    const std::string slotName_; // the number of ads and the cool-down are stored under this name
    const Kept<int> adCountToday_;
    const std::string conditionName_;
    std::shared_ptr<IAdsCondition> condition_;
};

} // namespace game
