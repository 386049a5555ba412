// Somebody who plays by himself, with eyes and a finger as good as he is skilled:
//
//     Hunter hunter(HunterKind::Patient, 70);
//     co_await hunter.TakeTurns(); // all of the player's, to the end of the match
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
    void LiftWithin(float seconds) { nature_.waits = std::min(nature_.waits, seconds); } // his rifle

    void AlwaysSlide(Vector2 way) { slide_ = way; } // of one who doesn't aim, in canvas units

    // Both need him to stay where he is until they end.
    Routine Shoot(E_BodyPort part); // once, at the animal that the view follows; nothing while he can't
    Routine TakeTurns();            // until the match has its result

    static std::string WhatKeepsHimFromAiming(); // empty: nothing

  private:
    E_BodyPort ChoosePart() const;

    HunterKind kind_;
    int skill_;
    HunterNature nature_;
    Vector2 slide_{0};
};

} // namespace game
