// A new player's hours, hunt after hunt: he pays, opens chests, collects, improves his rifles and takes the
// better ground as soon as it opens. Or he keeps his first rifle, to show what better ones are worth.
#pragma once

#include <cstdint>

#include "tools/src/hunts/Person.h"

// Tells it, a line an event.
void PlayEvening(const Person& person, double hours, uint64_t seed, bool improves);
