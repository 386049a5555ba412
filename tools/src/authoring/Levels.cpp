#include "tools/src/authoring/Levels.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "tools/src/authoring/Csv.h"

namespace game {

namespace {

// The position of the hunter's eye, and how far the view turns. In degrees; positive pitch looks down.
constexpr const char* kHunterJson =
    R"({"createPoint": "0_1.7_0", "createDir": "0_0_0", "verLimit": "-20_25", "horLimit": "-40_40"})";

std::string AnimalJson(const PlannedAnimal& animal, int uid) {
    const std::string otherRoute = animal.otherRoute ? fmt::format(", \"{}\"", animal.otherRoute) : "";
    return fmt::format(
        R"({{"UID": {}, "ID": {}, "isSpecialModel": true, "specialModel": "{}", "PathName": ["{}"{}]}})", uid,
        animal.prey, animal.prey, animal.route, otherRoute);
}

} // namespace

std::string LevelsFile(const std::string& contentFolder) {
    return contentFolder + "/levels/levels.csv";
}

std::vector<PlannedAnimal> ReadPlannedAnimals(const std::string& contentFolder) {
    const std::string levelsFile = LevelsFile(contentFolder);
    const Csv levels = Csv::Read(levelsFile);
    auto columnIndexOf = [&](const char* name) {
        auto found = std::ranges::find(levels.columns, name);
        if (found == levels.columns.end()) throw std::runtime_error(levelsFile + " has no column " + name);
        return static_cast<size_t>(found - levels.columns.begin());
    };
    const size_t missionColumn = columnIndexOf("mission"), sceneColumn = columnIndexOf("scene"),
                 lightColumn = columnIndexOf("light"), nodeColumn = columnIndexOf("node"),
                 preyColumn = columnIndexOf("prey"), routeColumn = columnIndexOf("route"),
                 metresColumn = columnIndexOf("metres"), otherRouteColumn = columnIndexOf("or");
    std::vector<PlannedAnimal> plannedAnimals;
    for (const auto& row : levels.rows) {
        const int lineNumber = static_cast<int>(plannedAnimals.size()) + 2;
        auto numberIn = [&](size_t column) {
            const std::string& cell = row[column];
            const int number = Util::ToInt(cell);
            if (!cell.empty() && cell != std::to_string(number))
                throw CsvError(levelsFile, lineNumber,
                               fmt::format("{} can't be \"{}\"", levels.columns[column], cell));
            return number;
        };
        plannedAnimals.push_back({lineNumber, numberIn(missionColumn), numberIn(sceneColumn),
                                  numberIn(lightColumn), numberIn(nodeColumn), numberIn(preyColumn),
                                  numberIn(routeColumn), numberIn(metresColumn), numberIn(otherRouteColumn)});
    }
    return plannedAnimals;
}

std::vector<LevelText> WriteLevels(const std::vector<PlannedAnimal>& plannedAnimals,
                                   const std::string& levelsFile, std::vector<TableFault>& faults) {
    std::vector<LevelText> levels;
    std::set<int> finishedMissions;
    for (auto animal = plannedAnimals.begin(); animal != plannedAnimals.end();) {
        const int mission = animal->mission;
        if (!finishedMissions.insert(mission).second)
            faults.push_back({levelsFile, animal->line,
                              "all rows of a mission must be together, but this one has others further up"});
        // The game finds the level by the mission's number, and the recorded plays by the level's ID: both
        // have to be the same.
        std::string levelText =
            std::string(static_cast<size_t>(animal->line - 1), '\n') +
            fmt::format(R"({{"ID": {}, "sceneName": {}, "sceneAtmosphere": {}, "nodeInfos": [)", mission,
                        animal->scene, animal->light);
        int currentNode = -1, uid = 0;
        for (; animal != plannedAnimals.end() && animal->mission == mission; ++animal) {
            if (animal->node != currentNode) {
                if (animal->node != currentNode + 1)
                    faults.push_back(
                        {levelsFile, animal->line, "the nodes of a mission must count up from 0"});
                levelText += fmt::format(R"({}{{"nodeID": {}, "playerInfo": {}, "aiInfo": {{"aiItems": [)",
                                         uid ? "]}},\n" : "", animal->node, kHunterJson);
                currentNode = animal->node;
            } else {
                levelText += ",\n";
            }
            levelText += AnimalJson(*animal, ++uid);
        }
        levels.push_back({mission, levelText + "]}}]}\n"});
    }
    return levels;
}

} // namespace game
