// Recorded turns, a file a mission, become what the robot chooses from. Every mission that a ground leads to
// needs them: without a play the robot stands idle.
#include <filesystem>

#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"
#include "tools/src/authoring/PlayBook.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

const std::string kTutorial = "10001"; // nobody hunts against the player

void PackPlays(Packer& packer) {
    for (const std::string& level : packer.Files("package/Hunt/leveldata", ".json")) {
        const std::string mission = std::filesystem::path(level).stem(),
                          plays = packer.In("plays/") + mission + ".json";
        if (mission == kTutorial || (!packer.IsShipped() && !std::filesystem::exists(plays))) continue;
        std::vector<std::string> inputs{level};
        if (std::filesystem::exists(plays)) inputs.push_back(plays);
        packer.Plan({"plays " + mission, inputs, [level, plays](PackJob& job) {
                         if (job.inputs.size() == 1)
                             return job.Fault(level, 0, "nobody has played it yet: tools/plays");
                         std::string fault;
                         auto info = game::LevelInfo::Read(job.Read(level), fault);
                         if (!info) return; // LevelsCheck tells of it
                         std::vector<game::BattleRecoderInfo> turns;
                         for (const std::string& wrong : engine::FromJson(job.Read(plays), turns))
                             job.Fault(plays, 0, wrong);
                         game::PlayBook book = game::BindPlays(*info, turns);
                         for (const std::string& wrong : book.faults) job.Fault(plays, 0, wrong);
                         for (const auto& [name, text] : book.files)
                             job.Add(std::string(kPackaged) + "AIData/" + name, text, "text");
                     }});
    }
}
REGISTER_PACK_STEP(PackPlays)

} // namespace

} // namespace pack
