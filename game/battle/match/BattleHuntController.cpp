#include "game/battle/BattleHuntController.h"

#include "game/core/StillToCome.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"

namespace game {

// All that belongs to one match.
struct BattleHuntController::Match {};

BattleHuntController::BattleHuntController() {
    OnBulletResult = [](const HuntShootMath&, const HuntShootScore&, std::function<void()> taken) {
        StillToCome();
        taken(); // the rifle can be tried all the same
    };
}
BattleHuntController::~BattleHuntController() = default;

// ---- The way in ----

void BattleHuntController::SetHunterRobot() { StillToCome(); }
void BattleHuntController::ThrowNum() { StillToCome(); }
bool BattleHuntController::CanEnterBattle(Mission&) const { return StillToCome(), false; }
void BattleHuntController::EnterBattle(Mission&) { StillToCome(); }

// ---- The turn ----

void BattleHuntController::SetIsPlayerRound(bool isPlayer) {
    IsPlayerRound = isPlayer;
    StillToCome(); // nobody waits for it
}
HunterWeaponInfo* BattleHuntController::GetCurrentWeapon() const {
    if (IsPlayerRound) return CultivateSystem::Instance().hunterWeaponSystem->currentWeapon;
    return StillToCome(), nullptr;
}
HunterBulletInfo* BattleHuntController::GetCurrentBullet() const {
    if (IsPlayerRound) return CultivateSystem::Instance().hunterBulletSystem->currentBullet;
    return StillToCome(), nullptr;
}

// ---- The way out ----

void BattleHuntController::EndGame() { StillToCome(); }

} // namespace game
