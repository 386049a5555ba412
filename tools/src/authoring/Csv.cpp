#include "tools/src/authoring/Csv.h"

#include <fmt/format.h>

#include "engine/base/Files.h"
#include "game/core/Util.h"

namespace game {

namespace {

std::vector<std::string> Cells(std::string_view line) {
    std::vector<std::string> cells(1);
    bool quoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line.substr(i, 2) == "\"\"" && quoted)
            cells.back() += line[++i]; // two quotes stand for one
        else if (line[i] == '"')
            quoted = !quoted;
        else if (line[i] == ',' && !quoted)
            cells.emplace_back();
        else
            cells.back() += line[i];
    }
    if (quoted) throw std::runtime_error("the closing quote of a cell is missing");
    return cells;
}

} // namespace

void Csv::Add(std::vector<std::string> cells) {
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
    int number = 0;
    for (std::string_view line : Util::Split(*text, '\n')) {
        ++number;
        try {
            csv.Add(Cells(line));
        } catch (const std::runtime_error& error) {
            throw CsvError(path, number, error.what());
        }
    }
    return csv;
}

} // namespace game
