// A popup that leads to the shop's chests.
#include "game/core/WinName.h"
#include "game/progression/shop/NewGiftType.h"
#include "game/ui/widgets/SpriteRenderersDoColor.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class GoToShopGiftPop : public UIViewBase {
  public:
    Ref<SpriteRenderersDoColor> spriteRenderersDoColor;

    void OnClickAdsButton() {
        CloseSelf();
        UIController::Instance().OpenWin(WinName::GiftBagUI, OpenFlag::Popup, {NewGiftType::HunterChest});
    }
    void OnShowStart() override {
        UIViewBase::OnShowStart();
        spriteRenderersDoColor->Show();
    }
    void OnCloseStart() override {
        UIViewBase::OnCloseStart();
        spriteRenderersDoColor->Hide();
    }
    void OnPhysicalBack() override { CloseSelf(); }

    REFLECT(GoToShopGiftPop, UIViewBase, spriteRenderersDoColor, OnClickAdsButton)
};

REGISTER_COMPONENT(GoToShopGiftPop)

} // namespace
} // namespace game
