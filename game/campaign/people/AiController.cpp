#include "game/campaign/people/AiController.h"

#include "game/campaign/people/HumanBase.h"
#include "game/core/Singleton.h"

namespace game {

AiController::AiController(HumanBase& owner)
    : MoveCtrl(std::make_unique<MoveController>(owner)),
      InteractCtrl(std::make_unique<InteractController>(owner)),
      BehavCtrl(std::make_unique<BehaviorController>(owner)), owner_(owner) {}

void AiController::OnHurt(Ref<IHitObject> hitPart) {
    OnHurt(hitPart ? hitPart->hitMaterial : HitMaterial::Body);
}

void AiController::OnHurt(HitMaterial hitMaterial) {
    if (owner_.ignoreHitAnim()) return;
    if (MoveCtrl) MoveCtrl->OnHurt();
    if (BehavCtrl && MoveCtrl && !MoveCtrl->useTweenerMove) BehavCtrl->OnHurt();
    if (AnimCtrl) AnimCtrl->OnHurt(hitMaterial);
}

void AiController::OnDie(HitMaterial hitMaterial) {
    owner_.OnBeforeDie();
    if (AnimCtrl) AnimCtrl->OnAnimComplete.Clear();
    if (FightingCtrl) FightingCtrl->OnDie(hitMaterial);
}

void AiController::Freeze(bool isFrozen) {
    if (isFrozen)
        owner_.Freeze();
    else
        owner_.UnFreeze();
}

void AiController::ClearCtrls() {
    if (FightingCtrl) FightingCtrl->Clear();
    FightingCtrl = nullptr;
    InteractCtrl = nullptr;
    BehavCtrl = nullptr;
    MoveCtrl = nullptr;
    AnimCtrl = nullptr;
}

void AiController::Avoid() {
    if (AnimCtrl) AnimCtrl->OnIdle("1", false, 0.1f);
    if (MoveCtrl) MoveCtrl->PauseMove();
    StartOnRoot(Resume());
}

Routine AiController::Resume() {
    const Ref<AiController> self(this);
    co_await Seconds(1);
    if (self && MoveCtrl) MoveCtrl->ResumeMove();
}

void AiController::OnHurtEnd() {
    if (AnimCtrl) AnimCtrl->ExitHurt();
    if (MoveCtrl) MoveCtrl->ResumeMove();
}

void AiController::OnRebirth() {
    if (!AnimCtrl) return;
    AnimCtrl->EnableAnimCtrl();
    AnimCtrl->SetSpeed(1);
}

} // namespace game
