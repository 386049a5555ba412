#include "game/player/weapons/WeaponQueries.h"

#include <algorithm>

#include "engine/base/Math.h"
#include "game/data/Rows.h"
#include "game/player/HunterPlayer.h"
#include "game/player/PlayerOtherModes.h"

namespace game::WeaponQueries {

namespace {

bool IsMoney(PurchaseType type) {
    return type == PurchaseType::Gold || type == PurchaseType::Diamond || type == PurchaseType::PVPGold;
}

// None where it isn't sold for this.
const Purchase* PriceIn(const std::vector<Purchase>& prices, PurchaseType type) {
    auto found = std::ranges::find(prices, type, &Purchase::type);
    return found == prices.end() ? nullptr : &*found;
}

int64_t PriceOf(const WeaponInfo& weapon, PurchaseType type) {
    const Purchase* price = PriceIn(weapon.purchases, type);
    const double share = weapon.isDicount ? 1 - weapon.dicount : 1;
    return price ? engine::RoundHalfEven(share * static_cast<double>(price->price)) : 0;
}

const Purchase* PartPrice(const WeaponInfo& weapon, PurchaseType type) {
    auto next = weapon.currentShowWeaponPart ? weapon.currentShowWeaponPart->nextLevel() : nullptr;
    return next ? PriceIn(next->purchase, type) : nullptr;
}

} // namespace

// ---- The shown weapon ----

float GetWeaponPropertyBaseValue(const WeaponSystem& system, WeaponPropertyType type) {
    const WeaponInfo* shown = system.currShowWeapon;
    return shown ? WeaponPropertyExtension::GetWeaponPropertyBaseValue(*shown, type) : 0;
}

float GetWeaponPropertyValue(const WeaponSystem& system, WeaponPropertyType type, float* max) {
    const WeaponInfo* shown = system.currShowWeapon;
    if (max) *max = shown ? WeaponPropertyExtension::GetWeaponPropertyMaxValue(*shown, type) : 0;
    return shown ? shown->GetWeaponProperty(type) : 0;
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
    const WeaponInfo* shown = system.currShowWeapon;
    if (max) *max = shown ? shown->weaponData->max_amplifierStability : 0;
    return shown ? shown->GetUiAmplifierStability() : 0;
}

std::string ConvertInt(int64_t number) {
    std::string text = std::to_string(number);
    const int first = number < 0 ? 1 : 0;
    for (int at = static_cast<int>(text.size()) - 3; at > first; at -= 3)
        text.insert(static_cast<size_t>(at), ",");
    return text;
}

// ---- All weapons ----

float GetMaxOfAll(const WeaponSystem& system, WeaponPropertyType type) {
    if (type == WeaponPropertyType::ReloadTime) return 6;
    float most = 0;
    for (const auto& weapon : system.weaponList)
        most = std::max(most, WeaponPropertyExtension::GetWeaponPropertyMaxValue(*weapon, type));
    return most;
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
    std::vector<WeaponInfo*> found;
    for (const auto& weapon : system.weaponList)
        if (weapon->type == type) found.push_back(weapon.get());
    return found;
}

WeaponInfo* GetLatestWeapon(const WeaponSystem& system, WeaponType type) {
    WeaponInfo* latest = nullptr;
    for (const auto& weapon : system.weaponList)
        if ((type == WeaponType::None || weapon->type == type) &&
            (!latest || weapon->weaponData->unlock_chapter > latest->weaponData->unlock_chapter))
            latest = weapon.get();
    return latest;
}

std::vector<WeaponInfo*> GetWeaponListByType(const WeaponSystem& system, WeaponType type, bool special) {
    constexpr int kNeverListed = 130201, kChapters = 7;
    std::vector<WeaponInfo*> found = GetWeapon(system, type);
    std::erase_if(found, [special](const WeaponInfo* weapon) {
        return (weapon->weaponData->isSpecialWeapon && !special) || weapon->weaponID == kNeverListed ||
               weapon->weaponData->unlock_chapter >= kChapters;
    });
    return found;
}

WeaponInfo* GetStrongestWeaponOwned(const WeaponSystem& system) {
    WeaponInfo* best = nullptr;
    for (const auto& weapon : system.weaponList)
        if (weapon->owenState == OwnState::Owend && (!best || weapon->GetDamage() > best->GetDamage()))
            best = weapon.get();
    return best;
}

// ---- The next level ----

Changes GetNextLevelPartChangedValue(const WeaponInfo& weapon, WeaponPartName name) {
    Changes changes;
    auto part = weapon.partInfo.find(name);
    auto next = part == weapon.partInfo.end() ? nullptr : part->second->nextLevel();
    if (!next) return changes;
    for (int i = 0; i <= static_cast<int>(WeaponPropertyType::ShotInterval); ++i) {
        const auto type = static_cast<WeaponPropertyType>(i);
        changes[type] = WeaponPropertyExtension::GetWeaponPropertyBaseValue(*next, type) -
                        WeaponPropertyExtension::GetWeaponPropertyBaseValue(*part->second, type);
    }
    return changes;
}

// ---- Prices ----

int64_t Owned(PurchaseType type) {
    switch (type) {
    case PurchaseType::Gold: return PlayerOtherModes::Instance().gold.OwnCount();
    case PurchaseType::PVPGold: return PlayerOtherModes::Instance().pvpGold.OwnCount();
    case PurchaseType::Diamond: return HunterPlayer::hunterPlayer->HunterDiamond;
    case PurchaseType::ThankIntegral: return PlayerOtherModes::Instance().ThanksgivingDayIntegral.count();
    default: return 0;
    }
}

bool JudgeBuyWeapon(const WeaponSystem& system, PurchaseType type) {
    const WeaponInfo* shown = system.currShowWeapon;
    if (!shown) return false;
    if (type == PurchaseType::ThankIntegral) return Owned(type) >= shown->weaponData->score;
    return IsMoney(type) && shown->ContainPurchase(type) && Owned(type) >= PriceOf(*shown, type);
}

int64_t NotEnoughNum(const WeaponSystem& system, PurchaseType type) {
    return system.currShowWeapon && IsMoney(type) ? PriceOf(*system.currShowWeapon, type) - Owned(type) : 0;
}

bool JudgeUpdateWeaponPart(const WeaponInfo& weapon, PurchaseType type) {
    const Purchase* price = IsMoney(type) ? PartPrice(weapon, type) : nullptr;
    return price && Owned(type) >= price->price;
}

int64_t NotEnoughPartNum(const WeaponSystem& system, PurchaseType type) {
    const Purchase* price =
        system.currShowWeapon && IsMoney(type) ? PartPrice(*system.currShowWeapon, type) : nullptr;
    return price ? price->price - Owned(type) : 0;
}

} // namespace game::WeaponQueries
