// What follows from an animal's row in `HuntingPrey` and its model, so that nobody writes it down.
#pragma once

#include <string>
#include <vector>

#include "game/data/config/WorldTables.h"
#include "game/data/generated/Tables.h"

namespace game {

struct PlannedAnimal;

struct AnimalModel {
    bool trots = true; // who doesn't is a bird
    float height = 1;  // metres
    // Of package/Models/; what is missing there is told elsewhere.
    static AnimalModel Of(const std::string& content, const HuntingPrey& prey);
};

// How it reacts to a hit in all that it may be doing.
std::vector<HunterAnimation> ReactionsOf(const HuntingPrey& prey, const AnimalModel& model);
BotProperty BodyOf(const HuntingPrey& prey);
// What the scope shows of a route that has no row of its own.
HuntingPath ViewOf(const PlannedAnimal& animal, const AnimalModel& model);

// A generated table of content/ as the game gets it: `written` is its file, empty where there is none. Each
// animal's look has the animal's ID.
std::string GeneratedTable(const std::string& name, const std::string& written,
                           const std::vector<HuntingPrey>& animals);
Config::Tables GeneratedTables(const std::string& content, const std::vector<HuntingPrey>& animals);

} // namespace game
