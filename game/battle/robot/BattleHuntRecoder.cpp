#include "game/battle/robot/BattleHuntRecoder.h"

#include "game/core/StillToCome.h"

namespace game {

void BattleHuntRecoder::OnBattleStart(bool, const NodeInfo&) {
    StillToCome();
}
void BattleHuntRecoder::OnPlayerShoot(const HuntShootMath&, const HuntShootScore&) {}
void BattleHuntRecoder::OnPlayerEnd(const std::vector<AiHitShootInfo>&) {}
void BattleHuntRecoder::OnRestart(const LevelInfo&) {}
void BattleHuntRecoder::OnExit(OutGameStation) {}

} // namespace game
