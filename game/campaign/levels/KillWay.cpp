#include "game/campaign/levels/KillWay.h"

#include "game/data/Rows.h"

namespace game {

void KillWayBase::InitData(KillWay way) {
    killWay = way;
    data = Row<KillWayData>(static_cast<int>(way));
}

} // namespace game
