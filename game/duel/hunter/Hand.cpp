#include "game/duel/hunter/Hand.h"

#include <cmath>
#include <numbers>

#include "engine/base/Random.h"

namespace game {

namespace {

constexpr float kNear = 10; // canvas units; the target's size in Fitts's law, which gives a stroke's duration
constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr float kTremor = 8.5f, kBreath = 0.27f; // cycles per second

// Returns normally distributed numbers with a mean of 0 and a standard deviation of 1.
float Gaussian() {
    float sum = 0;
    for (int i = 0; i < 12; ++i) sum += Random::Float();
    return sum - 6;
}
Vector2 Gaussian2() {
    float x = Gaussian();
    return {x, Gaussian()};
}

// Returns how much of a stroke is done after this share of its time. The stroke starts and ends softly, and
// is fastest a little before the middle.
float Eased(float share) {
    share = std::pow(share, 0.8f);
    return share * share * share * (10 + share * (6 * share - 15));
}

// Returns a random aiming error. It is at most 1.5 times `reach`, because hunters notice when they aim beside
// the animal. The vertical error is smaller, because animals are wider than high.
Vector2 AimError(float reach) {
    return reach * glm::clamp(Gaussian2(), -1.5f, 1.5f) * Vector2(1, 0.4f);
}

} // namespace

HunterNature NatureOf(HunterKind kind, int skill) {
    const float clumsy = 1 - Clamp01(static_cast<float>(skill) / 100);
    HunterNature nature{
        .aimError = 2.5f + 65 * std::pow(clumsy, 1.8f),
        .drag = 2 + 92 * clumsy * clumsy,
        .hurry = 0.7f * clumsy,
        .reaction = 0.12f + 0.2f * clumsy,
        .tremor = 1.2f + 5 * clumsy,
        .breath = 7 + 30 * clumsy,
        .overshoot = 0.04f + 0.25f * clumsy,
        .lead = 1 - clumsy,
        .leadError = 0.08f + 0.6f * clumsy,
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

HunterNature AdaptToScope(float seconds, HunterNature nature) {
    constexpr float kUsual = 10; // seconds; the scope time that `NatureOf` assumes
    const float timeRatio = seconds / kUsual;
    nature.steadyTime *= timeRatio;
    nature.longestAim *= timeRatio;
    nature.aimError /= std::sqrt(timeRatio);
    nature.drag /= std::sqrt(timeRatio);
    return nature;
}

Hand::Hand(const HunterNature& nature)
    : nature_(nature), believed_(AimError(nature.aimError)), hurries_(Random::Float() < nature.hurry),
      corrections_(hurries_ ? 0 : Random::IntInclusive(0, nature.corrections)),
      phase_(Random::Float(0, kTurn), Random::Float(0, kTurn)), tremor_(phase_),
      earliestShot_(nature.reaction + Random::Float(0.3f, 0.9f)),
      pause_(nature.reaction * Random::Float(1, 2)), drag_(nature.drag * (Gaussian2() - Vector2(0, 0.5f))) {}

// Returns where the spot was one reaction time ago, and updates the estimate of its speed.
Vector2 Hand::Perceive(float seconds, Vector2 spot) {
    seen_.push_back({time_, spot});
    while (seen_.size() > 2 && seen_[1].time <= time_ - nature_.reaction) seen_.pop_front();
    const Seen &then = seen_[0], &after = seen_[1 % seen_.size()];
    if (after.time > then.time) {
        Vector2 speed = (after.spot - then.spot) / (after.time - then.time);
        speed_ += (speed - speed_) * std::min(1.0f, seconds * 8);
    }
    return then.spot;
}

void Hand::BeginStroke(Vector2 toSpot) {
    float distance = glm::length(toSpot);
    const Vector2 side(-toSpot.y, toSpot.x);
    stroke_ = toSpot * (1 + nature_.overshoot + 0.05f * Gaussian()) + side * (0.04f * Gaussian());
    curve_ = side * (0.08f * Gaussian());
    duration_ = 0.2f + 0.09f * std::log2(1 + distance / kNear);
    elapsed_ = 0;
}

// Returns the offset of the tremor. It is random, so that it never repeats.
Vector2 Hand::Tremble(float seconds) {
    tremor_ += seconds * kTremor * kTurn * (Vector2(1) + 0.8f * Gaussian2());
    return nature_.tremor * (0.6f + 0.4f * std::sin(2.3f * time_ + phase_.y)) *
           Vector2(std::sin(tremor_.x), std::sin(tremor_.y));
}

Vector2 Hand::Follow(float seconds, Vector2 spot) {
    time_ += seconds;
    believed_ += std::sqrt(seconds) * AimError(0.2f * nature_.aimError); // the aim always wanders a little
    const Vector2 wished = Perceive(seconds, spot) + believed_;

    steady_ += speed_ * seconds; // follows the moving target; strokes correct the rest
    if (duration_ > 0) {
        const float before = Eased(std::min(1.0f, elapsed_ / duration_));
        elapsed_ += seconds;
        const float now = Eased(std::min(1.0f, elapsed_ / duration_));
        auto aside = [](float share) { return 4 * share * (1 - share); };
        steady_ += stroke_ * (now - before) + curve_ * (aside(now) - aside(before));
        if (elapsed_ >= duration_) {
            duration_ = 0;
            pause_ = nature_.reaction * Random::Float(0.8f, 1.8f); // time to see where the crosshair is now
        }
    } else {
        pause_ -= seconds;
    }
    const Vector2 toSpot = wished - steady_;
    const float near = 3 + 0.75f * nature_.tremor + 0.3f * nature_.aimError;
    if (duration_ == 0 && pause_ <= 0 && lifting_ < 0 && glm::length(toSpot) > near * 0.7f)
        BeginStroke(toSpot);
    onSpot_ = (duration_ == 0 || hurries_) && glm::length(toSpot) < near ? onSpot_ + seconds : 0;
    if (corrections_ > 0 && onSpot_ > nature_.steadyTime * 0.6f) { // corrects the aim before firing
        --corrections_;
        onSpot_ = 0;
        believed_ = 0.5f * believed_ + AimError(0.8f * nature_.aimError + 2);
    }

    // Breathing moves the crosshair up and down, and a little sideways. The hunter holds the breath to fire.
    const float held = Clamp01(onSpot_ / nature_.steadyTime);
    breath_ += (nature_.breath * (1 - 0.7f * held) - breath_) * std::min(1.0f, seconds * 4);
    const float breath = time_ * kBreath * kTurn + phase_.x;
    if (lifting_ >= 0)
        lifting_ += seconds;
    else if (time_ >= nature_.longestAim ||
             (time_ >= earliestShot_ && onSpot_ >= (hurries_ ? 0.1f : 1) * nature_.steadyTime))
        lifting_ = 0;
    const float rolled = std::max(0.0f, lifting_) / kLiftSeconds;
    return steady_ + breath_ * Vector2(0.35f * std::sin(2 * breath), std::sin(breath)) + Tremble(seconds) +
           drag_ * (rolled * rolled);
}

} // namespace game
