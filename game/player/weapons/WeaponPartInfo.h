// One slot of a weapon at one level: what it adds, what the level costs, and the wait until it is fitted.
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

class IlevelUpObject { // raised level by level, for money
  public:
    virtual ~IlevelUpObject() = default;
    std::vector<Purchase> purchase; // the price of reaching this level
    int level = 0;
    virtual int maxLevel() const = 0;
    virtual void Update(PurchaseType type) = 0;
};

class WeaponPartInfo : public engine::Object,
                       public IlevelUpObject,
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
    bool IsMaxLevel = false;
    int breakMaxLevel = 0;                      // levels above the normal ones
    std::shared_ptr<engine::ObjectTree> prefab; // its model; rifles of the hunt have none

    std::shared_ptr<WeaponPartInfo> nextLevel(); // none at the top
    int GetMaxLevel() const;
    int64_t UpdateCost(PurchaseType type) const;
    float CheckTime() const; // minutes that this level takes; less for members

    // ---- The way to this level ----
    void Update(PurchaseType type) override; // pays and begins to wait; diamonds finish at once
    void BuyUpdateRemoveTimer();             // pays diamonds to finish it now
    double GetUpdatePrice() const;           // in diamonds
    bool AlreadyPayForPart() const { return levelTime != DateTime(); }
    bool CanCollectWeaponPart();
    void CollectWeaponPart();
    void GetObjDirect(int64_t count) override; // it is fitted
    DateTime levelTime;                        // when it is ready; the zero date: no level-up runs
    double remainLevelUpTime = 0;              // seconds

    void OnVipChanged(); // a member's waits end sooner: the player's row says when

    std::string GoodName() const override { return std::to_string(data->partID); } // the slot's number
    WeaponProperties Properties() const override;
    int maxLevel() const override { return data->maxLevel; } // by its row; `GetMaxLevel` counts

  private:
    void GetPartWithTimer();
    void OnUpdateWeaponPart(); // each frame while it is under way
    void Watch(bool on);
    double Remaining() const;
    std::shared_ptr<WeaponPartInfo> next_;
    bool breakable_ = false;
};

} // namespace game
