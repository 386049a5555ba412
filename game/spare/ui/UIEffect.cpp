#include "game/spare/ui/UIEffect.h"

#include <algorithm>

#include "engine/assets/ObjectTree.h"
#include "engine/frame/Timers.h"
#include "engine/frame/TweenComponent.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UICommpont.h"

namespace game {

REGISTER_COMPONENT(UIEffect)
REGISTER_COMPONENT(UIEffect_WeaponPartLevelUp)

void UIEffect::Play() {
    for (const Ref<TweenComponent>& tween : object->AllBelow<TweenComponent>()) tween->Restart();
    After(GetDuration(), engine::Clock::Scaled,
          [self = Ref<UIEffect>(this)] { UIEffectSpawner::Recycle(self); });
}

void UIEffect::SetParentPosition(const Ref<SceneObject>& parent, Vector3 position) {
    object->SetParent(parent, false);
    transform->SetLocalPosition(position);
    transform->SetLocalScale(Vector3(1));
}

void UIEffect_WeaponPartLevelUp::Play() {
    UIEffect::Play();
    for (const auto& particles : {p1, p2, p3})
        if (particles) particles->Play();
}

void UIEffect_WeaponPartLevelUp::PlayDelay(float seconds) {
    After(seconds, engine::Clock::Scaled, [self = Ref<UIEffect_WeaponPartLevelUp>(this)] {
        if (self) self->Play();
    });
}

void UIEffectSpawner::Recycle(const Ref<UIEffect>& effect) {
    if (!effect) return; // destroyed with its window
    auto& idleEffects = Instance().effectCache;
    if (auto queue = idleEffects.find(effect->uiEffectName);
        queue != idleEffects.end() && std::ranges::find(queue->second, effect) == queue->second.end())
        queue->second.push_back(effect);
}

Ref<UIEffect> UIEffectSpawner::TakeEffect(UIEffectName name) {
    std::deque<Ref<UIEffect>>& idleEffects = effectCache[name];
    while (!idleEffects.empty()) { // skips effects that were destroyed with their window
        const Ref<UIEffect> effect = idleEffects.front();
        idleEffects.pop_front();
        if (effect) return effect;
    }
    auto newObject = Instantiate(
        AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/Effect/" + ToText(name)), nullptr);
    return newObject ? newObject->Get<UIEffect>() : nullptr;
}

void UIEffectSpawner::Play(UIEffectName name, Ref<SceneObject> parent, Vector3 position) {
    const Ref<UIEffect> effect = TakeEffect(name);
    if (!effect) return;
    effect->SetParentPosition(parent, position);
    effect->Play();
}

void UIEffectSpawner::PlayEffect(const std::string& path, Vector3 position, float seconds) {
    auto newObject = Instantiate(Assets::LoadBuiltIn<ObjectTree>(path), UICommpont::Instance()->m_topParent);
    if (!newObject) return;
    newObject->transform->SetLocalPosition(position);
    After(seconds, engine::Clock::Real, [newObject] {
        if (newObject) Destroy(newObject);
    });
}

} // namespace game
