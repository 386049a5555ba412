#include "tools/src/authoring/Csv.h"

#include <fmt/format.h>

#include "engine/base/Files.h"
#include "game/core/Util.h"

namespace game {

namespace {

std::vector<std::string> SplitCells(std::string_view line) {
    std::vector<std::string> cells(1);
    bool isQuoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line.substr(i, 2) == "\"\"" && isQuoted)
            cells.back() += line[++i]; // two quotes stand for one
        else if (line[i] == '"')
            isQuoted = !isQuoted;
        else if (line[i] == ',' && !isQuoted)
            cells.emplace_back();
        else
            cells.back() += line[i];
    }
    if (isQuoted) throw std::runtime_error("the closing quote of a cell is missing");
    return cells;
}

} // namespace

void Csv::AddLine(std::vector<std::string> cells) {
    if (columns.empty())
        columns = std::move(cells);
    else if (cells.size() == columns.size())
        rows.push_back(std::move(cells));
    else
        throw std::runtime_error(fmt::format("{} cells for {} columns", cells.size(), columns.size()));
}

Csv Csv::Read(const std::string& path) {
    std::optional<std::string> text = ReadFile(path);
    if (!text) throw CsvError(path, 0, "can't be read");
    std::erase(*text, '\r');
    if (text->ends_with('\n')) text->pop_back();

    Csv csv;
    int lineNumber = 0;
    for (std::string_view line : Util::Split(*text, '\n')) {
        ++lineNumber;
        try {
            csv.AddLine(SplitCells(line));
        } catch (const std::runtime_error& error) {
            throw CsvError(path, lineNumber, error.what());
        }
    }
    return csv;
}

} // namespace game
