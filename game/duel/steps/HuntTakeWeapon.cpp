// Waits until the hunter's rifle has its bullet, then shows the hunter.
#include "game/duel/steps/Steps.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/player/Player.h"

namespace game {

Routine HuntTakeWeapon(HuntMatch&, const NodeInfo&, E_RunPlace turnOrder) {
    if (!IsFirstTurn(turnOrder)) co_return;
    Ref<Role>& role = Player::player->role;
    auto isArmed = [&role] { return role && role->HuntRifle() && role->HuntRifle()->HuntBullet; };
    if (!isArmed()) co_await Until(isArmed);
    role->ShowSelf(true);
}

} // namespace game
