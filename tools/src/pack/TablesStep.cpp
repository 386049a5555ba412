// The configuration database, from the tables of content/tables.
#include <filesystem>

#include "engine/base/Files.h"
#include "game/data/authoring/PackTables.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

void PackConfiguration(Packer& packer) {
    std::vector<std::string> inputs = packer.Files("content/tables", ".csv");
    for (const char* folder : {"content/texts", "content/levels", "content/package/GenerateDatas"})
        for (const std::string& path : packer.Files(folder)) inputs.push_back(path);
    packer.Plan({"configuration", inputs, [](PackJob& job) {
                     const std::string file = "build/configuration.db";
                     for (const auto& fault : game::PackTables("content", file))
                         job.Fault(fault.file, fault.line, fault.what);
                     if (auto bytes = engine::ReadFile(file))
                         job.Add("Assets/HotRes/Config_lock202.db", *bytes, "database");
                     std::filesystem::remove(file);
                 }});
}
REGISTER_PACK_STEP(PackConfiguration)

} // namespace

} // namespace pack
