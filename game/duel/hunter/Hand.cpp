#include "game/duel/hunter/Hand.h"

#include <cmath>
#include <numbers>

#include "engine/base/Random.h"

namespace game {

namespace {

// Canvas units. The target's size in Fitts's law, which gives a stroke's duration.
constexpr float kTargetSize = 10;
constexpr float kFullCircle = 2 * std::numbers::pi_v<float>;
constexpr float kTremorFrequency = 8.5f, kBreathFrequency = 0.27f; // cycles per second

// Returns normally distributed numbers with a mean of 0 and a standard deviation of 1.
float RandomGaussian() {
    float sum = 0;
    for (int i = 0; i < 12; ++i) sum += Random::Float();
    return sum - 6;
}
Vector2 RandomGaussianVector() {
    float x = RandomGaussian();
    return {x, RandomGaussian()};
}

// Returns how much of a stroke is done after this share of its time. The stroke starts and ends softly, and
// is fastest a little before the middle.
float StrokeProgress(float timeFraction) {
    timeFraction = std::pow(timeFraction, 0.8f);
    return timeFraction * timeFraction * timeFraction * (10 + timeFraction * (6 * timeFraction - 15));
}

// Returns a random aiming error. It is at most 1.5 times `typicalError`, because hunters notice when they aim
// beside the animal. The vertical error is smaller, because animals are wider than high.
Vector2 RandomAimError(float typicalError) {
    return typicalError * glm::clamp(RandomGaussianVector(), -1.5f, 1.5f) * Vector2(1, 0.4f);
}

} // namespace

HunterNature NatureOf(HunterKind kind, int skill) {
    const float clumsiness = 1 - Clamp01(static_cast<float>(skill) / 100);
    HunterNature nature{
        .aimError = 2.5f + 65 * std::pow(clumsiness, 1.8f),
        .drag = 2 + 92 * clumsiness * clumsiness,
        .hurry = 0.7f * clumsiness,
        .reaction = 0.12f + 0.2f * clumsiness,
        .tremor = 1.2f + 5 * clumsiness,
        .breath = 7 + 30 * clumsiness,
        .overshoot = 0.04f + 0.25f * clumsiness,
        .lead = 1 - clumsiness,
        .leadError = 0.08f + 0.6f * clumsiness,
        .steadyTime = 0.8f,
        .longestAim = 6,
        .corrections = 1,
        .longestWait = 4,
    };
    switch (kind) {
    case HunterKind::Steady:
    case HunterKind::Blind: break;
    case HunterKind::Hasty:
        nature.aimError *= 1.3f;
        nature.overshoot += 0.12f;
        nature.steadyTime = 0.15f;
        nature.longestAim = 3;
        nature.corrections = 0;
        nature.longestWait = 0.8f;
        break;
    case HunterKind::Patient:
        nature.aimError *= 0.85f;
        nature.steadyTime = 1.3f;
        nature.longestAim = 8;
        nature.longestWait = 12;
        break;
    case HunterKind::HeartSeeker:
        nature.steadyTime = 1;
        nature.longestAim = 7;
        nature.corrections = 2;
        nature.longestWait = 8;
        break;
    case HunterKind::Beginner:
        nature.aimError *= 1.2f;
        nature.reaction += 0.2f;
        nature.overshoot = -0.18f;
        nature.lead = 0;
        nature.steadyTime = 0.6f;
        nature.longestAim = 8;
        nature.corrections = 3;
        nature.longestWait = 2;
        break;
    }
    return nature;
}

HunterNature AdaptToScope(float scopeSeconds, HunterNature nature) {
    constexpr float kUsualScopeSeconds = 10; // the scope time that `NatureOf` assumes
    const float timeRatio = scopeSeconds / kUsualScopeSeconds;
    nature.steadyTime *= timeRatio;
    nature.longestAim *= timeRatio;
    nature.aimError /= std::sqrt(timeRatio);
    nature.drag /= std::sqrt(timeRatio);
    return nature;
}

Hand::Hand(const HunterNature& nature)
    : nature_(nature), believedOffset_(RandomAimError(nature.aimError)),
      isHurried_(Random::Float() < nature.hurry),
      correctionsLeft_(isHurried_ ? 0 : Random::IntInclusive(0, nature.corrections)),
      startPhases_(Random::Float(0, kFullCircle), Random::Float(0, kFullCircle)), tremorPhase_(startPhases_),
      earliestShotTime_(nature.reaction + Random::Float(0.3f, 0.9f)),
      pauseLeft_(nature.reaction * Random::Float(1, 2)),
      liftDrag_(nature.drag * (RandomGaussianVector() - Vector2(0, 0.5f))) {}

// Returns where the spot was one reaction time ago, and updates the estimate of its speed.
Vector2 Hand::PerceiveSpot(float frameSeconds, Vector2 targetSpot) {
    sightings_.push_back({aimSeconds_, targetSpot});
    while (sightings_.size() > 2 && sightings_[1].time <= aimSeconds_ - nature_.reaction)
        sightings_.pop_front();
    const Sighting &delayedSighting = sightings_[0], &nextSighting = sightings_[1 % sightings_.size()];
    if (nextSighting.time > delayedSighting.time) {
        Vector2 newSpeed =
            (nextSighting.spot - delayedSighting.spot) / (nextSighting.time - delayedSighting.time);
        spotSpeed_ += (newSpeed - spotSpeed_) * std::min(1.0f, frameSeconds * 8);
    }
    return delayedSighting.spot;
}

void Hand::BeginStroke(Vector2 toSpot) {
    float distance = glm::length(toSpot);
    const Vector2 perpendicular(-toSpot.y, toSpot.x);
    stroke_ = toSpot * (1 + nature_.overshoot + 0.05f * RandomGaussian()) +
              perpendicular * (0.04f * RandomGaussian());
    strokeCurve_ = perpendicular * (0.08f * RandomGaussian());
    strokeSeconds_ = 0.2f + 0.09f * std::log2(1 + distance / kTargetSize);
    strokeElapsed_ = 0;
}

// Returns the offset of the tremor. It is random, so that it never repeats.
Vector2 Hand::TremorOffset(float frameSeconds) {
    tremorPhase_ +=
        frameSeconds * kTremorFrequency * kFullCircle * (Vector2(1) + 0.8f * RandomGaussianVector());
    return nature_.tremor * (0.6f + 0.4f * std::sin(2.3f * aimSeconds_ + startPhases_.y)) *
           Vector2(std::sin(tremorPhase_.x), std::sin(tremorPhase_.y));
}

Vector2 Hand::Follow(float frameSeconds, Vector2 targetSpot) {
    aimSeconds_ += frameSeconds;
    // The aim always wanders a little.
    believedOffset_ += std::sqrt(frameSeconds) * RandomAimError(0.2f * nature_.aimError);
    const Vector2 believedSpot = PerceiveSpot(frameSeconds, targetSpot) + believedOffset_;

    steadyPosition_ += spotSpeed_ * frameSeconds; // follows the moving target; strokes correct the rest
    if (strokeSeconds_ > 0) {
        const float progressBefore = StrokeProgress(std::min(1.0f, strokeElapsed_ / strokeSeconds_));
        strokeElapsed_ += frameSeconds;
        const float progress = StrokeProgress(std::min(1.0f, strokeElapsed_ / strokeSeconds_));
        auto curveAt = [](float fraction) { return 4 * fraction * (1 - fraction); };
        steadyPosition_ += stroke_ * (progress - progressBefore) +
                           strokeCurve_ * (curveAt(progress) - curveAt(progressBefore));
        if (strokeElapsed_ >= strokeSeconds_) {
            strokeSeconds_ = 0;
            // Time to see where the crosshair is now.
            pauseLeft_ = nature_.reaction * Random::Float(0.8f, 1.8f);
        }
    } else {
        pauseLeft_ -= frameSeconds;
    }
    const Vector2 toSpot = believedSpot - steadyPosition_;
    const float spotTolerance = 3 + 0.75f * nature_.tremor + 0.3f * nature_.aimError;
    if (strokeSeconds_ == 0 && pauseLeft_ <= 0 && liftElapsed_ < 0 &&
        glm::length(toSpot) > spotTolerance * 0.7f)
        BeginStroke(toSpot);
    secondsOnSpot_ = (strokeSeconds_ == 0 || isHurried_) && glm::length(toSpot) < spotTolerance
                         ? secondsOnSpot_ + frameSeconds
                         : 0;
    // Corrects the aim before firing.
    if (correctionsLeft_ > 0 && secondsOnSpot_ > nature_.steadyTime * 0.6f) {
        --correctionsLeft_;
        secondsOnSpot_ = 0;
        believedOffset_ = 0.5f * believedOffset_ + RandomAimError(0.8f * nature_.aimError + 2);
    }

    // Breathing moves the crosshair up and down, and a little sideways. The hunter holds the breath to fire.
    const float breathHoldFraction = Clamp01(secondsOnSpot_ / nature_.steadyTime);
    breathAmplitude_ += (nature_.breath * (1 - 0.7f * breathHoldFraction) - breathAmplitude_) *
                        std::min(1.0f, frameSeconds * 4);
    const float breathPhase = aimSeconds_ * kBreathFrequency * kFullCircle + startPhases_.x;
    if (liftElapsed_ >= 0)
        liftElapsed_ += frameSeconds;
    else if (aimSeconds_ >= nature_.longestAim ||
             (aimSeconds_ >= earliestShotTime_ &&
              secondsOnSpot_ >= (isHurried_ ? 0.1f : 1) * nature_.steadyTime))
        liftElapsed_ = 0;
    const float liftProgress = std::max(0.0f, liftElapsed_) / kLiftSeconds;
    return steadyPosition_ +
           breathAmplitude_ * Vector2(0.35f * std::sin(2 * breathPhase), std::sin(breathPhase)) +
           TremorOffset(frameSeconds) + liftDrag_ * (liftProgress * liftProgress);
}

} // namespace game
