#include "tools/src/authoring/Defaults.h"

#include <fmt/format.h>

namespace game {

Defaults::Defaults(const std::string& content) : file(content + "/tables/defaults.csv") {
    const Csv csv = Csv::Read(file);
    if (csv.columns != std::vector<std::string>{"table", "column", "ID", "value"})
        throw CsvError(file, 1, "the columns must be table, column, ID and value");
    for (const auto& row : csv.rows) {
        const int number = static_cast<int>(&row - csv.rows.data()) + 2;
        if (!lines_.try_emplace({row[0], row[1], row[2]}, Line{number, row[3]}).second)
            throw CsvError(file, number, "another line has the same table, column and ID");
    }
}

std::string Defaults::Of(const std::string& table, const std::string& column,
                         const std::vector<std::string>& row, const std::vector<std::string>& columns) {
    auto line = lines_.find({table, column, row[0]});
    if (line == lines_.end()) line = lines_.find({table, column, ""});
    line->second.used = true;
    std::string value = line->second.value;
    for (size_t i = 0; i < columns.size(); ++i)
        if (const size_t place = value.find("{" + columns[i] + "}"); place != std::string::npos)
            value.replace(place, columns[i].size() + 2, row[i]);
    return value;
}

std::vector<int> Defaults::Unused() const {
    std::vector<int> numbers;
    for (const auto& [place, line] : lines_)
        if (!line.used) numbers.push_back(line.number);
    return numbers;
}

} // namespace game
