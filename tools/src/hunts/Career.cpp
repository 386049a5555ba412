#include "tools/src/hunts/Career.h"

#include <algorithm>

#include "game/player/weapons/HunterWeaponSystem.h"

using namespace game;

size_t FirstTooStrongRifle(const HuntingGround& ground, std::span<const OwnedRifle> career, size_t minBefore,
                           size_t minAfter) {
    const auto isTooStrong = [&](const OwnedRifle& rifle) {
        const auto level = HunterWeaponSystem::UpgradeRow(rifle.id, rifle.level);
        return level && level->damage - ground.power >= 1000;
    };
    const auto firstTooStrong = std::ranges::find_if(career, isTooStrong);
    return std::clamp(static_cast<size_t>(firstTooStrong - career.begin()), minBefore,
                      career.size() - 1 - minAfter);
}
