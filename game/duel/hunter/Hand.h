// Simulates the finger of a player who aims. It reacts late, moves in curved strokes that overshoot or fall
// short, trembles, and lifts once it seems to be on target. Unskilled players also aim at the animal, but
// lift the finger while the crosshair still moves, and drag the crosshair along.
//
// Positions are the crosshair's, in canvas units from the centre of the screen. Times are in real seconds,
// whatever the game's speed.
#pragma once

#include <deque>

#include "engine/base/Math.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(HunterKind,
             Steady,      // without any special habit
             Hasty,       // opens the scope at once, and fires as soon as the aim looks right
             Patient,     // waits until the animal stands still, and then for a steady hand
             HeartSeeker, // always aims at the heart
             Beginner,    // reacts late, and stops short of the target
             Blind)       // presses, waits a second and lets go, without aiming

struct HunterNature {
    float aimError = 0;    // typical distance between the spot and where the hunter believes it is
    float drag = 0;        // how far the finger drags the crosshair along while it lifts
    float hurry = 0;       // share of the shots that are fired before the hand is steady
    float reaction = 0;    // seconds from seeing to moving
    float tremor = 0;      // how far the tremor moves the crosshair
    float breath = 0;      // how far breathing moves the crosshair
    float overshoot = 0;   // share of a stroke; negative if it falls short
    float lead = 0;        // 0 = aims at the animal itself, 1 = at where it will be when the bullet arrives
    float leadError = 0;   // largest error of `lead`
    float steadyTime = 0;  // seconds on the spot before firing
    float longestAim = 0;  // seconds in the scope after which the hunter fires anyway
    int corrections = 0;   // how often the hunter corrects the aim before firing, at most
    float longestWait = 0; // longest wait for the animal to stand still, before the scope opens; in seconds
};
HunterNature NatureOf(HunterKind kind, int skill); // 0 misses most of the time, 100 shoots like a master
// Adapts the hunter to a scope that stays open for `scopeSeconds`: more time makes them calmer and more
// precise.
HunterNature AdaptToScope(float scopeSeconds, HunterNature nature);

class Hand {
  public:
    explicit Hand(const HunterNature& nature); // for a single shot

    // Returns the crosshair's new position. `targetSpot` is where the target is on the screen now.
    Vector2 Follow(float frameSeconds, Vector2 targetSpot);
    bool HasLifted() const { return liftElapsed_ >= kLiftSeconds; }

  private:
    struct Sighting {
        float time;
        Vector2 spot;
    };
    Vector2 PerceiveSpot(float frameSeconds, Vector2 targetSpot);
    void BeginStroke(Vector2 toSpot);
    Vector2 TremorOffset(float frameSeconds);

    static constexpr float kLiftSeconds = 0.25f; // seconds from the decision to fire until the finger lifts

    HunterNature nature_;
    Vector2 believedOffset_; // where the hunter believes the spot is, relative to the real one
    bool isHurried_;
    int correctionsLeft_;
    Vector2 startPhases_; // x: breathing, y: tremor
    Vector2 tremorPhase_;
    float earliestShotTime_; // seconds to look around before firing at all
    float pauseLeft_;        // seconds until the next stroke
    float aimSeconds_ = 0, secondsOnSpot_ = 0;
    std::deque<Sighting> sightings_;
    Vector2 spotSpeed_{0};               // estimated speed of the spot
    Vector2 steadyPosition_{0};          // the crosshair without tremor and breathing
    Vector2 stroke_{0}, strokeCurve_{0}; // current stroke: its length, and how far it curves to the side
    float strokeSeconds_ = 0;            // how long the current stroke takes; 0 = no stroke
    float strokeElapsed_ = 0;            // seconds since it began
    float breathAmplitude_ = 0;
    Vector2 liftDrag_;       // how far the finger rolls while it lifts
    float liftElapsed_ = -1; // seconds since the finger began to lift; negative before that
};

} // namespace game
