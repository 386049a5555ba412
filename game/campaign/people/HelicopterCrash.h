// Makes a shot helicopter fall. It catches fire when it first touches something. After another second,
// it turns into a wreck as soon as it touches anything. Contacts with people don't count.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/physics/Collider.h"
#include "game/core/Common.h"
#include "game/presentation/sound/AudioPlayer.h"

namespace game {

class HelicopterCrash : public Component {
  public:
    MaybeRef<SceneObject> intact, debris, HelicoptersEffectObj;
    void DropCrash();

    void OnCollisionEnter(Collider& other) override;
    void OnPhysicsStep() override;
    void OnDisabled() override;

    REFLECT(HelicopterCrash, Component, intact, debris, HelicoptersEffectObj)

  private:
    Routine HelicoptersDrop(); // after a second, lets the next contact destroy the helicopter
    void Explode();
    bool canCatchFire_ = false, canExplode_ = false;
    Ref<AudioPlayer> fallSound_;
};

} // namespace game
