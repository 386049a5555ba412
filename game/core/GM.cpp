#include "game/core/GM.h"

#include "game/core/CoroutineMgr.h"

namespace game {

REGISTER_COMPONENT(GM)

void GM::InitGame() {
    DisposeManagers(); // those of an earlier `InitGame`
    InitSystemManager(std::make_unique<CoroutineMgr>());
}

void GM::DisposeManagers() {
    for (const auto& [type, manager] : managers_) manager->Dispose();
    managers_.clear();
    OnGameUpdate.Clear();
}

} // namespace game
