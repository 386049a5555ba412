// All weapons of the general model, joined with what the player owns of them.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "game/player/weapons/WeaponInfo.h"

namespace game {

class WeaponSystem : public engine::Object {
  public:
    WeaponSystem();
    ~WeaponSystem() override;

    std::vector<std::unique_ptr<WeaponInfo>> weaponList;      // in the order of the table
    std::vector<WeaponInfo*> specialWeaponList, randomWeapon; // of the last: not owned as the game started
    WeaponInfo* GetWeapon(int id) const;                      // none for an unknown one

    // Both stay empty until a weapon of this kind is chosen; the hunt's rifles have a system of their own.
    WeaponInfo *currShowWeapon = nullptr, *currentWeapon = nullptr, *currentEquipKnife = nullptr;
    WeaponPartName recommondWeaponPartName = WeaponPartName::None; // whose next level is advised
    void SelectWeapon(WeaponInfo* weapon);
    void SelectWeaponPart(WeaponPartName partName);
    void EquipWeapon(WeaponInfo* weapon);
    void EquipWeapon(); // the one that is shown
    void TemporaryEquipWeapon(WeaponInfo* weapon);
    void RestoreEquipWeapon() { SelectWeapon(currentWeapon); }
    void ResetWeapon();
    WeaponInfo* GetOwnWeaponDamageMax() const; // the strongest that the player owns

    engine::Event<WeaponInfo*, WeaponInfo*> onSelectWeapon; // the last one and the new one
    engine::Event<WeaponPartInfo*, WeaponPartInfo*> onSelectWeaponPart;
    engine::Event<WeaponInfo*> onEquipWeapon, onBuysuccess;
    engine::Event<WeaponInfo*, WeaponPartInfo*, bool> onUpdateWeaponPart;

    // ---- Levels above the normal ones are computed ----
    std::shared_ptr<WeaponPartData> GetMaxWeaponPartData(int weaponID, int partID) const;
    std::shared_ptr<WeaponPartData> GetNewWeaponPartData(int weaponID, int partID, int level,
                                                         const WeaponInfo& info) const;
    int GetBreakLevelValue(float damage, float breaklevel) const;
    int GetBreakLevelCostValue(float breaklevel, const WeaponInfo& info) const;
    int GetBreakLevelCostTimeValue(float breaklevel) const;

    void UpdateWeaponPartCallBack(WeaponInfo& weapon, std::shared_ptr<WeaponPartInfo> part, bool isTimeEnd);
    // Windows show the part that is still in use.
    void UpdateWeaponSystemInfo(const WeaponInfo& weapon, const WeaponPartInfo& part, double remaining);
    void TellPartUpdated(WeaponInfo& weapon, WeaponPartName part, int level);
    void ReduceWeaponPartTime(); // for a new member: what runs is ready sooner

  private:
    void CheckVIP(); // at the end of the start
    struct Formula {
        float a = 0, b = 0, c = 0, d = 0;
        float Cubic(float level) const {
            return d + (c * level + (a * level * level * level + b * level * level));
        }
    };
    Formula damage_, cost_, time_;
    float costPerChapter_ = 0;
};

} // namespace game
