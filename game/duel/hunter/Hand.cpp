#include "game/duel/hunter/Hand.h"

#include <cmath>
#include <numbers>

#include "engine/base/Random.h"

namespace game {

namespace {

constexpr float kNear = 10; // canvas units; strokes longer than this take noticeably more time
constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr float kTremor = 8.5f, kBreath = 0.27f; // cycles per second

// Returns normally distributed numbers with a mean of 0 and a standard deviation of 1.
float Bell() {
    float sum = 0;
    for (int i = 0; i < 12; ++i) sum += Random::Float();
    return sum - 6;
}
Vector2 Bell2() {
    float x = Bell();
    return {x, Bell()};
}

// Returns how much of a stroke is done after this share of its time: a fast start and a soft end.
float Eased(float share) {
    share = std::pow(share, 0.8f);
    return share * share * share * (10 + share * (6 * share - 15));
}

// Returns a random aiming error. It is wider than high, like an animal, and limited, because the hunter would
// notice an aim beside the animal.
Vector2 Beside(float reach) {
    return reach * glm::clamp(Bell2(), -1.5f, 1.5f) * Vector2(1, 0.4f);
}

} // namespace

HunterNature NatureOf(HunterKind kind, int skill) {
    const float clumsy = 1 - Clamp01(static_cast<float>(skill) / 100);
    HunterNature nature{
        .astray = 2.5f + 65 * std::pow(clumsy, 1.8f),
        .jerk = 2 + 92 * clumsy * clumsy,
        .eager = 0.7f * clumsy,
        .late = 0.12f + 0.2f * clumsy,
        .tremor = 1.2f + 5 * clumsy,
        .breath = 7 + 30 * clumsy,
        .overshoot = 0.04f + 0.25f * clumsy,
        .lead = 1 - clumsy,
        .leadError = 0.08f + 0.6f * clumsy,
        .calm = 0.8f,
        .patience = 6,
        .doubts = 1,
        .waits = 4,
    };
    switch (kind) {
    case HunterKind::Steady:
    case HunterKind::Blind: break;
    case HunterKind::Hasty:
        nature.astray *= 1.3f;
        nature.overshoot += 0.12f;
        nature.calm = 0.15f;
        nature.patience = 3;
        nature.doubts = 0;
        nature.waits = 0.8f;
        break;
    case HunterKind::Patient:
        nature.astray *= 0.85f;
        nature.calm = 1.3f;
        nature.patience = 8;
        nature.waits = 12;
        break;
    case HunterKind::HeartSeeker:
        nature.calm = 1;
        nature.patience = 7;
        nature.doubts = 2;
        nature.waits = 8;
        break;
    case HunterKind::Beginner:
        nature.astray *= 1.2f;
        nature.late += 0.2f;
        nature.overshoot = -0.18f;
        nature.lead = 0;
        nature.calm = 0.6f;
        nature.patience = 8;
        nature.doubts = 3;
        nature.waits = 2;
        break;
    }
    return nature;
}

HunterNature InScopeFor(float seconds, HunterNature nature) {
    constexpr float kUsual = 10; // seconds that the scope of the first rifle stays open
    const float peace = seconds / kUsual;
    nature.calm *= peace;
    nature.patience *= peace;
    nature.astray /= std::sqrt(peace);
    nature.jerk /= std::sqrt(peace);
    return nature;
}

Hand::Hand(const HunterNature& nature)
    : nature_(nature), belief_(Beside(nature.astray)), eager_(Random::Float() < nature.eager),
      doubts_(eager_ ? 0 : Random::IntInclusive(0, nature.doubts)),
      phase_(Random::Float(0, kTurn), Random::Float(0, kTurn)), tremor_(phase_),
      looks_(nature.late + Random::Float(0.3f, 0.9f)), rest_(nature.late * Random::Float(1, 2)),
      jerk_(nature.jerk * (Bell2() - Vector2(0, 0.5f))) {}

// Returns where the spot was one reaction time ago, and updates the estimate of its speed.
Vector2 Hand::Perceive(float seconds, Vector2 spot) {
    seen_.push_back({time_, spot});
    while (seen_.size() > 2 && seen_[1].time <= time_ - nature_.late) seen_.pop_front();
    const Seen &then = seen_[0], &after = seen_[1 % seen_.size()];
    if (after.time > then.time) {
        Vector2 speed = (after.spot - then.spot) / (after.time - then.time);
        drift_ += (speed - drift_) * std::min(1.0f, seconds * 8);
    }
    return then.spot;
}

void Hand::BeginStroke(Vector2 way) {
    float distance = glm::length(way);
    const Vector2 side(-way.y, way.x);
    stroke_ = way * (1 + nature_.overshoot + 0.05f * Bell()) + side * (0.04f * Bell());
    bow_ = side * (0.08f * Bell());
    length_ = 0.2f + 0.09f * std::log2(1 + distance / kNear);
    done_ = 0;
}

// Returns the offset of the tremor. It is random, so that it never repeats.
Vector2 Hand::Tremble(float seconds) {
    tremor_ += seconds * kTremor * kTurn * (Vector2(1) + 0.8f * Bell2());
    return nature_.tremor * (0.6f + 0.4f * std::sin(2.3f * time_ + phase_.y)) *
           Vector2(std::sin(tremor_.x), std::sin(tremor_.y));
}

Vector2 Hand::Follow(float seconds, Vector2 spot) {
    time_ += seconds;
    belief_ += std::sqrt(seconds) * Beside(0.2f * nature_.astray); // the aim always wanders a little
    const Vector2 wished = Perceive(seconds, spot) + belief_;

    palm_ += drift_ * seconds; // follows the moving target; strokes correct the rest
    if (length_ > 0) {
        const float before = Eased(std::min(1.0f, done_ / length_));
        done_ += seconds;
        const float now = Eased(std::min(1.0f, done_ / length_));
        auto aside = [](float share) { return 4 * share * (1 - share); };
        palm_ += stroke_ * (now - before) + bow_ * (aside(now) - aside(before));
        if (done_ >= length_) {
            length_ = 0;
            rest_ = nature_.late * Random::Float(0.8f, 1.8f); // until the hunter sees the result
        }
    } else {
        rest_ -= seconds;
    }
    const Vector2 way = wished - palm_;
    const float near = 3 + 0.75f * nature_.tremor + 0.3f * nature_.astray;
    if (length_ == 0 && rest_ <= 0 && leaves_ < 0 && glm::length(way) > near * 0.7f) BeginStroke(way);
    onSpot_ = (length_ == 0 || eager_) && glm::length(way) < near ? onSpot_ + seconds : 0;
    if (doubts_ > 0 && onSpot_ > nature_.calm * 0.6f) { // corrects the aim before firing
        --doubts_;
        onSpot_ = 0;
        belief_ = 0.5f * belief_ + Beside(0.8f * nature_.astray + 2);
    }

    // Breathing moves the crosshair up and down, and a little sideways. The hunter holds the breath to fire.
    const float held = Clamp01(onSpot_ / nature_.calm);
    breath_ += (nature_.breath * (1 - 0.7f * held) - breath_) * std::min(1.0f, seconds * 4);
    const float breath = time_ * kBreath * kTurn + phase_.x;
    if (leaves_ >= 0)
        leaves_ += seconds;
    else if (time_ >= nature_.patience || (time_ >= looks_ && onSpot_ >= (eager_ ? 0.1f : 1) * nature_.calm))
        leaves_ = 0;
    const float rolled = std::max(0.0f, leaves_) / kLeaves;
    return palm_ + breath_ * Vector2(0.35f * std::sin(2 * breath), std::sin(breath)) + Tremble(seconds) +
           jerk_ * (rolled * rolled);
}

} // namespace game
