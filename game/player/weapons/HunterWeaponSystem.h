// The hunt's rifles: which the player owns, at which level, with how many fragments, and the one in the hand.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"

namespace game {

struct HunterPlayerData;

class HunterWeaponSystem;
class WeaponInfo;
class WeaponSystem;

class HunterWeaponInfo : public engine::Object {
  public:
    HunterWeaponInfo(HunterWeaponSystem& system, std::shared_ptr<HunterWeaponData> row, WeaponInfo& weapon)
        : WeaponId(row->ID), weaponInfo(weapon), hunterWeaponData(std::move(row)), system_(system) {}

    const int WeaponId;
    WeaponInfo& weaponInfo;
    const std::shared_ptr<HunterWeaponData> hunterWeaponData;
    int Level = 0; // 0: not owned
    int Power = 0;
    bool IsNew = false; // not yet seen in the rifle list
    bool IsEquip = false, IsOwner = false;
    int DebrisCount = 0; // as the game started; the present count is in the system
    bool IsFind = false;
    std::shared_ptr<game::HunterWeaponUpgrade> HunterWeaponUpgrade; // the row of its level

    void BuyWeapon(); // with gold; look first whether there is enough
    std::string Label() const override { return "rifle " + std::to_string(WeaponId); }

  private:
    HunterWeaponSystem& system_;
};

class HunterWeaponSystem {
  public:
    static constexpr int kBaseRifle = 619901; // everyone owns it

    explicit HunterWeaponSystem(WeaponSystem& weapons);

    std::vector<std::unique_ptr<HunterWeaponInfo>> weaponList;             // in the order of the table
    std::vector<std::shared_ptr<HunterPlayerWeaponData>>& ownerWeaponList; // the rows of those that are owned
    HunterWeaponInfo* GetWeapon(int id) const;                             // none for an unknown one
    HunterWeaponInfo* currShowWeapon = nullptr;                            // chosen in the list
    HunterWeaponInfo* currentWeapon = nullptr;                             // in the hand
    bool IsHaveWeapon(int id) const;
    std::vector<int> GetOwnWeaponList() const;

    // ---- Fragments ----
    std::map<int, int> WeaponDebirsDic;                      // by rifle
    void UpdateHunterWeaponDebris(int id, int count);        // adds
    int GetWeaponUpdateCoust(int weaponId, int level) const; // fragments that the level needs

    // ---- Unlocking, level-up, purchase ----
    // None for a level that the table doesn't hold.
    static std::shared_ptr<HunterWeaponUpgrade> Upgrade(int weaponId, int level);
    void HunterUnlockWeapon(int id); // tells the windows in every case
    // The caller has looked that there is enough of both.
    void HunterWeaponLevelUp(int weaponId, int debrisCost, int goldCost);
    int64_t IsEnoughHunterGold() const; // what is left after buying the shown rifle; below 0: not enough
    void OnBuySuccess(HunterWeaponInfo& weapon);
    static bool WeaponIsNew(int weaponId);
    bool WeaponIsLevelUp(int weaponId) const; // enough fragments for the next level, whatever else is missing
    bool CanRise(int weaponId) const;         // and the gold for it

    // ---- The rifle in the hand ----
    void SelectWeapon(int weaponId);
    void EquipWeapon(); // the shown one
    void EquipWeapon(int weaponInfoId);

    engine::Event<HunterWeaponInfo*, HunterWeaponInfo*> onSelectWeapon; // the last one and the new one
    engine::Event<HunterWeaponInfo*> onEquipWeapon, onBuysuccess;
    // For who builds a rifle up in another way; nothing here raises them.
    engine::Event<HunterWeaponInfo*, bool> onUpdateWeaponPart;
    engine::Event<> refreshLevelUp;

  private:
    friend class HunterWeaponInfo;
    void AddRifle(const std::shared_ptr<HunterWeaponData>& row, WeaponInfo& general);
    void SetLevel(HunterWeaponInfo& weapon, int level);
    void TellMilestones() const;

    std::shared_ptr<HunterPlayerData> hunterPlayerData;
};

} // namespace game
