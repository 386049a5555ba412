// Recommends a weapon for a mission, and which of its parts to upgrade first. Depends on the selected play
// mode; if none is selected, no weapon meets the requirements.
#pragma once

#include <vector>

#include "game/player/weapons/WeaponSystem.h"

namespace game::WeaponAdvice {

bool WeaponMeetMissionRequirements(const WeaponInfo& weapon, bool needOwned);
bool WeaponMeetMissionRequirementsMax(const WeaponInfo& weapon, bool needOwned); // if fully upgraded

WeaponInfo* GetCurrentMissionRecommondWeapon(const WeaponSystem& system); // the strongest owned one
WeaponInfo* GetCurrentMissionRecommondWeaponMax(const WeaponSystem& system);
// Returns a weapon of this chapter, of the type that the mission lists first; null if there is none. Prefers
// an owned weapon, despite the function's name.
WeaponInfo* GetRecommondWeaponContentNotOwn(const WeaponSystem& system);

// Sets `WeaponSystem::recommondWeaponPartName` to a part that helps with the mission's unmet
// requirements, or to the one with the lowest level.
void RefreshRecommondWeaponPartName(WeaponSystem& system, const WeaponInfo& weaponLevelup);

} // namespace game::WeaponAdvice
