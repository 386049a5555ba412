// One part of a weapon at one level: what it adds to the weapon, what the level costs, and how long the
// upgrade takes.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Ref.h"
#include "game/core/DateTime.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/goods/Goods.h"
#include "game/player/weapons/WeaponProperty.h"

namespace engine {
class ObjectTree;
}

namespace game {

class WeaponInfo;

class IlevelUpObject { // something that is upgraded level by level, for money
  public:
    virtual ~IlevelUpObject() = default;
    std::vector<Purchase> purchase; // the price of reaching this level
    int level = 0;
    virtual int maxLevel() const = 0;
    virtual void Update(PurchaseType currency) = 0;
};

class WeaponPartInfo : public Object,
                       public IlevelUpObject,
                       public IGoodObject,
                       public IWeaponProperty,
                       public std::enable_shared_from_this<WeaponPartInfo> {
  public:
    // `playerRows`: the player's parts of this weapon, which tell whether an upgrade is in progress.
    WeaponPartInfo(WeaponInfo& weapon, std::shared_ptr<WeaponPartData> row,
                   const std::vector<std::shared_ptr<PlayerWeaponPartData>>& playerRows);

    WeaponInfo& weaponInfo;
    const std::shared_ptr<WeaponPartData> data;
    const WeaponPartName partID;
    bool IsMaxLevel = false;
    int breakMaxLevel = 0;              // number of levels above the normal six
    std::shared_ptr<ObjectTree> prefab; // its model; null for hunting rifles

    std::shared_ptr<WeaponPartInfo> nextLevel(); // null at the highest level
    int GetMaxLevel() const;
    int64_t UpdateCost(PurchaseType currency) const;
    float CheckTime() const; // minutes that the upgrade takes; less for members

    // ---- Upgrading to this level ----
    void Update(PurchaseType currency) override; // pays and starts the upgrade; diamonds complete it at once
    void BuyUpdateRemoveTimer();                 // pays diamonds to skip the rest of the wait
    double GetUpdatePrice() const;               // in diamonds
    bool AlreadyPayForPart() const { return levelTime != DateTime(); }
    bool CanCollectWeaponPart();
    void CollectWeaponPart();
    void GetObjDirect(int64_t count) override; // attaches the part to the weapon
    DateTime levelTime;                        // end of the upgrade; year 1 if none is in progress
    double remainLevelUpTime = 0;              // seconds

    void OnVipChanged(); // for members, reads the new end of the upgrade from the player's row

    std::string GoodName() const override { return std::to_string(data->partID); } // the slot's number
    WeaponProperties Properties() const override;
    int maxLevel() const override { return data->maxLevel; } // as configured; the game uses `GetMaxLevel`

  private:
    void GetPartWithTimer();   // starts the upgrade, which then takes `CheckTime` minutes
    void OnUpdateWeaponPart(); // called each frame while the upgrade is in progress
    void WatchUpgrade(bool isWatching);
    double RemainingSeconds() const;
    std::shared_ptr<WeaponPartInfo> nextLevelPart_; // the same part, one level higher
    bool hasBreakLevels_ = false;                   // can be upgraded above level 6
};

} // namespace game
