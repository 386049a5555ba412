#include "game/battle/BattleHuntUICtrl.h"

#include "game/core/StillToCome.h"

namespace game {

void BattleHuntUICtrl::BattlePrepare() { StillToCome(); }
void BattleHuntUICtrl::OnRestart(const LevelInfo&) { StillToCome(); }
void BattleHuntUICtrl::OnExit(OutGameStation) { StillToCome(); }

} // namespace game
