// How often a player may still play, counted apart for each kind of play, and what fills it up. A hunt costs
// none.
#pragma once

#include "engine/base/Event.h"
#include "game/player/goods/Balances.h"
#include "game/player/goods/GameGoods.h"

namespace game {

struct GoodsData;
REFLECT_ENUM(energyType, pve, pvp, gve)

class EnergyGood : public IGameGood {
  public:
    explicit EnergyGood(const GoodsData& row);

    std::string GoodsID() const override { return goodsID_; }
    std::vector<Purchase> Purchases() const override { return purchases_; }
    // For the hunter's diamonds or the older gold. One point of `pve` and `pvp` costs half.
    bool BuyGood(PurchaseType type, int64_t count) override;
    bool BuyGood(PurchaseType type, int64_t count, energyType energytype);
    void GetObjDirect(int64_t count) override;
    void GetObjDirect(int64_t count, energyType energytype);

  private:
    int64_t PriceIn(PurchaseType type) const;
    std::string goodsID_;
    std::vector<Purchase> purchases_;
};

class EnergyValue : public IGoodObject {
  public:
    explicit EnergyValue(energyType energytype); // what the player has

    const energyType energytype;
    int energyValue = 0;
    DateTime energyTime; // when it left the maximum; the zero date while it is full
    int MaxNotVIPEnergy = 0;
    int recoveryTime = 0; // as configured; stamina doesn't recover by itself
    std::unique_ptr<EnergyGood> energyOne, energyFull;
    engine::Event<int> OnEnergyChanged, OnEnergyChangedValue; // the new value; by how much

    void Init() { OnEnergyChanged.Raise(energyValue); } // no frame counts, as nothing recovers
    int MaxEnergy() const;
    int RecoveryTime() const { return 0; }
    bool ChangeEnergy(float count); // false: there isn't enough, and nothing has changed
    void ChangeMaxEnergy();         // takes what a membership that ended had added
    void GetObjDirect(int64_t count) override;
    int GetRemainSecondsToNext();
    void TimerAddEnergy(int value);

    bool BuyOneEnergy(PurchaseType type);
    bool BuyFullEnergy(PurchaseType type); // all that is missing; false when nothing is
    void BuyFreeEnergy() { GetObjDirect(MaxEnergy() - energyValue); }
    bool PvpVipFree() const { return false; }
    void SavePvpVipFree() {}
    void RefreshTimerEnergy() {}

  private:
    void SetTime(DateTime time);

    StoredBalance stored_;
};

} // namespace game
