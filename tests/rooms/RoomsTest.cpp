// The plan of the house: who may include whom. A file may use its own room and those that stand before it,
// never one that stands after it, so that people can build side by side without waiting for each other.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include <gtest/gtest.h>

namespace {

// From the ground floor up. Rooms in one line may include each other.
const std::vector<std::vector<std::string>> kFloors = {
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
    {"game/player", "game/progression"}, // they tell each other of gold and tasks
    {"game/battle"},                     // the duel's front, which is all that others see of it
    {"game/world"},
    {"game/gun"},
    {"game/duel/match", "game/duel/steps", "game/duel/robot"},
    {"game/duel/hunter"}, // who plays by himself: the duel doesn't know him
    {"game/hud"},
    {"game/screens"},
    {"game/start"},
    {"game/spare"},    // what nothing in the game calls
    {"game/campaign"}, // battles beyond the hunt
    {"game/campaign/levels"},
    {"game/campaign/people"},
    {"game/campaign/scenery"},
    {"game/campaign/arms"},
    {"game/campaign/aim"},
    {"game/campaign/battle"},
    {"desktop"},
    {"app"},
};

// Rooms that nobody outside includes, not even those above: the duel behind its front, and what no player
// meets.
const std::vector<std::vector<std::string>> kHidden = {
    {"game/duel/match", "game/duel/steps", "game/duel/robot"},
    {"game/spare", "game/campaign"},
};

const std::vector<std::string> kHouse = {"engine", "game", "desktop", "app"};

bool LiesIn(const std::string& file, const std::string& room) {
    return file.starts_with(room + "/");
}

// By the innermost room that the file lies in.
size_t FloorOf(const std::string& file) {
    size_t floor = kFloors.size(), longest = 0;
    for (size_t i = 0; i < kFloors.size(); ++i)
        for (const std::string& room : kFloors[i])
            if (LiesIn(file, room) && room.size() > longest) {
                longest = room.size();
                floor = i;
            }
    return floor;
}

// Which of `kHidden`; their number for a file that everybody above may see.
size_t HiddenIn(const std::string& file) {
    return std::ranges::find_if(kHidden,
                                [&](const auto& rooms) {
                                    return std::ranges::any_of(
                                        rooms, [&](const auto& room) { return LiesIn(file, room); });
                                }) -
           kHidden.begin();
}

std::vector<std::string> IncludesOf(const std::string& file) {
    const std::string kInclude = "#include \"";
    std::vector<std::string> includes;
    std::ifstream text(file);
    for (std::string line; std::getline(text, line);)
        if (line.starts_with(kInclude))
            includes.push_back(line.substr(kInclude.size(), line.rfind('"') - kInclude.size()));
    return includes;
}

TEST(Rooms, IncludeOnlyWhatStandsBeforeThem) {
    for (const std::string& part : kHouse)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(part)) {
            const std::string file = entry.path();
            if (!file.ends_with(".h") && !file.ends_with(".cpp")) continue;
            const size_t own = FloorOf(file), hidden = HiddenIn(file);
            EXPECT_LT(own, kFloors.size()) << file << " lies in no room";
            for (const std::string& other : IncludesOf(file))
                EXPECT_FALSE(FloorOf(other) > own ||
                             (HiddenIn(other) != kHidden.size() && HiddenIn(other) != hidden))
                    << file << ": " << other << " runs back";
        }
}

} // namespace
