#include "tools/src/authoring/PackTables.h"

#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/services/Settings.h"
#include "game/data/generated/Tables.h"
#include "tools/src/authoring/CheckTables.h"

namespace game {

std::vector<TableFault> PackTables(const std::vector<std::string>& contents, const std::string& database) {
    const std::string& content = contents[0];
    std::vector<TableFault> faults;
    AuthoredTables tables(contents, faults);
    if (!faults.empty()) return faults; // references only make sense between sound files
    try {
        Config::Tables generated([&](const std::string& file) {
            return Config::ParseTable(
                engine::ReadFile(content + "/package/GenerateDatas/json/" + file + ".json").value_or(""));
        });
        if (contents.size() == 1) CheckTables(tables, generated, content, faults);
        if (faults.empty()) tables.WriteDatabase(database, engine::Settings::Text("database.password"));
    } catch (const std::exception& error) {
        faults.push_back({content, 0, error.what()});
    }
    return faults;
}

} // namespace game
