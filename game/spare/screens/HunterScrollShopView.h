// The older shop's packages: they lie behind each other, and a finger brings the next one to the front.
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
    int Index = 0; // in the row of packages
};

class HunterScrollShopView : public engine::Carousel {
  public:
    std::vector<HunterShopCellData> items;
    void UpdateData(std::vector<HunterShopCellData> data);
    void SelectCell(int index); // nothing for the one in front, or one that isn't there
    REFLECT(HunterScrollShopView, engine::Carousel)
};

class HunterShopCell : public engine::CarouselCell {
  public:
    Ref<PackageView> Package;
    Ref<UIBtnBase> PriceBtn; // black when the package has gone
    Ref<Text> Price;
    Ref<UIBtnBase> ClickObj; // takes a tap on a package behind the first
    Color btnColor{1};

    void Click();
    void OnClickBuyButton();
    static float Opacity(float position); // of a cell there, 0.5: in the middle

    void ShowItem(int place) override;
    void UpdatePosition(float position) override;

    REFLECT(HunterShopCell, engine::CarouselCell, Package, PriceBtn, Price, ClickObj, btnColor, Click,
            OnClickBuyButton)

  private:
    Ref<HunterScrollShopView> Row() const;
    void ShowPrice(bool isOnShelf);

    PurchaseItem* good_ = nullptr;
    Deadline unshelf_;
};

} // namespace game
