// All general weapons (`WeaponInfo`), and which of them the player owns. The hunt's rifles have their own
// system, `HunterWeaponSystem`.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "game/player/weapons/WeaponInfo.h"

namespace game {

class WeaponSystem : public Object {
  public:
    WeaponSystem();
    ~WeaponSystem() override;

    std::vector<std::unique_ptr<WeaponInfo>> weaponList; // in the order of the table
    // `randomWeapon`: the weapons that the player didn't own when the game started.
    std::vector<WeaponInfo*> specialWeaponList, randomWeapon;
    WeaponInfo* GetWeapon(int id) const; // null if unknown

    // The weapon that a window shows, the equipped one, and the equipped knife. Null in the hunt, which
    // uses `HunterWeaponSystem` instead.
    WeaponInfo *currShowWeapon = nullptr, *currentWeapon = nullptr, *currentEquipKnife = nullptr;
    WeaponPartName recommondWeaponPartName = WeaponPartName::None; // the part that should be upgraded next
    void SelectWeapon(WeaponInfo* weapon);
    void SelectWeaponPart(WeaponPartName partName);
    void EquipWeapon(WeaponInfo* weapon);
    void EquipWeapon(); // equips the shown one
    void TemporaryEquipWeapon(WeaponInfo* weapon);
    void RestoreEquipWeapon() { SelectWeapon(currentWeapon); }
    void ResetWeapon();
    WeaponInfo* GetOwnWeaponDamageMax() const; // the strongest that the player owns

    Event<WeaponInfo*, WeaponInfo*> onSelectWeapon; // the previous and the new one
    Event<WeaponPartInfo*, WeaponPartInfo*> onSelectWeaponPart;
    Event<WeaponInfo*> onEquipWeapon, onBuysuccess;
    Event<WeaponInfo*, WeaponPartInfo*, bool> onUpdateWeaponPart;

    // ---- Levels above the normal six, which are computed ----
    std::shared_ptr<WeaponPartData> GetMaxWeaponPartData(int weaponID, int partID) const;
    std::shared_ptr<WeaponPartData> GetNewWeaponPartData(int weaponID, int partID, int level,
                                                         const WeaponInfo& weapon) const;
    int GetBreakLevelValue(float damage, float breakLevel) const;
    int GetBreakLevelCostValue(float breakLevel, const WeaponInfo& weapon) const;
    int GetBreakLevelCostTimeValue(float breakLevel) const;

    // Attaches `part` and raises `onUpdateWeaponPart`. `isUpgradeRunning`: true when an upgrade begins,
    // false when it is complete.
    void UpdateWeaponPartCallBack(WeaponInfo& weapon, std::shared_ptr<WeaponPartInfo> part,
                                  bool isUpgradeRunning);
    // Stores an upgrade's remaining seconds in the attached part, where nothing in the game reads them.
    void UpdateWeaponSystemInfo(const WeaponInfo& weapon, const WeaponPartInfo& part,
                                double remainingSeconds);
    void RaisePartUpdated(WeaponInfo& weapon, WeaponPartName partName, int level);
    void ReduceWeaponPartTime(); // shortens the running upgrades of a new member

  private:
    void CheckVIP(); // at the end of the start-up, reads by how much members' upgrades are shorter
    struct Formula {
        float a = 0, b = 0, c = 0, d = 0;
        float Cubic(float level) const {
            return d + (c * level + (a * level * level * level + b * level * level));
        }
    };
    Formula highLevelDamageFormula_, highLevelCostFormula_, highLevelTimeFormula_;
    float costGrowthPerChapter_ = 0;
};

} // namespace game
