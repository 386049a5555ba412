#include "game/ui/notices/WaitLoadingTools.h"

#include "engine/assets/ObjectTree.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(WaitLoadingTools)

Ref<WaitLoadingTools> WaitLoadingTools::Instance() {
    static Ref<WaitLoadingTools> instance;
    if (!instance) {
        auto spinner = Instantiate(AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/WaitLoadingTools"),
                                   Find("UIRoot/Canvas"));
        if (!spinner) return nullptr;
        spinner->SetAsLastSibling();
        instance = spinner->Get<WaitLoadingTools>();
        spinner->SetActive(false);
    }
    return instance;
}

void WaitLoadingTools::Show() {
    object->SetActive(true);
    UIController::Instance().FreezeUI(this);
}

void WaitLoadingTools::Hide() {
    object->SetActive(false);
    UIController::Instance().UnFreezeUI(this);
}

void WaitLoadingTools::SetActiveHunt(bool isActive) {
    if (isActive) return Show();
    disposable.Cancel();
    Hide();
}

void WaitLoadingTools::ActiveWithTimeHunt(float seconds) {
    disposable.Cancel();
    Show();
    disposable = After(seconds, engine::Clock::Real, [self = Ref<WaitLoadingTools>(this)] {
        if (self) self->Hide();
    });
}

} // namespace game
