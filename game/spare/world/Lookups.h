// What tables, chapters and chests say, in one word, colour or number.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/Util.h"

namespace game {

struct ChestData;

enum class CheakPassRewardType : int32_t { Talent = 8 }; // the others are numbers of the level files

namespace Util {

Color GetSilkColor(const ChestData& chest); // the ribbon of a chest's quality

} // namespace Util

namespace Lookups {

Color GetSilkBGColor(const ChestData& chest); // behind that ribbon
std::string GetWeaponTypeNameKey(int type);   // the key of a text, or nothing
std::string GetQualityName(int quality);
int64_t GetGoldNum(int64_t count); // twice as much for each chapter that is reached
// None for a talent; else "no", with nothing to it.
std::optional<std::pair<bool, std::vector<int>>> CheckRewareIsTalent(CheakPassRewardType type,
                                                                     const std::string& configuration);

} // namespace Lookups

} // namespace game
