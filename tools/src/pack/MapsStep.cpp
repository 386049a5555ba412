// Packs the files of an older level editor (content/proving/maps/, one for each level) as levels that the
// game reads.
#include <cstdlib>
#include <filesystem>

#include "engine/reflect/Json.h"
#include "game/spare/world/MapEditorData.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

void PackOlderLevels(Packer& packer) {
    for (const std::string& mapFile : packer.Files("maps", ".json")) {
        const std::string levelID = std::filesystem::path(mapFile).stem();
        packer.PlanJob({"map " + levelID, {mapFile}, [mapFile, levelID](PackJob& job) {
                            game::Older::MapEditorData mapData;
                            for (const std::string& error : engine::FromJson(job.Read(mapFile), mapData))
                                job.AddFault(mapFile, 0, error);
                            job.Add("LevelData/" + levelID + ".json",
                                    engine::ToJsonText(mapData.Convert(std::atoi(levelID.c_str()))), "text");
                        }});
    }
}
REGISTER_PACK_STEP(PackOlderLevels)

} // namespace

} // namespace pack
