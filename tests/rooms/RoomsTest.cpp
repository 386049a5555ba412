// The plan of the house: who may include whom. A file may use its own room and those that stand before it,
// never one that stands after it, so that people can build side by side without waiting for each other.
#include <filesystem>
#include <fstream>
#include <set>
#include <string>
#include <vector>

#include <gtest/gtest.h>

namespace {

// From the ground floor up. Rooms in one line may include each other.
const std::vector<std::vector<std::string>> kFloors = {
    {"engine"},
    {"game/core"},
    {"game/resources"},
    {"game/data"},
    {"game/online/http"},
    {"game/time"},
    {"game/online"},
    {"game/presentation"},
    {"game/ui"},
    {"game/account"},
    {"game/player", "game/progression"}, // they tell each other of gold and tasks
    {"game/battle"},                     // its front, which is all that others see of it
    {"game/world"},
    {"game/gun"},
    {"game/battle/match", "game/battle/steps", "game/battle/robot"},
    {"game/hud"},
    {"game/screens"},
    {"game/start"},
    {"desktop"},
    {"app"},
};

// What still runs back. Mend one, and take it off; add none.
const std::set<std::string> kExceptions = {
    // The scene may give the root its music.
    "game/core/GamePlay.h: game/presentation/sound/AudioPlayer.h",
    // The language that was chosen; whether sound is on.
    "game/core/LanguageController.cpp: game/player/PlayerSetting.h",
    "game/presentation/sound/AudioManager.cpp: game/player/PlayerSetting.h",
    // The chapter that is chosen in the level window.
    "game/ui/windows/UIController.cpp: game/world/ChapterController.h",
};

// By the innermost room that the file lies in.
size_t FloorOf(const std::string& file) {
    size_t floor = kFloors.size(), longest = 0;
    for (size_t i = 0; i < kFloors.size(); ++i)
        for (const std::string& room : kFloors[i])
            if (file.starts_with(room + "/") && room.size() > longest) {
                longest = room.size();
                floor = i;
            }
    return floor;
}

TEST(Rooms, IncludeOnlyWhatStandsBeforeThem) {
    const size_t behindTheFront = FloorOf("game/battle/match/");
    std::set<std::string> back;
    for (std::string layer : {"engine", "game", "desktop", "app"}) {
        if (!std::filesystem::exists(layer)) continue;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(layer)) {
            const std::string file = entry.path(), kInclude = "#include \"";
            if (!file.ends_with(".h") && !file.ends_with(".cpp")) continue;
            size_t own = FloorOf(file);
            EXPECT_LT(own, kFloors.size()) << file << " lies in no room";
            std::ifstream text(file);
            for (std::string line; std::getline(text, line);) {
                if (!line.starts_with(kInclude)) continue;
                std::string other = line.substr(kInclude.size(), line.rfind('"') - kInclude.size());
                size_t its = FloorOf(other);
                if (its > own || (its == behindTheFront && own != its)) back.insert(file + ": " + other);
            }
        }
    }
    for (const std::string& include : back)
        EXPECT_TRUE(kExceptions.contains(include)) << include << " runs back";
    for (const std::string& include : kExceptions)
        EXPECT_TRUE(back.contains(include)) << include << " is mended: take it off the list";
}

} // namespace
