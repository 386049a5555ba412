// The hunt's former score rules, which the game no longer uses: `game/gun/hit/ShotScore.h` has replaced them.
// They measure how far the brain or heart is from the point that was hit, not from the bullet's line.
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

// Returns the ring around the nearest of the centres, from 0 to 10.
float CalcRing(const HuntingPrey& prey, std::span<const RingCenter> centers, Vector3 point);
float GetDamagePrecent(E_BodyPort part, const HuntingPrey& prey); // share of the damage that a hit there does
float ScorePrcent(E_BodyPort part); // share of the points that a hit there earns

// Scores hits on a part of an animal. Add it beside the part's `HuntAnimalPart`.
class ScoredPart : public Component {
  public:
    MaybeRef<HuntAnimalPart> ScoreCenter;   // the centre of its rings; null: the nearest brain or heart
    float ScorePrcent = 0;                  // depends on the type of the part
    bool OnPartChange(E_BodyPort partType); // sets `ScorePrcent` for this type; always true
    float CalcRing(Vector3 point) const;

    void OnCreated() override;

    REFLECT(ScoredPart, Component, ScoreCenter)
};

struct Score {
    float Kill = 0, Precision = 0;
};
// `shotCount`: all shots since the magazine was full, including misses. `power`: bonuses of rifle and bullet.
Score CalcScore(const HuntingPrey& prey, int shotCount, float averageRing, const ShotPower& power);

// ---- Animations of animals without a route ----
std::shared_ptr<AnimationClip> RandIdleAnim(const HuntAITransform& animal); // a random one
void PlayDieAnim(HuntAITransform& animal);

} // namespace older

} // namespace game
