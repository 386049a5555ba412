// Holds every system in which the player makes progress. They are made in one step of the start, in a fixed
// order; a later one may use an earlier one, and none may use the hunting profile yet.
#pragma once

#include <memory>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/RoleSystem.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"

namespace game {

class CultivateSystem : public Singleton<CultivateSystem> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process); // the rank system completes the step

    std::unique_ptr<RoleSystem> roleSystem;
    std::unique_ptr<WeaponSystem> weaponSystem;
    std::unique_ptr<HunterWeaponSystem> hunterWeaponSystem;
    std::unique_ptr<HuntingChestSystem> huntingChestSystem;
    std::unique_ptr<HunterGuideSystam> hunterGuideSystam;
    std::unique_ptr<HunterTaskSystem> hunterTaskSystem;
    std::unique_ptr<HunterShopSystem> hunterShopSystem;
    std::unique_ptr<HunterBulletSystem> hunterBulletSystem;
    std::unique_ptr<HunterRankSystem> hunterRankSystem;
};

} // namespace game
