// One good: what it costs, what is in it, and the ways to buy it. Only money brings the first purchase's
// double and counts against a limit; diamonds and free offers bring the plain amount.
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

class PurchaseItem : public engine::Object, public IGameIap {
  public:
    explicit PurchaseItem(std::shared_ptr<PurchaseItemData> row);

    const std::shared_ptr<PurchaseItemData> m_data;
    const std::shared_ptr<IapData> iapData; // the store's product; none where no money is asked
    const std::string sku;                  // the store's name of it

    // ---- Offer ----
    std::string IapPrice() const override; // the store's words, or dollars until it has answered
    int DiamondPrice() const;              // a chest's own, else the good's
    using Rewards = std::vector<HunterChestInfo>;
    const Rewards& Contents() const { return contents_; } // as lists show them: a rifle as 1, and no chests
    // False, and the log tells why, for one that names a rifle, bullet or chest that isn't there, brings
    // nothing, or is unknown to the phone's store. It is neither shown nor sold; what was paid for arrives.
    bool CanBeSold() const;
    bool IsChest() const { return m_data->type == static_cast<int>(PurchaseItemType::Chest); }
    bool IsPackage() const { return m_data->type == static_cast<int>(PurchaseItemType::GiftPackage); }
    bool IsDoubled() const; // the first purchase brings its first currency twice
    E_PurchaseItemState ShelfState{};
    int64_t UnShelfTime = 0;   // leaves the shelf then; 0: stays
    float SpecialDisCount = 1; // money buys so many times the gold and diamonds
    game::SpecialType SpecialType{};

    // ---- Buying ----
    // `done` hears what arrived. Nothing is taken, and `failed` is called, when it can't be paid or brings
    // nothing. Packages, and chests for diamonds, open `HunterChestUI_OpenChest` themselves: it leads back to
    // `place`.
    using Done = std::function<void(const Rewards&)>;
    void BuyIap(const std::string& place, Done done, std::function<void()> failed = {});
    void BuyItemUseDiamond(const std::string& place, Done done, std::function<void()> failed = {});

    // ---- Granting, inside `Together` with what it cost ----
    // What was sold for money, with the marks of a first or limited purchase.
    virtual Rewards Grant(float times = 1);
    // All that is in it, gold and diamonds so many times, the first of them `doubled`.
    Rewards Unpack(float times = 1, bool doubled = false);

    std::string Label() const override;

    // ---- As any good of the phone's store ----
    std::string GoodName() const override { return m_data->nameIndex; }
    std::string GoodIcon() const override { return m_data->iconPath; }
    std::string IapID() const override { return m_data->iapID; }
    std::string Sku() const override { return sku; }
    float Dicount() const override; // one of its product's, drawn once
    // `callBack` and `onBuySuccess` hear the store's name of it, each of one purchase.
    void BuyIap(int count, const std::string& cartType, Told callBack, Told failed) override;
    void BuyCallBack(bool isSuccess) override; // whatever the order: `StorePurchases` looks at it
    void TellSold();
    void GetObjDirect(int64_t) override { Grant(SpecialDisCount); }

    // ---- Nothing in the shop asks for these (GoodsQueries.cpp) ----
    int CompareTo(const PurchaseItem& other) const; // by their places
    virtual std::unique_ptr<PurchaseItem> Clone() const;
    static const char* Geteas_pay_reason(int i); // for reports

  private:
    friend class GiftShelves;
    void ReadContents();
    std::string WhatIsMissing() const;

    Rewards contents_;
    mutable float dicount_ = 0; // not drawn yet
    std::string unknown_;       // the first rifle or bullet in it that isn't there
    Deadline unshelf_;
};

} // namespace game
