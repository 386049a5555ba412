#include "game/spare/player/WeaponQueries.h"

#include <algorithm>

#include "engine/base/Math.h"
#include "game/core/FormatText.h"
#include "game/data/LocalFileMgr.h"
#include "game/data/Rows.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/PlayerOtherModes.h"

namespace game::WeaponQueries {

namespace {

bool IsGameCurrency(PurchaseType type) {
    return type == PurchaseType::Gold || type == PurchaseType::Diamond || type == PurchaseType::PVPGold;
}

// Returns null if there is no price in this currency.
const Purchase* FindPrice(const std::vector<Purchase>& prices, PurchaseType type) {
    auto found = std::ranges::find(prices, type, &Purchase::type);
    return found == prices.end() ? nullptr : &*found;
}

int64_t DiscountedPrice(const WeaponInfo& weapon, PurchaseType type) {
    const Purchase* price = FindPrice(weapon.purchases, type);
    return price ? Reduced(price->price, weapon.isDicount ? 1 - weapon.dicount : 1) : 0;
}

std::shared_ptr<WeaponPartInfo> NextLevelOfShownPart(const WeaponInfo& weapon) {
    return weapon.currentShowWeaponPart ? weapon.currentShowWeaponPart->nextLevel() : nullptr;
}

const Purchase* ShownPartUpgradePrice(const WeaponInfo& weapon, PurchaseType type) {
    auto nextPart = NextLevelOfShownPart(weapon);
    return nextPart ? FindPrice(nextPart->purchase, type) : nullptr;
}

int64_t SkipWaitPrice(const WeaponInfo& weapon) {
    auto nextPart = NextLevelOfShownPart(weapon);
    return nextPart ? RoundHalfEven(nextPart->GetUpdatePrice()) : 0;
}

float MaxPropertyValue(const WeaponSystem& system, WeaponPropertyType type) {
    float max = 0;
    for (const auto& weapon : system.weaponList)
        max = std::max(max, WeaponPropertyExtension::GetWeaponPropertyMaxValue(*weapon, type));
    return max;
}

WeaponInfo* WeaponWithSavedID(const WeaponSystem& system, const std::string& key) {
    return LocalFileMgr::ContainKey(key) ? system.GetWeapon(LocalFileMgr::GetInt(key)) : nullptr;
}

} // namespace

// ---- The shown weapon ----

float GetWeaponPropertyBaseValue(const WeaponSystem& system, WeaponPropertyType type) {
    const WeaponInfo* weapon = system.currShowWeapon;
    return weapon ? WeaponPropertyExtension::GetWeaponPropertyBaseValue(*weapon, type) : 0;
}

float GetWeaponPropertyValue(const WeaponSystem& system, WeaponPropertyType type, float* max) {
    const WeaponInfo* weapon = system.currShowWeapon;
    if (max) *max = weapon ? WeaponPropertyExtension::GetWeaponPropertyMaxValue(*weapon, type) : 0;
    return weapon ? weapon->GetWeaponProperty(type) : 0;
}

float GetDamage(const WeaponSystem& system, float* max) {
    return GetWeaponPropertyValue(system, WeaponPropertyType::Damage, max);
}
float GetUiRange(const WeaponSystem& system, float* max) {
    return GetWeaponPropertyValue(system, WeaponPropertyType::Range, max);
}
float GetStability(const WeaponSystem& system, float* max) {
    return GetWeaponPropertyValue(system, WeaponPropertyType::Stability, max);
}
float GetReloadTime(const WeaponSystem& system, float* max) {
    return GetWeaponPropertyValue(system, WeaponPropertyType::ReloadTime, max);
}
float GetFullBowTime(const WeaponSystem& system, float* max) {
    return GetWeaponPropertyValue(system, WeaponPropertyType::FullBowTime, max);
}
float GetUiZoom(const WeaponSystem& system, float* max) {
    return GetWeaponPropertyValue(system, WeaponPropertyType::Zoom, max);
}
int GetMaxArrow(const WeaponSystem& system, float* max) {
    return static_cast<int>(GetWeaponPropertyValue(system, WeaponPropertyType::MaxArrow, max));
}
float GetShotInterval(const WeaponSystem& system, float* max) {
    return GetWeaponPropertyValue(system, WeaponPropertyType::ShotInterval, max);
}
float GetUiAmplifierStability(const WeaponSystem& system, float* max) {
    const WeaponInfo* weapon = system.currShowWeapon;
    if (max) *max = weapon ? weapon->weaponData->max_amplifierStability : 0;
    return weapon ? weapon->GetUiAmplifierStability() : 0;
}

float GetKnifeTime(const WeaponSystem& system) {
    return system.currentEquipKnife ? system.currentEquipKnife->weaponData->reactionTime : 0;
}

// ---- All weapons ----

float GetMaxDamage(const WeaponSystem& system) {
    return MaxPropertyValue(system, WeaponPropertyType::Damage);
}
float GetMaxRange(const WeaponSystem& system) {
    return MaxPropertyValue(system, WeaponPropertyType::Range);
}
float GetMaxStability(const WeaponSystem& system) {
    return MaxPropertyValue(system, WeaponPropertyType::Stability);
}
float GetMaxZoom(const WeaponSystem& system) {
    return MaxPropertyValue(system, WeaponPropertyType::Zoom);
}
float GetMaxPowerStorage(const WeaponSystem& system) {
    return MaxPropertyValue(system, WeaponPropertyType::MaxArrow);
}

std::shared_ptr<Attribute> GetAttibute(WeaponType type) {
    return Table<Attribute>().Where(
        [type](const Attribute& row) { return row.weaponType == static_cast<int>(type); });
}

std::string GetWeaponTypeName(int type) {
    constexpr const char* kNames[] = {"", "Equip001", "Equip002", "Equip003", "Equip065"};
    return type >= 1 && type <= 4 ? kNames[type] : "";
}

std::vector<WeaponInfo*> GetWeapon(const WeaponSystem& system, WeaponType type) {
    std::vector<WeaponInfo*> weapons;
    for (const auto& weapon : system.weaponList)
        if (weapon->type == type) weapons.push_back(weapon.get());
    return weapons;
}

WeaponInfo* GetLatestWeapon(const WeaponSystem& system, WeaponType type) {
    WeaponInfo* latestWeapon = nullptr;
    for (const auto& weapon : system.weaponList)
        if ((type == WeaponType::None || weapon->type == type) &&
            (!latestWeapon || weapon->weaponData->unlock_chapter > latestWeapon->weaponData->unlock_chapter))
            latestWeapon = weapon.get();
    return latestWeapon;
}

std::vector<WeaponInfo*> GetWeaponListByTypeWithoutisSpecialWeapon(const WeaponSystem& system,
                                                                   WeaponType type) {
    constexpr int kUnlistedWeaponId = 130201, kFirstUnlistedChapter = 7;
    std::vector<WeaponInfo*> weapons = GetWeapon(system, type);
    std::erase_if(weapons, [](const WeaponInfo* weapon) {
        return weapon->weaponID == kUnlistedWeaponId ||
               weapon->weaponData->unlock_chapter >= kFirstUnlistedChapter;
    });
    return weapons;
}

std::vector<WeaponInfo*> GetWeaponListByType(const WeaponSystem& system, WeaponType type) {
    std::vector<WeaponInfo*> weapons = GetWeaponListByTypeWithoutisSpecialWeapon(system, type);
    std::erase_if(weapons, [](const WeaponInfo* weapon) { return weapon->weaponData->isSpecialWeapon; });
    return weapons;
}

WeaponInfo* GetStrongestWeaponOwned(const WeaponSystem& system) {
    WeaponInfo* strongestWeapon = nullptr;
    for (const auto& weapon : system.weaponList)
        if (weapon->owenState == OwnState::Owend &&
            (!strongestWeapon || weapon->GetDamage() > strongestWeapon->GetDamage()))
            strongestWeapon = weapon.get();
    return strongestWeapon;
}

WeaponInfo* GetOwnWeaponDamageMax(const WeaponSystem& system, WeaponType type) {
    WeaponInfo* strongestWeapon = nullptr;
    for (WeaponInfo* weapon : GetWeapon(system, type)) {
        if (weapon->owenState != OwnState::Owend) continue;
        const float damageLead = strongestWeapon ? weapon->GetDamage() - strongestWeapon->GetDamage() : 1;
        if (damageLead > 0 || (damageLead == 0 && type == WeaponType::CompositeArch))
            strongestWeapon = weapon;
    }
    return strongestWeapon;
}

void GetMaxPart(const WeaponSystem& system, int& weaponid, int& weaponPartLevel) {
    weaponid = weaponPartLevel = 0;
    for (const auto& weapon : system.weaponList)
        if (weapon->owenState == OwnState::Owend && weapon->GetWeaponLevel() > weaponPartLevel) {
            weaponid = weapon->weaponID;
            weaponPartLevel = weapon->GetWeaponLevel();
        }
}

bool IsNeedLveleupWeapon130101(const WeaponSystem& system) {
    const WeaponInfo* firstWeapon = system.GetWeapon(130101);
    return firstWeapon && std::ranges::any_of(firstWeapon->partInfo, [](const auto& each) {
               return each.first != WeaponPartName::Muffler && each.second->level <= 5;
           });
}

// ---- Discounts ----

WeaponInfo* GetSpecialDiscountWeaponInfo(const WeaponSystem& system) {
    return WeaponWithSavedID(system, "SpecialDiscountWeaponInfoID");
}
WeaponInfo* GetNormalDiscountWeaponInfo(const WeaponSystem& system, WeaponType type) {
    return WeaponWithSavedID(system, "NormalDiscountWeaponInfoID" + ToText(type));
}

std::vector<WeaponInfo*> GetSpecialNormalDiscountWeaponInfo(const WeaponSystem& system) {
    std::vector<WeaponInfo*> weapons = {GetSpecialDiscountWeaponInfo(system)};
    for (WeaponType type : {WeaponType::CompositeArch, WeaponType::Hidden, WeaponType::HandArch})
        weapons.push_back(GetNormalDiscountWeaponInfo(system, type));
    std::erase_if(weapons,
                  [](const WeaponInfo* weapon) { return !weapon || weapon->owenState == OwnState::Owend; });
    return weapons;
}

// ---- Prices ----

int64_t OwnedAmount(PurchaseType type) {
    switch (type) {
    case PurchaseType::Gold: return PlayerOtherModes::Instance().gold.OwnCount();
    case PurchaseType::PVPGold: return PlayerOtherModes::Instance().pvpGold.OwnCount();
    case PurchaseType::Diamond: return HunterPlayer::hunterPlayer->HunterDiamond;
    case PurchaseType::ThankIntegral: return PlayerOtherModes::Instance().ThanksgivingDayIntegral.count();
    default: return 0;
    }
}

bool JudgeBuyWeapon(const WeaponSystem& system, PurchaseType type) {
    const WeaponInfo* weapon = system.currShowWeapon;
    if (!weapon) return false;
    if (type == PurchaseType::ThankIntegral) return OwnedAmount(type) >= weapon->weaponData->score;
    return IsGameCurrency(type) && weapon->ContainPurchase(type) &&
           OwnedAmount(type) >= DiscountedPrice(*weapon, type);
}

int64_t NotEnoughNum(const WeaponSystem& system, PurchaseType type) {
    return system.currShowWeapon && IsGameCurrency(type)
               ? DiscountedPrice(*system.currShowWeapon, type) - OwnedAmount(type)
               : 0;
}

bool JudgeUpdateWeaponPart(const WeaponInfo& weapon, PurchaseType type) {
    const Purchase* price = IsGameCurrency(type) ? ShownPartUpgradePrice(weapon, type) : nullptr;
    if (!price || OwnedAmount(type) < price->price) return false;
    if (type != PurchaseType::PVPGold)
        AnalyticsSDKManager::AnalyticsEvent("currency_change", E_AnalyticsType::QarnData,
                                            {{"change_count", "-" + std::to_string(price->price)},
                                             {"change_type", type == PurchaseType::Gold ? "cash" : "gold"},
                                             {"change_reason", "weapon_buyweaponpart"}});
    return true;
}

int64_t NotEnoughPartNum(const WeaponSystem& system, PurchaseType type) {
    const Purchase* price = system.currShowWeapon && IsGameCurrency(type)
                                ? ShownPartUpgradePrice(*system.currShowWeapon, type)
                                : nullptr;
    return price ? price->price - OwnedAmount(type) : 0;
}

bool JudgeBuyUpdateRemoveTimer(const WeaponInfo& weapon) {
    return OwnedAmount(PurchaseType::Diamond) >= SkipWaitPrice(weapon);
}

int64_t NotEnoughBuyUpdateRemoveTimerMoney(const WeaponSystem& system) {
    return system.currShowWeapon ? SkipWaitPrice(*system.currShowWeapon) - OwnedAmount(PurchaseType::Diamond)
                                 : 0;
}

} // namespace game::WeaponQueries

// ---- The same, through `CultivateSystem` ----

namespace game {

float CultivateSystem::GetDamage(float* max) const {
    return WeaponQueries::GetDamage(*weaponSystem, max);
}
float CultivateSystem::GetUiRange(float* max) const {
    return WeaponQueries::GetUiRange(*weaponSystem, max);
}
float CultivateSystem::GetStability(float* max) const {
    return WeaponQueries::GetStability(*weaponSystem, max);
}
float CultivateSystem::GetReloadTime(float* max) const {
    return WeaponQueries::GetReloadTime(*weaponSystem, max);
}
float CultivateSystem::GetFullBowTime(float* max) const {
    return WeaponQueries::GetFullBowTime(*weaponSystem, max);
}
float CultivateSystem::GetUiZoom(float* max) const {
    return WeaponQueries::GetUiZoom(*weaponSystem, max);
}
int CultivateSystem::GetMaxArrow(float* max) const {
    return WeaponQueries::GetMaxArrow(*weaponSystem, max);
}
float CultivateSystem::GetShotInterval(float* max) const {
    return WeaponQueries::GetShotInterval(*weaponSystem, max);
}
float CultivateSystem::GetUiAmplifierStability(float* max) const {
    return WeaponQueries::GetUiAmplifierStability(*weaponSystem, max);
}
std::string CultivateSystem::ConvertInt(int64_t number) {
    return Grouped(number);
}

} // namespace game
