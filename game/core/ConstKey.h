// The words that the whole game shares: keys of stored preferences, paths of the game server, and the names
// of events. What only one subsystem raises and a few hear stands in a header of its own, which opens the
// namespace again, as `battle/HuntEvents.h` does: everybody waits for this one to compile.
//
// An event's name carries the types that travel with it, so raising or hearing it with others doesn't
// compile:
//
//     EventCenter::Dispatch(ConstKey::Event_HunterWeaponLevelUp, rifle);
//     EventCenter::GetEvent(ConstKey::Event_HunterWeaponLevelUp)->Register(this, &RifleList::OnLevelUp);
//
// Texts reach stored files, the server and analytics, so their spelling stays as it is, slips included.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/core/DateTime.h"
#include "game/core/GameEvent.h"

namespace engine {
enum class ScreenOrientation : int32_t;
}

namespace game {

// What travels with events. Objects go as references, which are none once the object is gone, plain records
// as shared pointers.
class AIBase;
class Buff;
class GameTaskItem;
class HunterBulletInfo;
class HunterWeaponInfo;
class IArrow;
class IAttackObject;
class IHitObject;
class IRole;
struct KillWayInfo;
class Mission;
class NodeInfo;
class PlayMode;
class PropsModel;
class PurchaseItem;
struct TestLevelData;
class WeaponInfo;
enum class AIEventName : int32_t;
enum class AIState : int32_t;
enum class E_WeaponSort : int32_t;
enum class HitMaterial : int32_t;
enum class ModeType : int32_t;
enum class NewGiftType : int32_t;
enum class Quality : int32_t;
enum class WeaponPartName : int32_t;
enum class WinName : int32_t;
enum class energyType : int32_t;

#define KEY(NAME) inline constexpr const char* NAME = #NAME;
#define KEYS(...) ENGINE_FOR_EACH(KEY, __VA_ARGS__)
#define EVENT(NAME, ...) inline constexpr EventName<__VA_ARGS__> NAME{#NAME};

namespace ConstKey {

inline constexpr int maxChapter = 6;
inline constexpr int breakWeaponPartMaxLevel = 50;
inline constexpr int WeaponPartMaxLevel = 6;
inline constexpr int DB_ENERGY = 1;
inline constexpr int DB_SKIPGOLD = 2;
inline constexpr int DB_PASSEDMISSIONGOLD = 3;
inline constexpr int DB_RECOMMAND_WEAPON = 6;

// Separators of the lists in configuration texts.
inline constexpr char Spite0 = '_', Spite1 = '#', Spite2 = ',', Spite3 = '|', Spite4 = '*', Spite5 = '/';
inline constexpr char Spite6 = '$';

// ---- Events that the game raises or hears ----
EVENT(LastLoginDay, DateTime)
EVENT(Event_RefreshSettingCloudUI)
EVENT(Event_GamePlay)
EVENT(Event_EnterLevelSelect)
inline constexpr EventName<Ref<AIBase>> Event_Ai_Remove_Icon{"AiRemoveIcon"};
inline constexpr EventName<Ref<AIBase>, AIState, AIState> Event_Ai_Change_Station{"AiChangeStation"};
inline constexpr EventName<Ref<Buff>> Event_AddBuff{"OnPlayerAddBuff"};
inline constexpr EventName<Ref<Buff>> Event_RemoveBuff{"OnPlayerRemoveBuff"};
EVENT(Event_PropsEvent, std::string, Ref<PropsModel>)
EVENT(Event_PropsCreat, Ref<PropsModel>)
EVENT(Event_NodeAnimator, std::string)
EVENT(Event_NodeAnimatorFinish, std::string)
EVENT(LastArrow)
inline constexpr EventName<Ref<IHitObject>, Ref<AIBase>> Event_AiHurt{"OnAiHurt"};
inline constexpr EventName<Ref<IHitObject>, Ref<AIBase>, Ref<IAttackObject>> Event_AiBeHurt{"OnAiBeHurt"};
inline constexpr EventName<Ref<AIBase>, Ref<IHitObject>, std::vector<KillWayInfo>> Event_AiDead{"OnAiDead"};
inline constexpr EventName<> Event_ArrowHitSomeThing{"OnHitSomething"};
inline constexpr EventName<Ref<AIBase>> Event_PlayerDie{"OnPlayerDie"};
inline constexpr EventName<std::shared_ptr<const NodeInfo>> Event_ChangeCurrentEvent{"OnChangeCurrentEvent"};
EVENT(Event_PlayerShot)
EVENT(Event_FalconProtection)
EVENT(Event_BattleController, std::string)
EVENT(Event_SkillPointChange, int64_t)
EVENT(Event_OnEquipWeapon, Ref<WeaponInfo>)
EVENT(Event_OnSelectLevel, Ref<Mission>)
EVENT(Event_OnEnergyChanged, int)
EVENT(Event_OnEnergyChangedWithOffset, int, int, energyType)
EVENT(Event_OnUpdateWeaponPart, Ref<WeaponInfo>, WeaponPartName, int)
EVENT(Event_OnSelectMode, Ref<PlayMode>)
EVENT(Event_OnChapterComplete, int)
EVENT(Event_OnBuyCurrencyRecommendationPopUI)
EVENT(Event_BuyGiftSuccess)
EVENT(Event_RefreshGift)
EVENT(Event_VIPChange)
EVENT(Event_SwitchSelectGiftType, NewGiftType)
EVENT(Event_SwitchType, NewGiftType)
EVENT(Event_RefreshFreePurchaseTip)
EVENT(Event_PopRewardEnd)
EVENT(Event_SelectChapter, int)
EVENT(Event_CheckSubState)
EVENT(Event_ScreenOrientationChange, ScreenOrientation)
EVENT(Envnt_UI_Open, WinName, std::string)
EVENT(Envnt_UI_CloseStart, WinName)
EVENT(Event_RefreshLevelSelect)
EVENT(Event_CompleteCloseAnim, WinName)
EVENT(Event_DeviceQualityChanged, Quality)
EVENT(Event_SpecialGiftFalsh)
EVENT(Event_ChangeName)
EVENT(Event_ChangeHead)
EVENT(Event_BGMuteAudio, bool)
EVENT(Event_AI_Interaction, Ref<AIBase>, Ref<AIBase>, AIEventName)
EVENT(Event_Start_BT)
EVENT(OnRoleTargetChanged, Ref<IHitObject>, float)
EVENT(BranchTaskComplete, Ref<GameTaskItem>)
EVENT(BranchTaskChanged)
inline constexpr EventName<> TaskKillSomeKeyAIChanged{"BranchTaskChanged"};
EVENT(StartTask)
EVENT(Event_PVP_OnRoleDie, Ref<IRole>, Ref<IRole>, HitMaterial, Ref<IArrow>)
EVENT(Event_PVP_OnRoleRebirth, Ref<IRole>)
EVENT(Event_PVP_MilepostRef, int)
EVENT(Event_PVP_CompletePVP, bool)
EVENT(Event_PVP_AfterPlayerChangeWeapon)
EVENT(Event_RefLoginAccount)
EVENT(Event_CommunityForum)
EVENT(Event_PopDeclarationOfDeath)
EVENT(Event_RefThanksIntegral, int)
EVENT(Event_ServerSignInSuccess)
EVENT(Event_MissionComplete)
EVENT(Event_SpendDiamond, int64_t)
EVENT(Newbie_FreeVIP)
EVENT(Newbie_HeadShot)
EVENT(Newbie_OwnTypeWeapon)
EVENT(Newbie_OwnWeapon)
EVENT(Newbie_PassMission, ModeType)
EVENT(Newbie_ReceiveFreeDiamond)
EVENT(Event_MagnificationChange, int)
EVENT(Event_FindRole, Ref<SceneObject>)
EVENT(Event_FireAI)
EVENT(Event_UAVFly)
EVENT(Event_UAVFlyEnd)
EVENT(Event_WeaponTipsBtn)
EVENT(Event_RestSniperGunSlider)
EVENT(Event_RefMainAds)
EVENT(Event_PVEResultADS)
EVENT(Event_CGSkip)
EVENT(Event_Hunt_Score)
EVENT(Event_Hunt_GuideStartBattle)
EVENT(Event_AI_ChainKill)
EVENT(Event_AI_HideKill)
EVENT(Event_HunterMainUIChangeStartBattleCost, int, int, bool)
EVENT(Event_HunterMainUIStartBattle, int, std::shared_ptr<const TestLevelData>)
EVENT(Event_HunterWeaponLevelUp, int)
EVENT(Event_HunterWeaponUnlockRefreshUI, Ref<HunterWeaponInfo>)
EVENT(Event_HunterWeaponEquip, Ref<HunterWeaponInfo>)
EVENT(Event_HunterGroundUnLockEffectMask)
EVENT(Event_HuntGiftGroupShelf)
EVENT(Event_HunterTaskGetAward, Ref<Transform>)
EVENT(Event_RankListDataGetEnd)
EVENT(Event_RefreshGiftBagUI)
EVENT(Event_RefreshGiftBagUIRedDot)
EVENT(Event_closeHunterRankSeasonEndPopup)
EVENT(Event_HunterUnLockChapterUpdate)
EVENT(Event_ShelfPackage, Ref<PurchaseItem>)
EVENT(Event_UnShelfPackage, Ref<PurchaseItem>)
EVENT(Event_HunterRankTimeEndRafresh)
EVENT(Event_CloseHunterRankBattleEndPopup)
EVENT(Event_RefreshHunterTask)
EVENT(Event_CloseHunterRankBattleEndUIShowUnLockGroundEffect)
EVENT(Event_WeaponSort, E_WeaponSort)
EVENT(Event_WeaponSortPower, E_WeaponSort)
EVENT(Event_HunterBulletEquip, Ref<HunterBulletInfo>)
EVENT(Event_HunterBulletNotEnough)
EVENT(Event_HunterBulletGetNewBullet)
EVENT(Event_HunterBulletNotEnoughFromBulletInfoBack)
EVENT(Event_PlayerAttackFriend)
EVENT(Event_LastBullt)

// ---- Texts of their own ----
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
inline constexpr const char* SignInServer = "api/v1/user/login";
inline constexpr const char* url_Server_CloudSql = "api/v1/user/archive";
inline constexpr const char* BindServer = "api/v1/user/bind";
inline constexpr const char* UnBindServer = "api/v1/user/unbind";
inline constexpr const char* url_Server_Payment = "api/v1/user/payment";
inline constexpr const char* url_Server_Mail = "api/v1/ope/mail";
inline constexpr const char* url_Server_Tag = "api/v1/user/tag";
inline constexpr const char* url_Server_CDKey = "api/v1/activity/redeem";
inline constexpr const char* url_Server_HunterRankList = "api/v1/rank/current";
inline constexpr const char* url_Server_HunterUpdateRankList = "api/v1/rank/update";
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
inline constexpr const char* Tag_Ai_Dead = "DeadPeople";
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

// ---- Texts that read like their names ----
KEYS(PlayerServerData, PlayerServerEndTime, PlayerServerToken, PlayerServerUID, UNLOCK_CHAPTER, Music_Mute,
     FirstGetPig, GotoSHopGift, UpDateDataVersion, FGALoginType, AppleLoginSuccess, FaceBookLoginSuccess,
     QTEFail, QTESucceed, ShowRightHandHidden, UnlockPVPGold, dailyGift, SpecialDiscountWeaponInfo,
     SpecialDiscountWeaponInfoID, NormalDiscountWeaponInfo, NormalDiscountWeaponInfoID, OnFirstBeginDrug,
     PreStartTask, DownLoadEvent, GiftPVEEndTime, SwitchDay, Mail, IsNewUser, SpecialGift, PushSpecialGift,
     GoldPigTip, OnCupChanged, OnCupChanged_Detail, NewSeasonStart, GVENewSeasonStart, OnGVECupChanged,
     Language_LOGO, SubState, WeekRankEndTime, SealItemRedPoing, SealGetItemRedPoint, GetMagickaRedPoint,
     BagMagickaRedPoint, PVPModeSelect, PVPMapLevelSelect, PVPMapLevelSelectRedPoint, PVPCloseMapLevelSelect,
     NewSeasonPVPItemRedPoint, NewSeasonGVEItemRedPoint, NewEquipmentUnlock, RoleSuitUnlock,
     RoleSuitPassiveSkillUnlock, PlayerFirstGamble, IsNeedRequestPVPServer, lastRequestPVPServerTime,
     Prefs_FirstEnterGVE, FirstLoginTime, GVEDifCount, RefreshSubpageWeaponUI, HourRankListScoreChange,
     WeekRankListScoreChange, DayRankListScoreChange, Newbie_CompleteGVE, Newbie_CompletePVP,
     Newbie_OpenGVEBox, Newbie_OpenPVPBox, Newbie_PassTask, Newbie_PassDailyMission, Newbie_PassGamble,
     Newbie_PVPCup, Newbie_PVPKill)

// Names of events that nothing raises or hears any more.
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
     Event_CloseWebView, Event_PVP_ShieldSkillUse, Event_PVP_OnUseSkill, Event_PVP_OnBrokenSkillShield,
     Event_LimitReload, Event_GVE_OnAIDie, Event_GVE_OnAIDieNew, Event_GVE_OnAIDieNotChangeScore,
     Event_GVE_TargetHpChanged, Event_GVE_TargetHpChangedShield, Event_GVE_AIHpChangedShield,
     Event_GVE_TargetHpReduce, Event_GVE_TargetObstacleHpChanged, Event_GVE_TotalScoreChanged,
     Event_RefreshDifUI, Event_GVE_CreateAI, Event_GVE_AddSkillPercent, Event_GVE_SoulNumChangePercent,
     Event_PopIgnoreReloadEffect, Event_GVE_MagickaCrystal, Event_GVE_RefAICount, Event_GVE_BossComeOn,
     Event_GVE_OnAIChangeHP, Event_EndGVEGame, Event_GetGVEChest, Event_GVE_EagleLeave,
     Event_GVE_TimeLimitMagickaEnd, Event_GetHalloweenGift, Event_CloseServerSignInPopWin,
     Event_BuyCurrencyShopItem, Event_GVE_PlayerKnifeCount, Event_PVP_RefKnifeIcon, Event_PVPTalent_RefreshUI,
     Event_PVP_BattleEndForDayRankList, Event_PVPLevelUpEquipment, Event_PVPGetEquipment,
     Event_ChallengeRankListEnd, Event_PlayAds, Event_OpenChest, Event_PVPTalentUpLevel, Event_PVPBombSkillHP,
     Event_PVPBombSkillKillScore, Event_RefCheckPassRedPoint, Event_RefCheckPassGetReward,
     Event_RefCheckPassTask, Event_RefTask, Event_WeapontypeSelect, Event_OutGuide, Event_OpenGamePase,
     Event_WeaponPartUpLevel, Event_WeaponBuyBack, Event_PigEffect, Event_WeaponPartInfoRef,
     Event_HaveCameraWarning, Event_AIThrowGrenades, Event_AICancellThrowGrenades, Event_FighterMissileBomb,
     Event_TankTracksBomb, Event_TankAttack, Event_FighterFireMissile, Event_FighterFireBullet,
     Event_FighterKillPlayer, Event_Event_Success, Event_PVEHeadShot, Event_AttackPlayerAI,
     Event_OutPVPSearch, Event_HelicopterFire, Event_AI_OnceKillNum, Event_HunterTaskMainUIPopup,
     Event_HuntGroundGiftGroupShelf, Event_PlayerBattleResult, Event_TalentGuideRedPoint)

} // namespace ConstKey

#undef EVENT
#undef KEYS
#undef KEY

} // namespace game
