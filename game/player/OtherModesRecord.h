// The player's data for play modes and events other than the hunt. The hunt doesn't use these fields, and
// they aren't saved.
#pragma once

#include <cstdint>
#include <string>

#include "game/core/DateTime.h"

namespace game {

struct OtherModesRecord {
    // ---- Days and calendars ----
    DateTime LoginTime, SignTime, newbieTaskStartTime;
    int LoginDay = 0, SignInID = 0;

    // ---- Memberships and offers ----
    bool isVip = false, isVipInit = false, HadFreeVip = false, boughtVIPPlus = false;
    bool getPVPPremiumFromNet = false, headShotOpen = false, popPvpWatchADS = true;
    DateTime lastCheckVIP, VipGiftPushTime, HeadShotFreeVipTime, GetVIPChestTime, PvpWatchADSGetTime;
    int VipTips = 0, allShotNum = 0;
    DateTime SpecialFlashTime, giftPVETime, giftPVPTime;
    bool SpecialGiftSoldOut = false, IsPushGiftShopActivity = false;
    bool IsBuyChest = false, BuyChestGetReward = false;
    int purchaseMode = 0;
    double eCPM = 0; // revenue of the last video

    // ---- Talents ----
    int talentResetTimes = 0, TalentBuyNum = 0, magickaGetNum = 0;
    bool EquipmentUnlock = false, SealUnlock = false;

    // ---- Duels between players ----
    int PVPNewBattleNum = 0, PVPFirstNum = 0, revengeNum = 0, pvpCampStrength = 0;
    int pvpTotalCount = 0, pvpWinCount = 0, pvpDeadCount = 0, pvpKillCount = 0;
    int PromotionCount = 0, PromotionWinCount = 0, RankProtection = 0, PassSeasonCup = 0;
    int PVPWeekRankListOpenChestIndex = 0;
    bool UnlockPVPHourRankList = false, UnlockPVPDayRankList = false, UnlockPVPWeekRankList = false;
    bool PlayerUnlockPVPgold = false, NewPVPActivityUnlock = false, unlockPVPMutipleMode = false;
    bool PVPGetReward = false, UseWeaknessAI = false;
    DateTime PvPFirstDaytime, PVPWeekRankEndTime, CheckPassTime;

    // ---- Hunts with others ----
    int GVE_Soul = 0, GveOneDayCount = 0, gveSeasonMaxRank = 0, MaxWinGVEMode = 0;
    int gveTotalCount = 0, gveWinCount = 0, gveShotHeadCount = 0, gveKillCount = 0, gveKillBossCount = 0;
    bool NotShowGVEModeTip = false, gvefirstBuyChest = false;
    DateTime GVE_ActivityTime, GveOneDaytime;

    // ---- Levels and holidays ----
    bool PassGovenMode = false, HaveReceiveGovern = false;
    bool GetHalloweenGVEReward = false, GetChristmasReward = false, IsReceiveThanksMail = false;
    std::string thanksMileReward, thanksMileReward1;
    DateTime ChristmasDiamtime;
    int ChristmasAdsNum = 0;
    int Christmas_2022Ads = 0, Christmas_2022pvp = 0, Christmas_2022gve = 0, Christmas_2022battle = 0;
};

} // namespace game
