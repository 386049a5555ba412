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

void HuntAnimalPart::OnHit(Bullet& bullet, const RayHit& hit) {
    Ref<AIBase> animal = aiBase();
    if (!animal || animal->isDead()) return;
    HuntAiTransform->ShowWound(hit, bullet);
}

void HuntAnimalPart::ShowRender(bool isShoot) {
    constexpr float kVisibleAlpha = 0.8f;
    if (!Render || !object->ActiveInScene()) return;
    organFade_.Kill();
    Render->SetEnabled(true);
    std::shared_ptr<Material> organMaterial = Render->OwnMaterial();
    organFade_ = TweenTo(
                     this, [organMaterial] { return organMaterial->Float("_Alpha"); },
                     [organMaterial](float alpha) { organMaterial->SetFloat("_Alpha", alpha); },
                     isShoot ? kVisibleAlpha : 0, 1)
                     .Eased(Ease::Linear)
                     .RealTime();
}

void HuntAnimalPart::BackMeshCollider() {
    auto skin = Render.As<SkinnedMeshRenderer>();
    auto collider = object->Get<MeshCollider>();
    if (PartType != E_BodyPort::Body || !skin || !collider) return;
    if (!colliderMesh_) colliderMesh_ = std::make_shared<Mesh>();
    BakeSkinned(*skin, *colliderMesh_);
    collider->SetMesh(colliderMesh_);
}

// ---- Kill replay ----

std::vector<std::shared_ptr<Material>> HuntAnimalPart::PrepareDissolveMaterials() {
    std::vector<std::shared_ptr<Material>> materials;
    for (size_t i = 0; i < RongjieArr.size(); ++i) {
        Ref<Renderer> renderer = RongjieArr[i] ? RongjieArr[i] : Render;
        if (!renderer) continue;
        renderer->SetEnabled(true);
        if (i < RongjieMat.size() && RongjieMat[i]) renderer->SetMaterial(RongjieMat[i]);
        for (const auto& material : renderer->OwnMaterials()) materials.push_back(material);
    }
    return materials;
}

void HuntAnimalPart::PlayDissolve() {
    for (const std::shared_ptr<Material>& material : PrepareDissolveMaterials())
        TweenBetween(
            this, 0.0f, 1.1f, 0.66f,
            [material](float dissolveAmount) { material->SetFloat("_alpha_amount", dissolveAmount); })
            .Eased(Ease::Linear)
            .RealTime();
}

void HuntAnimalPart::ResetDissolve() {
    for (const std::shared_ptr<Material>& material : PrepareDissolveMaterials())
        material->SetFloat("_alpha_amount", 0);
}

} // namespace game
