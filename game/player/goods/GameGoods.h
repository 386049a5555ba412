// Goods that are sold on their own: for the game's money (`IGameGood`), or in the phone's store (`IGameIap`).
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "game/player/goods/Goods.h"

namespace game {

class IGameGood : public virtual IGoodObject {
  public:
    virtual std::string GoodsID() const { return {}; }
    virtual std::vector<Purchase> Purchases() const { return {}; }
    // Takes the price and grants the item. Returns false if nothing has changed.
    virtual bool BuyGood(PurchaseType currency, int64_t count) = 0;
};

class IGameIap : public virtual IGoodObject {
  public:
    using ProductCallback = std::function<void(const std::string&)>;

    virtual std::string IapID() const { return {}; }
    virtual std::string IapPrice() const { return {}; }
    virtual std::string Sku() const { return {}; }
    virtual float Dicount() const { return 1; } // 0.3 = 30 % off; the special value 1 = no discount
    // `cartType`: the window in which the player buys, for the reports. `callBack` gets the product's store
    // ID once it is bought, `failed` a message if it can't be bought.
    virtual void BuyIap(int count, const std::string& cartType, ProductCallback callBack,
                        ProductCallback failed) = 0;
    virtual void BuyCallBack(bool isSuccess) = 0; // not called by the game; see `StorePurchases`
    Event<std::string> onBuySuccess;
};

// Base class of goods that are only sold as a part of others.
class PartOfGoods : public IGameGood, public IGameIap {
  public:
    bool BuyGood(PurchaseType, int64_t) override { return false; }
    void BuyIap(int, const std::string&, ProductCallback, ProductCallback) override {}
    void BuyCallBack(bool) override {}
    void GetObjDirect(int64_t) override {}
};

} // namespace game
