// Short queries about tables, chapters and chests.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/Util.h"

namespace game {

struct ChestData;

enum class CheakPassRewardType : int32_t { Talent = 8 }; // level files have other values, too

namespace Util {

Color GetSilkColor(const ChestData& chest); // colour of the ribbon for the chest's quality

} // namespace Util

namespace Lookups {

Color GetSilkBGColor(const ChestData& chest); // colour behind that ribbon
// Returns a text key, or an empty text. Differs from `WeaponQueries::GetWeaponTypeName` for rifles and short
// bows.
std::string GetWeaponTypeNameKey(int type);
std::string GetQualityName(int quality);
int64_t GetGoldNum(int64_t count); // doubles `count` for each chapter after the first
// Returns nothing for a talent; otherwise false and an empty list.
std::optional<std::pair<bool, std::vector<int>>> CheckRewareIsTalent(CheakPassRewardType type,
                                                                     const std::string& configuration);

} // namespace Lookups

} // namespace game
