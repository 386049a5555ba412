// The hunt's levels: planned in content/levels/levels.csv, a line an animal, and written as the game reads
// them.
#pragma once

#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

struct PlannedAnimal {
    int line, mission, scene, light, node, prey, route, metres;
    int other; // the route that it may take instead, or 0
};

std::string PlanFile(const std::string& content); // "content/levels/levels.csv"
// Throws when the file can't be read or lacks a column.
std::vector<PlannedAnimal> ReadPlan(const std::string& content);

struct LevelText {
    int mission;
    // Each animal stands in the line that it has in the plan, so that a fault in the one is found in the
    // other.
    std::string text;
};
// Adds a fault for a mission whose rows don't stand together, or whose nodes don't count from 0.
std::vector<LevelText> WriteLevels(const std::vector<PlannedAnimal>& plan, const std::string& file,
                                   std::vector<TableFault>& faults);

} // namespace game
