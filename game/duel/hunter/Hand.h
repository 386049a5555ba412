// A hunter's hand on the glass. It sees late, gets there in bowed strokes that go a little too far or not far
// enough, trembles, and lets go once it believes to be on the spot. Who is clumsy aims at the animal like
// everybody else, but lets go while the crosshair still moves, and pulls it along with his finger.
//
// Places are the crosshair's, in the aim area; seconds are those of the hunter, however slow the game runs.
#pragma once

#include <deque>

#include "engine/base/Math.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(HunterKind,
             Steady,      // neither this nor that
             Hasty,       // lifts the rifle at once, and lets go as soon as it looks right
             Patient,     // waits until the animal stands, and then for a quiet moment
             HeartSeeker, // wants the heart, whatever it costs
             Beginner,    // follows late and stops short
             Blind)       // presses, waits a second and lets go, without ever moving his finger

struct HunterNature {
    float astray = 0;    // how far beside the spot he believes himself on it
    float jerk = 0;      // how far he pulls the crosshair along as he lets go
    float eager = 0;     // share of his shots that don't wait for a quiet hand
    float late = 0;      // from seeing to moving, seconds
    float tremor = 0;    // how far the hand trembles,
    float breath = 0;    // and how far he sways with it
    float overshoot = 0; // share of a stroke; below 0 it falls short
    float lead = 0;      // share of his shots' flight by which he aims ahead of a moving animal,
    float leadError = 0; // and how far off he judges it
    float calm = 0;      // seconds on the spot until he lets go
    float patience = 0;  // seconds in the scope until he lets go anyhow
    int doubts = 0;      // how often he looks again, at most
    float waits = 0;     // seconds at most for an animal to stand still, before he lifts the rifle
};
HunterNature NatureOf(HunterKind kind, int skill); // 0 shoots past most of the time, 100 like a master
// He shares out the time that a scope stays open: a long one calms him, a short one hurries him.
HunterNature InScopeFor(float seconds, HunterNature nature);

class Hand {
  public:
    explicit Hand(const HunterNature& nature); // of one shot

    // The crosshair's new place, from where the wished spot is seen now.
    Vector2 Follow(float seconds, Vector2 spot);
    bool LetsGo() const { return leaves_ >= kLeaves; }

  private:
    struct Seen {
        float time;
        Vector2 spot;
    };
    Vector2 Perceive(float seconds, Vector2 spot);
    void BeginStroke(Vector2 way);
    Vector2 Tremble(float seconds);

    static constexpr float kLeaves = 0.25f; // seconds from the wish to let go until the finger is off

    HunterNature nature_;
    Vector2 belief_; // where, beside the spot, he thinks it is
    bool eager_;
    int doubts_;
    Vector2 phase_; // of the breath, and of the tremor
    Vector2 tremor_;
    float looks_; // seconds until he lets go at the earliest: who just lifted the rifle looks first
    float rest_;  // until the next stroke
    float time_ = 0, onSpot_ = 0;
    std::deque<Seen> seen_;
    Vector2 drift_{0};            // how the spot moves, as he sees it
    Vector2 palm_{0};             // the crosshair without tremor and breath
    Vector2 stroke_{0}, bow_{0};  // the stroke under way: how far it goes, and to which side on the way,
    float length_ = 0, done_ = 0; // how long it takes, and how long it has been going on
    float breath_ = 0;
    Vector2 jerk_;      // where the finger rolls to as it leaves,
    float leaves_ = -1; // and for how long it has been doing so; below 0: not yet
};

} // namespace game
