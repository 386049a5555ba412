// An entrance to the game whose buttons do nothing. The back key asks whether to quit.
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
