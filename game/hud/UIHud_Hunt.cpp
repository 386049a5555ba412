#include "game/hud/UIHud_Hunt.h"

#include "game/battle/BattleHuntController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/hud/CustomPlace.h"
#include "game/hud/aim/GunInputUIPartBase.h"
#include "game/hud/aim/LetTouchesThrough.h"
#include "game/hud/aim/SniperGunInputPart.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/Player.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/role/Buff.h"

namespace game {

REGISTER_COMPONENT(UIHud_Hunt)

namespace {

void SetAimingAllowed(bool isAllowed) {
    if (auto* playerCtrl = Battle().player) playerCtrl->SwitchCanBeControl(isAllowed);
}

} // namespace

void UIHud_Hunt::OnPause() {
    GameDebug::Log("a match can't be paused");
}

void UIHud_Hunt::CloseAll(bool) {
    GameDebug::Log("the hunt's HUD is closed");
    object->SetActive(false);
}

void UIHud_Hunt::OnChildStart() {
    UIViewBase::OnChildStart();
    Chat->ChatBtn->SetActive(!IsTutorial());
    LetTouchesThrough(*GamePanel->object);
    if (auto aimInput = InputContent->FirstBelow<SniperGunInputPart>(true))
        aimInput->OnBreath.Add(LessonPanel.Get(), &HudUI_Hunt_LessonPanel::SetOutOfBreath);
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register(this, &UIHud_Hunt::OnAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register(this, &UIHud_Hunt::OnRemoveBuff);
    EventCenter::GetEvent(ConstKey::Event_HunterBattleStartTimePlayEvent)
        ->Register(this, &UIHud_Hunt::OnStartTimeline);
    EventCenter::GetEvent(ConstKey::Event_HunterBattleStartEvent)->Register(this, &UIHud_Hunt::OnTurnBegins);
    EventCenter::GetEvent(ConstKey::Event_HunterBattleTimeOut)->Register(this, &UIHud_Hunt::OnTimeOut);
    EventCenter::GetEvent(ConstKey::Event_HunterBattleRoundSwitch)
        ->Register(this, &UIHud_Hunt::OnRoundSwitch);
    EventCenter::GetEvent(ConstKey::Event_Chat)->Register(this, &UIHud_Hunt::OnChat);
}

// The rifle's card and the button that closes the scope are never shown together. They share a place, and the
// player's setting for it.
void UIHud_Hunt::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    if (auto aimInput = InputContent->FirstBelow<SniperGunInputPart>(true)) {
        CustomPlace::Arrange(aimInput->Zoomed, "Magnification_Cus");
        CustomPlace::Arrange(aimInput->CloseScope, "Shot_Cus");
    }
    CustomPlace::Arrange(WeaponTipsPanel->object, "Shot_Cus");
    CustomPlace::Arrange(GamePanel->PlayerBullet, "BulletNumber_Cus");
    CustomPlace::Arrange(GamePanel->AIBullet, "BulletNumber_Cus");
}

Ref<AimInput> UIHud_Hunt::Input() {
    Ref<SceneObject> inputObject = InputContent->Child(0);
    return inputObject ? inputObject->Get<AimInput>() : nullptr;
}

// ---- A turn ----

void UIHud_Hunt::OnGamePlace(E_RunPlace turnPosition, std::function<void()> onFinished) {
    GuaranteedCallback callback(std::move(onFinished));
    if (turnPosition == E_RunPlace::End || turnPosition == E_RunPlace::NodeEnd)
        return AIRoundShowMask->SetActive(false);
    if (turnPosition == E_RunPlace::Normal && IsTutorial()) {
        StartRoutine(this, ShowTutorialStart(std::move(callback)));
        return;
    }
    if (turnPosition == E_RunPlace::Normal || turnPosition == E_RunPlace::Open) {
        Appear(GamePanel, true);
        GamePanel->InitData();
        Chat->HideBubbles();
    }
    Chat->PlaceAtEdges(true);
    Appear(Chat->ChatBtn, true);
    ShowRifleCard(true);
    if (auto aimInput = InputContent->FirstBelow<GunInputUIPartBase>(true)) aimInput->ShowMagazine();
    StartRoutine(this, ShowRoundTips(!Hunt().IsPlayerRound, Hunt().CurNodeIndex + 1, std::move(callback)));
}

Routine UIHud_Hunt::ShowTutorialStart(GuaranteedCallback onFinished) {
    // Prepares the pictures of the scope and the results while the player reads the banner.
    StartRoutine(this, PreparePictures(object));
    Appear(BattleStartObj, true);
    ShootMask->SetActive(true);
    co_await Seconds(1);
    Appear(BattleStartObj, false);
    ShootMask->SetActive(false);
    LessonPanel->Begin(true);
    onFinished.Call();
}

Routine UIHud_Hunt::ShowRoundTips(bool isRobotTurn, int roundNumber, GuaranteedCallback onFinished) {
    AIRoundShowMask->SetActive(isRobotTurn);
    co_await RealSeconds(0.5f);
    StartRoutine(this, PreparePictures(object)); // while the player reads the banner
    RoundPanel->InitData(isRobotTurn, roundNumber);
    GamePanel->RefreshRound(isRobotTurn, roundNumber);
    Appear(RoundPanel, true);
    ShootMask->SetActive(true);
    co_await RealSeconds(1.8f);
    Appear(RoundPanel, false);
    ShootMask->SetActive(false);
    if (!isRobotTurn) LessonPanel->Begin(false);
    onFinished.Call();
}

void UIHud_Hunt::ShowTimeEndTips(const std::string& text) {
    LessonPanel->End(); // it would cover the notice
    GamePanel->ShowTimeEndTips(text);
}

void UIHud_Hunt::AIRoundShowMaskClick() {
    GamePanel->ShowBlackFlyTipEffect();
}

void UIHud_Hunt::OnStartTimeline(bool isPlaying) {
    if (isPlaying) return Mask->SetActive(true);
    Appear(BattleStartObj, true);
    ShootMask->SetActive(true);
}

void UIHud_Hunt::OnTurnBegins(bool) {
    Appear(BattleStartObj, false);
    Mask->SetActive(false);
    ShootMask->SetActive(false);
}

void UIHud_Hunt::OnTimeOut() {
    LessonPanel->End();
    Mask->SetActive(true);
}

// ---- A shot ----

void UIHud_Hunt::ShowRifleCard(bool isShow) {
    if (IsTutorial()) return;
    const HunterWeaponInfo* rifle = isShow ? Hunt().GetCurrentWeapon() : nullptr;
    if (rifle) WeaponTipsPanel->InitData(*rifle);
    Appear(WeaponTipsPanel, rifle != nullptr);
}

void UIHud_Hunt::OnAddBuff(Ref<Buff> buff) {
    switch (buff->buffID) {
    case BuffID::GunOpenAim:
        if (Hunt().IsPlayerRound) Chat->ChatClose(); // it would cover the scope
        return ShowRifleCard(false);
    case BuffID::GunCloseAim: return ShowRifleCard(true);
    case BuffID::HuntGunFire: Mask->SetActive(true); return SetAimingAllowed(false);
    default: return;
    }
}

void UIHud_Hunt::OnRemoveBuff(Ref<Buff> buff) {
    // Shows the rifle's card if the player leaves the scope without a shot: `GunCloseAim` isn't added then.
    if (buff->buffID == BuffID::GunAim) ShowRifleCard(true);
    if (buff->buffID != BuffID::HuntGunFire) return;
    Mask->SetActive(false);
    if (Hunt().IsPlayerRound && isTurnRunning_) SetAimingAllowed(true);
}

void UIHud_Hunt::OnRoundSwitch(bool isTurnOver) {
    if (isTurnOver) LessonPanel->End();
    isTurnRunning_ = !isTurnOver;
}

void UIHud_Hunt::ShowInputContent(bool isShow) {
    InputContent->SetActive(isShow);
}

void UIHud_Hunt::ShowKillPrayMask(bool isShow) {
    Appear(KillPrayMask, isShow);
}

void UIHud_Hunt::ShowShotTips(const HuntShootMath&, const HuntShootScore& shotResult,
                              E_ShootEvaluate verdict) {
    ShotTipsPanel->object->SetActive(true);
    if (shotResult.Ai && shotResult.Ai->aiView) ShotTipsPanel->KeepClearOfHead(*shotResult.Ai->aiView);
    ShotTipsPanel->InitData(shotResult, verdict);
    LessonPanel->OnAnimalHit(shotResult.BodyPart != E_BodyPort::Body);
    if (verdict != E_ShootEvaluate::Hurt) LessonPanel->End();
}

// ---- Results ----

void UIHud_Hunt::ShowBattleRoundEndPanel(const HuntRoundInfo& round, E_Role role,
                                         std::function<void()> onClose) {
    const bool isPlayerTurn = role == E_Role::Player;
    const auto& animalRecords = isPlayerTurn ? round.Player_AiHitShootInfos : round.AI_AiHitShootInfos;
    if (IsTutorial()) {
        LessonPanel->End();
        BattleRoundEndPanel->GuideInitData(animalRecords);
        AnalyticsSDKManager::AnalyticsEvent("guide", E_AnalyticsType::QarnData,
                                            {{"guide_id", "tutorial_step_2_8"}});
        return;
    }
    Chat->HideBubbles();
    Chat->ChatClose();
    Chat->PlaceAtEdges(false);
    Appear(Chat->ChatBtn, false);
    GamePanel->HideNotices();
    ShootMask->SetActive(true);
    BattleRoundEndPanel->InitData(animalRecords, std::move(onClose));
}

void UIHud_Hunt::ShowBattleEndPanel(const std::vector<HuntRoundInfo>& rounds, std::function<void()> onClose) {
    AIRoundShowMask->SetActive(false);
    Chat->HideBubbles();
    Appear(Chat->ChatBtn, false); // the panel has a button of its own
    Chat->PlaceAtEdges(false);
    Chat->MoveBelowResult();
    BattleEndPanel->InitData(rounds, std::move(onClose));
}

void UIHud_Hunt::OnChat(E_AIChatState reason, bool isPlayerTurn, float ring, bool isPlayerBehind,
                        bool hasPlayerLost) {
    const auto& rival = Hunt().HunterRobot;
    if (IsTutorial() || !HuntChat::RivalMaySpeak() || !rival) return;
    auto mood =
        RobotChat::Mood(rival->FriendlyNum, {reason, isPlayerTurn, ring, isPlayerBehind, hasPlayerLost});
    Chat->RivalSays(mood ? std::optional(RobotChat::Says(*mood, Hunt().PlayerShootsAgain)) : std::nullopt,
                    reason == E_AIChatState::RandomNum ? 0 : 0.5f);
}

} // namespace game
