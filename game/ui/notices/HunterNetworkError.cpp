#include "game/ui/notices/HunterNetworkError.h"

#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(HunterNetworkError)

void HunterNetworkError::Show(const WinArgs& args) {
    object->SetAsLastSibling(); // the game's start may wait for it, too
    object->SetActive(true);
    cb = args.Callback(0);
}

void HunterNetworkError::Click() {
    if (!cb) return;
    Action retry = cb; // it may fail again at once, and show this panel with the next one
    object->SetActive(false);
    retry();
}

} // namespace game
