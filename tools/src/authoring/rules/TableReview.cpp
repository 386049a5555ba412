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

TableReview::TableReview(const AuthoredTables& tables, const std::string& contentFolder,
                         std::vector<TableFault>& faults)
    : tables_(tables), faults_(faults), packageFolder_(contentFolder + "/package/"),
      levelsFile_(LevelsFile(contentFolder)), plannedAnimals_(ReadPlannedAnimals(contentFolder)) {
    for (const auto& row : Csv::Read(contentFolder + "/texts/texts.csv").rows) textKeys_.insert(row[0]);
    for (const auto& level : Rows<HunterWeaponUpgrade>())
        rifleLevels_.try_emplace({level.weaponId, level.level}, &level);
}

bool TableReview::HasPicture(const std::string& location) const {
    return std::filesystem::exists(packageFolder_ + location + ".png") ||
           std::filesystem::exists(packageFolder_ + location + ".jpg") ||
           std::filesystem::exists(packageFolder_ + location + ".svg");
}

const HunterWeaponUpgrade* TableReview::UpgradeLevel(int rifleID, int level) const {
    auto found = rifleLevels_.find({rifleID, level});
    return found == rifleLevels_.end() ? nullptr : found->second;
}

std::vector<TableReview::Entry> TableReview::SplitEntries(const std::string& text, size_t fieldCount,
                                                          std::string& fault) {
    std::vector<Entry> entries;
    if (text.empty() || text == "0") return entries;
    for (std::string_view entryText : Util::Split(text, '|')) {
        const auto numberTexts = Util::Split(entryText, '_');
        Entry entry;
        for (std::string_view numberText : numberTexts)
            if (auto number = ToNumber(numberText)) entry.push_back(*number);
        if (numberTexts.size() == fieldCount && entry.size() == fieldCount)
            entries.push_back(entry);
        else
            fault = fmt::format("\"{}\" is not {} numbers", entryText, fieldCount);
    }
    return entries;
}

Ids TableReview::SplitIds(const std::string& text, char separator, std::string& fault) {
    Ids ids;
    if (text.empty()) return ids;
    for (std::string_view idText : Util::Split(text, separator))
        if (auto number = ToNumber(idText))
            ids.insert(static_cast<int>(*number));
        else
            fault = fmt::format("\"{}\" is no number", idText);
    return ids;
}

} // namespace game
