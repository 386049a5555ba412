// The memberships that the store sells, each with its twin for what the phone itself remembers of a purchase.
// At each start they tell the general profile which of them run; nobody sells any yet.
#pragma once

#include <optional>

#include "game/core/DateTime.h"

namespace game {

class SubscribeGoodsBase {
  public:
    virtual ~SubscribeGoodsBase() = default;
    void Init(); // ends what has run out; where the store has answered, it decides
    void CheckSubscribe() { Init(); }
    void OnNativeSubscribeStateChanged(bool runs); // the store's answer

  protected:
    virtual bool& SubscribeState() const = 0; // in the general profile
    virtual DateTime SubscribeEndTime() const = 0;
    virtual std::optional<bool> NativeSubscribe() const { return {}; } // none until the store has answered
    virtual void OnNativeSubscribeStateChange(bool) {}
};

class VipGoods : public SubscribeGoodsBase {
    bool& SubscribeState() const override;
    DateTime SubscribeEndTime() const override;
    std::optional<bool> NativeSubscribe() const override;
    void OnNativeSubscribeStateChange(bool runs) override;
};
class VipGoodsLocal : public SubscribeGoodsBase {
    bool& SubscribeState() const override;
    DateTime SubscribeEndTime() const override;
};
class VipPlusGoods : public SubscribeGoodsBase {
    bool& SubscribeState() const override;
    DateTime SubscribeEndTime() const override;
    std::optional<bool> NativeSubscribe() const override;
    void OnNativeSubscribeStateChange(bool runs) override;
};
class VipPlusGoodsLocal : public SubscribeGoodsBase {
    bool& SubscribeState() const override;
    DateTime SubscribeEndTime() const override;
};

} // namespace game
