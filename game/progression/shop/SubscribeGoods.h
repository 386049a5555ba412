// The memberships. The store knows whether one is active, except for those with "Local" in their names: they
// only have an end date. At each start, `Player` learns here which of them are active. None is for sale yet.
#pragma once

#include <optional>

#include "game/core/DateTime.h"

namespace game {

class SubscribeGoodsBase {
  public:
    virtual ~SubscribeGoodsBase() = default;
    void Init(); // ends an expired membership; the store's answer has priority
    void CheckSubscribe() { Init(); }
    void OnNativeSubscribeStateChanged(bool isActive); // call it with the store's answer

  protected:
    virtual bool& SubscribeState() const = 0; // whether it is active, in `Player`
    virtual DateTime SubscribeEndTime() const = 0;
    // Whether the store says that it is active; empty until the store has answered.
    virtual std::optional<bool> NativeSubscribe() const { return {}; }
    virtual void OnNativeSubscribeStateChange(bool) {} // starts or ends the membership in `Player`
};

// The base class explains the functions.
class VipGoods : public SubscribeGoodsBase {
    bool& SubscribeState() const override;
    DateTime SubscribeEndTime() const override;
    std::optional<bool> NativeSubscribe() const override;
    void OnNativeSubscribeStateChange(bool isActive) override;
};
class VipGoodsLocal : public SubscribeGoodsBase {
    bool& SubscribeState() const override;
    DateTime SubscribeEndTime() const override;
};
class VipPlusGoods : public SubscribeGoodsBase {
    bool& SubscribeState() const override;
    DateTime SubscribeEndTime() const override;
    std::optional<bool> NativeSubscribe() const override;
    void OnNativeSubscribeStateChange(bool isActive) override;
};
class VipPlusGoodsLocal : public SubscribeGoodsBase {
    bool& SubscribeState() const override;
    DateTime SubscribeEndTime() const override;
};

} // namespace game
