#include "game/battle/BattlePlayerCtrl.h"

#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/StillToCome.h"

namespace game {

void BattlePlayerCtrl::SwitchCanBeControl(bool can) {
    canBeControl = can;
    EventCenter::Dispatch(ConstKey::Event_Hunt_CanUseSlider, can);
}

void BattlePlayerCtrl::OnRestart(const LevelInfo&) { StillToCome(); }
void BattlePlayerCtrl::OnTaskResult(bool) { StillToCome(); }
void BattlePlayerCtrl::OnExit(OutGameStation) { StillToCome(); }

} // namespace game
