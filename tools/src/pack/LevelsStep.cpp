// Packs levels.csv, the plan of all hunts, as the level files that the game reads.
#include "tools/src/authoring/Levels.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

void PackLevels(Packer& packer) {
    if (packer.Files("levels", ".csv").empty()) return;
    packer.PlanJob({"levels", packer.Files("levels", ".csv"),
                    [contentFolder = packer.contentFolders.back()](PackJob& job) {
                        std::vector<game::TableFault> faults;
                        for (const game::LevelText& level :
                             game::WriteLevels(game::ReadPlannedAnimals(contentFolder),
                                               game::LevelsFile(contentFolder), faults))
                            job.Add(std::string(kPackagePrefix) + "Hunt/leveldata/" +
                                        std::to_string(level.mission) + ".json",
                                    level.text, "text");
                        for (const auto& fault : faults) job.AddFault(fault.file, fault.line, fault.message);
                    }});
}
REGISTER_PACK_STEP(PackLevels)

} // namespace

} // namespace pack
