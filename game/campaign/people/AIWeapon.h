// A weapon in a person's hand. Shows the flash and the bullet, and plays the sound. `FightingController`
// decides whether a shot hits.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/effects/LineRenderer.h"
#include "game/campaign/people/FightingController.h"
#include "game/presentation/sound/AudioPlayer.h"

namespace game {

REFLECT_ENUM(AIWeaponType, AK47, Pistol, SniperGun01, PoliceBat, RPG, Gatling)

class AIWeapon : public Component, public IAttackObject {
  public:
    AIWeaponType Type{};
    MaybeRef<Transform> gunPos, bulletPos; // the muzzle; where bullets start (null: at the muzzle)
    MaybeRef<Rigidbody> rigidbody;
    Ref<AudioPlayer> GatlingAudioPlayer;
    virtual float bulletSpeed() const { return 50; }

    using IAttackObject::Fire;
    virtual void Fire();                         // straight ahead
    virtual void Fire(const HumanBase& shooter); // at the shooter's target
    virtual void StartFire();                    // starts the sound of a Gatling gun
    virtual void EndFire();

    void OnDestroyed() override { pendingLoopSound_.Cancel(); }

    REFLECT(AIWeapon, Component, Type, gunPos, bulletPos, rigidbody)

  protected:
    void Shoot(const Transform& bulletStart);

  private:
    Cancellable pendingLoopSound_;
};

class CloseWeapon : public AIWeapon { // only dangerous at close range
  public:
    REFLECT(CloseWeapon, AIWeapon)
};

class AIPoliceBat : public CloseWeapon {
  public:
    using CloseWeapon::Fire;
    void Fire() override {}

    REFLECT(AIPoliceBat, CloseWeapon)
};

class AISniperWeapon : public AIWeapon {
  public:
    MaybeRef<LineRenderer> lineRenderer; // the visible beam to the target
    float bulletSpeed() const override { return 200; }
    using AIWeapon::Fire;
    void Fire() override;

    void Aim(const Opponent& target); // moves the beam towards the target
    void StopAim();
    void SeekTarget(const Opponent& target); // sways the beam around the target
    void StopSeek();

    REFLECT(AISniperWeapon, AIWeapon, lineRenderer)

  private:
    void SetBeamVisible(bool isVisible);
    Tween beamSwayTween_;
};

// Counts the recent shots of AK47s, so that a crowd of them doesn't get too loud.
class AIWeaponAK47FireAudio {
  public:
    static void AddFireAudioCount();
    static int readFireAudioCount(); // decreases by 1 in each tenth of a second

  private:
    static inline int recentShotCount_ = 0;
    static inline double lastDecreaseTime_ = 0;
};

} // namespace game
