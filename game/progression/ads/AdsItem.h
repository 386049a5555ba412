// One of the places in the game where a video or an advert may be shown: how often a day, how long after the
// last one, and what must have happened before.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/reflect/Type.h"
#include "engine/services/Kept.h"
#include "game/core/Registry.h"

namespace game {

class Clock;

REFLECT_ENUM(RewardAdsType, DoubleMainReward, DoubleSideReward, Energy, DiamondWindow, UIButton,
             SkipLevel = 6, Shop, CompleteInterstitial, SealChest, Holiday, PVPWinInterstitial, PVPEnergy,
             PVPMainAds, PVPResultAds, PVPMainWindow, PVPAdsmilepost, MagickaChest, GambleFree, PlayerGoven,
             GVEResultAds, GVEUIButton, GVEEnergy, PveEnergyNew, PvpEnergyNew, UAV, SkipMainLevel,
             HunterMoneyDeficit, HunterReduceChestTime, HunterShopGetChest, HunterShopGetDiamonds)

REFLECT_ENUM(AdsType, Reward, Interstitial) // a video that earns something; an advert that doesn't

// Something that must have happened since the last play.
class IAdsCondition : public engine::Object {
  public:
    virtual bool Passed() const = 0;
    virtual void OnAfterPlay() = 0; // it must happen again
};
// What they hear of lies above: `game/world/AdsConditions.cpp` adds them.
using AdsConditions = Registry<IAdsCondition>;

class AdsItem {
  public:
    static constexpr const char *kPassedMission = "PassedMission", *kPassedPVP = "PassedPVP";
    static constexpr int kEndless = 2147483647;

    struct Rules {
        RewardAdsType type;
        int limitTime;                      // plays a day
        int totalTimer;                     // seconds between two
        int limitMission = 0;               // must be complete, if there is such a mission
        const char* adsCondition = nullptr; // by name
        AdsType adsType = AdsType::Reward;
        bool isFixed = false; // no experiment changes the plays
    };
    explicit AdsItem(const Rules& rules);

    const RewardAdsType type;
    const AdsType adsType;
    const int limitTime, totalTimer, limitMission;
    engine::Event<> onRefresh; // whenever it may have become free, or no longer be

    bool CanPlay() const; // whatever the phone has; the log tells why not
    bool IsSpent() const { return currentPlayTime() >= limitTime; }
    int currentPlayTime() const; // today
    void AddPlayTime();
    void Reset();              // a new day
    void ResetTimer();         // the pause begins anew, without a play
    void SetPassedCondition(); // a won mission no longer counts
    void Refresh() { onRefresh.Raise(); }

    // Whether a mission is complete; none for an unknown one. The world tells.
    static inline std::optional<bool> (*isMissionComplete)(int mission) = nullptr;

  private:
    bool IsFree() const;
    void BeginPause();
    void UseUp();
    Clock* Pause() const;

    const std::string name_;        // of count and clock in the player's files
    const engine::Kept<int> plays_; // today
    const std::string conditionName_;
    std::shared_ptr<IAdsCondition> condition_;
};

} // namespace game
