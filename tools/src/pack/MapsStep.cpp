// Packs the files of an older level editor (content/proving/maps/, one for each level) as levels that the
// game reads.
#include <cstdlib>
#include <filesystem>

#include "engine/reflect/Json.h"
#include "game/spare/world/MapEditorData.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

void PackMaps(Packer& packer) {
    for (const std::string& map : packer.Files("maps", ".json")) {
        const std::string level = std::filesystem::path(map).stem();
        packer.Plan({"map " + level, {map}, [map, level](PackJob& job) {
                         game::Older::MapEditorData data;
                         for (const std::string& wrong : engine::FromJson(job.Read(map), data))
                             job.Fault(map, 0, wrong);
                         job.Add("LevelData/" + level + ".json",
                                 engine::ToJsonText(data.Convert(std::atoi(level.c_str()))), "text");
                     }});
    }
}
REGISTER_PACK_STEP(PackMaps)

} // namespace

} // namespace pack
