#include "tools/src/authoring/rules/TableReview.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "tools/src/authoring/Csv.h"

namespace game {

std::optional<double> ToNumber(std::string_view text) {
    double number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

int Percent(float chance) {
    return static_cast<int>(chance * 100.0f);
}

TableReview::TableReview(const AuthoredTables& tables, const std::string& content,
                         std::vector<TableFault>& faults)
    : tables_(tables), faults_(faults), package_(content + "/package/"), planFile_(PlanFile(content)),
      plan_(ReadPlan(content)) {
    for (const auto& row : Csv::Read(content + "/texts/texts.csv").rows) texts_.insert(row[0]);
    for (const auto& level : All<HunterWeaponUpgrade>())
        levels_.try_emplace({level.weaponId, level.level}, &level);
}

bool TableReview::HasPicture(const std::string& location) const {
    return std::filesystem::exists(package_ + location + ".png") ||
           std::filesystem::exists(package_ + location + ".jpg") ||
           std::filesystem::exists(package_ + location + ".svg");
}

const HunterWeaponUpgrade* TableReview::Level(int rifle, int level) const {
    auto found = levels_.find({rifle, level});
    return found == levels_.end() ? nullptr : found->second;
}

std::vector<TableReview::Entry> TableReview::SplitEntries(const std::string& text, size_t fields,
                                                          std::string& fault) {
    std::vector<Entry> entries;
    if (text.empty() || text == "0") return entries;
    for (std::string_view part : Util::Split(text, '|')) {
        const auto cells = Util::Split(part, '_');
        Entry entry;
        for (std::string_view cell : cells)
            if (auto number = ToNumber(cell)) entry.push_back(*number);
        if (cells.size() == fields && entry.size() == fields)
            entries.push_back(entry);
        else
            fault = fmt::format("\"{}\" is not {} numbers", part, fields);
    }
    return entries;
}

Ids TableReview::SplitIds(const std::string& text, char separator, std::string& fault) {
    Ids ids;
    if (text.empty()) return ids;
    for (std::string_view part : Util::Split(text, separator))
        if (auto number = ToNumber(part))
            ids.insert(static_cast<int>(*number));
        else
            fault = fmt::format("\"{}\" is no number", part);
    return ids;
}

} // namespace game
