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
    for (const Ref<TweenComponent>& movement : object->AllBelow<TweenComponent>()) movement->Restart();
    After(GetDuration(), engine::Clock::Scaled,
          [self = Ref<UIEffect>(this)] { UIEffectSpawner::Recycle(self); });
}

void UIEffect::SetParentPosition(const Ref<SceneObject>& parent, Vector3 place) {
    object->SetParent(parent, false);
    transform->SetLocalPosition(place);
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
    auto& idle = Instance().effectCache;
    if (auto queue = idle.find(effect->uiEffectName);
        queue != idle.end() && std::ranges::find(queue->second, effect) == queue->second.end())
        queue->second.push_back(effect);
}

Ref<UIEffect> UIEffectSpawner::Take(UIEffectName name) {
    std::deque<Ref<UIEffect>>& idle = effectCache[name];
    while (!idle.empty()) { // skips effects that were destroyed with their window
        const Ref<UIEffect> effect = idle.front();
        idle.pop_front();
        if (effect) return effect;
    }
    auto made = Instantiate(AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/Effect/" + ToText(name)),
                            nullptr);
    return made ? made->Get<UIEffect>() : nullptr;
}

void UIEffectSpawner::Play(UIEffectName name, Ref<SceneObject> parent, Vector3 place) {
    const Ref<UIEffect> effect = Take(name);
    if (!effect) return;
    effect->SetParentPosition(parent, place);
    effect->Play();
}

void UIEffectSpawner::PlayEffect(const std::string& path, Vector3 place, float seconds) {
    auto made = Instantiate(Assets::LoadBuiltIn<ObjectTree>(path), UICommpont::Instance()->m_topParent);
    if (!made) return;
    made->transform->SetLocalPosition(place);
    After(seconds, engine::Clock::Real, [made] {
        if (made) Destroy(made);
    });
}

} // namespace game
