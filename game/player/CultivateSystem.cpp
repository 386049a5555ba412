#include "game/player/CultivateSystem.h"

namespace game {

AsyncLoadProcess CultivateSystem::Init(AsyncLoadProcess process) {
    process.Reset();
    roleSystem = std::make_unique<RoleSystem>();
    weaponSystem = std::make_unique<WeaponSystem>();
    hunterWeaponSystem = std::make_unique<HunterWeaponSystem>(*weaponSystem);
    huntingChestSystem = std::make_unique<HuntingChestSystem>(process);
    hunterGuideSystam = std::make_unique<HunterGuideSystam>();
    hunterTaskSystem = std::make_unique<HunterTaskSystem>(process);
    hunterShopSystem = std::make_unique<HunterShopSystem>(process);
    hunterBulletSystem = std::make_unique<HunterBulletSystem>();
    hunterRankSystem = std::make_unique<HunterRankSystem>(process);
    return process;
}

} // namespace game
