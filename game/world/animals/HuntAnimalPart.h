// One part of an animal that can be hit: a collider with a name. Organs shine through while a bullet flies,
// and what lies before them dissolves when the kill is seen again.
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
    MaybeRef<Renderer> Render;            // the organ, or the skin of the body
    Ref<HuntAITransform> HuntAiTransform; // the animal's model, above it
    Ref<AIBase> aiBase() const;           // none for a copy

    bool IsRed() const { return PartType == E_BodyPort::Brain || PartType == E_BodyPort::Heart; }
    bool IsVital() const { return IsRed() || PartType == E_BodyPort::Lung; }

    void OnHit(Bullet& attack, const engine::RayHit& hit) override;
    void ShowRender(bool isShoot);
    void BackMeshCollider(); // of the body: puts its collider where the skin is now

    // What dissolves, and the material that it wears then; by default `Render` as it is.
    std::vector<Ref<Renderer>> RongjieArr;
    std::vector<std::shared_ptr<Material>> RongjieMat;
    void PlayDissolve(); // in real time, two thirds of a second
    void ResetDissolve();

    void OnCreated() override;
    void OnDestroyed() override;

    REFLECT(HuntAnimalPart, Component, PartType, Render, RongjieArr, RongjieMat)

  private:
    std::vector<std::shared_ptr<Material>> Dissolving();

    engine::Tween shine_;
    std::shared_ptr<engine::Mesh> pose_; // of the body, when it was last asked for
};

} // namespace game
