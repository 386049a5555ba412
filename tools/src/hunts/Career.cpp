#include "tools/src/hunts/Career.h"

#include <algorithm>

#include "game/player/weapons/HunterWeaponSystem.h"

using namespace game;

size_t TooStrongRifleIndex(const HuntingGround& ground, std::span<const OwnedRifle> sortedRifles,
                           size_t minRiflesBefore, size_t minRiflesAfter) {
    const auto isTooStrong = [&](const OwnedRifle& rifle) {
        const auto upgradeRow = HunterWeaponSystem::UpgradeRow(rifle.id, rifle.level);
        return upgradeRow && upgradeRow->damage - ground.power >= 1000;
    };
    const auto tooStrongRifle = std::ranges::find_if(sortedRifles, isTooStrong);
    return std::clamp(static_cast<size_t>(tooStrongRifle - sortedRifles.begin()), minRiflesBefore,
                      sortedRifles.size() - 1 - minRiflesAfter);
}
