// What a weapon's parts would bring at their next level, which of them are ready, and which is worth it next.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"

namespace game::PartQueries {

using Part = std::shared_ptr<WeaponPartInfo>;

// ---- What the next level changes ----
std::map<WeaponPropertyType, float> GetNextLevelPartChangedValue(const WeaponInfo& weapon,
                                                                 WeaponPartName part); // none at the top
// By the names that lists show; all 0 at the top.
std::map<std::string, float> GetNextLevelPartChangedValue(const WeaponInfo& weapon); // of its shown part
std::map<std::string, float> GetNextLevelPartChangedValue(const Part& part);

// ---- Next levels that are paid for, and have been waited for ----
void CollectWeaponPart(const WeaponSystem& system, WeaponPartName weaponPart); // of the carried weapon
bool CanCollectWeaponPart(const WeaponSystem& system);
Part GetWeaponPartInfoCanCollect(const WeaponInfo& weapon); // one of them; none when there is none

// ---- Advice ----
std::vector<WeaponPartName> getRecommondWeaponPartNameDefaultArray();
// Of these parts of the shown weapon one with the lowest level; none when all of them are at the top.
WeaponPartName GetRecommondWeaponPartName(const WeaponSystem& system,
                                          const std::vector<WeaponPartName>& names);

} // namespace game::PartQueries
