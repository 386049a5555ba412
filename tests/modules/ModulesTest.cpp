// The order of the modules. A file may include its own module and those before it, never those after it, so
// that people can work on different modules at the same time.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

#include <gtest/gtest.h>

namespace {

// From the lowest to the highest. Modules in one line may include each other.
const std::vector<std::vector<std::string>> kLayers = {
    {"engine/reflect", "engine/base"},
    {"engine/scene"},
    {"engine/frame"},
    {"engine/services"},
    {"engine/assets"},
    {"engine/audio"},
    {"engine/animation"},
    {"engine/input"},
    {"engine/render"},
    {"engine/ui"},
    {"engine/physics"},
    {"engine/navigation"},
    {"engine/program"},
    {"game/core"},
    {"game/resources"},
    {"game/data"},
    {"game/http"},
    {"game/time"},
    {"game/online"},
    {"game/presentation"},
    {"game/ui"},
    {"game/account"},
    {"game/player", "game/progression"}, // they report gold and tasks to each other
    {"game/battle"},                     // the duel's interface, the only part that others use
    {"game/world"},
    {"game/gun"},
    {"game/duel/match", "game/duel/steps", "game/duel/robot"},
    {"game/duel/hunter"}, // the simulated player; the duel doesn't depend on it
    {"game/hud"},
    {"game/screens"},
    {"game/start"},
    {"game/spare"},    // code that the game doesn't call
    {"game/campaign"}, // battles other than the hunt
    {"game/campaign/levels"},
    {"game/campaign/people"},
    {"game/campaign/scenery"},
    {"game/campaign/arms"},
    {"game/campaign/aim"},
    {"game/campaign/battle"},
    {"desktop"},
    {"app"},
};

// Groups of modules that only modules of the same group may include, not even higher ones: the duel's
// implementation, and code that players never meet.
const std::vector<std::vector<std::string>> kPrivateGroups = {
    {"game/duel/match", "game/duel/steps", "game/duel/robot"},
    {"game/spare", "game/campaign"},
};

const std::vector<std::string> kFolders = {"engine", "game", "desktop", "app"};

bool IsIn(const std::string& file, const std::string& module) {
    return file.starts_with(module + "/");
}

// Returns the index in `kLayers`, by the innermost module that contains the file.
size_t LayerOf(const std::string& file) {
    size_t layer = kLayers.size(), longestMatch = 0;
    for (size_t i = 0; i < kLayers.size(); ++i)
        for (const std::string& module : kLayers[i])
            if (IsIn(file, module) && module.size() > longestMatch) {
                longestMatch = module.size();
                layer = i;
            }
    return layer;
}

// Returns the index in `kPrivateGroups`, or its size if all higher modules may include the file.
size_t PrivateGroupOf(const std::string& file) {
    return std::ranges::find_if(kPrivateGroups,
                                [&](const auto& modules) {
                                    return std::ranges::any_of(
                                        modules, [&](const auto& module) { return IsIn(file, module); });
                                }) -
           kPrivateGroups.begin();
}

std::vector<std::string> IncludesOf(const std::string& file) {
    const std::string kInclude = "#include \"";
    std::vector<std::string> includes;
    std::ifstream source(file);
    for (std::string line; std::getline(source, line);)
        if (line.starts_with(kInclude))
            includes.push_back(line.substr(kInclude.size(), line.rfind('"') - kInclude.size()));
    return includes;
}

TEST(Modules, IncludeOnlyEarlierModules) {
    for (const std::string& folder : kFolders)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            const std::string file = entry.path();
            if (!file.ends_with(".h") && !file.ends_with(".cpp")) continue;
            const size_t layer = LayerOf(file), group = PrivateGroupOf(file);
            EXPECT_LT(layer, kLayers.size()) << file << " belongs to no module";
            for (const std::string& include : IncludesOf(file))
                EXPECT_FALSE(LayerOf(include) > layer || (PrivateGroupOf(include) != kPrivateGroups.size() &&
                                                          PrivateGroupOf(include) != group))
                    << file << ": " << include << " is in a later module";
        }
}

// Returns whether the file includes `header`, directly or through other files. `results` is a cache.
bool Includes(const std::string& file, const std::string& header, std::map<std::string, bool>& results) {
    if (const auto found = results.find(file); found != results.end()) return found->second;
    results[file] = file == header;
    for (const std::string& include : IncludesOf(file))
        if (Includes(include, header, results)) return results[file] = true;
    return results[file];
}

// Otherwise, a file can't include the header before others: the names of the engine would be unknown there.
TEST(Modules, HeadersMakeTheEngineNamesThatTheyUseAvailable) {
    std::map<std::string, bool> results;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("game")) {
        const std::string file = entry.path();
        if (!file.ends_with(".h") || Includes(file, "game/core/Common.h", results)) continue;
        for (const std::string& include : IncludesOf(file)) // the macros of Type.h need no names
            EXPECT_TRUE(!include.starts_with("engine/") || include == "engine/reflect/Type.h")
                << file << " needs game/core/Common.h";
    }
}

} // namespace
