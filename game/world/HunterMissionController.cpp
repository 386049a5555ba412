#include "game/world/HunterMissionController.h"

#include "game/data/DataMgr.h"
#include "game/player/HunterPlayer.h"

namespace game {

void HunterMissionController::Init(AsyncLoadProcess process) {
    process.Reset();
    HunterMission = DataMgr::Instance().GetSqlService<HuntingGround>().tableList();
    HunterPreyData = DataMgr::Instance().GetSqlService<HuntingPrey>().tableList();
    process.SetComplete();
}

int HunterMissionController::GetNewGround() const {
    for (size_t i = HunterMission.size(); i-- > 1;)
        if (HunterMission[i]->UnlockScore < HunterPlayer::hunterPlayer->HunterScore)
            return static_cast<int>(i);
    return 0;
}

} // namespace game
