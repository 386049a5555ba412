// Keys and events that the hunt doesn't use. To use one there, move it to the module that it belongs to. An
// event also needs the types of its arguments.
#pragma once

#include "engine/reflect/Type.h"

namespace game::ConstKey {

// Separators of the lists in configuration texts.
inline constexpr char Spite0 = '_', Spite1 = '#', Spite2 = ',', Spite3 = '|', Spite4 = '*', Spite5 = '/';
inline constexpr char Spite6 = '$';

inline constexpr int maxChapter = 6;
inline constexpr int breakWeaponPartMaxLevel = 50;
inline constexpr int WeaponPartMaxLevel = 6;
inline constexpr int DB_ENERGY = 1;
inline constexpr int DB_SKIPGOLD = 2;
inline constexpr int DB_PASSEDMISSIONGOLD = 3;
inline constexpr int DB_RECOMMAND_WEAPON = 6;
inline constexpr const char* LOCAL_LEVEL_ID = "MapEditorLastLevelID";
inline constexpr const char* MUSIC_KEY = "MUSIC_OPEN";
inline constexpr const char* SOUND_KEY = "SOUND_OPEN";
inline constexpr const char* CONFIG_PATH = "{0}/Resources/Config/TaskEdit.json";
inline constexpr const char* LEVEL_DATA = "LevelData";
inline constexpr const char* Guide_DATA = "GuideData";
inline constexpr const char* LEVEL_DATA_PATH = "LevelData/{0}.json"; // below HUtils::AppContentPath()
inline constexpr const char* Guide_DATA_PATH = "GuideData/{0}.json";
inline constexpr const char* LocalMail =
    R"({"context":"mail03","expireTime":1599558797,"extra":"","id":0,"receiver":"0",)"
    R"("sendTime":1598953988,"sender":"0","title":"mail05","type":1})";
inline constexpr const char* ThanksGivingMail =
    R"({"context":"Thanksgiving","expireTime":1599558797,"extra":"","id":100002,"receiver":"0",)"
    R"("sendTime":1598953988,"sender":"0","title":"mail05","type":1,"rewards":{"gem":"10"},"mailState":3})";
inline constexpr const char* url_Server_Payment = "api/v1/user/payment";
inline constexpr const char* url_Server_Mail = "api/v1/ope/mail";
inline constexpr const char* url_Server_Tag = "api/v1/user/tag";
inline constexpr const char* url_Server_HunterSeason = "api/v1/rank/season";
inline constexpr const char* url_Server_HunterUpdatePlayerData = "api/v1/user/info";
inline constexpr const char* Event_Prop_Remove_Icon = "PropRemoveIcon";
inline constexpr const char* Event_AiCreat = "OnAiCreat";
inline constexpr const char* Event_BossHurt = "OnBossHurt";
inline constexpr const char* Event_ShieldValueChange = "OnShieldValueChange";
inline constexpr const char* Event_ShieldRelease = "OnShieldRelease";
inline constexpr const char* Event_OpenUI = "OnOpenUi";
inline constexpr const char* Event_PlayerHurt = "OnPlayerHurt";
inline constexpr const char* Event_LanternBreak = "1";
inline constexpr const char* Event_ArrowBeBlocked = "OnArrowBeBlocked";
inline constexpr const char* Event_WillSwitchUI = "OnWillSwtichUI";
inline constexpr const char* Event_GovernStateChanged = "OnGovernStateChanged";
inline constexpr const char* Event_AI_SwitchBehaviorTree = "Event_AI_Fight";
inline constexpr const char* Ui_Role_Any_State = "anyState";
inline constexpr const char* Ui_Role_Idle_Random = "idleRandom";
inline constexpr const char* CONFIG_DB_NAME = "config.db";
inline constexpr const char* Tag_Fire_Arrow = "FireArrow";
inline constexpr const char* Tag_AiAlive = "AlivePeople";
inline constexpr const char* StartTimeName = "start";
inline constexpr const char* EndTimeName = "end";
inline constexpr const char* AIGoodsHead = "AIGoods/Head/";
inline constexpr const char* AIGoodsHand = "AIGoods/Hand/";
inline constexpr const char* AIGoodsBack = "AIGoods/Back/";
inline constexpr const char* AITexture = "AITexture/";
inline constexpr const char* EquipmentIconPath = "UI/PVPEquipmentIcon/";
inline constexpr const char* AIGoodsHead2 = "ChapterGeneral/AIGoods/Head/";
inline constexpr const char* AIGoodsHand2 = "ChapterGeneral/AIGoods/Hand/";
inline constexpr const char* AIGoodsBack2 = "ChapterGeneral/AIGoods/Back/";
inline constexpr const char* GiftPVPEndTime = "GiftPVEPndTime";
inline constexpr const char* Event_HelicopterFireStope = "Event_HelicopterFirStope";

// ---- Keys whose text is their name ----
#define KEY(NAME) inline constexpr const char* NAME = #NAME;
#define KEYS(...) ENGINE_FOR_EACH(KEY, __VA_ARGS__)
KEYS(UNLOCK_CHAPTER, Music_Mute, FirstGetPig, GotoSHopGift, QTEFail, QTESucceed, ShowRightHandHidden,
     UnlockPVPGold, dailyGift, SpecialDiscountWeaponInfo, SpecialDiscountWeaponInfoID,
     NormalDiscountWeaponInfo, NormalDiscountWeaponInfoID, OnFirstBeginDrug, PreStartTask, DownLoadEvent,
     GiftPVEEndTime, Mail, SpecialGift, PushSpecialGift, GoldPigTip, OnCupChanged, OnCupChanged_Detail,
     NewSeasonStart, GVENewSeasonStart, OnGVECupChanged, SubState, WeekRankEndTime, SealItemRedPoing,
     SealGetItemRedPoint, GetMagickaRedPoint, BagMagickaRedPoint, PVPModeSelect, PVPMapLevelSelect,
     PVPMapLevelSelectRedPoint, PVPCloseMapLevelSelect, NewSeasonPVPItemRedPoint, NewSeasonGVEItemRedPoint,
     NewEquipmentUnlock, RoleSuitUnlock, RoleSuitPassiveSkillUnlock, PlayerFirstGamble,
     IsNeedRequestPVPServer, lastRequestPVPServerTime, Prefs_FirstEnterGVE, FirstLoginTime, GVEDifCount,
     RefreshSubpageWeaponUI, HourRankListScoreChange, WeekRankListScoreChange, DayRankListScoreChange,
     Newbie_CompleteGVE, Newbie_CompletePVP, Newbie_OpenGVEBox, Newbie_OpenPVPBox, Newbie_PassTask,
     Newbie_PassDailyMission, Newbie_PassGamble, Newbie_PVPCup, Newbie_PVPKill)
KEYS(Event_OnNativeVIPStateChanged, Event_WeaponPartCheck, Event_TutorialEnd, Event_TutorialStart,
     Event_Ai_BackNormal_Station, Event_RefArrow, Event_PropsTake, Event_PropsBroken, Event_BreakProps,
     Event_UIShowGirl, Event_DetonateBombs, Event_PropBomb, Event_AiRecover, Event_AiHeadShot, Event_UseSkill,
     Event_CantClickUI, Event_Eagle_Remove_Icon, Event_Eagle_Show_Icon, Event_OnBuySpecial,
     Event_PushGiftSuccess, Event_ChangeWeaponComplete, Event_VIPChangeOver, Event_BuySavingPig,
     Event_SavingPigClose, Event_HolidayStart, Event_HolidayEnd, Event_HadFlash, Event_CloseFlash,
     Event_WillThrowGrenade, Event_AICallHelp, Event_ModeSuccess, Event_PvpSuccess,
     Event_CompleteBlackBossShow, Event_RefreshSavingPot, Event_RefreshFileUI, Event_SealEquip, Event_GetSeal,
     Event_UpLevelSeal, Event_SealEquip_TX, Event_SealSort, Event_CheckPass, Event_SealPoint, Event_Activity,
     Event_SetPVPMode, Event_NewMail, Event_AI_Fight, Event_AI_PreHurt, Event_AI_Summon, Event_Skill_End,
     Event_Create_Danger, Event_PVP_OnPlayerDie, Event_PVP_OnPreRoleHurt, Event_PVP_OnRoleHurt,
     Event_PVP_OnAfterRoleHurt, Event_PVP_OnAfterRoleHurtValue, Event_PVP_OnHitRoleSkill, Event_PVP_OnHitRole,
     Event_PVP_PlayerRebirthWithTimer, Event_PVP_PlayerRebirthWithPay, Event_PVP_BattleRankChanged,
     Event_PVP_BattleAddScore, Event_PVP_BlockSuccess, Event_PVP_BlockFullSuccess, Event_PVP_BlockExit,
     Event_PVP_AfterArrowFire, Event_GVE_AfterArrowFire, Event_NewArrow, Event_PVP_OnAddSpeicalState,
     Event_PVP_OnRemoveSpeicalState, Event_PVP_PlayerStartDie, Event_PVP_AIIgnorePlayerHurt,
     Event_PVP_EquipUse, Event_PVP_BuyRoleBack, Event_PVP_BuyRoleSuccess, Event_GVE_RoleLevelUp,
     Event_PVP_UpLevel, Event_PVP_SuitRedPoint, Event_Gamble_RefHudReward, Event_Gamble_RefCostDamond,
     Event_Gamble_WeaponUI, Event_Gamble_WeaponTips, Event_Gamble_GambleEnd, Event_Gamble_GambleDieHide,
     Event_Gamble_DieStopAutomatic, Event_Gamble_CloseDieUI, Event_VIPPlusChange, Event_RefRoleBtn,
     Event_Gamble_BattleStateChanged, Event_Gamble_EnterNextRound, Event_PVP_OnAISNFire,
     Event_RefreshMagickaUI, Event_RefreshMagickaEquipEffect, Event_PVP_TestStart, Event_PVP_SeasonRankSelect,
     Event_PVP_SeasonHistoryRankSave, Event_Guide_PlayerGoven, Event_CommunityForumWebIsActive,
     Event_CloseWebView, Event_PVP_ShieldSkillUse, Event_PVP_OnUseSkill)
KEYS(Event_PVP_OnBrokenSkillShield, Event_LimitReload, Event_GVE_OnAIDie, Event_GVE_OnAIDieNew,
     Event_GVE_OnAIDieNotChangeScore, Event_GVE_TargetHpChanged, Event_GVE_TargetHpChangedShield,
     Event_GVE_AIHpChangedShield, Event_GVE_TargetHpReduce, Event_GVE_TargetObstacleHpChanged,
     Event_GVE_TotalScoreChanged, Event_RefreshDifUI, Event_GVE_CreateAI, Event_GVE_AddSkillPercent,
     Event_GVE_SoulNumChangePercent, Event_PopIgnoreReloadEffect, Event_GVE_MagickaCrystal,
     Event_GVE_RefAICount, Event_GVE_BossComeOn, Event_GVE_OnAIChangeHP, Event_EndGVEGame, Event_GetGVEChest,
     Event_GVE_EagleLeave, Event_GVE_TimeLimitMagickaEnd, Event_GetHalloweenGift,
     Event_CloseServerSignInPopWin, Event_BuyCurrencyShopItem, Event_GVE_PlayerKnifeCount,
     Event_PVP_RefKnifeIcon, Event_PVPTalent_RefreshUI, Event_PVP_BattleEndForDayRankList,
     Event_PVPLevelUpEquipment, Event_PVPGetEquipment, Event_ChallengeRankListEnd, Event_PlayAds,
     Event_OpenChest, Event_PVPTalentUpLevel, Event_PVPBombSkillHP, Event_PVPBombSkillKillScore,
     Event_RefCheckPassRedPoint, Event_RefCheckPassGetReward, Event_RefCheckPassTask, Event_RefTask,
     Event_WeapontypeSelect, Event_OutGuide, Event_OpenGamePase, Event_WeaponPartUpLevel, Event_WeaponBuyBack,
     Event_PigEffect, Event_WeaponPartInfoRef, Event_HaveCameraWarning, Event_AIThrowGrenades,
     Event_AICancellThrowGrenades, Event_FighterMissileBomb, Event_TankTracksBomb, Event_TankAttack,
     Event_FighterFireMissile, Event_FighterFireBullet, Event_FighterKillPlayer, Event_Event_Success,
     Event_PVEHeadShot, Event_AttackPlayerAI, Event_OutPVPSearch, Event_HelicopterFire, Event_AI_OnceKillNum,
     Event_HunterTaskMainUIPopup, Event_HuntGroundGiftGroupShelf, Event_PlayerBattleResult,
     Event_TalentGuideRedPoint)
#undef KEYS
#undef KEY

} // namespace game::ConstKey
