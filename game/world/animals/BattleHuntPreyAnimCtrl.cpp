#include "game/world/animals/BattleHuntPreyAnimCtrl.h"

#include "game/data/Rows.h"

namespace game {

std::shared_ptr<HunterAnimation>
BattleHuntPreyAnimCtrl::GetHunterAnimationList(int preyID, std::string_view currentAnim) {
    return Table<HunterAnimation>().Where(
        [&](const HunterAnimation& row) { return row.prey == preyID && row.currentAnim == currentAnim; });
}

} // namespace game
