// The player's data for play modes and events other than the hunt. Money, stamina and points are saved; the
// rest is lost when the game ends.
#pragma once

#include <string>

#include "game/core/Singleton.h"
#include "game/player/Level.h"
#include "game/player/OtherModesRecord.h"
#include "game/player/goods/OlderCurrencies.h"
#include "game/player/goods/SeasonGoods.h"
#include "game/player/goods/Stamina.h"

namespace game {

REFLECT_ENUM(VipMode, NoSelect, Week, Month, Year)

class PlayerOtherModes : public Singleton<PlayerOtherModes>, public OtherModesRecord {
  public:
    Gold gold;
    PVPGold pvpGold;
    SkillPoint skillPoint;
    Level level{1, 0};

    // ---- Stamina ----
    EnergyValue energyValue{energyType::pve}, pvpEnergyValue{energyType::pvp},
        gveEnergyValue{energyType::gve};
    EnergyValue& Energy(energyType type);

    // ---- Events ----
    Pumpkin pumpkin;
    ThanksGivingIntegral ThanksgivingDayIntegral;
    void AddPumpkinNum(int64_t count) { pumpkin.Add(count); }
    void AddPumpkinNumCost(int64_t count) { pumpkin.AddCost(count); }
    void AddThanksGivingDayNum(int64_t points) { ThanksgivingDayIntegral.Add(points); }
    void AddThanksGivingCost(int64_t points) { ThanksgivingDayIntegral.AddCost(points); }
    int ChristmasLevel = 0, ChristmasBattleWinNum = 0;
    DateTime ChristmasBattletime;
    void SetChristmasLevel(int level) { ChristmasLevel = level == 15 ? 0 : level; } // starts over after 14
    void SetChristmasBattleWin(int winCount);

    // ---- Memberships ----
    std::string VipName;                       // key of the text for the membership's duration
    void SetVIPTime(VipMode membershipPeriod); // extends a running membership
    void SetVipInfo(bool isMember, VipMode membershipPeriod, bool isFree);
    void SetVipInfoWhenGetVip(VipMode membershipPeriod, bool isFree);
    void SetVipInfoWhenNotVip();
    void UpdateVipInfo(); // ends an expired membership
    void OnNativeVIPStateChanged(bool isMember);

    // ---- Others ----
    std::string RankPromotion;
    // Stores `matchResults`, such as "1_0_1". If nothing was stored before, removes the underscores.
    void UpdateRankPromotion(const std::string& matchResults);
    // The number of matches finished today, as "day|count".
    std::string PVPCompleteInfo, PVECompleteInfo, GVECompleteInfo;
    void SetThisDayFinishNum(const std::string& dayAndCountText, const std::string& fieldName);
    std::string buyMaxPrice; // the highest price paid so far
    void SetMaxPrice(const std::string& price);
    int SpecialGiftID = 0, gveEndTotalCount = 0;
    bool gveMagickaUnlock() const { return gveEndTotalCount > 1; }
    bool CheckGVEMagickaUnlock() const { return gveMagickaUnlock(); }
    bool showSelf = false;
};

} // namespace game
