// How the values of a kind of bullets are told, in the list and in detail.
#pragma once

#include <string>

#include "game/core/FormatText.h"
#include "game/player/weapons/HunterBulletSystem.h"

namespace game {

inline std::string BulletStock(const HunterBulletInfo& kind) {
    constexpr int kUnlimited = 1;
    if (!kind.hunterPlayerBulletData) return "0";
    return kind.hunterBullet->NumType == kUnlimited ? "∞" : Grouped(kind.hunterPlayerBulletData->ReleaseNum);
}

} // namespace game
