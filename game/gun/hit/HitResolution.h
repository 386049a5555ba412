// What happens when the rifle's bullet arrives: which part the shot counts on, what it is worth, and what the
// animal makes of it. Each rifle has one.
//
//     hits_.OnHit({.Bullet = bullet->object, .Hit = hit, .FirePoint = …, .Power = …, .Taken = [this] { … }});
//
// The bullet goes on through the animal as far as it can penetrate, and stops at brain or heart. Meanwhile,
// and until the match has taken the result, the animal stands still on its route.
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
    Ref<SceneObject> Bullet;   // looks where it flew; hidden as soon as the result is known
    std::optional<RayHit> Hit; // none: it flew as far as it can
    Vector3 FirePoint{0}, RayHitPoint{0}, TransAnimalFire{0}; // as in HuntShootMath
    double FireTime = 0;                                      // `Time::realTime` at the trigger
    ShotPower Power;
    // A shot that was recorded: its result is applied as it stands, and `Hit` isn't read.
    std::optional<BRShootInfo> Recorded;
    std::optional<BRCalcInfo> RecordedResult;
    std::function<void()> Taken; // the match has it: the rifle may fire again
};

struct ScoredHit {
    Ref<HuntAnimalPart> part; // none: nothing was hit that counts
    std::optional<RayHit> hit;
};
// Where a bullet counts that enters an animal there and can go on for so many metres.
ScoredHit Penetrate(const RayHit& entry, Vector3 dir, float distance);

// Where beside its line a shot may be tried next: all around it, each time a little farther away.
Vector3 Beside(Vector3 line, int step);

class HitResolution {
  public:
    ~HitResolution() { Stop(); }
    void OnHit(ArrivedShot shot);    // ends with `Hunt().OnBulletResult`
    void Stop() { running_.Stop(); } // nobody hears the result; the animal walks on

  private:
    RoutineHandle running_;
};

} // namespace game
