#include "game/ui/notices/CloseGamePopup.h"

#include "engine/frame/Runtime.h"
#include "engine/scene/SceneObject.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(CloseGamePopup)

void CloseGamePopup::Show(Action callback) {
    CB = std::move(callback);
    object->SetActive(true);
    UIController::Instance().FreezeUI(object); // keeps the back key from the window behind
    constexpr float kAutoCloseSeconds = 5;
    After(kAutoCloseSeconds, engine::Clock::Real, [self = Ref<game::CloseGamePopup>(this)] {
        if (self && !self->isClick) self->Close();
    });
}

void CloseGamePopup::Close() {
    if (CB) CB();
    if (std::exchange(isClick, true)) return;
    After(1, engine::Clock::Scaled, [] { Runtime::Current().Quit(); });
}

} // namespace game
