#include "game/campaign/battle/MissionHud.h"

#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/battle/BattleFireCtrl.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/gun/Role.h"
#include "game/hud/UIHud_Hunt.h"
#include "game/player/Player.h"
#include "game/ui/windows/UIController.h"

namespace game {

MissionHud::MissionHud(MissionBattle& battle)
    : replacedShotHandler_(
          std::exchange(Hunt().OnBulletResult, [this, &battle](const HuntShootMath&, const HuntShootScore&,
                                                               std::function<void()> onFinished) {
              onShotFinished_ = std::move(onFinished);
              battle.Run(LowerRifleAfterShot(*this));
          })) {
    Hunt().SetIsPlayerRound(true);
}

MissionHud::~MissionHud() {
    Hunt().OnBulletResult = replacedShotHandler_;
    ShowRival(true);
    EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, true, true);
}

Ref<UIHud_Hunt> MissionHud::Hud() {
    return UIController::Instance().GetView<UIHud_Hunt>(WinName::HudUI);
}

void MissionHud::ShowRival(bool isShown) {
    Ref<UIHud_Hunt> hud = Hud();
    if (!hud) return;
    hud->GamePanel->Rival->SetActive(isShown);
    hud->GamePanel->TextHuntScore1->object->SetActive(isShown);
    hud->Chat->object->SetActive(isShown);
}

void MissionHud::Begin(const NodeInfo& node) {
    Ref<UIHud_Hunt> hud = Hud();
    if (!hud) return;
    hud->GamePanel->object->SetActive(true);
    hud->GamePanel->InitData();
    hud->GamePanel->TextRound->text = node.nodeTitle;
    hud->GamePanel->Clock->SetActive(node.isTimeTick);
    ShowRival(false);
}

void MissionHud::AllowAiming(bool isAllowed) {
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundSwitch, !isAllowed);
    if (isAllowed) EventCenter::Dispatch(ConstKey::Event_HunterBattleStartEvent, false);
    // The view stops following the animal.
    EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, false, true);
    BattleController::Instance().GetCtrl<BattleFireCtrl>()->MutePlayerFire(!isAllowed);
    Battle().player->SwitchCanBeControl(isAllowed);
}

// Shows the player where the shot went, then lowers the rifle.
Routine MissionHud::LowerRifleAfterShot(MissionHud& self) {
    co_await RealSeconds(0.5f);
    const Ref<Role> hunter = Player::player->role;
    if (hunter && hunter->gun) hunter->gun->CloseScope();
    Battle().clock->UnFreezeEnvironment();
    self.FinishShot();
}

void MissionHud::FinishShot() {
    if (const auto onFinished = std::exchange(onShotFinished_, nullptr)) onFinished();
}

} // namespace game
