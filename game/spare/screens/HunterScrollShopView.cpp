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

void HunterScrollShopView::UpdateData(std::vector<HunterShopCellData> data) {
    items = std::move(data);
    SetCount(static_cast<int>(items.size()));
    if (Selected() < 0) SelectCell(0);
}

void HunterScrollShopView::SelectCell(int index) {
    if (index >= 0 && index < Count() && index != Selected()) ScrollTo(index);
}

// ---- A pack ----

Ref<HunterScrollShopView> HunterShopCell::Row() const {
    return object->NearestAbove<HunterScrollShopView>();
}

void HunterShopCell::Click() {
    Row()->SelectCell(index);
}

void HunterShopCell::OnClickBuyButton() {
    if (good_) good_->BuyIap("HunterShop", {});
}

void HunterShopCell::ShowItem(int itemIndex) {
    const auto& items = Row()->items;
    if (itemIndex < 0 || itemIndex >= static_cast<int>(items.size())) return;
    const HunterShop& row = *items[static_cast<size_t>(itemIndex)].HunterShop;
    ClickObj->object->SetActive(Row()->Selected() != itemIndex);
    good_ = PurchaseSystem::Instance().GetPurchaseItems(row.ID);
    unshelf_.Clear();
    if (!good_) return;
    constexpr int kRifle = 1, kBullets = 2;
    Package->Show(*good_);
    Package->gun->SetActive(row.PackType == kRifle);
    Package->bullet->SetActive(row.PackType == kBullets);
    ShowPrice(good_->ShelfState == E_PurchaseItemState::Sheif);
    if (good_->UnShelfTime > 0) unshelf_.Set(good_->UnShelfTime, [this] { ShowPrice(false); });
}

void HunterShopCell::ShowPrice(bool isOnShelf) {
    Price->text = good_->IapPrice();
    PriceBtn->interactable = isOnShelf;
    if (auto face = PriceBtn->object->Get<Image>()) face->color = isOnShelf ? btnColor : Color(0, 0, 0, 1);
}

float HunterShopCell::Opacity(float position) {
    const float away = std::abs((position - 0.5f) * 6);
    return away < 0.13f ? 1 : away > 1 ? 0.15f : 1 - away;
}

void HunterShopCell::UpdatePosition(float position) {
    object->GetOrAdd<CanvasGroup>()->alpha = Opacity(position);
}

} // namespace game
