// The rifle's visible bullet. It flies in game time until it hits something or has gone 300 metres, then
// calls `OnHit` once.
//
//     bullet->SetDir(direction, animals);     // flies from its position, along its forward axis
//     bullet->FlyTime(0.4f, animals);         // a recorded shot: flies that long, through everything
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/frame/Routine.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class HuntAITransform;
class HunterBulletInfo;

class HuntBullet : public Component {
  public:
    // The living animals. The bullet fits their colliders to their poses, so that it hits what is visible.
    using Animals = std::vector<Ref<HuntAITransform>>;

    float Speed = 0;                              // metres per second
    const HunterBulletInfo* BulletInfo = nullptr; // null for the plain bullet
    void SetBulletInfo(const HunterBulletInfo* info, float speed);
    std::function<void(HuntBullet&, const std::optional<RayHit>&)> OnHit; // nullopt: it hit nothing

    void SetDir(Vector3 direction, Animals animals); // fires it; it flies along its own forward axis
    void FlyTime(float seconds, Animals animals);
    Vector3 Dir{0, 0, 1};

    MaybeRef<SceneObject> projectile; // the bullet's model
    MaybeRef<SceneObject> FlightObj;  // replaces the model in flight: a glow that hides less of the animal
    MaybeRef<SceneObject> EffectObj;
    void ShowEffect(); // shows the model with a trail of air

    void OnCreated() override;
    void OnUpdate() override;
    void OnDisabled() override { ShowFlight(false); }

    REFLECT(HuntBullet, Component, projectile, FlightObj, EffectObj)

  private:
    void FinishFlight(const std::optional<RayHit>& hit);
    void ShowFlight(bool isFlying);
    Routine FlyFor(float seconds);

    Animals livingAnimals_;
    float flownDistance_ = 0;
    bool isFlying_ = false;
};

} // namespace game
