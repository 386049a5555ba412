// Packs the tables of content/tables as the configuration database, and the table of models.
#include <filesystem>

#include "engine/base/Files.h"
#include "engine/services/Settings.h"
#include "game/data/GameEncryption.h"
#include "tools/src/authoring/AnimalRows.h"
#include "tools/src/authoring/PackTables.h"
#include "tools/src/pack/Packer.h"

namespace pack {

namespace {

// Returns a hash of the password and of all columns. The database has to be packed again when they change.
std::string PasswordAndColumns() {
    std::string all = engine::Settings::Text("database.password");
    game::ConfigTables::ForEach([&]<class T>() {
        all += "\n" + engine::TypeOf<T>().name;
        for (const engine::Field& field : engine::RecordOf<T>().fields) all += " " + field.name;
    });
    return game::GameEncryption::GetSHA256(all);
}

void PackConfiguration(Packer& packer) {
    std::vector<std::string> inputs = packer.AllFiles("tables", ".csv");
    for (const char* folder : {"texts", "levels", "package/GenerateDatas", "package/Models"})
        for (const std::string& path : packer.AllFiles(folder)) inputs.push_back(path);
    PackJob job("configuration", inputs, [contents = packer.contents](PackJob& self) {
        const std::string file = "build/configuration.db";
        for (const auto& fault : game::PackTables(contents, file))
            self.Fault(fault.file, fault.line, fault.what);
        if (auto bytes = engine::ReadFile(file))
            self.Add("Assets/HotRes/Config_lock202.db", *bytes, "database");
        std::filesystem::remove(file);
    });
    job.also = PasswordAndColumns();
    for (const std::string& path : packer.AllFiles("package")) job.also += path; // rows refer to these files
    packer.Plan(std::move(job));
}
REGISTER_PACK_STEP(PackConfiguration)

// Packs the table of models, and adds a row for each animal.
void PackLooks(Packer& packer) {
    const std::string folder = "GenerateDatas/json/", table = "tbcarandspecialdata",
                      written = packer.In("package/" + folder) + table + ".json";
    std::vector<std::string> inputs = packer.AllFiles("tables", "HuntingPrey.csv");
    if (std::filesystem::exists(written)) inputs.push_back(written);
    packer.Take(written);
    packer.Plan({"looks", inputs, [=, contents = packer.contents](PackJob& job) {
                     std::vector<game::TableFault> faults; // reported by `PackConfiguration`
                     const game::AuthoredTables tables(contents, faults);
                     job.Add(std::string(kPackaged) + folder + table + ".json",
                             game::GeneratedTable(table,
                                                  job.inputs.back() == written ? job.Read(written) : "",
                                                  tables.Of<game::HuntingPrey>()),
                             "text");
                 }});
}
REGISTER_PACK_STEP(PackLooks)

} // namespace

} // namespace pack
