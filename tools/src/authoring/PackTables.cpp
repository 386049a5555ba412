#include "tools/src/authoring/PackTables.h"

#include "engine/services/Settings.h"
#include "tools/src/authoring/AnimalRows.h"
#include "tools/src/authoring/CheckTables.h"

namespace game {

std::vector<TableFault> PackTables(const std::vector<std::string>& contents, const std::string& database) {
    const std::string& content = contents[0];
    std::vector<TableFault> faults;
    AuthoredTables tables(contents, faults);
    if (!faults.empty()) return faults; // references can only be checked once all files are valid
    try {
        GeneratedTables(content, tables.Of<HuntingPrey>()); // throws if one of these tables can't be read
        if (contents.size() == 1) CheckTables(tables, content, faults);
        tables.WriteDatabase(database, Settings::Text("database.password"));
    } catch (const std::exception& error) {
        faults.push_back({content, 0, error.what()});
    }
    return faults;
}

} // namespace game
