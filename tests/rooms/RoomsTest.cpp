// The plan of the house: who may include whom. A file may use its own room and those that stand before it,
// never one that stands after it, so that people can build side by side without waiting for each other.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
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
    {"game/battle/hunter"}, // who plays by himself: the duel doesn't know him
    {"game/hud"},
    {"game/screens"},
    {"game/start"},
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

// Rooms that nobody outside includes, not even those above: the duel behind its front, and the campaign.
const std::vector<std::vector<std::string>> kHidden = {
    {"game/battle/match", "game/battle/steps", "game/battle/robot"},
    {"game/campaign"},
};

// Ends the first comment of a header that no file of the game needs yet. Who needs it first takes it away.
const std::string kSpare = "Spare: nothing in the game calls it.";

// What still runs back. Mend one, and take it off; add none.
const std::set<std::string> kExceptions = {
    // A handler goes with its object; a guard names it.
    "engine/base/Event.h: engine/scene/Ref.h",
    "engine/base/Guard.cpp: engine/scene/Ref.h",
    // The language that was chosen; whether sound is on.
    "game/core/LanguageController.cpp: game/player/PlayerSetting.h",
    "game/presentation/sound/AudioManager.cpp: game/player/PlayerSetting.h",
    // The chapter that is chosen in the level window.
    "game/ui/windows/UIController.cpp: game/world/ChapterController.h",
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

struct Source {
    std::vector<std::string> includes;
    bool isSpare = false;
};

Source Read(const std::string& file) {
    const std::string kInclude = "#include \"";
    Source source;
    std::string first; // comment, in one line
    std::ifstream text(file);
    std::string line;
    while (std::getline(text, line) && line.starts_with("//")) first += line.substr(2);
    source.isSpare = first.ends_with(kSpare);
    for (; text; std::getline(text, line))
        if (line.starts_with(kInclude))
            source.includes.push_back(line.substr(kInclude.size(), line.rfind('"') - kInclude.size()));
    return source;
}

struct Rooms : testing::Test {
    std::map<std::string, Source> sources;

    Rooms() {
        for (const std::string& part : kHouse)
            for (const auto& entry : std::filesystem::recursive_directory_iterator(part))
                if (const std::string file = entry.path(); file.ends_with(".h") || file.ends_with(".cpp"))
                    sources[file] = Read(file);
    }
    bool IsSpare(const std::string& file) const {
        auto source = sources.find(file);
        return source != sources.end() && source->second.isSpare;
    }
};

TEST_F(Rooms, IncludeOnlyWhatStandsBeforeThem) {
    std::set<std::string> back;
    for (const auto& [file, source] : sources) {
        const size_t own = FloorOf(file), hidden = HiddenIn(file);
        EXPECT_LT(own, kFloors.size()) << file << " lies in no room";
        for (const std::string& other : source.includes)
            if (FloorOf(other) > own || (HiddenIn(other) != kHidden.size() && HiddenIn(other) != hidden))
                back.insert(file + ": " + other);
    }
    for (const std::string& include : back)
        EXPECT_TRUE(kExceptions.contains(include)) << include << " runs back";
    for (const std::string& include : kExceptions)
        EXPECT_TRUE(back.contains(include)) << include << " is mended: take it off the list";
}

// Else a hunt might come to need what is kept for others.
TEST_F(Rooms, OfTheHuntNeedNothingSpare) {
    for (const auto& [file, source] : sources) {
        const std::string header = file.substr(0, file.rfind('.')) + ".h";
        if (LiesIn(file, "game/campaign") || IsSpare(file) || IsSpare(header)) continue;
        for (const std::string& other : source.includes)
            EXPECT_FALSE(IsSpare(other)) << file << " needs " << other << ": that is no longer spare";
    }
}

} // namespace
