#include "game/world/animals/HuntAnimalPart.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

REGISTER_COMPONENT(HuntAnimalPart)

void HuntAnimalPart::OnCreated() {
    HuntAiTransform = object->NearestAbove<HuntAITransform>();
    if (HuntAiTransform) HuntAiTransform->AnimalParts.push_back(this);
    if (IsVital())
        EventCenter::GetEvent(ConstKey::Event_Hunt_BuletFire)->Register(this, &HuntAnimalPart::ShowRender);
}

void HuntAnimalPart::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_Hunt_BuletFire)->Unregister(this, &HuntAnimalPart::ShowRender);
}

Ref<AIBase> HuntAnimalPart::aiBase() const {
    return HuntAiTransform ? HuntAiTransform->parent : nullptr;
}

void HuntAnimalPart::OnHit(Bullet& attack, const RayHit& hit) {
    Ref<AIBase> animal = aiBase();
    if (!animal || animal->isDead()) return;
    HuntAiTransform->ShowWound(hit, attack);
}

void HuntAnimalPart::ShowRender(bool isShoot) {
    constexpr float kSeen = 0.8f;
    if (!Render || !object->ActiveInScene()) return;
    organFade_.Kill();
    Render->SetEnabled(true);
    std::shared_ptr<Material> organ = Render->OwnMaterial();
    organFade_ = TweenTo(
                     this, [organ] { return organ->Float("_Alpha"); },
                     [organ](float alpha) { organ->SetFloat("_Alpha", alpha); }, isShoot ? kSeen : 0, 1)
                     .Eased(Ease::Linear)
                     .RealTime();
}

void HuntAnimalPart::BackMeshCollider() {
    auto skin = Render.As<SkinnedMeshRenderer>();
    auto collider = object->Get<MeshCollider>();
    if (PartType != E_BodyPort::Body || !skin || !collider) return;
    if (!pose_) pose_ = std::make_shared<Mesh>();
    BakeSkinned(*skin, *pose_);
    collider->SetMesh(pose_);
}

// ---- Kill replay ----

std::vector<std::shared_ptr<Material>> HuntAnimalPart::DissolvingMaterials() {
    std::vector<std::shared_ptr<Material>> all;
    for (size_t i = 0; i < RongjieArr.size(); ++i) {
        Ref<Renderer> shape = RongjieArr[i] ? RongjieArr[i] : Render;
        if (!shape) continue;
        shape->SetEnabled(true);
        if (i < RongjieMat.size() && RongjieMat[i]) shape->SetMaterial(RongjieMat[i]);
        for (const auto& material : shape->OwnMaterials()) all.push_back(material);
    }
    return all;
}

void HuntAnimalPart::PlayDissolve() {
    for (const std::shared_ptr<Material>& material : DissolvingMaterials())
        TweenBetween(this, 0.0f, 1.1f, 0.66f,
                     [material](float part) { material->SetFloat("_alpha_amount", part); })
            .Eased(Ease::Linear)
            .RealTime();
}

void HuntAnimalPart::ResetDissolve() {
    for (const std::shared_ptr<Material>& material : DissolvingMaterials())
        material->SetFloat("_alpha_amount", 0);
}

} // namespace game
