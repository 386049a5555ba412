// The player's money as goods, for purchases and awards. `HunterPlayer` stores the hunt's gold and diamonds.
#pragma once

#include "game/player/goods/Goods.h"

namespace game {

// Gold. `HunterPlayer` owns the only instance.
class HunterGold : public IGoodObject, public IPropertyObject {
  public:
    explicit HunterGold(int64_t& count) : ownCount(count) {}

    // In the database row. `HunterPlayer::UpdateHunterCurrency` changes it and stores the change.
    int64_t& ownCount;
    Event<int64_t, int64_t> OnOwnHunterGoldCountChanged; // raised before gold is spent: old, new count

    bool JudgeEnough(int64_t cost) const { return ownCount >= cost; }
    int64_t OwnCount() const override { return ownCount; }
    bool Spend(int64_t cost) override; // returns false without a message if there isn't enough
    // If there isn't enough, offers to buy the rest. `retry` runs after the player has bought it.
    bool Spend(int64_t cost, std::function<void()> retry);
    void Earn(int64_t money) override { GetObjDirect(money); }
    void GetObjDirect(int64_t count) override;        // plays a sound
    void GetObjDirect(int64_t count, bool playAudio); // silent, whatever `playAudio` says
    void SetData(int64_t addedCount);
    bool SpendTest(int64_t cost); // for developers: doesn't check whether there is enough
    void AddExtraGold() {}

  private:
    void StoreCount(int64_t count);
};

// An older balance of diamonds, which only the older shop spends. Granting doesn't change it: the diamonds go
// to the hunt's balance, which the player sees.
class Diamond : public IGoodObject, public IPropertyObject {
  public:
    explicit Diamond(int64_t& count) : ownCount(count) {}

    int64_t& ownCount;
    Event<int64_t, int64_t> OnOwnCountChanged;

    bool JudgeEnough(int64_t cost) const { return ownCount >= cost; }
    int64_t OwnCount() const override { return ownCount; }
    bool Spend(int64_t cost) override;
    bool Spend(int64_t cost, std::function<void()> retry);
    void Earn(int64_t money) override { GetObjDirect(money); }
    void Earn(int64_t money, bool playAudio) { GetObjDirect(money, playAudio); }
    void GetObjDirect(int64_t count) override { GetObjDirect(count, true); }
    void GetObjDirect(int64_t count, bool playAudio);
    void SetData(int64_t addedCount);

  private:
    bool SpendIfEnough(int64_t cost);
};

// A portrait.
class HeadFrame : public IGoodObject {
  public:
    explicit HeadFrame(int id);
    std::string GoodName() const override { return name; }
    std::string GoodIcon() const override { return icon; }
    void GetObjDirect(int64_t count) override;

  private:
    std::string name; // the ID of the portrait, in decimal
    std::string icon; // the name of its picture
};

// Points of an event, counted in `Player`.
class CurrencyIntegral : public IGoodObject {
  public:
    bool Spend(int64_t cost);
    void GetObjDirect(int64_t count) override;
};

// Pays for a general weapon, one of its parts or stamina. Takes the hunt's diamonds, or gold and tokens of
// the older play modes, but not the hunt's gold, which pays for hunting rifles
// (`HunterWeaponInfo::BuyWeapon`). Returns false if nothing was paid. If there isn't enough, offers to buy
// what is missing; `retry` runs after the player has bought it.
bool PayPrice(PurchaseType currency, int64_t price, std::function<void()> retry);

// Calls `retry` once the player has bought the missing money in the window that offers it. Forgets the
// callback of an earlier call, even if `retry` is null.
void RetryAfterReward(std::function<void()> retry);

} // namespace game
