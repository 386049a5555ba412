// The player's money as goods. Gold and diamonds of the hunt are kept by the hunting profile; these are the
// counters that purchases and awards speak to.
#pragma once

#include "game/player/goods/Goods.h"

namespace game {

// Gold. The hunting profile owns the one instance.
class HunterGold : public IGoodObject, public IPropertyObject {
  public:
    explicit HunterGold(int64_t& count) : ownCount(count) {}

    int64_t& ownCount; // the row's; writing it stores nothing: `HunterPlayer::UpdateHunterCurrency` does
    Event<int64_t, int64_t> OnOwnHunterGoldCountChanged; // before a spend: the old and the new count

    bool JudgeEnough(int64_t cost) const { return ownCount >= cost; }
    int64_t OwnCount() const override { return ownCount; }
    bool Spend(int64_t value) override; // says nothing when it isn't enough
    // Offers to buy what is missing; the callback runs when the player comes back from there.
    bool Spend(int64_t value, std::function<void()> onSpendFail);
    void Earn(int64_t money) override { GetObjDirect(money); }
    void GetObjDirect(int64_t count) override;        // with the sound of money
    void GetObjDirect(int64_t count, bool playAudio); // never with a sound
    void SetData(int64_t count);
    bool SpendTest(int64_t value); // for developers: without asking whether it is enough
    void AddExtraGold() {}

  private:
    void Store(int64_t count);
};

// The older counter of diamonds. What it grants goes to the diamonds that the player sees; what it spends is
// its own count, which only the older shop does.
class Diamond : public IGoodObject, public IPropertyObject {
  public:
    explicit Diamond(int64_t& count) : ownCount(count) {}

    int64_t& ownCount;
    Event<int64_t, int64_t> OnOwnCountChanged;

    bool JudgeEnough(int64_t cost) const { return ownCount >= cost; }
    int64_t OwnCount() const override { return ownCount; }
    bool Spend(int64_t cost) override;
    bool Spend(int64_t cost, std::function<void()> onSpendFail);
    void Earn(int64_t money) override { GetObjDirect(money); }
    void Earn(int64_t money, bool playAudio) { GetObjDirect(money, playAudio); }
    void GetObjDirect(int64_t count) override { GetObjDirect(count, true); }
    void GetObjDirect(int64_t count, bool playAudio);
    void SetData(int64_t count);

  private:
    bool Pay(int64_t cost);
};

// A portrait.
class HeadFrame : public IGoodObject {
  public:
    explicit HeadFrame(int id);
    std::string GoodName() const override { return name; }
    std::string GoodIcon() const override { return icon; }
    void GetObjDirect(int64_t count) override;

  private:
    std::string name, icon; // the portrait's id and its picture
};

// Points of an event, counted by the general profile.
class CurrencyIntegral : public IGoodObject {
  public:
    bool Spend(int64_t cost);
    void GetObjDirect(int64_t count) override;
};

// Pays for a weapon of the general model, a part of it or stamina, in the hunter's diamonds or in the older
// play modes' gold and tokens. A price in the hunt's gold is refused, for it is a hunting rifle's, and
// `HunterWeaponInfo::BuyWeapon` pays those. What can't be paid is offered for sale; `retry` runs when the
// player comes back from there.
bool PayPrice(PurchaseType type, int64_t price, std::function<void()> retry);

// A handler for the one who comes back from the window that offers what was missing: the latest only.
void RetryAfterReward(std::function<void()> retry);

} // namespace game
