// tools/pictures: draws the game's pictures from its models, as listed in an album
// (content/pictures/pictures.json).
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include <fmt/format.h>

#include "engine/frame/Runtime.h"
#include "engine/reflect/Json.h"
#include "engine/render/Display.h"
#include "tools/src/authoring/AuthoredTables.h"
#include "tools/src/pictures/Studio.h"

using namespace engine;

// Adds a shot for each animal that has none in the series.
static void AddMissingPictures(pictures::Series& series) {
    if (series.animals.empty()) return;
    std::vector<game::TableFault> ignoredFaults; // tools/pack reports them
    const game::AuthoredTables tables({"content"}, ignoredFaults);
    for (const game::HuntingPrey& prey : tables.Of<game::HuntingPrey>()) {
        const std::string shotName = fmt::format(fmt::runtime(series.animals), prey.ID);
        if (std::ranges::find(series.shots, shotName, &pictures::Shot::name) == series.shots.end())
            series.shots.push_back({shotName, {{.model = prey.Mode, .clip = "Walk", .at = 0.2f}}});
    }
}

// Arguments: the album's file, then the names of the pictures to draw. No names = all pictures.
int main(int count, char** arguments) {
    std::string albumPath = count > 1 ? arguments[1] : "content/pictures/pictures.json";
    std::ifstream albumFile(albumPath);
    std::stringstream albumText;
    albumText << albumFile.rdbuf();
    pictures::Album album;
    auto errors = FromJson(albumText.str(), album);
    for (const std::string& error : errors)
        std::fprintf(stderr, "%s: %s\n", albumPath.c_str(), error.c_str());
    if (!albumFile || !errors.empty()) return 1;

    std::set<std::string> requestedPictures(arguments + std::min(count, 2), arguments + count),
        unknownPictures = requestedPictures;
    for (pictures::Series& series : album.series) {
        AddMissingPictures(series);
        for (const pictures::Shot& shot : series.shots) unknownPictures.erase(shot.name);
    }
    for (const std::string& name : unknownPictures)
        std::fprintf(stderr, "%s lists no picture %s\n", albumPath.c_str(), name.c_str());
    if (!unknownPictures.empty()) return 2;

    Runtime runtime;
    Display::Open({.width = 64, .height = 64, .offscreen = true});
    pictures::Studio studio("content/package/Models");
    int drawnCount = 0, failedCount = 0;
    for (pictures::Series& series : album.series) {
        for (const pictures::Shot& shot : series.shots) {
            if (!requestedPictures.empty() && !requestedPictures.contains(shot.name)) continue;
            const char* extension = series.light.empty() ? ".png" : ".jpg"; // views need no transparency
            std::filesystem::path targetFile =
                std::filesystem::path("content/package") / series.folder / (shot.name + extension);
            try {
                std::filesystem::create_directories(targetFile.parent_path());
                (studio.TakePicture(series, shot).Save(targetFile.string()) ? drawnCount : failedCount)++;
            } catch (const std::exception& problem) {
                std::fprintf(stderr, "%s: %s\n", shot.name.c_str(), problem.what());
                ++failedCount;
            }
        }
    }
    std::printf("%d pictures\n", drawnCount);
    return failedCount || !drawnCount;
}
