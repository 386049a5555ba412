// The hunt's rifles: which ones the player owns, their levels and pieces, and which one is equipped.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "game/core/Common.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"

namespace game {

struct HunterPlayerData;

class HunterWeaponSystem;
class WeaponInfo;
class WeaponSystem;

class HunterWeaponInfo : public Object {
  public:
    HunterWeaponInfo(HunterWeaponSystem& system, std::shared_ptr<HunterWeaponData> row, WeaponInfo& weapon)
        : WeaponId(row->ID), weaponInfo(weapon), hunterWeaponData(std::move(row)), system_(system) {}

    const int WeaponId;
    WeaponInfo& weaponInfo;
    const std::shared_ptr<HunterWeaponData> hunterWeaponData;
    int Level = 0; // 0 = not owned
    int Power = 0;
    bool IsNew = false; // not yet seen in the rifle list when the game started; now: `WeaponIsNew`
    bool IsEquip = false, IsOwner = false;
    int DebrisCount = 0; // number of pieces when the game started; `WeaponDebirsDic` has the current one
    bool IsFind = false;
    std::shared_ptr<game::HunterWeaponUpgrade> HunterWeaponUpgrade; // row of the current level

    void BuyWeapon(); // pays with gold; check first whether there is enough
    std::string Label() const override { return "rifle " + std::to_string(WeaponId); }

  private:
    HunterWeaponSystem& system_;
};

class HunterWeaponSystem {
  public:
    static constexpr int kBaseRifle = 619901; // everyone owns it

    explicit HunterWeaponSystem(WeaponSystem& weaponSystem);

    std::vector<std::unique_ptr<HunterWeaponInfo>> weaponList;             // in the order of the table
    std::vector<std::shared_ptr<HunterPlayerWeaponData>>& ownerWeaponList; // rows of the owned rifles
    HunterWeaponInfo* GetWeapon(int id) const;                             // null if unknown
    HunterWeaponInfo* currShowWeapon = nullptr;                            // chosen in the list
    HunterWeaponInfo* currentWeapon = nullptr;                             // equipped
    bool IsHaveWeapon(int id) const;
    std::vector<int> GetOwnWeaponList() const;

    // ---- Pieces, which unlock rifles and raise their levels ----
    std::map<int, int> WeaponDebirsDic; // number of pieces by rifle
    void UpdateHunterWeaponDebris(int id, int countChange);
    int GetWeaponUpdateCoust(int weaponId, int level) const; // pieces that the level needs

    // ---- Unlocking, level-up, purchase ----
    // Returns the row of a rifle's level, or null if the table has none.
    static std::shared_ptr<HunterWeaponUpgrade> UpgradeRow(int weaponId, int level);
    // Raises `Event_HunterWeaponUnlockRefreshUI` even if the rifle can't be unlocked.
    void HunterUnlockWeapon(int id);
    // Check first whether there are enough pieces and gold.
    void HunterWeaponLevelUp(int weaponId, int debrisCost, int goldCost);
    int64_t IsEnoughHunterGold() const; // gold left after buying the shown rifle; negative = not enough
    void OnBuySuccess(HunterWeaponInfo& weapon); // takes the price
    static bool WeaponIsNew(int weaponId);
    bool WeaponIsLevelUp(int weaponId) const; // whether there are enough pieces for the next level
    bool CanLevelUp(int weaponId) const;      // whether there are enough pieces and gold

    // ---- The equipped rifle ----
    void SelectWeapon(int weaponId);
    void EquipWeapon(); // equips the one that is chosen in the list
    void EquipWeapon(int weaponId);

    Event<HunterWeaponInfo*, HunterWeaponInfo*> onSelectWeapon; // the previous and the new one
    Event<HunterWeaponInfo*> onEquipWeapon, onBuysuccess;
    // Raised by nothing in this game. Kept for code that upgrades rifles in another way.
    Event<HunterWeaponInfo*, bool> onUpdateWeaponPart;
    Event<> refreshLevelUp;

  private:
    friend class HunterWeaponInfo;
    void AddRifle(const std::shared_ptr<HunterWeaponData>& row, WeaponInfo& generalWeapon);
    void SetLevel(HunterWeaponInfo& weapon, int level);
    void ReportRifleMilestones() const;

    std::shared_ptr<HunterPlayerData> hunterPlayerData; // has the player's gold and the equipped rifle
};

} // namespace game
