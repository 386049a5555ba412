#include "game/spare/screens/HunterScrollShopView.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "game/progression/shop/PurchaseSystem.h"

namespace game {

REGISTER_COMPONENT(HunterScrollShopView)
REGISTER_COMPONENT(HunterShopCell)

// ---- The carousel ----

void HunterScrollShopView::UpdateData(std::vector<HunterShopCellData> packs) {
    items = std::move(packs);
    SetCount(static_cast<int>(items.size()));
    if (Selected() < 0) SelectCell(0);
}

void HunterScrollShopView::SelectCell(int index) {
    if (index >= 0 && index < Count() && index != Selected()) ScrollTo(index);
}

// ---- A pack ----

Ref<HunterScrollShopView> HunterShopCell::ParentCarousel() const {
    return object->NearestAbove<HunterScrollShopView>();
}

void HunterShopCell::Click() {
    ParentCarousel()->SelectCell(index);
}

void HunterShopCell::OnClickBuyButton() {
    if (item_) item_->BuyIap("HunterShop", {});
}

void HunterShopCell::ShowItem(int itemIndex) {
    const auto& items = ParentCarousel()->items;
    if (itemIndex < 0 || itemIndex >= static_cast<int>(items.size())) return;
    const HunterShop& shopRow = *items[static_cast<size_t>(itemIndex)].HunterShop;
    ClickObj->object->SetActive(ParentCarousel()->Selected() != itemIndex);
    item_ = PurchaseSystem::Instance().GetPurchaseItems(shopRow.ID);
    saleEnd_.Clear();
    if (!item_) return;
    constexpr int kRiflePack = 1, kBulletPack = 2;
    Package->Show(*item_);
    Package->gun->SetActive(shopRow.PackType == kRiflePack);
    Package->bullet->SetActive(shopRow.PackType == kBulletPack);
    ShowPrice(item_->ShelfState == E_PurchaseItemState::Sheif);
    if (item_->UnShelfTime > 0) saleEnd_.Set(item_->UnShelfTime, [this] { ShowPrice(false); });
}

void HunterShopCell::ShowPrice(bool isOnShelf) {
    Price->text = item_->IapPrice();
    PriceBtn->interactable = isOnShelf;
    if (auto buttonImage = PriceBtn->object->Get<Image>())
        buttonImage->color = isOnShelf ? btnColor : Color(0, 0, 0, 1);
}

float HunterShopCell::Opacity(float position) {
    const float distance = std::abs((position - 0.5f) * 6);
    return distance < 0.13f ? 1 : distance > 1 ? 0.15f : 1 - distance;
}

void HunterShopCell::UpdatePosition(float position) {
    object->GetOrAdd<CanvasGroup>()->alpha = Opacity(position);
}

} // namespace game
