// One slot of a weapon at one level: what it adds, what the level costs, and the wait until it is fitted.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Ref.h"
#include "game/core/DateTime.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/goods/Goods.h"
#include "game/player/weapons/WeaponProperty.h"

namespace game {

class WeaponInfo;

class WeaponPartInfo : public engine::Object,
                       public IGoodObject,
                       public IWeaponProperty,
                       public std::enable_shared_from_this<WeaponPartInfo> {
  public:
    // `playerRows`: the player's parts of this weapon, for a level-up that is under way.
    WeaponPartInfo(WeaponInfo& weapon, std::shared_ptr<WeaponPartData> row,
                   const std::vector<std::shared_ptr<PlayerWeaponPartData>>& playerRows);

    WeaponInfo& weaponInfo;
    const std::shared_ptr<WeaponPartData> data;
    const WeaponPartName partID;
    int level;
    bool IsMaxLevel = false;
    int breakMaxLevel = 0;          // levels above the normal ones
    std::vector<Purchase> purchase; // the price of reaching this level

    std::shared_ptr<WeaponPartInfo> nextLevel(); // none at the top
    int GetMaxLevel() const;
    int64_t UpdateCost(PurchaseType type) const;
    float CheckTime() const; // minutes that this level takes; less for members

    // ---- The way to this level ----
    void Update(PurchaseType type); // pays and begins to wait; diamonds finish at once
    void BuyUpdateRemoveTimer();    // pays diamonds to finish it now
    double GetUpdatePrice() const;  // in diamonds
    bool AlreadyPayForPart() const { return levelTime != DateTime(); }
    bool CanCollectWeaponPart();
    void CollectWeaponPart();
    void GetObjDirect(int64_t count) override; // it is fitted
    DateTime levelTime;                        // when it is ready; the zero date: no level-up runs
    double remainLevelUpTime = 0;              // seconds

    WeaponProperties Properties() const override;

  private:
    void GetPartWithTimer();
    void OnUpdateWeaponPart(); // each frame while it is under way
    void Watch(bool on);
    double Remaining() const;
    std::shared_ptr<WeaponPartInfo> next_;
    bool breakable_ = false;
};

} // namespace game
