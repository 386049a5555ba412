// Offers one pack in a popup that opens by itself.
#include "engine/base/Log.h"
#include "engine/ui/Text.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/screens/parts/PackageView.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterShopGiftPush : public UIViewBase {
  public:
    Ref<PackageView> Package;
    Ref<Text> PriceText;

    void OnCreated() override {
        EventCenter::GetEvent(ConstKey::Event_UnShelfPackage)->Register(this, &HunterShopGiftPush::OnUnShelf);
    }

    // `args[0]`: the pack's ID
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        const int* packId = args.Get<int>(0);
        if (!packId) return;
        curPurchase = PurchaseSystem::Instance().GetPurchaseItems(*packId);
        if (!curPurchase || !curPurchase->CanBeSold()) return OnPhysicalBack();
        Package->Show(*curPurchase);
        PriceText->text = curPurchase->IapPrice();
    }

    void BuyShopGoods() {
        if (!curPurchase) return;
        curPurchase->BuyIap("Push",
                            [self = Ref<HunterShopGiftPush>(this), sku = curPurchase->sku](const auto&) {
                                Log::Info("推送商品购买成功" + sku);
                                if (self) self->OnPhysicalBack();
                            });
    }
    void OnPhysicalBack() override { UIController::Instance().CloseWin(WinName::HunterShopGiftPush); }

    REFLECT(HunterShopGiftPush, UIViewBase, Package, PriceText, BuyShopGoods)

  private:
    void OnUnShelf(Ref<PurchaseItem> package) {
        if (object->ActiveInScene() && package.Get() == curPurchase) OnPhysicalBack();
    }
    PurchaseItem* curPurchase = nullptr; // the pack on offer
};

REGISTER_COMPONENT(HunterShopGiftPush)

} // namespace
} // namespace game
