// What shots were worth in older hunts: by the distance from the point that was hit, not from the bullet's
// line. No real score comes from here; those of today stand in `gun/hit/ShotScore.h`.
#pragma once

#include <memory>
#include <span>

#include "engine/animation/AnimationClip.h"
#include "game/core/Common.h"
#include "game/gun/hit/ShotScore.h"

namespace game {

class HuntAITransform;
class HuntAnimalPart;

namespace older {

// From 0 to 10. The nearest of the centres counts; whoever knows which one gives only that.
float CalcRing(const HuntingPrey& prey, std::span<const RingCenter> centers, Vector3 point);
// The share of the damage that a part passes on, and that of the points that it is worth.
float GetDamagePrecent(E_BodyPort part, const HuntingPrey& prey);
float ScorePrcent(E_BodyPort part);

// Beside a part's `HuntAnimalPart`: what it was to older hunts.
class ScoredPart : public Component {
  public:
    MaybeRef<HuntAnimalPart> ScoreCenter; // its rings are drawn around it; none: the nearest brain or heart
    float ScorePrcent = 0;                // by the part's type, or
    bool OnPartChange(E_BodyPort type);   // as if it were another one
    float CalcRing(Vector3 point) const;

    void OnCreated() override;

    REFLECT(ScoredPart, Component, ScoreCenter)
};

struct Score {
    float Kill = 0, Precision = 0;
};
// `fired`: all shots since the magazine was full, misses too. `power`: bonuses of rifle and bullet.
Score CalcScore(const HuntingPrey& prey, int fired, float averageRing, const ShotPower& power);

// ---- What an animal did without a route ----
std::shared_ptr<engine::AnimationClip> RandIdleAnim(const HuntAITransform& animal); // one of its ways to rest
void PlayDieAnim(HuntAITransform& animal);

} // namespace older

} // namespace game
