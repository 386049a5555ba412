// The rifle's visible bullet. It flies in the game's time until it meets something or has gone 300 metres,
// and tells `OnHit` once.
//
//     bullet->SetDir(direction, animals);     // from where it stands, along its forward axis
//     bullet->FlyTime(0.4f, animals);         // a recorded shot: so long, whatever is in the way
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
    using Animals = std::vector<Ref<HuntAITransform>>; // the living ones: their bodies are kept in their pose

    float Speed = 0;                              // metres a second
    const HunterBulletInfo* BulletInfo = nullptr; // none for a plain one
    void SetBulletInfo(const HunterBulletInfo* info, float speed);
    std::function<void(HuntBullet&, const std::optional<RayHit>&)> OnHit; // none: nothing was in the way

    void SetDir(Vector3 direction, Animals animals);
    void FlyTime(float seconds, Animals animals);
    Vector3 Dir{0, 0, 1};

    MaybeRef<SceneObject> projectile; // as it is,
    MaybeRef<SceneObject> FlightObj; // and as the shooter sees it fly: a glow that hides little of the animal
    MaybeRef<SceneObject> EffectObj;
    void ShowEffect(); // a thread of air behind it

    void OnCreated() override;
    void OnUpdate() override;
    void OnDisabled() override { ShowFlight(false); }

    REFLECT(HuntBullet, Component, projectile, FlightObj, EffectObj)

  private:
    void Land(const std::optional<RayHit>& hit);
    void ShowFlight(bool flies);
    Routine Fly(float seconds);

    Animals animals_;
    float distance_ = 0;
    bool flies_ = false;
};

} // namespace game
