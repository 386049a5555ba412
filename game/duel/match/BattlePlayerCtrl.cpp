#include "game/battle/BattlePlayerCtrl.h"

#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"

namespace game {

void BattlePlayerCtrl::SwitchCanBeControl(bool canControl) {
    canBeControl = canControl;
    EventCenter::Dispatch(ConstKey::Event_Hunt_CanUseSlider, canControl);
}

void BattlePlayerCtrl::OnRestart(const LevelInfo&) {
    Ref<Role> role = Player::player->role;
    if (!role) return;
    role->camera->Reset();
    role->ShowSelf(false);
    role->RemoveBuff(BuffID::Death);
    role->RemoveBuff(BuffID::DoubleDamage);
}

void BattlePlayerCtrl::OnTaskResult(bool) {
    SwitchCanBeControl(false);
}

// The hunter's object stays visible until the scene is unloaded.
void BattlePlayerCtrl::OnExit(OutGameStation) {
    if (Ref<Role> role = std::exchange(Player::player->role, nullptr)) {
        role->Buffs().RemoveAllBuff();
        role->Dispose();
    }
}

} // namespace game
