// The packs of the older shop (HunterShopView.cpp), in a carousel.
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/controls/Carousel.h"
#include "game/progression/shop/PurchaseItem.h"
#include "game/screens/parts/PackageView.h"
#include "game/time/Deadline.h"

namespace game {

struct HunterShopCellData {
    std::shared_ptr<game::HunterShop> HunterShop;
    int Index = 0; // in the carousel
};

class HunterScrollShopView : public Carousel {
  public:
    std::vector<HunterShopCellData> items;
    void UpdateData(std::vector<HunterShopCellData> packs);
    void SelectCell(int index); // ignores the selected pack and invalid indices
    REFLECT(HunterScrollShopView, Carousel)
};

class HunterShopCell : public CarouselCell {
  public:
    Ref<PackageView> Package;
    Ref<UIBtnBase> PriceBtn; // black when the pack is no longer on sale
    Ref<Text> Price;
    Ref<UIBtnBase> ClickObj; // selects a pack that isn't in front
    Color btnColor{1};

    void Click();
    void OnClickBuyButton();
    static float Opacity(float position); // of a cell at `position`; 0.5 = centre

    void ShowItem(int itemIndex) override;
    void UpdatePosition(float position) override;

    REFLECT(HunterShopCell, CarouselCell, Package, PriceBtn, Price, ClickObj, btnColor, Click,
            OnClickBuyButton)

  private:
    Ref<HunterScrollShopView> ParentCarousel() const;
    void ShowPrice(bool isOnShelf);

    PurchaseItem* item_ = nullptr;
    Deadline saleEnd_;
};

} // namespace game
