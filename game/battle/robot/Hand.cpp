#include "game/battle/robot/Hand.h"

#include <cmath>
#include <numbers>

#include "engine/base/Random.h"

namespace game {

namespace {

constexpr float kNear = 10;          // a stroke of this length takes no longer than a shorter one
constexpr float kTremorSpeed = 8.5f; // a second

// Around 0, two thirds of them within 1.
float Bell() {
    float sum = 0;
    for (int i = 0; i < 12; ++i) sum += Random::Float();
    return sum - 6;
}
Vector2 Bell2() {
    float x = Bell();
    return {x, Bell()};
}

// How far a stroke has come: gently off and gently on.
float Eased(float share) {
    return share * share * share * (10 + share * (6 * share - 15));
}

} // namespace

HunterNature NatureOf(HunterKind kind, int skill) {
    const float clumsy = 1 - Clamp01(static_cast<float>(skill) / 100);
    HunterNature nature{
        .astray = 2.5f * std::pow(50.0f, clumsy),
        .late = 0.12f + 0.2f * clumsy,
        .tremor = 0.8f + 4 * clumsy,
        .overshoot = 0.04f + 0.1f * clumsy,
        .lead = 1 - 0.5f * clumsy,
        .leadError = 0.06f + 0.5f * clumsy,
        .calm = 0.3f,
        .patience = 5,
        .waits = 4,
    };
    switch (kind) {
    case HunterKind::Steady: break;
    case HunterKind::Hasty:
        nature.astray *= 1.3f;
        nature.overshoot += 0.12f;
        nature.calm = 0.08f;
        nature.patience = 2;
        nature.waits = 0.5f;
        break;
    case HunterKind::Patient:
        nature.astray *= 0.85f;
        nature.calm = 0.8f;
        nature.patience = 7;
        nature.waits = 12;
        break;
    case HunterKind::HeartSeeker:
        nature.calm = 0.5f;
        nature.patience = 6.5f;
        nature.waits = 8;
        break;
    case HunterKind::Beginner:
        nature.astray *= 1.2f;
        nature.late += 0.2f;
        nature.overshoot = -0.18f;
        nature.lead = 0;
        nature.calm = 0.4f;
        nature.patience = 7;
        nature.waits = 2;
        break;
    }
    return nature;
}

Hand::Hand(const HunterNature& nature)
    : nature_(nature), belief_(Bell2() * nature.astray),
      phase_(Random::Float(0, 2 * std::numbers::pi_v<float>),
             Random::Float(0, 2 * std::numbers::pi_v<float>)) {
    rest_ = nature_.late;
}

// Where the spot was a moment ago, and how it moved.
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
    stroke_ = way * (1 + nature_.overshoot + 0.05f * Bell()) + Vector2(-way.y, way.x) * (0.04f * Bell());
    length_ = 0.14f + 0.07f * std::log2(1 + distance / kNear);
    done_ = 0;
}

Vector2 Hand::Follow(float seconds, Vector2 spot) {
    time_ += seconds;
    const Vector2 wished = Perceive(seconds, spot) + belief_;

    palm_ += drift_ * seconds; // follows what moves, and corrects by strokes
    if (length_ > 0) {
        float before = Eased(std::min(1.0f, done_ / length_));
        done_ += seconds;
        palm_ += stroke_ * (Eased(std::min(1.0f, done_ / length_)) - before);
        if (done_ >= length_) {
            length_ = 0;
            rest_ = nature_.late * Random::Float(0.5f, 1.1f); // until he sees what came of it
        }
    } else {
        rest_ -= seconds;
    }
    const Vector2 way = wished - palm_;
    const float near = 3 + 1.5f * nature_.tremor + 0.15f * nature_.astray;
    if (length_ == 0 && rest_ <= 0 && glm::length(way) > near * 0.7f) BeginStroke(way);
    onSpot_ = length_ == 0 && glm::length(way) < near ? onSpot_ + seconds : 0;

    const float turn = time_ * kTremorSpeed * 2 * std::numbers::pi_v<float>;
    sway_ += (Bell2() * nature_.tremor * 1.5f - sway_) * std::min(1.0f, seconds * 3);
    return palm_ + sway_ +
           nature_.tremor * 0.5f * Vector2(std::sin(turn + phase_.x), std::sin(1.13f * turn + phase_.y));
}

bool Hand::LetsGo() const {
    return onSpot_ >= nature_.calm || time_ >= nature_.patience;
}

} // namespace game
