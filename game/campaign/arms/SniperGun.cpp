#include "game/campaign/arms/SniperGun.h"

#include "game/battle/BattleController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/gun/Role.h"

namespace game {

[[maybe_unused]] static const bool isSniperGunRegistered = Guns::Add<SniperGun>("CompositeArch");

void SniperGun::Fire(Vector2 screenPoint) {
    if (currentBulletCount <= 0 || role->ContainBuff(BuffID::GunInterval)) return;
    if (JudgeAttackFriend(screenPoint) || !role->AddBuff(BuffID::GunFire)) return;
    currentBulletCount = currentBulletCount - 1;
    FireBullets({DirectionThrough(screenPoint)});
    role->RemoveBuff(BuffID::GunFire);
    if (currentBulletCount <= 0)
        Reload(true);
    else if (GetShotInterval() > 0)
        role->AddBuff(BuffID::GunInterval, GetShotInterval());
}

void SniperGun::OnPlayerRemoveBuff(Ref<Buff> buff) {
    FieldGun::OnPlayerRemoveBuff(buff);
    if (!IsActive || &buff->AttachMent != &role->Buffs()) return;
    if (buff->buffID == BuffID::GunAim) role->RemoveBuff(BuffID::GunHold);
    if (buff->buffID != BuffID::GunHold) return;
    holdFovChangeValue = 0; // the hunter breathes again
    ChangeAimFOV(sliderFovValue, 0.1f);
    role->RemoveBuff(BuffID::SniperGunHold);
    if (auto* playerCtrl = Battle().player) playerCtrl->SwitchPlayerShake(true);
    if (auto* clock = Battle().clock) clock->UnFreezeEnvironment(0);
}

} // namespace game
