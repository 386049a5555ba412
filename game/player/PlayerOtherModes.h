// What play modes and events beside the hunt know of the player. Money, stamina and points are kept from
// their first change on; the rest lives as long as the run.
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
    void AddPumpkinNum(int64_t num) { pumpkin.Add(num); }
    void AddPumpkinNumCost(int64_t num) { pumpkin.AddCost(num); }
    void AddThanksGivingDayNum(int64_t num) { ThanksgivingDayIntegral.Add(num); }
    void AddThanksGivingCost(int64_t num) { ThanksgivingDayIntegral.AddCost(num); }
    int ChristmasLevel = 0, ChristmasBattleWinNum = 0;
    DateTime ChristmasBattletime;
    void SetChristmasLevel(int level) { ChristmasLevel = level == 15 ? 0 : level; } // it begins anew
    void SetChristmasBattleWin(int value);

    // ---- Memberships ----
    std::string VipName;           // the text that says how long it is
    void SetVIPTime(VipMode mode); // prolongs what still runs
    void SetVipInfo(bool haveVIP, VipMode mode, bool freeVip);
    void SetVipInfoWhenGetVip(VipMode mode, bool freeVip);
    void SetVipInfoWhenNotVip();
    void UpdateVipInfo(); // ends what has run out
    void OnNativeVIPStateChanged(bool haveVIP);

    // ---- Others ----
    std::string RankPromotion;
    void UpdateRankPromotion(const std::string& wins); // "1_0_1"; the first is kept as "101"
    // Matches that were finished today, "the day|how many", by the name of their field.
    std::string PVPCompleteInfo, PVECompleteInfo, GVECompleteInfo;
    void SetThisDayFinishNum(const std::string& info, const std::string& field);
    std::string buyMaxPrice; // the dearest purchase
    void SetMaxPrice(const std::string& price);
    int SpecialGiftID = 0, gveEndTotalCount = 0;
    bool gveMagickaUnlock() const { return gveEndTotalCount > 1; }
    bool CheckGVEMagickaUnlock() const { return gveMagickaUnlock(); }
    bool showSelf = false;
};

} // namespace game
