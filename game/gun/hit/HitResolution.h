// Resolves a shot when its bullet arrives: finds the part that counts, scores the hit and hurts the animal.
// Each rifle has one.
//
//     hitResolution_.OnHit({.Bullet = bullet->object, .Hit = hit, .Power = …, .OnResolved = [this] { … }});
//
// The bullet passes through the animal as far as it can penetrate, but stops at brain or heart. The animal's
// route is paused until the result has been reported, except for a replayed shot.
#pragma once

#include <functional>
#include <optional>

#include "engine/frame/Routine.h"
#include "game/battle/RecordedPlays.h"
#include "game/gun/hit/ShotScore.h"

namespace game {

class HuntAnimalPart;
class IRole;

struct ArrivedShot {
    Ref<IRole> Shooter;
    Ref<SceneObject> Bullet;   // faces in the direction of its flight; hidden once the result is known
    std::optional<RayHit> Hit; // nullopt: it hit nothing
    Vector3 FirePoint{0}, RayHitPoint{0}, TransAnimalFire{0}; // as in HuntShootMath
    double FireTime = 0;                                      // `Time::realTime` of the shot
    ShotPower Power;
    // Set for a replayed shot. The recorded result is applied as it is, and `Hit` isn't read.
    std::optional<BRShootInfo> Recorded;
    std::optional<BRCalcInfo> RecordedResult;
    std::function<void()> OnResolved; // called once the match has the result: the rifle may fire again
};

struct ScoredHit {
    Ref<HuntAnimalPart> part; // null: nothing that counts was hit
    std::optional<RayHit> hit;
};
// Returns the part that counts for a bullet that enters at `entryHit` and can penetrate `penetration` metres.
ScoredHit Penetrate(const RayHit& entryHit, Vector3 shotDirection, float penetration);

// Returns the offset from a shot's line for each further attempt to find a hit. The offsets spiral outwards.
Vector3 OffsetNearLine(Vector3 direction, int attempt);

class HitResolution {
  public:
    ~HitResolution() { Stop(); }
    void OnHit(ArrivedShot shot);           // calls `Hunt().OnBulletResult` at the end
    void Stop() { resolveRoutine_.Stop(); } // drops the shot without a result; the animal walks on

  private:
    RoutineHandle resolveRoutine_;
};

} // namespace game
