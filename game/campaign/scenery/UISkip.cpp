#include "game/campaign/scenery/UISkip.h"

#include <algorithm>

#include "game/campaign/CampaignEvents.h"
#include "game/campaign/scenery/AnimatorObject.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(UISkip)

// Checks the scene in every frame, because it can end in many ways, even before the window has opened.
Routine UISkip::CloseAfter(Ref<AnimatorObject> scene) {
    while (scene && !scene->isDone) co_await NextFrame();
    UIController& windows = UIController::Instance();
    co_await Until([&windows] { return !windows.IsSwitching(); });
    if (latest_ && !latest_->isDone) co_return; // the window belongs to the next scene by now
    const auto& open = windows.winList();
    if (std::ranges::find(open, windows.Get(WinName::UISkip)) != open.end())
        windows.CloseWin(WinName::UISkip);
}

void UISkip::OpenFor(Ref<AnimatorObject> scene) {
    UIController::Instance().PopupWin(WinName::UISkip);
    latest_ = scene;
    StartOnRoot(CloseAfter(scene));
}

void UISkip::OnPhysicalBack() {
    EventCenter::Dispatch(ConstKey::Event_CGSkip);
}

} // namespace game
