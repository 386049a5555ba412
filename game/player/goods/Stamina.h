// Stamina, which limits how often a player may play, and the goods that refill it. Each `energyType` of play
// mode has its own stamina. Hunts cost none.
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
    std::vector<Purchase> Purchases() const override { return prices_; }
    // Both functions take the hunt's diamonds or the gold of the older play modes. With an `energytype` other
    // than `gve`, a single point costs half of the price for a refill.
    bool BuyGood(PurchaseType currency, int64_t count) override;
    bool BuyGood(PurchaseType currency, int64_t count, energyType energytype);
    void GetObjDirect(int64_t count) override;
    void GetObjDirect(int64_t count, energyType energytype);

  private:
    int64_t PriceIn(PurchaseType currency) const;
    std::string goodsID_;
    std::vector<Purchase> prices_; // the price in each currency
};

class EnergyValue : public IGoodObject {
  public:
    explicit EnergyValue(energyType energytype); // loads what the player has

    const energyType energytype;
    int energyValue = 0;
    DateTime energyTime; // when it last fell below the maximum; year 1 if it never did
    int MaxNotVIPEnergy = 0;
    int recoveryTime = 0; // from the table, but unused: stamina doesn't recover by itself
    std::unique_ptr<EnergyGood> energyOne, energyFull;
    Event<int> OnEnergyChanged, OnEnergyChangedValue; // the new value; the difference

    void Init() { OnEnergyChanged.Raise(energyValue); } // starts no timer, because stamina doesn't recover
    int MaxEnergy() const;
    int RecoveryTime() const { return 0; }
    bool ChangeEnergy(float energyChange); // returns false and changes nothing if there isn't enough
    void ChangeMaxEnergy();                // removes what an expired membership had added
    void GetObjDirect(int64_t energyChange) override;
    int GetRemainSecondsToNext();
    void TimerAddEnergy(int addedEnergy);

    bool BuyOneEnergy(PurchaseType currency);
    // Buys all that is missing. Returns false if nothing is, or if the player can't pay.
    bool BuyFullEnergy(PurchaseType currency);
    void BuyFreeEnergy() { GetObjDirect(MaxEnergy() - energyValue); }
    bool PvpVipFree() const { return false; }
    void SavePvpVipFree() {}
    void RefreshTimerEnergy() {}

  private:
    void StoreEnergyTime(DateTime belowMaxSince);

    StoredBalance balance_;
};

} // namespace game
