#include "game/hud/panels/HudUI_Hunt_GamePanel.h"

#include <cmath>
#include <utility>

#include "engine/ui/UiTweens.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/gun/GunEvents.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/hud/HunterFace.h"
#include "game/hud/panels/BulletCard.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/time/Timer.h"
#include "game/ui/widgets/Appear.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_GamePanel)

void HudUI_Hunt_GamePanel::OnCreated() {
    EventCenter::GetEvent(ConstKey::Event_Hunt_BuletFire)
        ->Register(this, &HudUI_Hunt_GamePanel::OnBulletFired);
    EventCenter::GetEvent(ConstKey::Event_PVP_AfterPlayerChangeWeapon)
        ->Register(this, &HudUI_Hunt_GamePanel::OnGunChanged);
}

void HudUI_Hunt_GamePanel::InitData() {
    for (const Ref<SceneObject>& each : {TimeEndTips, Clock, RoundObj}) each->SetActive(false);
    HunterFace::Player().Show(Icon1, TextName1, TextHuntScore3);
    HunterFace::Rival().Show(Icon2, TextName2, TextHuntScore4);
    TextHuntScore1->SetValue(0, 0);
    TextHuntScore2->SetValue(0, 0);
    TextRound->text = FormatText(Words("hunt_024"), 1);
    if (auto* timerCtrl = Battle().clock; timerCtrl && timerCtrl->timeClock) {
        turnTimer_ = timerCtrl->timeClock;
        turnTimer_->OnUpdate.Add(this, &HudUI_Hunt_GamePanel::UpdateClock);
        turnTimer_->OnComplete.Add(this, &HudUI_Hunt_GamePanel::OnTimeOut);
    }
    OnGunChanged();
    ShowBullets(Hunt().IsPlayerRound);
}

// ---- A turn ----

void HudUI_Hunt_GamePanel::RefreshRound(bool isRobotTurn, int roundNumber) {
    ShowBullets(!isRobotTurn);
    Appear(TimeEndTips, false);
    TextRound->text = FormatText(Words("hunt_024"), roundNumber);
    clockRoutine_.Stop();
    clockRoutine_ = StartRoutine(this, ShowClock(isRobotTurn));
}

Routine HudUI_Hunt_GamePanel::ShowClock(bool isRobotTurn) {
    Appear(Clock, false);
    Appear(RoundObj, false);
    co_await RealSeconds(2);
    PlayerClock->SetActive(!isRobotTurn);
    RivalClock->SetActive(isRobotTurn);
    UpdateClock();
    Appear(Clock, true);
    Appear(RoundObj, true);
}

void HudUI_Hunt_GamePanel::UpdateClock() {
    if (!turnTimer_) return;
    float remainingFraction =
        turnTimer_->defaultTime > 0 ? turnTimer_->remainTime / turnTimer_->defaultTime : 0;
    Slider1->SetValue(remainingFraction);
    Slider2->SetValue(remainingFraction);
    int secondsLeft = std::max(0, static_cast<int>(std::ceil(turnTimer_->remainTime)));
    Seconds->text = FormatText("{0}:{1:D2}", secondsLeft / 60, secondsLeft % 60);
    constexpr int kLastSeconds = 5;
    const bool isAlmostOver = secondsLeft <= kLastSeconds;
    Seconds->color = isAlmostOver ? LateColor : CalmColor;
    if (std::exchange(shownSeconds_, secondsLeft) != secondsLeft && isAlmostOver && secondsLeft > 0 &&
        Hunt().IsPlayerRound)
        PlayUISound("beijingtiaozheng");
}

void HudUI_Hunt_GamePanel::OnTimeOut() {
    ShowTimeEndTips(Words("hunt_061"));
    EventCenter::Dispatch(ConstKey::Event_HunterBattleTimeOut);
}

void HudUI_Hunt_GamePanel::ShowTimeEndTips(const std::string& text) {
    TimeEndTipsText->text = text;
    Appear(BlackFlyTip, false); // both notices have the same place
    Appear(TimeEndTips, true);
}

void HudUI_Hunt_GamePanel::HideNotices() {
    Appear(TimeEndTips, false);
    Appear(BlackFlyTip, false);
}

void HudUI_Hunt_GamePanel::AddScore(int addedScore, bool isPlayer) {
    int& totalScore = isPlayer ? scorePlayer : scoreRobot;
    int& previousScore = isPlayer ? curScorePlayer : curScoreRobot;
    previousScore = totalScore;
    totalScore += addedScore;
    (isPlayer ? TextHuntScore1 : TextHuntScore2)->SetValue(previousScore, totalScore);
    if (addedScore > 0) PlayUISound("huodechaopiao");
}

// Pulses twice, in red. The notice doesn't move, so that the animal at which the rival aims stays visible.
void HudUI_Hunt_GamePanel::ShowBlackFlyTipEffect() {
    if (noticePulse_) return;
    Ref<Transform> notice = BlackFlyTip->transform;
    BlackFlyTipRText->color = RedColor;
    Sequence pulse;
    pulse.Target(BlackFlyTip);
    for (int beat = 0; beat < 2; ++beat)
        pulse.Append(TweenScale(notice, 1.12f, 0.15f)).Append(TweenScale(notice, 1, 0.25f));
    pulse.RealTime().OnComplete([this] { BlackFlyTipRText->color = BlackFlyTipColor; });
    noticePulse_ = pulse;
}

// ---- Bullets ----

void HudUI_Hunt_GamePanel::ShowBullets(bool isPlayerTurn) {
    FillBulletCard();
    Appear(PlayerBullet, isPlayerTurn && !hasOtherGun_);
    Appear(AIBullet, !isPlayerTurn);
    BlackFlyTipRText->plain = true;
    BlackFlyTipRText->text = FormatText(Words("hunt_025"), HunterFace::Rival().name);
    Appear(BlackFlyTip, !isPlayerTurn);
}

void HudUI_Hunt_GamePanel::FillBulletCard() {
    const HunterBulletInfo* bulletInfo = Hunt().GetCurrentBullet();
    if (!bulletInfo) return;
    const HunterBullet& bullet = *bulletInfo->hunterBullet;
    const BulletCard card =
        Hunt().IsPlayerRound
            ? BulletCard{BattleName, BulletCount, BulletPenetrate, BulletDamageAdd, BulletScoreAdd, Bullet}
            : BulletCard{BattleNameAI,      BulletCountAI,    BulletPenetrateAI,
                         BulletDamageAddAI, BulletScoreAddAI, BulletAI};
    card.Fill(bullet);
    BulletLeftAI->text = std::to_string(bullet.bulletNum);
}

void HudUI_Hunt_GamePanel::OnGunChanged() {
    const Ref<Role> hunter = Player::player->role;
    const bool isCampaignGun = hunter && hunter->gun && !hunter->HuntRifle();
    if (std::exchange(hasOtherGun_, isCampaignGun) != isCampaignGun)
        Appear(PlayerBullet, !isCampaignGun && Hunt().IsPlayerRound);
}

// Updates both rows; only that of the current hunter is visible.
void HudUI_Hunt_GamePanel::OnBulletFired(bool) {
    Ref<Role> hunter = Player::player->role;
    if (!hunter || !hunter->gun) return;
    const int firedBulletCount = hunter->gun->maxCount - hunter->gun->currentBulletCount;
    BulletLeftAI->text = std::to_string(hunter->gun->currentBulletCount);
    for (const auto& bulletImages : {Bullet, BulletAI})
        for (size_t i = 0; i < bulletImages.size() && static_cast<int>(i) < firedBulletCount; ++i)
            Appear(bulletImages[i], false);
}

} // namespace game
