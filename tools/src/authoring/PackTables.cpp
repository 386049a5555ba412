#include "tools/src/authoring/PackTables.h"

#include "engine/services/Settings.h"
#include "tools/src/authoring/AnimalRows.h"
#include "tools/src/authoring/CheckTables.h"

namespace game {

std::vector<TableFault> PackTables(const std::vector<std::string>& contentFolders,
                                   const std::string& databaseFile) {
    const std::string& contentFolder = contentFolders[0];
    std::vector<TableFault> faults;
    AuthoredTables tables(contentFolders, faults);
    if (!faults.empty()) return faults; // references can only be checked once all files are valid
    try {
        // Throws if one of these tables can't be read.
        GeneratedTables(contentFolder, tables.Of<HuntingPrey>());
        if (contentFolders.size() == 1) CheckTables(tables, contentFolder, faults);
        tables.WriteDatabase(databaseFile, Settings::Text("database.password"));
    } catch (const std::exception& error) {
        faults.push_back({contentFolder, 0, error.what()});
    }
    return faults;
}

} // namespace game
