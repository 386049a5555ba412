#include "game/data/authoring/Csv.h"

#include "engine/base/Files.h"

namespace game {

Csv Csv::Read(const std::string& path) {
    std::optional<std::string> text = engine::ReadFile(path);
    if (!text) throw std::runtime_error(path + " can't be read");
    Csv csv;
    std::vector<std::string> cells(1);
    bool quoted = false;
    int line = 1;
    auto finish = [&] {
        if (csv.columns.empty())
            csv.columns = cells;
        else if (cells.size() == csv.columns.size())
            csv.rows.push_back(cells);
        else
            throw std::runtime_error(path + ":" + std::to_string(line) + ": " + std::to_string(cells.size()) +
                                     " cells for " + std::to_string(csv.columns.size()) + " columns");
        cells.assign(1, "");
        ++line;
    };
    for (size_t i = 0; i < text->size(); ++i) {
        char c = (*text)[i];
        if (c == '\r') continue;
        if (c == '"') {
            if (quoted && text->substr(i + 1, 1) == "\"")
                cells.back() += (*text)[i++]; // two stand for one
            else
                quoted = !quoted;
        } else if (quoted && c == '\n') {
            throw std::runtime_error(path + ":" + std::to_string(line) + ": a cell goes on in the next line");
        } else if (quoted || (c != ',' && c != '\n')) {
            cells.back() += c;
        } else if (c == ',') {
            cells.emplace_back();
        } else {
            finish();
        }
    }
    if (cells.size() > 1 || !cells[0].empty()) finish(); // no line end at the end
    return csv;
}

} // namespace game
