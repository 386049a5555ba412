#include "tools/src/hunts/Career.h"

#include <algorithm>

#include "game/player/weapons/HunterWeaponSystem.h"

using namespace game;

size_t Outgrowing(const HuntingGround& ground, std::span<const OwnedRifle> career, size_t before,
                  size_t after) {
    const auto outgrows = [&](const OwnedRifle& rifle) {
        const auto level = HunterWeaponSystem::Upgrade(rifle.id, rifle.level);
        return level && level->damage - ground.power >= 1000;
    };
    const auto first = std::ranges::find_if(career, outgrows);
    return std::clamp(static_cast<size_t>(first - career.begin()), before, career.size() - 1 - after);
}
