// Points of seasons and events, and a balance of gold for each of the player's roles.
#pragma once

#include "game/player/goods/Balances.h"
#include "game/player/goods/Goods.h"

namespace game {

// Points that are collected and spent while an event runs.
class EventPoints : public IGoodObject {
  public:
    Event<int64_t, int64_t> OnOwnCountChanged; // raised before points are spent: old, new count

    int64_t count() const { return balance_.Count(); }
    int64_t costCount() const { return spentTotal_.Count(); } // spent in total
    bool JudgeEnough(int64_t cost) const { return count() >= cost; }
    bool Spend(int64_t cost); // returns false and changes nothing if there aren't enough
    void GetObjDirect(int64_t count) override { Add(count); }
    void Add(int64_t countChange) { balance_.SetCount(balance_.Count() + countChange); }
    void AddCost(int64_t count) { spentTotal_.SetCount(spentTotal_.Count() + count); }

  protected:
    EventPoints(const char* balanceName, const char* spentTotalName)
        : balance_(balanceName), spentTotal_(spentTotalName) {}

  private:
    StoredBalance balance_, spentTotal_;
};

class Pumpkin : public EventPoints {
  public:
    Pumpkin() : EventPoints("pumpkin", "pumpkinCost") {}
};
class ThanksGivingIntegral : public EventPoints {
  public:
    ThanksGivingIntegral() : EventPoints("ThanksgivingDayIntegral", "ThanksgivingDayCost") {}
};

// The season pass's points.
class CheckPassScore : public IGoodObject {
  public:
    Event<int64_t, int64_t> OnOwnCountChanged;
    int64_t count() const;
    void GetObjDirect(int64_t count) override;
};

class RoleGold : public IGoodObject, public IPropertyObject {
  public:
    explicit RoleGold(int roleID) : roleID(roleID) {}

    int roleID;
    Event<int64_t, int64_t> OnOwnCountChanged; // raised after a change: new, old count
    bool JudgeEnough(int64_t cost) const { return OwnCount() >= cost; }
    int64_t OwnCount() const override;
    bool Spend(int64_t cost) override;
    void Earn(int64_t count) override { SetData(count); }
    void GetObjDirect(int64_t count) override { SetData(count); }
    void SetData(int64_t countChange);
};

// An award that can be multiplied and added to others. Nothing in the game uses it.
struct Reward {
    int gold = 0, diamond = 0;
    std::vector<int> weapon;
    int power = 0;

    void GetAwards() const {}
    friend Reward operator*(int multiplier, const Reward& reward) { // the result has no weapons
        return {multiplier * reward.gold, multiplier * reward.diamond, {}, multiplier * reward.power};
    }
    friend Reward operator+(Reward a, const Reward& b) { // the result has no power
        a.weapon.insert(a.weapon.end(), b.weapon.begin(), b.weapon.end());
        return {a.gold + b.gold, a.diamond + b.diamond, std::move(a.weapon), 0};
    }
    friend Reward operator-(const Reward& a, const Reward& b) { // the result has only money
        return {a.gold - b.gold, a.diamond - b.diamond, {}, 0};
    }
};

} // namespace game
