// Tells the player that they are short of gold, and leads to the shop.
#include "game/core/WinName.h"
#include "game/progression/shop/NewGiftType.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class Hud_MoneyDeficit : public UIViewBase {
  public:
    void Get() { // opens the shop
        UIController::Instance().OpenWin(WinName::HunterGiftBagUI, OpenFlag::Popup, {NewGiftType::Halloween});
        CloseSelf();
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(Hud_MoneyDeficit, UIViewBase, Get)
};
REGISTER_COMPONENT(Hud_MoneyDeficit)

} // namespace
} // namespace game
