// Which weapon a mission is won with, and which of its parts to raise first. All ask the way of playing that
// is chosen; while none is, no weapon meets it.
#pragma once

#include <vector>

#include "game/player/weapons/WeaponSystem.h"

namespace game::WeaponAdvice {

bool WeaponMeetMissionRequirements(const WeaponInfo& info, bool needOwned);
bool WeaponMeetMissionRequirementsMax(const WeaponInfo& info, bool needOwned); // at its best

WeaponInfo* GetCurrentMissionRecommondWeapon(const WeaponSystem& system); // the strongest that is owned
WeaponInfo* GetCurrentMissionRecommondWeaponMax(const WeaponSystem& system);
// One of this chapter's weapons, of the kind that the mission names first.
WeaponInfo* GetRecommondWeaponContentNotOwn(const WeaponSystem& system);

// Sets `WeaponSystem::recommondWeaponPartName`: by what the mission still misses, else the lowest part.
void RefreshRecommondWeaponPartName(WeaponSystem& system, const WeaponInfo& weaponLevelup);

} // namespace game::WeaponAdvice
