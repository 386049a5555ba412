// What the windows of rifles and bullets are opened with. They read it in this order.
#pragma once

#include "game/core/WinName.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class HunterBulletInfo;
class HunterWeaponInfo;

struct ComparedRifles {
    HunterWeaponInfo *carried = nullptr, *other = nullptr;
    operator WinArgs() const { return {carried, other}; }
};

// A rifle was unlocked or has reached a level.
struct RifleRise {
    bool isUnlock = false;
    WinName back = WinName::HunterWeaponLevelUp; // whither it leads
    HunterWeaponInfo *rifle = nullptr, *comparedWith = nullptr;
    bool isRight = false; // of the two
    operator WinArgs() const { return {isUnlock, back, rifle, comparedWith, isRight}; }
};

struct BulletPage {
    HunterBulletInfo* bullet = nullptr;
    bool withoutOffer = false;
    bool isUsedUp = false;
    operator WinArgs() const { return {bullet, withoutOffer, isUsedUp}; }
};

} // namespace game
