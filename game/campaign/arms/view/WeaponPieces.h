// Small components of weapon models, and the places where menus show weapons.
#pragma once

#include "engine/render/effects/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"
#include "game/player/weapons/WeaponProperty.h"

namespace game {

class WeaponFireEffect : public Component { // plays its particles with each shot of the hunter
  public:
    void OnCreated() override;
    void OnDestroyed() override;
    REFLECT(WeaponFireEffect, Component)

  private:
    void OnFire();
};

class UpdateBonesRotation : public Component { // copies the rotation of the target, after its animation
  public:
    Ref<Transform> target;
    void OnLateUpdate() override {
        if (target) transform->SetRotation(target->Rotation());
    }
    REFLECT(UpdateBonesRotation, Component, target)
};

// ---- Data for menus ----

class UIWeaponPartTwinkleObj : public Component {
  public:
    WeaponPartName partName = WeaponPartName::None;
    REFLECT(UIWeaponPartTwinkleObj, Component, partName)
};

class WeaponRotateAndPosition : public Component { // the place for each type of weapon
  public:
    MaybeRef<Transform> CompositeArchTra, HandArchTra, HiddenTra, KnifeTra;
    REFLECT(WeaponRotateAndPosition, Component, CompositeArchTra, HandArchTra, HiddenTra, KnifeTra)
};

class Weapon3DShow : public Component {
  public:
    MaybeRef<Transform> parent;
    MaybeRef<WeaponRotateAndPosition> buySuccessShowWeapon, RecommandShowWeapon;
    MaybeRef<SceneObject> light;
    REFLECT(Weapon3DShow, Component, parent, buySuccessShowWeapon, RecommandShowWeapon, light)
};

} // namespace game
