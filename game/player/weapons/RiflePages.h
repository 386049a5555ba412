// What the windows of rifles and bullets are opened with.
#pragma once

#include "game/core/WinName.h"

namespace game {

class HunterBulletInfo;
class HunterWeaponInfo;

struct ComparedRifles {
    HunterWeaponInfo *carried = nullptr, *other = nullptr;
};

// A rifle was unlocked or has reached a level.
struct RifleRise {
    bool isUnlock = false;
    WinName back = WinName::HunterWeaponLevelUp; // whither it leads
    HunterWeaponInfo *rifle = nullptr, *comparedWith = nullptr;
    bool isRight = false; // of the two
};

struct BulletPage {
    HunterBulletInfo* bullet = nullptr;
    bool withoutOffer = false;
    bool isUsedUp = false;
};

} // namespace game
