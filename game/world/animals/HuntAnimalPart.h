// A part of an animal that can be hit: a collider with a body part. Organs show through the skin while a
// bullet flies. In the kill replay, the skin dissolves.
#pragma once

#include <memory>
#include <vector>

#include "engine/frame/Tween.h"
#include "engine/render/Renderer.h"
#include "game/battle/HuntRecords.h"
#include "game/world/animals/IHitObject.h"

namespace engine {
class Mesh;
class MeshCollider;
} // namespace engine

namespace game {

class HuntAITransform;

class HuntAnimalPart : public Component, public IHitObject {
  public:
    E_BodyPort PartType{};
    MaybeRef<Renderer> Render;            // the organ, or the skin if this is the body
    Ref<HuntAITransform> HuntAiTransform; // the animal's model, found among the parents
    Ref<AIBase> aiBase() const;           // null in the kill replay, which shows a copy

    bool IsRed() const { return PartType == E_BodyPort::Brain || PartType == E_BodyPort::Heart; }
    bool IsVital() const { return IsRed() || PartType == E_BodyPort::Lung; }

    void OnHit(Bullet& bullet, const RayHit& hit) override;
    void ShowRender(bool isShoot); // fades a vital organ in while a bullet flies (`isShoot`), or out
    // Fits the collider of the body to the current pose; does nothing for other parts.
    void BackMeshCollider();

    // The renderers that dissolve, and the materials that they use then. A null renderer stands for `Render`;
    // without a material, a renderer keeps its own.
    std::vector<Ref<Renderer>> RongjieArr;
    std::vector<std::shared_ptr<Material>> RongjieMat;
    void PlayDissolve(); // takes 0.66 seconds of real time
    void ResetDissolve();

    void OnCreated() override;
    void OnDestroyed() override;

    REFLECT(HuntAnimalPart, Component, PartType, Render, RongjieArr, RongjieMat)

  private:
    std::vector<std::shared_ptr<Material>> PrepareDissolveMaterials();

    Tween organFade_;
    std::shared_ptr<Mesh> colliderMesh_;
};

} // namespace game
