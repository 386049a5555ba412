// Queries about the weapons in `WeaponSystem`, for lists and shops: properties, maxima, and what the player
// can afford. No weapon is shown until one is selected; until then, queries about the shown weapon return 0,
// false or null.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/data/config/GeneralTables.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"

namespace game::WeaponQueries {

// ---- The shown weapon with its parts; `max` receives the highest value that upgrades can reach ----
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
float GetKnifeTime(const WeaponSystem& system);

// ---- All weapons ----
float GetMaxDamage(const WeaponSystem& system);
float GetMaxRange(const WeaponSystem& system);
float GetMaxStability(const WeaponSystem& system);
float GetMaxZoom(const WeaponSystem& system);
float GetMaxPowerStorage(const WeaponSystem& system);
inline float GetMaxReloadTime() {
    return 6;
}
std::shared_ptr<Attribute> GetAttibute(WeaponType type);
std::string GetWeaponTypeName(int type); // a text key; empty for an unknown type
std::vector<WeaponInfo*> GetWeapon(const WeaponSystem& system, WeaponType type);
WeaponInfo* GetLatestWeapon(const WeaponSystem& system,
                            WeaponType type = WeaponType::None); // None = any
std::vector<WeaponInfo*> GetWeaponListByType(const WeaponSystem& system, WeaponType type);
// Despite its name, also returns weapons with `isSpecialWeapon`. `GetWeaponListByType` leaves them out.
std::vector<WeaponInfo*> GetWeaponListByTypeWithoutisSpecialWeapon(const WeaponSystem& system,
                                                                   WeaponType type);
WeaponInfo* GetStrongestWeaponOwned(const WeaponSystem& system);
WeaponInfo* GetOwnWeaponDamageMax(const WeaponSystem& system, WeaponType type);
// Finds the owned weapon with the highest sum of part levels, and that sum. Both are 0 if no weapon has
// parts.
void GetMaxPart(const WeaponSystem& system, int& weaponid, int& weaponPartLevel);
bool IsNeedLveleupWeapon130101(const WeaponSystem& system);

// ---- Weapons that have a discount ----
WeaponInfo* GetSpecialDiscountWeaponInfo(const WeaponSystem& system);
WeaponInfo* GetNormalDiscountWeaponInfo(const WeaponSystem& system, WeaponType type);
std::vector<WeaponInfo*> GetSpecialNormalDiscountWeaponInfo(const WeaponSystem& system); // without owned ones

// ---- What the player can afford ----
// The `NotEnough…` functions return how much money the player lacks; negative = how much would be left.
int64_t OwnedAmount(PurchaseType type);
bool JudgeBuyWeapon(const WeaponSystem& system, PurchaseType type);
int64_t NotEnoughNum(const WeaponSystem& system, PurchaseType type);
// Returns whether the player can pay for the next level of the shown part. If so, already reports the payment
// to analytics.
bool JudgeUpdateWeaponPart(const WeaponInfo& weapon, PurchaseType type);
int64_t NotEnoughPartNum(const WeaponSystem& system, PurchaseType type);
bool JudgeBuyUpdateRemoveTimer(const WeaponInfo& weapon); // whether diamonds suffice to finish a part at once
int64_t NotEnoughBuyUpdateRemoveTimerMoney(const WeaponSystem& system);

} // namespace game::WeaponQueries
