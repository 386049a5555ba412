// Makes the table rows that follow from an animal's row in `HuntingPrey` and from its model.
#pragma once

#include <string>
#include <vector>

#include "game/data/config/WorldTables.h"
#include "game/data/generated/Tables.h"

namespace game {

struct PlannedAnimal;

struct AnimalModel {
    bool canTrot = true; // false for birds
    float height = 1;    // metres
    // Reads the animal's model in package/Models/. Returns the defaults if it is missing; other checks report
    // that.
    static AnimalModel Of(const std::string& contentFolder, const HuntingPrey& prey);
};

// Returns the reactions to a hit, one row for each animation that the animal may be playing.
std::vector<HunterAnimation> ReactionsOf(const HuntingPrey& prey, const AnimalModel& model);
BotProperty BotPropertyOf(const HuntingPrey& prey);
// Returns the scope's zoom range for a route that has no row in HuntingPath.csv.
HuntingPath ZoomRangeOf(const PlannedAnimal& animal, const AnimalModel& model);

// Returns a generated table as the game reads it. `authoredText` is the text of its file in content/; empty =
// no file. The table of models, tbcarandspecialdata, also gets a row for each animal, with the animal's ID.
std::string GeneratedTable(const std::string& name, const std::string& authoredText,
                           const std::vector<HuntingPrey>& animals);
Config::Tables GeneratedTables(const std::string& contentFolder, const std::vector<HuntingPrey>& animals);

} // namespace game
