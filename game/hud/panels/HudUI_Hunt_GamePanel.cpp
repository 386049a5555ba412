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
    for (const Ref<SceneObject>& later : {TimeEndTips, Clock, RoundObj}) later->SetActive(false);
    HunterFace::Player().Show(Icon1, TextName1, TextHuntScore3);
    HunterFace::Rival().Show(Icon2, TextName2, TextHuntScore4);
    TextHuntScore1->SetValue(0, 0);
    TextHuntScore2->SetValue(0, 0);
    TextRound->text = FormatText(Words("hunt_024"), 1);
    if (auto* time = Battle().clock; time && time->timeClock) {
        clock_ = time->timeClock;
        clock_->OnUpdate.Add(this, &HudUI_Hunt_GamePanel::OnClock);
        clock_->OnComplete.Add(this, &HudUI_Hunt_GamePanel::OnTimeOut);
    }
    OnGunChanged();
    ShowBullets(Hunt().IsPlayerRound);
}

// ---- A turn ----

void HudUI_Hunt_GamePanel::RefreshRound(bool isRobot, int roundValue) {
    ShowBullets(!isRobot);
    Appear(TimeEndTips, false);
    TextRound->text = FormatText(Words("hunt_024"), roundValue);
    showsClock_.Stop();
    showsClock_ = StartRoutine(this, ShowClock(isRobot));
}

Routine HudUI_Hunt_GamePanel::ShowClock(bool isRobot) {
    Appear(Clock, false);
    Appear(RoundObj, false);
    co_await RealSeconds(2);
    PlayerClock->SetActive(!isRobot);
    RivalClock->SetActive(isRobot);
    OnClock();
    Appear(Clock, true);
    Appear(RoundObj, true);
}

void HudUI_Hunt_GamePanel::OnClock() {
    if (!clock_) return;
    float left = clock_->defaultTime > 0 ? clock_->remainTime / clock_->defaultTime : 0;
    Slider1->SetValue(left);
    Slider2->SetValue(left);
    int seconds = std::max(0, static_cast<int>(std::ceil(clock_->remainTime)));
    Seconds->text = FormatText("{0}:{1:D2}", seconds / 60, seconds % 60);
    constexpr int kLast = 5; // seconds
    const bool isLast = seconds <= kLast;
    Seconds->color = isLast ? LateColor : CalmColor;
    if (std::exchange(shown_, seconds) != seconds && isLast && seconds > 0 && Hunt().IsPlayerRound)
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

void HudUI_Hunt_GamePanel::AddScore(int score, bool isPlayer) {
    int& total = isPlayer ? scorePlayer : scoreRobot;
    int& before = isPlayer ? curScorePlayer : curScoreRobot;
    before = total;
    total += score;
    (isPlayer ? TextHuntScore1 : TextHuntScore2)->SetValue(before, total);
    if (score > 0) PlayUISound("huodechaopiao");
}

// Pulses twice, in red. The notice doesn't move, so that the animal at which the rival aims stays visible.
void HudUI_Hunt_GamePanel::ShowBlackFlyTipEffect() {
    if (notice_) return;
    Ref<Transform> notice = BlackFlyTip->transform;
    BlackFlyTipRText->color = RedColor;
    Sequence moves;
    moves.Target(BlackFlyTip);
    for (int beat = 0; beat < 2; ++beat)
        moves.Append(TweenScale(notice, 1.12f, 0.15f)).Append(TweenScale(notice, 1, 0.25f));
    moves.RealTime().OnComplete([this] { BlackFlyTipRText->color = BlackFlyTipColor; });
    notice_ = moves;
}

// ---- Bullets ----

void HudUI_Hunt_GamePanel::ShowBullets(bool isPlayer) {
    FillBullets();
    Appear(PlayerBullet, isPlayer && !hasOtherGun_);
    Appear(AIBullet, !isPlayer);
    BlackFlyTipRText->plain = true;
    BlackFlyTipRText->text = FormatText(Words("hunt_025"), HunterFace::Rival().name);
    Appear(BlackFlyTip, !isPlayer);
}

void HudUI_Hunt_GamePanel::FillBullets() {
    const HunterBulletInfo* bullet = Hunt().GetCurrentBullet();
    if (!bullet) return;
    const HunterBullet& kind = *bullet->hunterBullet;
    const BulletCard card =
        Hunt().IsPlayerRound
            ? BulletCard{BattleName, BulletCount, BulletPenetrate, BulletDamageAdd, BulletScoreAdd, Bullet}
            : BulletCard{BattleNameAI,      BulletCountAI,    BulletPenetrateAI,
                         BulletDamageAddAI, BulletScoreAddAI, BulletAI};
    card.Fill(kind);
    BulletLeftAI->text = std::to_string(kind.bulletNum);
}

void HudUI_Hunt_GamePanel::OnGunChanged() {
    const Ref<Role> hunter = Player::player->role;
    const bool isOther = hunter && hunter->gun && !hunter->HuntRifle();
    if (std::exchange(hasOtherGun_, isOther) != isOther)
        Appear(PlayerBullet, !isOther && Hunt().IsPlayerRound);
}

// Updates both rows; only that of the current hunter is visible.
void HudUI_Hunt_GamePanel::OnBulletFired(bool) {
    Ref<Role> hunter = Player::player->role;
    if (!hunter || !hunter->gun) return;
    const int spent = hunter->gun->maxCount - hunter->gun->currentBulletCount;
    BulletLeftAI->text = std::to_string(hunter->gun->currentBulletCount);
    for (const auto& row : {Bullet, BulletAI})
        for (size_t i = 0; i < row.size() && static_cast<int>(i) < spent; ++i) Appear(row[i], false);
}

} // namespace game
