#include "game/spare/ui/ClickContinueTools.h"

#include "engine/assets/ObjectTree.h"
#include "engine/frame/Timers.h"
#include "engine/input/Input.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(ClickContinueTools)

Ref<ClickContinueTools> ClickContinueTools::Instance() {
    static Ref<ClickContinueTools> instance;
    if (!instance) {
        auto overlay =
            Instantiate(AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/ClickContinueTools"),
                        Find("UIRoot/Canvas"));
        if (!overlay) return nullptr;
        overlay->SetActive(false);
        instance = overlay->Get<ClickContinueTools>();
    }
    return instance;
}

void ClickContinueTools::Open(Action onContinue) {
    continueAction = std::move(onContinue);
    object->SetAsLastSibling();
    object->SetActive(true);
}

// Closes the overlay first, because the action may open it again.
void ClickContinueTools::OnClickContinue() {
    object->SetActive(false);
    if (const Action action = std::exchange(continueAction, nullptr)) action();
}

void ClickContinueTools::OnUpdate() {
    if (Input::KeyDown("back") && !UIController::Instance().isFreezed()) OnClickContinue();
}

// Handles the back key while open and for one more frame, so that the press that closes it does nothing else.
void ClickContinueTools::OnEnabled() {
    UIController::Instance().SetPhysicalReturn(true);
}
void ClickContinueTools::OnDisabled() {
    AfterFrames(1, [self = Ref<ClickContinueTools>(this)] {
        UIController::Instance().SetPhysicalReturn(self && self->object->ActiveInScene());
    });
}

} // namespace game
