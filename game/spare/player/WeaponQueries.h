// What lists and shops ask of the general weapons: sums, maxima, picks, what can be paid. No weapon is shown
// until somebody selects one; every answer is then 0 or none.
#pragma once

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
std::string GetWeaponTypeName(int type); // a text's key; none for an unknown one
std::vector<WeaponInfo*> GetWeapon(const WeaponSystem& system, WeaponType type);
WeaponInfo* GetLatestWeapon(const WeaponSystem& system, WeaponType type = WeaponType::None); // None: of all
std::vector<WeaponInfo*> GetWeaponListByType(const WeaponSystem& system, WeaponType type);
std::vector<WeaponInfo*> GetWeaponListByTypeWithoutisSpecialWeapon(const WeaponSystem& system,
                                                                   WeaponType type); // these, too
WeaponInfo* GetStrongestWeaponOwned(const WeaponSystem& system);
WeaponInfo* GetOwnWeaponDamageMax(const WeaponSystem& system, WeaponType type);
// The owned one whose parts have the most levels together, and how many; 0 and 0 when none has parts.
void GetMaxPart(const WeaponSystem& system, int& weaponid, int& weaponPartLevel);
bool IsNeedLveleupWeapon130101(const WeaponSystem& system);

// ---- Discounts that were drawn ----
WeaponInfo* GetSpecialDiscountWeaponInfo(const WeaponSystem& system);
WeaponInfo* GetNormalDiscountWeaponInfo(const WeaponSystem& system, WeaponType type);
std::vector<WeaponInfo*> GetSpecialNormalDiscountWeaponInfo(const WeaponSystem& system); // still to be had

// ---- What the player can pay ----
int64_t Owned(PurchaseType type);
bool JudgeBuyWeapon(const WeaponSystem& system, PurchaseType type);
int64_t NotEnoughNum(const WeaponSystem& system, PurchaseType type);     // below 0: so much would be left
bool JudgeUpdateWeaponPart(const WeaponInfo& weapon, PurchaseType type); // and reports that it will be paid
int64_t NotEnoughPartNum(const WeaponSystem& system, PurchaseType type);
bool JudgeBuyUpdateRemoveTimer(const WeaponInfo& weapon); // diamonds, to finish a part at once
int64_t NotEnoughBuyUpdateRemoveTimerMoney(const WeaponSystem& system);

} // namespace game::WeaponQueries
