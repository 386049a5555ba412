#include "game/battle/BattleAICtrl.h"

#include "game/core/StillToCome.h"

namespace game {

void BattleAICtrl::AddAI(int, int, std::shared_ptr<AIBase>) { StillToCome(); }
void BattleAICtrl::RemoveAI(AIBase&) { StillToCome(); }
void BattleAICtrl::ClearAI() { StillToCome(); }
void BattleAICtrl::HideAllAI() { StillToCome(); }

} // namespace game
