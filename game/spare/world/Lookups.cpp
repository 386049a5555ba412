#include "game/spare/world/Lookups.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "game/data/config/ShopTables.h"
#include "game/world/ChapterController.h"

namespace game {

namespace {

struct Rgb {
    int r, g, b;
};

// `colors` are for the qualities from white to red. Returns nothing if the chest has no quality.
std::optional<Color> QualityColor(const ChestData& chest, const std::array<Rgb, 6>& colors, float alpha) {
    const float qualityFlags[] = {chest.white,  chest.green,  chest.blue,
                                  chest.purple, chest.orange, chest.red};
    const auto found = std::ranges::find(qualityFlags, 1.0f);
    if (found == std::end(qualityFlags)) return {};
    const auto [r, g, b] = colors[static_cast<size_t>(found - qualityFlags)];
    return Color{r / 255.0f, g / 255.0f, b / 255.0f, alpha};
}

} // namespace

Color Util::GetSilkColor(const ChestData& chest) {
    constexpr std::array<Rgb, 6> kColors{
        {{255, 255, 255}, {19, 215, 144}, {93, 150, 248}, {212, 121, 255}, {255, 199, 66}, {255, 32, 32}}};
    return QualityColor(chest, kColors, 1).value_or(Color());
}

Color Lookups::GetSilkBGColor(const ChestData& chest) {
    constexpr std::array<Rgb, 6> kColors{
        {{255, 255, 255}, {19, 215, 44}, {39, 146, 255}, {116, 32, 255}, {246, 115, 27}, {199, 3, 3}}};
    return QualityColor(chest, kColors, 136 / 255.0f).value_or(Color{1, 1, 1, 0});
}

std::string Lookups::GetWeaponTypeNameKey(int type) {
    return type == 1 ? "Equip001" : type == 3 ? "Equip003" : type == 4 ? "Equip002" : "";
}

std::string Lookups::GetQualityName(int quality) {
    return quality >= 1 && quality <= 6 ? "Chest" + std::to_string(quality) : "";
}

int64_t Lookups::GetGoldNum(int64_t count) {
    const Chapter* chapter = ChapterController::Instance().GetNearestChapter();
    return chapter && chapter->index > 1 ? count << (chapter->index - 1) : count;
}

std::optional<std::pair<bool, std::vector<int>>> Lookups::CheckRewareIsTalent(CheakPassRewardType type,
                                                                              const std::string&) {
    if (type == CheakPassRewardType::Talent) return {};
    return std::pair(false, std::vector<int>());
}

} // namespace game
