// An item, which is anything that the shop sells: its price, its contents, and the ways to buy it. Only
// purchases with real money count against the limit for each player, and only the first of them can bring
// twice the amount. Items that are free or cost diamonds always bring the plain amount.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "game/data/config/ShopTables.h"
#include "game/player/goods/GameGoods.h"
#include "game/progression/chests/HunterChestInfo.h"
#include "game/time/Deadline.h"

namespace game {

REFLECT_ENUM(E_PurchaseItemState, Default, Normal, Lock, Sheif, UnSheif)
REFLECT_ENUM(SpecialType, Weapon = 1, Gift, Equipment, Seal, talent) // of a special offer

class PurchaseItem : public Object, public IGameIap {
  public:
    explicit PurchaseItem(std::shared_ptr<PurchaseItemData> row);

    const std::shared_ptr<PurchaseItemData> m_data;
    const std::shared_ptr<IapData> iapData; // product in the phone's store; null if it has none
    const std::string sku;                  // name of that product

    // ---- Offer ----
    std::string IapPrice() const override; // as the store writes it; in dollars until it has answered
    int DiamondPrice() const;              // a chest's price is in `HuntingChest`, not in `m_data`
    using Rewards = std::vector<HunterChestInfo>;
    // For display: rifles count as 1, chests are left out.
    const Rewards& Contents() const { return contents_; }
    // Returns false and logs the reason if the item names an unknown rifle, bullet or chest, has no contents,
    // or is unknown to the phone's store. Then it is neither shown nor sold. An item that was already paid
    // for is still delivered.
    bool CanBeSold() const;
    bool IsChest() const { return m_data->type == static_cast<int>(PurchaseItemType::Chest); }
    bool IsPackage() const { return m_data->type == static_cast<int>(PurchaseItemType::GiftPackage); }
    bool IsDoubled() const; // whether a purchase now would bring twice the amount
    E_PurchaseItemState ShelfState{};
    int64_t UnShelfTime = 0;   // end of the offer in Unix seconds; 0 = none
    float SpecialDisCount = 1; // factor on the gold and diamonds that a purchase for money or a video brings
    game::SpecialType SpecialType{};

    // ---- Buying ----
    // Both call `onBought` with the rewards. If the item can't be paid or has no contents, they take nothing
    // and call `onFailed`. A pack for money and a chest for diamonds also open `HunterChestUI_OpenChest`,
    // which later returns to `openedBy`.
    using Done = std::function<void(const Rewards&)>;
    void BuyIap(const std::string& openedBy, Done onBought, std::function<void()> onFailed = {});
    void BuyItemUseDiamond(const std::string& openedBy, Done onBought, std::function<void()> onFailed = {});

    // ---- Granting; call it in the same transaction (`InTransaction`) as the payment ----
    // Grants an item that was sold for real money, and records a first or limited purchase.
    virtual Rewards Grant(float multiplier = 1);
    // Grants the contents. `multiplier` multiplies the amounts of gold and diamonds. `isFirstDoubled` also
    // doubles the first of these amounts.
    Rewards Unpack(float multiplier = 1, bool isFirstDoubled = false);

    std::string Label() const override;

    // ---- As an item of the phone's store ----
    std::string GoodName() const override { return m_data->nameIndex; }
    std::string GoodIcon() const override { return m_data->iconPath; }
    std::string IapID() const override { return m_data->iapID; }
    std::string Sku() const override { return sku; }
    float Dicount() const override; // one of the product's discounts, picked at random by the first call
    // `cartType` is the window to return to. `callBack` and `onBuySuccess` get the name of the product, for
    // this purchase only.
    void BuyIap(int count, const std::string& cartType, ProductCallback callBack,
                ProductCallback failed) override;
    void BuyCallBack(bool isSuccess) override; // doesn't check the order; `StorePurchases` does that
    void RaiseSold();
    void GetObjDirect(int64_t) override { Grant(SpecialDisCount); }

    // ---- Not used by the shop; defined in GoodsQueries.cpp ----
    int CompareTo(const PurchaseItem& other) const; // by `order`
    virtual std::unique_ptr<PurchaseItem> Clone() const;
    static const char* Geteas_pay_reason(int reasonNumber); // for reports

  private:
    friend class GiftShelves;
    void ReadContents();
    std::string FindProblem() const;

    Rewards contents_;
    mutable float discount_ = 0; // 0 until `Dicount` has picked one
    std::string contentError_;   // error message: the item contains an unknown rifle or bullet
    Deadline saleEnd_;
};

} // namespace game
