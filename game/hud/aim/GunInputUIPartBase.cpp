#include "game/hud/aim/GunInputUIPartBase.h"

#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/player/Player.h"
#include "game/world/WorldEvents.h"

namespace game {

SniperGunHunt* GunInputUIPartBase::Rifle() {
    Role* role = Player::player ? Player::player->role.Get() : nullptr;
    return role ? role->HuntRifle().get() : nullptr;
}

// Watches the magazine of the rifle that is in use now. The other hunter has another rifle, so the HUD also
// calls `ShowMagazine` at the start of each turn.
void GunInputUIPartBase::OnChildStart() {
    UIViewPartBase::OnChildStart();
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register(this, &GunInputUIPartBase::OnAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register(this, &GunInputUIPartBase::OnRemoveBuff);
    EventCenter::GetEvent(ConstKey::Event_Hunt_BuletFire)
        ->Register(this, &GunInputUIPartBase::HunterChangeCurrentButtleCount);
    Hud_fireBtn->AddPointDown([this] { OnPointDown(); });
    Hud_fireBtn->AddPointUp([this] { OnPointUp(); });
    SniperGunHunt* rifle = Rifle();
    if (!rifle) return;
    rifle->currentBulletCount.Watch(this, &GunInputUIPartBase::OnCurrentCountChange);
    rifle->maxCount.Watch(this, &GunInputUIPartBase::OnMaxCountChange);
}

void GunInputUIPartBase::ShowMagazine() {
    SniperGunHunt* rifle = Rifle();
    if (!rifle) return;
    OnCurrentCountChange(rifle->currentBulletCount);
    OnMaxCountChange(rifle->maxCount);
}

} // namespace game
