// Makes the hunt's level files from content/levels/levels.csv, which has a line for each animal.
#pragma once

#include <string>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"

namespace game {

// A line of levels.csv. content/levels/README.md explains its columns.
struct PlannedAnimal {
    int line, mission, scene, light, node, prey, route, metres;
    int otherRoute; // an alternative route; 0 = none
};

std::string LevelsFile(const std::string& contentFolder); // "content/levels/levels.csv"
// Throws if the file can't be read, lacks a column or has a cell that isn't a whole number.
std::vector<PlannedAnimal> ReadPlannedAnimals(const std::string& contentFolder);

struct LevelText {
    int mission;
    // Each animal is in the same line as in levels.csv, so that the line of a fault is right for both.
    std::string text;
};
// Adds a fault for a mission whose rows aren't together, or whose nodes don't count up from 0.
std::vector<LevelText> WriteLevels(const std::vector<PlannedAnimal>& plannedAnimals,
                                   const std::string& levelsFile, std::vector<TableFault>& faults);

} // namespace game
