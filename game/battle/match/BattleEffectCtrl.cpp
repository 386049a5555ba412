#include "game/battle/BattleEffectCtrl.h"

#include "game/core/StillToCome.h"

namespace game {

std::shared_ptr<EffectPlay> BattleEffectCtrl::Play(EffectName, Vector3, Vector3) { return StillToCome(), nullptr; }
void BattleEffectCtrl::OnRestart(const LevelInfo&) { StillToCome(); }
void BattleEffectCtrl::OnExit(OutGameStation) { StillToCome(); }

} // namespace game
