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
Routine UISkip::CloseWhenOver(Ref<AnimatorObject> scene) {
    while (scene && !scene->isDone) co_await NextFrame();
    UIController& uiController = UIController::Instance();
    co_await Until([&uiController] { return !uiController.IsSwitching(); });
    if (latestCutScene_ && !latestCutScene_->isDone) co_return; // the window belongs to the next scene by now
    const auto& openWindows = uiController.winList();
    if (std::ranges::find(openWindows, uiController.Get(WinName::UISkip)) != openWindows.end())
        uiController.CloseWin(WinName::UISkip);
}

void UISkip::OpenFor(Ref<AnimatorObject> scene) {
    UIController::Instance().PopupWin(WinName::UISkip);
    latestCutScene_ = scene;
    StartOnRoot(CloseWhenOver(scene));
}

void UISkip::OnPhysicalBack() {
    EventCenter::Dispatch(ConstKey::Event_CGSkip);
}

} // namespace game
