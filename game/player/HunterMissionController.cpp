#include "game/player/HunterMissionController.h"

#include "game/data/Rows.h"
#include "game/player/HunterPlayer.h"

namespace game {

void HunterMissionController::Init(AsyncLoadProcess process) {
    process.Reset();
    HunterMission = Table<HuntingGround>().tableList();
    HunterPreyData = Table<HuntingPrey>().tableList();
    process.SetComplete();
}

int HunterMissionController::GetNewGround() const {
    for (size_t i = HunterMission.size(); i-- > 1;)
        if (HunterMission[i]->UnlockScore < HunterPlayer::hunterPlayer->HunterScore)
            return static_cast<int>(i);
    return 0;
}

} // namespace game
