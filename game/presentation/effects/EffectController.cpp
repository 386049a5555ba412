#include "game/presentation/effects/EffectController.h"

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "game/core/FormatText.h"
#include "game/resources/ResMgr.h"

namespace game {

EffectController::Pool* EffectController::PoolOf(EffectName name) {
    auto [poolEntry, isNew] = effectPool.try_emplace(name);
    if (isNew) {
        std::string path = "Effect/" + ToText(name);
        auto original = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<Template>(path);
        if (Ref<EffectAbstract> effect = original ? original->Original()->Get<EffectAbstract>() : nullptr)
            poolEntry->second = std::make_unique<Pool>(original, ObjectPool<EffectAbstract>(effect));
        else if (missingEffects_.insert(name).second)
            Log::Error("there is no effect " + path);
    }
    return poolEntry->second.get();
}

std::shared_ptr<EffectPlay> EffectController::Play(EffectName name, Ref<SceneObject> parent, Vector3 size) {
    Pool* pool = PoolOf(name);
    if (!pool) return nullptr;
    Ref<EffectAbstract> effect = pool->copies.GetObject(parent);
    effect->name = name;
    effect->transform->SetLocalScale(size);
    effect->object->SetActive(true);
    return effect->Play();
}

void EffectController::PreLoad(EffectName name, Ref<SceneObject> parent) {
    if (Pool* pool = PoolOf(name)) pool->copies.PreLoad(parent, false);
}

Ref<SceneObject> EffectController::Original(EffectName name) {
    Pool* pool = PoolOf(name);
    return pool ? pool->original->Original() : nullptr;
}

void EffectController::Recover(Ref<EffectAbstract> effect) {
    if (!effect) return;
    if (auto pool = effectPool.find(effect->name); pool != effectPool.end() && pool->second)
        pool->second->copies.ReturnObject(effect);
    effect->object->SetActive(false);
    effect->Stop();
    onRecovered.Raise(*effect);
}

void EffectController::ClearEffect(Ref<EffectAbstract> effect) {
    if (auto pool = effectPool.find(effect->name); pool != effectPool.end() && pool->second)
        pool->second->copies.RemoveObject(effect);
}

void EffectController::ClearEffectPool() {
    for (auto& [name, pool] : effectPool)
        if (pool) pool->copies.ClearObject(true);
    effectPool.clear();
}

} // namespace game
