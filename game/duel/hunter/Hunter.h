// Simulates a player, who aims and fires with a finger on the screen:
//
//     Hunter hunter(HunterKind::Patient, 70);
//     co_await hunter.TakeTurns(); // plays all of the player's turns, to the end of the match
#pragma once

#include <algorithm>
#include <string>

#include "engine/frame/Routine.h"
#include "game/battle/HuntRecords.h"
#include "game/duel/hunter/Hand.h"

namespace game {

class Hunter {
  public:
    Hunter(HunterKind kind, int skill) : kind_(kind), skill_(skill), nature_(NatureOf(kind, skill)) {}
    // Limits the wait before opening the scope.
    void LimitWait(float seconds) { nature_.longestWait = std::min(nature_.longestWait, seconds); }
    // Limits the time in the scope. The hunter then also fires with a less steady hand.
    void LimitAim(float seconds) { aimTimeLimit_ = seconds; }

    // For `HunterKind::Blind`: always slides the finger by this much, in canvas units.
    void SetSlide(Vector2 slide) { fingerSlide_ = slide; }

    // The hunter must stay alive, at the same address, until these routines end.
    Routine Shoot(E_BodyPort part); // fires once at the animal in view; ends at once if it can't aim
    Routine TakeTurns();            // plays until the match has its result

    static std::string WhyItCantAim(); // the reason, or empty if it can aim

  private:
    E_BodyPort ChoosePart() const;

    HunterKind kind_;
    int skill_;
    HunterNature nature_;
    float aimTimeLimit_ = 60; // seconds
    Vector2 fingerSlide_{0};
};

} // namespace game
