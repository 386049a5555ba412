// A way into the game that only leads out of it: the back key asks whether to leave.
#include "game/core/WinName.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class HunterEnterUI : public UIViewBase {
  public:
    void OnPhysicalBack() override {
        UIController::Instance().PopupWin(WinName::ExitGamePopWindow, OpenFlag::Ignore);
    }
    void StartGame() {}
    void JumpShop() {}
    void JumpWeapon() {}

    REFLECT(HunterEnterUI, UIViewBase, StartGame, JumpShop, JumpWeapon)
};

REGISTER_COMPONENT(HunterEnterUI)

} // namespace
} // namespace game
