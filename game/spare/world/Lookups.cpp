#include "game/spare/world/Lookups.h"

#include "game/data/config/ShopTables.h"
#include "game/world/ChapterController.h"

namespace game {

Color Lookups::GetSilkBGColor(const ChestData& chest) {
    const struct {
        float flag;
        int r, g, b;
    } qualities[] = {{chest.white, 255, 255, 255}, {chest.green, 19, 215, 44},   {chest.blue, 39, 146, 255},
                     {chest.purple, 116, 32, 255}, {chest.orange, 246, 115, 27}, {chest.red, 199, 3, 3}};
    for (const auto& [flag, r, g, b] : qualities)
        if (flag == 1) return {r / 255.0f, g / 255.0f, b / 255.0f, 136 / 255.0f};
    return {1, 1, 1, 0};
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
