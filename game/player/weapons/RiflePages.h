// Arguments for opening the windows of rifles and bullets.
#pragma once

#include "game/core/WinName.h"

namespace game {

class HunterBulletInfo;
class HunterWeaponInfo;

struct ComparedRifles {
    HunterWeaponInfo *carried = nullptr, *other = nullptr;
};

// For the window that shows a rifle that was unlocked or upgraded.
struct RifleUpgrade {
    bool isUnlock = false;
    WinName back = WinName::HunterWeaponLevelUp; // the window to return to
    HunterWeaponInfo *rifle = nullptr, *comparedWith = nullptr;
    bool isRight = false; // `rifle` was on the right in the comparison
};

struct BulletPage {
    HunterBulletInfo* bullet = nullptr;
    bool withoutOffer = false;
    bool isUsedUp = false;
};

} // namespace game
