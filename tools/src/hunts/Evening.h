// Simulates the first hours of a new player: hunts that cost their fee, chests, tasks, free offers, rifle
// upgrades, and each new ground as soon as it opens.
#pragma once

#include <cstdint>

#include "tools/src/hunts/Person.h"

// Prints a line for each event. If `isUpgrading` is false, the player keeps the first rifle, which shows what
// better ones are worth.
void PlayEvening(const Person& person, double hours, uint64_t seed, bool isUpgrading);
