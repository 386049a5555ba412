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
std::string PasswordAndColumnsHash() {
    std::string passwordAndColumns = engine::Settings::Text("database.password");
    game::ConfigTables::ForEach([&]<class T>() {
        passwordAndColumns += "\n" + engine::TypeOf<T>().name;
        for (const engine::Field& field : engine::RecordOf<T>().fields)
            passwordAndColumns += " " + field.name;
    });
    return game::GameEncryption::GetSHA256(passwordAndColumns);
}

void PackConfiguration(Packer& packer) {
    std::vector<std::string> inputs = packer.AllFiles("tables", ".csv");
    for (const char* folder : {"texts", "levels", "package/GenerateDatas", "package/Models"})
        for (const std::string& path : packer.AllFiles(folder)) inputs.push_back(path);
    PackJob job("configuration", inputs, [contentFolders = packer.contentFolders](PackJob& self) {
        const std::string databaseFile = "build/configuration.db";
        for (const auto& fault : game::PackTables(contentFolders, databaseFile))
            self.AddFault(fault.file, fault.line, fault.message);
        if (auto bytes = engine::ReadFile(databaseFile))
            self.Add("Assets/HotRes/Config_lock202.db", *bytes, "database");
        std::filesystem::remove(databaseFile);
    });
    job.extraInput = PasswordAndColumnsHash();
    for (const std::string& path : packer.AllFiles("package"))
        job.extraInput += path; // rows refer to these files
    packer.PlanJob(std::move(job));
}
REGISTER_PACK_STEP(PackConfiguration)

// Packs the table of models, and adds a row for each animal.
void PackModelTable(Packer& packer) {
    const std::string folder = "GenerateDatas/json/", tableName = "tbcarandspecialdata",
                      authoredFile = packer.ContentPath("package/" + folder) + tableName + ".json";
    std::vector<std::string> inputs = packer.AllFiles("tables", "HuntingPrey.csv");
    if (std::filesystem::exists(authoredFile)) inputs.push_back(authoredFile);
    packer.ExcludeFromCopies(authoredFile);
    packer.PlanJob(
        {"looks", inputs, [=, contentFolders = packer.contentFolders](PackJob& job) {
             std::vector<game::TableFault> faults; // reported by `PackConfiguration`
             const game::AuthoredTables tables(contentFolders, faults);
             job.Add(std::string(kPackagePrefix) + folder + tableName + ".json",
                     game::GeneratedTable(tableName,
                                          job.inputs.back() == authoredFile ? job.Read(authoredFile) : "",
                                          tables.Of<game::HuntingPrey>()),
                     "text");
         }});
}
REGISTER_PACK_STEP(PackModelTable)

} // namespace

} // namespace pack
