#include "game/player/CultivateSystem.h"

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

CultivateSystem::CultivateSystem() = default;
CultivateSystem::~CultivateSystem() = default;

AsyncLoadProcess CultivateSystem::Init(AsyncLoadProcess process) {
    process.Reset();
    roleSystem = std::make_unique<RoleSystem>();
    weaponSystem = std::make_unique<WeaponSystem>();
    hunterWeaponSystem = std::make_unique<HunterWeaponSystem>(*weaponSystem);
    huntingChestSystem = std::make_unique<HuntingChestSystem>();
    hunterGuideSystam = std::make_unique<HunterGuideSystam>();
    hunterTaskSystem = std::make_unique<HunterTaskSystem>();
    hunterShopSystem = std::make_unique<HunterShopSystem>();
    hunterBulletSystem = std::make_unique<HunterBulletSystem>();
    hunterRankSystem = std::make_unique<HunterRankSystem>(process);
    return process;
}

} // namespace game
