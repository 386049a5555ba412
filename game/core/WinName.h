// The names of the windows. Stored settings and events contain the numbers: never change them.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(WinName, None = 0, MainUI, SubpageUI, BuyingWeaponsUI, HudUI, LevelUpUI, WeaponTypeUI,
             LevelSelectUI, BuyWeaponPartWindowUI, BuyWeaponWindowUI, GamePauseUI,
             GoldBuyUnlockWeaponWindowUI, DiamondBuyUnlockWeaponWindowUI, ChallengePopUI, BuySuccessWindowUI,
             VictorySettlementUI, FailedSettlementUI, StageTaskPageUI, EnergyUI, GiftBagUI, BuyItemUI, FileUI,
             CommandExhibitionUI, GovernWindowUI, FileSubpageWindowUI, RewardTipWindowUI,
             GoldCoinConversionWindowUI, SettingWindowUI, StarChallengeWindowUI, TalentUI,
             UnlockChapterWindowUI, ChangeGovernorWindowUI, PlayerLevelUpWindowUI, MoneyNotEnoughWindowUI,
             DiamondBuyConfirmWindowUI, GeneralPopWindow, GeneralPaymentWindowUI, DownloadPopUI,
             LoseRecommandWeaponWindowUI, CurrencyRecommendationPopUI, WinRecommandWeaponWindowUI,
             RecommandWeaponTipWindowUI, SignInPopUI, DailyWeaponShowWindowUI, DailyRecommandWeaponWindowUI,
             PremiumPopUI, VIPComfirm, GoldPigTipWindowUI, SafeBoxTipWindowUI, TalentPopUI, pushGift,
             PlayAdsRewardWindowUI, giftPopWin, GoogleCloudPopUI, ExitGamePopWindow, GeneralTipWindowUI,
             SpecialPopWin, SubscriptionTipsUI, PVPmainUI, BuyingEquipmentsUI, BuyEquipmentsTypeUI,
             PlayerInfoUI, ChangeNamePopUI, ChangeHeadImagePopUI, SealUI, SealDetailPopWin, SealSilkBagPopWin,
             ShowGetSealsPopWin, EquipedSealDetailPopWin, NewSeasonPopWin, UniversalPopWin, TipPopWin,
             ChristmasShowUI, BuyChristmasWeaponUI, MailUI, ShowRankPopWin, PVPResultUI, PVPPrepareUI,
             PVPSeasonAwardUI, PVPSeasonAwardPopWin, PVPSearchWindowUI, SeasonEndGiftPopWin, PVPDownloadUI,
             BuyEquipmentWindowUI, NewSeasonRankPopWin, BuyWindowUI, BuyEquipmentFormShopWindowUI,
             ShowGoodsFormShopWindowUI, PlayerPVPLevelUpWindowUI, PVPActivityUI, PVPActivityDetailUI,
             SealRecommendationPopWin, HandBookDetailPopWin, BossUI, ActivityRuleWIn, NewMapPopWin,
             IOSTipPopWin, BuyRoleShowUI, GambleHudUI, GambleStartChallengeWindowUI, GambleTipsUI,
             PVPIntroducePremiumPopUI, PVPDetailPremiumPopUI, GambleReceivePrizeOutUI, GambleDieUI,
             GambleReadyUI, QTEUI, FirstBuyPopWin, VIPPlusComfirm, SelectMapPopWin, HuaWeiTipWindowUI,
             GVEmainUI, GVEMagickaUI, GVEMagickaDetailPopWin, ReplaceMagickaPopWin, GVEMagickaEquipedTips,
             GVEMagickaUnEquipedTips, MagickaChestPopWin, ShowGetMagickaPopWin, GVEHUDUI, GVEChallengePopUI,
             GVEDifSelectPopWin, GVEResultUI, GVEEnterGamePopWin, GVEActivityDetailUI, GVEDownloadUI,
             GVESeasonEndGiftPopWin, GVESeasonAwardUI, GVEPrepareUI, UPGVESkillWindowUI, GVESeasonAwardPopWin,
             BuyMagickaWindowUI, HalloweenShowUI, HalloweenPopUI, RuleWindow, CurrencyHolidayShowUI,
             BuyCurrencyGoodWindowUI, SignInPlayerPopUI, ReportPopWin, ReportSuccessPopWin, PVPHourRankingUI,
             PVPLevelRewardUI, SealDetailDazzlePopWin, PVPTalentUI, ShowGetSealDazzlePopWin, PVPDayRankingUI,
             RankListAwardPopWin, PVPRewardShowPopWin, GiftShopRolePointPopWin, PVPWeekRankingUI,
             ShowChestDetailPopWin, GiftSpecialPopWin, CheckPassActivityWin, NewbieTaskWindowUI,
             GiftActivityPopWin = 155, ShowTalentDetailPopWin, MessagePopUI, MessageTwoPopUI, MainTipsPopUI,
             WatchADS, PVP_WatchADS, PlayAdsWuRenJi, PVPCupPopUI, MainResultAdsPop, FreeWeaponLevelupPop,
             GoToShopGiftPop, NoADsPopWin, ExcellentGiftPopWin, HeadShotFreeVipPop, HeadShotFreeVipTipsPop,
             HeadShotFreeVipTipsEndPop, CustomViewPopUI, GuildWindowUI, MessageCustomPopUI, UISkip,
             LevelMainSelectUI, HunterMainUI, BuyingHunterWeaponsUI, HunterGiftBagUI,
             HudUI_Hunt_GameStartPanel, HuntUI_GameTipsPanel, Hud_MoneyDeficit, HunterDownloadUI,
             HunterEnterUI, HunterSetting, HunterWeaponLevelUp, HunterWeaponCompare, HunterChestUI_Info,
             HunterChestUI_OpenChest, HunterChestUI_ShowChest, HunterGuideStart, HunterGuideInBattle,
             HunterGuideBattleEnd, HunterMoneyDeficit, HunterShop, HunterTaskUI, HunterShopGiftPush,
             BuyingHunterBulletsUI, HunterBulletInfoView, HunterPlayerInfoUI, HunterRedeemCodePopUI,
             HunterRankUI, HunterRankSeasonEndPopup, HunterRankBattleEndUI, HunterShop_OkPOP,
             HunterShopGetGiftPOP, HunterNetworkError, HunterBindTipsUI, HunterWeaponGunLevelUp)

// Adds the name of a new window. Declare it in a header of its own, so that only the files that open the
// window are recompiled. Use the next free number:
//     inline const WinName kTradePopUI = NewWindow("TradePopUI", 210);
inline WinName NewWindow(const char* name, int32_t number) {
    DescribeEnum(WinName{}).Add(name, number);
    return static_cast<WinName>(number);
}

} // namespace game
