#include "game/ui/notices/HunterNetworkError.h"

#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(HunterNetworkError)

void HunterNetworkError::Show(const WinArgs& args) {
    object->SetAsLastSibling(); // in front of the start-up screen, if the start waits for the server
    object->SetActive(true);
    cb = args.Callback(0);
}

void HunterNetworkError::Click() {
    if (!cb) return;
    Action retry = cb; // a copy, because the call may fail at once and show this panel again
    object->SetActive(false);
    retry();
}

} // namespace game
