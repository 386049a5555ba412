// What shots were worth in older hunts: by the distance from the point that was hit, not from the bullet's
// line. No real score comes from here; those of today stand in `gun/hit/ShotScore.h`.
#pragma once

#include "game/gun/hit/ShotScore.h"

namespace game {

namespace older {

// From 0 to 10. The nearest of the centres counts; whoever knows which one gives only that.
float CalcRing(const HuntingPrey& prey, std::span<const RingCenter> centers, Vector3 point);
// The share of the damage that a part passes on.
float GetDamagePrecent(E_BodyPort part, const HuntingPrey& prey);

struct Score {
    float Kill = 0, Precision = 0;
};
// `fired`: all shots since the magazine was full, misses too. `power`: bonuses of rifle and bullet.
Score CalcScore(const HuntingPrey& prey, int fired, float averageRing, const ShotPower& power);

} // namespace older

} // namespace game
