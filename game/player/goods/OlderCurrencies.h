// Money of play modes that the hunt hasn't. Each has a balance of its own: none of it is the hunter's gold.
#pragma once

#include "game/player/goods/Balances.h"
#include "game/player/goods/Goods.h"

namespace game {

// Gold and tokens. A spend that isn't covered offers what is missing; the callback runs when the player comes
// back from there.
class OlderCurrency : public IGoodObject, public IPropertyObject {
  public:
    engine::Event<int64_t, int64_t> OnOwnCountChanged; // before a change: the old and the new count

    bool JudgeEnough(int64_t cost) const { return OwnCount() >= cost; }
    int64_t OwnCount() const override { return stored_.Count(); }
    bool Spend(int64_t cost) override;
    bool Spend(int64_t cost, std::function<void()> onSpendFail);
    void Earn(int64_t money) override { GetObjDirect(money); }
    void GetObjDirect(int64_t count) override { GetObjDirect(count, true); }
    void GetObjDirect(int64_t count, bool playAudio);
    virtual void SetData(int64_t count); // adds it

  protected:
    OlderCurrency(const char* name, PurchaseType type) : stored_(name), type_(type) {}

  private:
    virtual void OnSpent(int64_t) {}
    virtual void PlayGain() { PlayGainSound(); }
    void Store(int64_t count);

    StoredBalance stored_;
    const PurchaseType type_;
};

class Gold : public OlderCurrency {
  public:
    Gold() : OlderCurrency("gold", PurchaseType::Gold) {}
    void AddExtraGold() {}
};

class PVPGold : public OlderCurrency {
  public:
    PVPGold() : OlderCurrency("PVPGold", PurchaseType::PVPGold) {}
    void SetData(int64_t count) override;

  private:
    void OnSpent(int64_t cost) override;
    void PlayGain() override;
};

// What talents cost.
class SkillPoint : public IGoodObject, public IPropertyObject {
  public:
    bool JudgeEnough(int64_t cost) const { return OwnCount() >= cost; }
    int64_t OwnCount() const override { return stored_.Count(); }
    bool Spend(int64_t cost) override;
    void Earn(int64_t amount) override { GetObjDirect(amount); }
    void GetObjDirect(int64_t amount) override;

  private:
    StoredBalance stored_{"skillPoint"};
};

// Memberships as part of a good. Whoever sells one says what it brings.
class Vip : public IGoodObject {
  public:
    engine::Event<int> onGetVip;
    void GetObjDirect(int64_t count) override { onGetVip.Raise(static_cast<int>(count)); }
};
class VipPlus : public IGoodObject {
  public:
    void GetObjDirect(int64_t) override {}
};

} // namespace game
