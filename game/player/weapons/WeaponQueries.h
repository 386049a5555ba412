// What lists and shops ask of the general weapons: sums, maxima, what the next level changes, what can be
// paid. No weapon is shown until somebody selects one; every answer is then 0 or none. Spare: nothing in the
// game calls it.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/data/config/GeneralTables.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"

namespace game::WeaponQueries {

// ---- The shown weapon with its parts; `max`: what it can be brought to ----
float GetWeaponPropertyBaseValue(const WeaponSystem& system, WeaponPropertyType type);
float GetWeaponPropertyValue(const WeaponSystem& system, WeaponPropertyType type, float* max = nullptr);
float GetDamage(const WeaponSystem& system, float* max = nullptr);
float GetUiRange(const WeaponSystem& system, float* max = nullptr);
float GetStability(const WeaponSystem& system, float* max = nullptr);
float GetReloadTime(const WeaponSystem& system, float* max = nullptr);
float GetFullBowTime(const WeaponSystem& system, float* max = nullptr);
float GetUiZoom(const WeaponSystem& system, float* max = nullptr);
int GetMaxArrow(const WeaponSystem& system, float* max = nullptr);
float GetShotInterval(const WeaponSystem& system, float* max = nullptr);
float GetUiAmplifierStability(const WeaponSystem& system, float* max = nullptr);
std::string ConvertInt(int64_t number); // -1,234

// ---- All weapons ----
float GetMaxOfAll(const WeaponSystem& system, WeaponPropertyType type); // reloading: always 6
std::shared_ptr<Attribute> GetAttibute(WeaponType type);
std::string GetWeaponTypeName(int type); // a text's key; none for an unknown one
std::vector<WeaponInfo*> GetWeapon(const WeaponSystem& system, WeaponType type);
WeaponInfo* GetLatestWeapon(const WeaponSystem& system, WeaponType type = WeaponType::None); // None: of all
std::vector<WeaponInfo*> GetWeaponListByType(const WeaponSystem& system, WeaponType type,
                                             bool special = false);
WeaponInfo* GetStrongestWeaponOwned(const WeaponSystem& system);

// ---- What the next level changes ----
using Changes = std::map<WeaponPropertyType, float>;
Changes GetNextLevelPartChangedValue(const WeaponInfo& weapon, WeaponPartName part); // none at the top

// ---- What the player can pay ----
int64_t Owned(PurchaseType type);
bool JudgeBuyWeapon(const WeaponSystem& system, PurchaseType type);
int64_t NotEnoughNum(const WeaponSystem& system, PurchaseType type); // below 0: so much would be left
bool JudgeUpdateWeaponPart(const WeaponInfo& weapon, PurchaseType type);
int64_t NotEnoughPartNum(const WeaponSystem& system, PurchaseType type);

} // namespace game::WeaponQueries
