// A title screen that players never see. It only shows a picture, and the back key asks whether to quit. The
// other functions are for buttons that its layout doesn't have.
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
