#include "game/battle/BattleEffectCtrl.h"

#include <algorithm>

#include "engine/frame/Tween.h"
#include "game/presentation/effects/EffectController.h"
#include "game/world/animals/IHitObject.h"

namespace game {

BattleEffectCtrl::BattleEffectCtrl() {
    EffectController::Instance().onRecovered.Add(this, &BattleEffectCtrl::Forget);
}

void BattleEffectCtrl::Forget(EffectAbstract& effect) {
    // Stops an effect that `Fly` still moves.
    if (std::erase(battleEffect, &effect)) Tweens::Kill(effect.transform);
}

std::shared_ptr<EffectPlay> BattleEffectCtrl::Play(EffectName name, Vector3 position, Vector3 size) {
    return Play(name, position, Vector3(0), BattleController::Instance().effectTransform(), size);
}

std::shared_ptr<EffectPlay> BattleEffectCtrl::Play(EffectName name, Vector3 position, Vector3 angles,
                                                   Ref<SceneObject> parent, Vector3 size) {
    auto play = EffectController::Instance().Play(name, parent, size);
    if (!play) return nullptr;
    play->effect->transform->SetPosition(position);
    play->effect->transform->SetLocalEulerAngles(angles);
    battleEffect.push_back(play->effect);
    return play;
}

std::shared_ptr<EffectPlay> BattleEffectCtrl::Play(EffectName name, Ref<SceneObject> parent) {
    return Play(name, parent->transform->Position(), Vector3(0), parent);
}

std::shared_ptr<EffectPlay> BattleEffectCtrl::Fly(EffectName name, Vector3 position, Vector3 direction,
                                                  float speed, float seconds) {
    auto play = Play(name, position);
    if (!play) return nullptr;
    const Ref<Transform> effect = play->effect->transform;
    effect->SetForward(direction);
    TweenPosition(effect, position + effect->Forward() * (speed * seconds), seconds)
        .Eased(Ease::Linear)
        .OnComplete([play] { play->Recover(); });
    return play;
}

void BattleEffectCtrl::Recover(Ref<EffectAbstract> effect) {
    EffectController::Instance().Recover(effect); // raises `onRecovered`, which calls `Forget`
}

void BattleEffectCtrl::PreLoadEffect(EffectName name) {
    EffectController::Instance().PreLoad(name, BattleController::Instance().effectTransform());
}

// Ends the effects of the last match, and loads those of the first shot and the first kill replay in advance.
void BattleEffectCtrl::OnRestart(const LevelInfo&) {
    RecoverAll();
    for (EffectName name : {EffectName::PenXue02, EffectName::PenXue05, EffectName::PenXue03_Loop,
                            EffectName::Hit_Grass, EffectName::Hit_Snow, EffectName::Hit_Sand,
                            EffectName::Hit_Shui, EffectName::Hit_Concrete, EffectName::ClothBlood})
        EffectController::Instance().PreLoad(name, BattleController::Instance().effectTransform());
}

void BattleEffectCtrl::OnExit(OutGameStation) {
    RecoverAll();
}

void BattleEffectCtrl::RecoverAll() {
    for (const Ref<IAttackObject>& attack : waitDestroyobjs)
        if (Ref<Component> component = attack.As<Component>()) component->object->SetActive(false);
    for (const Ref<EffectAbstract>& effect : std::exchange(battleEffect, {}))
        EffectController::Instance().Recover(effect);
    EffectController::Instance().ClearEffectPool();
}

} // namespace game
