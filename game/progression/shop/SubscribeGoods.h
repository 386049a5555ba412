// The memberships that the store sells, each with its twin for what the phone itself remembers of a purchase.
// At each start they tell the general profile which of them run; nobody sells any yet.
#pragma once

namespace game {

class SubscribeGoodsBase {
  public:
    void Init() {}
};

class VipGoods : public SubscribeGoodsBase {};
class VipGoodsLocal : public SubscribeGoodsBase {};
class VipPlusGoods : public SubscribeGoodsBase {};
class VipPlusGoodsLocal : public SubscribeGoodsBase {};

} // namespace game
