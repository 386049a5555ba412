// What an armed one holds: its flash, the bullet that is seen, its sound. Whether it hits is for
// `FightingController` to say.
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
    MaybeRef<Transform> gunPos, bulletPos; // the muzzle, and where bullets start: there, too, unless told
    MaybeRef<Rigidbody> rigidbody;
    Ref<AudioPlayer> GatlingAudioPlayer;
    virtual float bulletSpeed() const { return 50; }

    using IAttackObject::Fire;
    virtual void Fire();                         // straight ahead
    virtual void Fire(const HumanBase& shooter); // at whom he fights
    virtual void StartFire();                    // a Gatling turns until
    virtual void EndFire();

    void OnDestroyed() override { loop_.Cancel(); }

    REFLECT(AIWeapon, Component, Type, gunPos, bulletPos, rigidbody)

  protected:
    void Shoot(const Transform& from);

  private:
    engine::Cancellable loop_;
};

class CloseWeapon : public AIWeapon { // only who stands beside him is in danger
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
    MaybeRef<engine::LineRenderer> lineRenderer; // the beam by which his target sees him aim
    float bulletSpeed() const override { return 200; }
    using AIWeapon::Fire;
    void Fire() override;

    void Aim(const Opponent& target); // it draws near
    void StopAim();
    void SeekTarget(const Opponent& target); // it sways about him
    void StopSeek();

    REFLECT(AISniperWeapon, AIWeapon, lineRenderer)

  private:
    void ShowLine(bool show);
    engine::Tween tween_;
};

// How many AK47s were heard just now, so that a crowd of them isn't deafening.
class AIWeaponAK47FireAudio {
  public:
    static void AddFireAudioCount();
    static int readFireAudioCount(); // one less with each tenth of a second

  private:
    static inline int count_ = 0;
    static inline double since_ = 0;
};

} // namespace game
