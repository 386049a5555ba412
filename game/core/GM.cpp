#include "game/core/GM.h"

#include "game/core/CoroutineMgr.h"

namespace game {

REGISTER_COMPONENT(GM)

void GM::InitGame() {
    OnGameUpdate.Clear(); // of the managers of an earlier start
    managers_.clear();
    InitSystemManager(std::make_unique<CoroutineMgr>());
}

} // namespace game
