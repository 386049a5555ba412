// Money of the older play modes: those other than the hunt, which players can't reach. Each kind has its own
// balance, separate from the hunt's gold.
#pragma once

#include "game/player/goods/Balances.h"
#include "game/player/goods/Goods.h"

namespace game {

// Base class of gold and tokens. If there isn't enough to spend, offers to buy what is missing; `retry`
// runs after the player has bought it.
class OlderCurrency : public IGoodObject, public IPropertyObject {
  public:
    Event<int64_t, int64_t> OnOwnCountChanged; // raised before a change: old, new count

    bool JudgeEnough(int64_t cost) const { return OwnCount() >= cost; }
    int64_t OwnCount() const override { return balance_.Count(); }
    bool Spend(int64_t cost) override;
    bool Spend(int64_t cost, std::function<void()> retry);
    void Earn(int64_t money) override { GetObjDirect(money); }
    void GetObjDirect(int64_t count) override { GetObjDirect(count, true); }
    void GetObjDirect(int64_t count, bool playAudio);
    virtual void SetData(int64_t addedCount);

  protected:
    OlderCurrency(const char* balanceName, PurchaseType currency)
        : balance_(balanceName), currency_(currency) {}

  private:
    virtual void OnSpent(int64_t) {}
    virtual void PlayEarnSound() { PlayGainSound(); }
    void StoreCount(int64_t count);

    StoredBalance balance_;
    const PurchaseType currency_;
};

class Gold : public OlderCurrency {
  public:
    Gold() : OlderCurrency("gold", PurchaseType::Gold) {}
    void AddExtraGold() {}
};

class PVPGold : public OlderCurrency {
  public:
    PVPGold() : OlderCurrency("PVPGold", PurchaseType::PVPGold) {}
    void SetData(int64_t addedCount) override;

  private:
    void OnSpent(int64_t cost) override;
    void PlayEarnSound() override;
};

// The currency for talents.
class SkillPoint : public IGoodObject, public IPropertyObject {
  public:
    bool JudgeEnough(int64_t cost) const { return OwnCount() >= cost; }
    int64_t OwnCount() const override { return balance_.Count(); }
    bool Spend(int64_t cost) override;
    void Earn(int64_t amount) override { GetObjDirect(amount); }
    void GetObjDirect(int64_t amountChange) override;

  private:
    StoredBalance balance_{"skillPoint"};
};

// Memberships as part of an item of the shop. Granting one only raises `onGetVip`, to which nothing in the
// game listens.
class Vip : public IGoodObject {
  public:
    Event<int> onGetVip;
    void GetObjDirect(int64_t count) override { onGetVip.Raise(static_cast<int>(count)); }
};
class VipPlus : public IGoodObject {
  public:
    void GetObjDirect(int64_t) override {}
};

} // namespace game
