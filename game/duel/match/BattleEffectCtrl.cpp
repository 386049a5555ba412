#include "game/battle/BattleEffectCtrl.h"

#include <algorithm>

#include "engine/frame/Tween.h"
#include "game/presentation/effects/EffectController.h"
#include "game/world/animals/IHitObject.h"

namespace game {

BattleEffectCtrl::BattleEffectCtrl() {
    EffectController::Instance().onRecovered.Add(this, &BattleEffectCtrl::ForgetEffect);
}

void BattleEffectCtrl::ForgetEffect(EffectAbstract& effect) {
    // Stops an effect that `Fly` still moves.
    if (std::erase(battleEffect, &effect)) Tweens::Kill(effect.transform);
}

std::shared_ptr<EffectPlay> BattleEffectCtrl::Play(EffectName name, Vector3 position, Vector3 size) {
    return Play(name, position, Vector3(0), BattleController::Instance().effectTransform(), size);
}

std::shared_ptr<EffectPlay> BattleEffectCtrl::Play(EffectName name, Vector3 position, Vector3 angles,
                                                   Ref<SceneObject> parent, Vector3 size) {
    auto effectPlay = EffectController::Instance().Play(name, parent, size);
    if (!effectPlay) return nullptr;
    effectPlay->effect->transform->SetPosition(position);
    effectPlay->effect->transform->SetLocalEulerAngles(angles);
    battleEffect.push_back(effectPlay->effect);
    return effectPlay;
}

std::shared_ptr<EffectPlay> BattleEffectCtrl::Play(EffectName name, Ref<SceneObject> parent) {
    return Play(name, parent->transform->Position(), Vector3(0), parent);
}

std::shared_ptr<EffectPlay> BattleEffectCtrl::Fly(EffectName name, Vector3 position, Vector3 direction,
                                                  float speed, float seconds) {
    auto effectPlay = Play(name, position);
    if (!effectPlay) return nullptr;
    const Ref<Transform> transform = effectPlay->effect->transform;
    transform->SetForward(direction);
    TweenPosition(transform, position + transform->Forward() * (speed * seconds), seconds)
        .Eased(Ease::Linear)
        .OnComplete([effectPlay] { effectPlay->Recover(); });
    return effectPlay;
}

void BattleEffectCtrl::Recover(Ref<EffectAbstract> effect) {
    EffectController::Instance().Recover(effect); // raises `onRecovered`, which calls `ForgetEffect`
}

void BattleEffectCtrl::PreLoadEffect(EffectName name) {
    EffectController::Instance().PreLoad(name, BattleController::Instance().effectTransform());
}

// Ends the effects of the last match, and loads those of the first shot and the first kill replay in advance.
void BattleEffectCtrl::OnRestart(const LevelInfo&) {
    RecoverAllEffects();
    for (EffectName name : {EffectName::PenXue02, EffectName::PenXue05, EffectName::PenXue03_Loop,
                            EffectName::Hit_Grass, EffectName::Hit_Snow, EffectName::Hit_Sand,
                            EffectName::Hit_Shui, EffectName::Hit_Concrete, EffectName::ClothBlood})
        EffectController::Instance().PreLoad(name, BattleController::Instance().effectTransform());
}

void BattleEffectCtrl::OnExit(OutGameStation) {
    RecoverAllEffects();
}

void BattleEffectCtrl::RecoverAllEffects() {
    for (const Ref<IAttackObject>& attack : waitDestroyobjs)
        if (Ref<Component> component = attack.As<Component>()) component->object->SetActive(false);
    for (const Ref<EffectAbstract>& effect : std::exchange(battleEffect, {}))
        EffectController::Instance().Recover(effect);
    EffectController::Instance().ClearEffectPool();
}

} // namespace game
