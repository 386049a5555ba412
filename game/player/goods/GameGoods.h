// Goods that can be bought by themselves: for the game's own money, or in the phone's store.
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
    virtual bool BuyGood(PurchaseType type, int64_t count) = 0; // pays and grants; false: nothing has changed
};

class IGameIap : public virtual IGoodObject {
  public:
    using Told = std::function<void(const std::string&)>;

    virtual std::string IapID() const { return {}; }
    virtual std::string IapPrice() const { return {}; }
    virtual std::string Sku() const { return {}; }
    virtual float Dicount() const { return 1; } // the share that is taken off; 1: none
    virtual void BuyIap(int count, const std::string& cartType, Told callBack, Told failed) = 0;
    virtual void BuyCallBack(bool isSuccess) = 0; // by the store
    engine::Event<std::string> onBuySuccess;
};

// What only comes as a part of other goods: nobody buys it by itself.
class PartOfGoods : public IGameGood, public IGameIap {
  public:
    bool BuyGood(PurchaseType, int64_t) override { return false; }
    void BuyIap(int, const std::string&, Told, Told) override {}
    void BuyCallBack(bool) override {}
    void GetObjDirect(int64_t) override {}
};

} // namespace game
