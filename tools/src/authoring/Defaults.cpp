#include "tools/src/authoring/Defaults.h"

#include <fmt/format.h>

namespace game {

Defaults::Defaults(const std::string& contentFolder) : file(contentFolder + "/tables/defaults.csv") {
    const Csv csv = Csv::Read(file);
    if (csv.columns != std::vector<std::string>{"table", "column", "ID", "value"})
        throw CsvError(file, 1, "the columns must be table, column, ID and value");
    for (const auto& row : csv.rows) {
        const int lineNumber = static_cast<int>(&row - csv.rows.data()) + 2;
        if (!defaultsByKey_.try_emplace({row[0], row[1], row[2]}, Line{lineNumber, row[3]}).second)
            throw CsvError(file, lineNumber, "another line has the same table, column and ID");
    }
}

std::string Defaults::Of(const std::string& table, const std::string& column,
                         const std::vector<std::string>& row, const std::vector<std::string>& columns) {
    auto defaultLine = defaultsByKey_.find({table, column, row[0]});
    if (defaultLine == defaultsByKey_.end()) defaultLine = defaultsByKey_.find({table, column, ""});
    defaultLine->second.isUsed = true;
    std::string value = defaultLine->second.value;
    for (size_t i = 0; i < columns.size(); ++i)
        if (const size_t position = value.find("{" + columns[i] + "}"); position != std::string::npos)
            value.replace(position, columns[i].size() + 2, row[i]);
    return value;
}

std::vector<int> Defaults::Unused() const {
    std::vector<int> lineNumbers;
    for (const auto& [key, line] : defaultsByKey_)
        if (!line.isUsed) lineNumbers.push_back(line.number);
    return lineNumbers;
}

} // namespace game
