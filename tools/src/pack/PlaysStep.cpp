// Packs the recorded turns of each mission (content/plays/) as the plays from which the rival chooses. A
// mission without them is a fault, because the rival would stand idle there.
#include <algorithm>
#include <filesystem>
#include <set>

#include <fmt/ranges.h>
#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"
#include "game/data/config/ArsenalTables.h"
#include "game/gun/hit/ShotScore.h"
#include "tools/src/authoring/AuthoredTables.h"
#include "tools/src/authoring/Levels.h"
#include "tools/src/authoring/PlayBook.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

constexpr int kTutorialMission = 10001; // has no rival

int GroundOf(const std::string& mission, const std::vector<game::HuntingGround>& grounds) {
    for (const game::HuntingGround& ground : grounds)
        if (std::string(ground.ConnectLevel).find(mission) != std::string::npos) return ground.ID;
    return 1;
}

// Returns the rifles that belong to later grounds.
std::set<int> RiflesOfLaterGrounds(int ground, const std::vector<game::HunterWeaponData>& rifles) {
    std::set<int> laterRifles;
    for (const game::HunterWeaponData& rifle : rifles)
        if (rifle.unlock_chapter > ground) laterRifles.insert(rifle.ID);
    return laterRifles;
}

void PackPlays(Packer& packer) {
    if (!packer.IsShipped()) return;
    const std::string& contentFolder = packer.contentFolders[0];
    std::vector<game::TableFault> faults; // reported by the steps that pack tables and levels
    const game::AuthoredTables tables(packer.contentFolders, faults);
    for (game::LevelText& level : game::WriteLevels(game::ReadPlannedAnimals(contentFolder),
                                                    game::LevelsFile(contentFolder), faults)) {
        if (level.mission == kTutorialMission) continue;
        const std::string mission = std::to_string(level.mission),
                          playsFile = packer.ContentPath("plays/") + mission + ".json",
                          remedy = ": run tools/plays --mission " + mission;
        const int lineNumber = static_cast<int>(level.text.find_first_not_of('\n')) + 1,
                  ground = GroundOf(mission, tables.Of<game::HuntingGround>());
        const std::set<int> laterRifles = RiflesOfLaterGrounds(ground, tables.Of<game::HunterWeaponData>());
        std::vector<std::string> inputs;
        if (std::filesystem::exists(playsFile)) inputs.push_back(playsFile);
        PackJob job("plays " + mission, inputs,
                    [=, levelsFile = game::LevelsFile(contentFolder), levelText = level.text](PackJob& self) {
                        if (self.inputs.empty())
                            return self.AddFault(levelsFile, lineNumber,
                                                 "the rival has no recorded turns" + remedy);
                        std::string fault;
                        auto levelInfo = game::LevelInfo::Read(levelText, fault);
                        if (!levelInfo) return; // reported by LevelsCheck
                        std::vector<game::BattleRecoderInfo> turns;
                        for (const std::string& error : engine::FromJson(self.Read(playsFile), turns))
                            self.AddFault(playsFile, 0, error);
                        if (std::ranges::any_of(
                                turns, [&](const auto& turn) { return laterRifles.contains(turn.WeaponID); }))
                            self.AddFault(playsFile, 0, "a turn has a rifle of a later ground" + remedy);
                        game::PlayBook book = game::BindPlays(*levelInfo, turns, ground);
                        for (const std::string& bookFault : book.faults)
                            self.AddFault(playsFile, 0, bookFault + remedy);
                        for (const auto& [name, text] : book.files)
                            self.Add(std::string(kPackagePrefix) + "AIData/" + name, text, "text");
                    });
        // The level's text begins with an empty line for each line above it in levels.csv. Leaves these out,
        // so that moving a mission in that file doesn't pack its plays again.
        job.extraInput = fmt::format("{}{} {}", level.text.substr(static_cast<size_t>(lineNumber - 1)),
                                     ground, fmt::join(laterRifles, " "));
        packer.PlanJob(std::move(job));
    }
}
REGISTER_PACK_STEP(PackPlays)

// Prints a reminder if turns were recorded with older scoring rules, because they keep their old scores. This
// is no fault, because tools such as tools/hunts don't run with faults, and a developer needs them while
// trying other numbers.
void RemindOfOlderPlays(Packer& packer) {
    std::vector<std::string> inputs = packer.Files("plays", ".json");
    if (inputs.empty()) return;
    const size_t playsFileCount = inputs.size();
    for (const char* tableFile : {"HuntingPrey.csv", "defaults.csv"})
        inputs.push_back(packer.ContentPath("tables/") + tableFile);
    PackJob job("rules of the plays", inputs, [=, contentFolders = packer.contentFolders](PackJob& self) {
        std::vector<game::TableFault> faults; // reported by the step that packs the tables
        const game::AuthoredTables tables(contentFolders, faults);
        if (!faults.empty()) return;
        std::string outdatedMissions;
        for (size_t i = 0; i < playsFileCount; ++i) {
            std::vector<game::BattleRecoderInfo> turns;
            engine::FromJson(self.Read(self.inputs[i]), turns);
            if (!std::ranges::all_of(turns, [&](const auto& turn) {
                    return turn.VersionID == game::VersionOf(turn, tables.Of<game::HuntingPrey>());
                }))
                outdatedMissions += " " + std::filesystem::path(self.inputs[i]).stem().string();
        }
        if (!outdatedMissions.empty())
            self.reminder =
                "scoring rules have changed since the rival's turns were recorded; run tools/plays --mission "
                "ID for:" +
                outdatedMissions;
    });
    job.extraInput = std::to_string(game::kScoreRules);
    packer.PlanJob(std::move(job));
}
REGISTER_PACK_STEP(RemindOfOlderPlays)

} // namespace

} // namespace pack
