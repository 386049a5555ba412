// Queries about a weapon's parts: what the next level changes, which upgrades are finished, and which part to
// upgrade next.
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
// Returns an empty map at the highest level.
std::map<WeaponPropertyType, float> GetNextLevelPartChangedValue(const WeaponInfo& weapon,
                                                                 WeaponPartName part);
// The same for a few properties, with names such as "damage" as keys. All values are 0 at the highest level.
std::map<std::string, float> GetNextLevelPartChangedValue(const WeaponInfo& weapon); // of its shown part
std::map<std::string, float> GetNextLevelPartChangedValue(const Part& part);

// ---- Finished upgrades: paid for, and their waiting time is over ----
void CollectWeaponPart(const WeaponSystem& system, WeaponPartName weaponPart); // of `currentWeapon`
bool CanCollectWeaponPart(const WeaponSystem& system);
Part GetWeaponPartInfoCanCollect(const WeaponInfo& weapon); // a random one; null if there is none

// ---- Advice ----
std::vector<WeaponPartName> getRecommondWeaponPartNameDefaultArray();
// Returns the part among `partNames` with the lowest level, on the shown weapon. None if all are at the
// highest.
WeaponPartName GetRecommondWeaponPartName(const WeaponSystem& system,
                                          const std::vector<WeaponPartName>& partNames);

} // namespace game::PartQueries
