#include "game/player/weapons/WeaponSystem.h"

#include <algorithm>
#include <cmath>

#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/player/PlayerEvents.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/presentation/sound/AudioController.h"
#include "game/time/TimerMgr.h"
#include "game/ui/windows/UIGameData.h"

namespace game {

namespace {

// Returns the factor that shortens the upgrades of members' parts.
float MemberTimeFactor() {
    auto row = Row<Constant>(4);
    return row ? Util::ToFloat(row->value2) : 1;
}

// Rounds half away from zero. First rounds to seven digits, as `ToText` does: 2.4999998 gives 3.
int RoundToInt(float value) {
    return static_cast<int>(std::round(std::stod(ToText(value))));
}

} // namespace

WeaponSystem::WeaponSystem() {
    if (auto formulaConstants = Row<Constant>(13)) {
        auto readFormula = [](const std::string& text) {
            std::vector<float> numbers = Util::ToFloatArray(text, '_');
            numbers.resize(4);
            return Formula{numbers[0], numbers[1], numbers[2], numbers[3]};
        };
        highLevelDamageFormula_ = readFormula(formulaConstants->value1);
        highLevelTimeFormula_ = readFormula(formulaConstants->value2);
        highLevelCostFormula_ = readFormula(formulaConstants->value3);
        costGrowthPerChapter_ = Util::ToFloat(formulaConstants->value4);
    }
    for (const auto& row : Table<WeaponData>().tableList()) {
        auto& weapon = weaponList.emplace_back(std::make_unique<WeaponInfo>(*this, row));
        bool isOwned = Table<PlayerWeaponData>().Where(
                           [&](const PlayerWeaponData& each) { return each.weaponID == row->ID; }) != nullptr;
        weapon->InitPlayerData(isOwned, weapon->PlayerPartRows());
        weapon->RefreshWeaponDiscount();
        if (weapon->owenState == OwnState::NoOwend) randomWeapon.push_back(weapon.get());
        if (row->isSpecialWeapon) specialWeaponList.push_back(weapon.get());
    }
    std::ranges::stable_sort(specialWeaponList, [](WeaponInfo* a, WeaponInfo* b) {
        return a->weaponData->specialWeaponSort < b->weaponData->specialWeaponSort;
    });
    if (auto gamePlay = GamePlay::Instance()) gamePlay->OnGameInit.Add(this, &WeaponSystem::CheckVIP);
}

WeaponSystem::~WeaponSystem() = default;

void WeaponSystem::CheckVIP() {
    UIGameData::Instance().WeaponPartVipTime = MemberTimeFactor();
}

WeaponInfo* WeaponSystem::GetWeapon(int id) const {
    for (const auto& weapon : weaponList)
        if (weapon->weaponID == id) return weapon.get();
    return nullptr;
}

// ---- Choosing ----

void WeaponSystem::SelectWeapon(WeaponInfo* weapon) {
    if (weapon == currShowWeapon) return;
    WeaponInfo* previousWeapon = std::exchange(currShowWeapon, weapon);
    onSelectWeapon.Raise(previousWeapon, weapon);
}

void WeaponSystem::SelectWeaponPart(WeaponPartName partName) {
    if (!currShowWeapon) return;
    auto foundPart = currShowWeapon->partInfo.find(partName);
    auto newPart = foundPart == currShowWeapon->partInfo.end() ? nullptr : foundPart->second;
    auto previousPart = std::exchange(currShowWeapon->currentShowWeaponPart, newPart);
    onSelectWeaponPart.Raise(previousPart.get(), newPart.get());
}

void WeaponSystem::EquipWeapon(WeaponInfo* weapon) {
    SelectWeapon(weapon);
    EquipWeapon();
}

void WeaponSystem::EquipWeapon() {
    currentWeapon = currShowWeapon;
    onEquipWeapon.Raise(currentWeapon);
    EventCenter::Dispatch(ConstKey::Event_OnEquipWeapon, currentWeapon);
    AudioController::Instance().PlayOneShot(AudioName::UI_EquipWeapon);
}

void WeaponSystem::TemporaryEquipWeapon(WeaponInfo* weapon) {
    currentWeapon = weapon;
    SelectWeapon(weapon);
}

void WeaponSystem::ResetWeapon() {
    if (WeaponInfo* weapon = GetWeapon(140101)) weapon->InitTempPartData();
}

WeaponInfo* WeaponSystem::GetOwnWeaponDamageMax() const {
    auto isStronger = [](const WeaponInfo& a, const WeaponInfo& b) {
        if (a.GetDamage() != b.GetDamage()) return a.GetDamage() > b.GetDamage();
        return a.weaponData->unlock_chapter > b.weaponData->unlock_chapter || a.weaponID > b.weaponID;
    };
    WeaponInfo* strongestWeapon = nullptr;
    for (const auto& weapon : weaponList)
        if (weapon->owenState == OwnState::Owend &&
            (!strongestWeapon || isStronger(*weapon, *strongestWeapon)))
            strongestWeapon = weapon.get();
    return strongestWeapon;
}

// ---- Parts ----

std::shared_ptr<WeaponPartData> WeaponSystem::GetMaxWeaponPartData(int weaponID, int partID) const {
    std::shared_ptr<WeaponPartData> highestLevelRow;
    for (const auto& row : Table<WeaponPartData>().tableList()) {
        if (row->weaponID != weaponID || row->partID != partID) continue;
        if (row->level == 6) return row;
        if (row->level > (highestLevelRow ? highestLevelRow->level : 0)) highestLevelRow = row;
    }
    return highestLevelRow;
}

std::shared_ptr<WeaponPartData> WeaponSystem::GetNewWeaponPartData(int weaponID, int partID, int level,
                                                                   const WeaponInfo& weapon) const {
    auto highestLevelRow = GetMaxWeaponPartData(weaponID, partID);
    if (!highestLevelRow) return nullptr;
    auto newRow = std::make_shared<WeaponPartData>(*highestLevelRow);
    auto breakLevel = static_cast<float>(level - 6);
    newRow->level = level;
    newRow->cost_type = ToText(static_cast<int>(PurchaseType::PVPGold));
    newRow->cost = ToText(GetBreakLevelCostValue(breakLevel, weapon));
    newRow->costTime = static_cast<float>(GetBreakLevelCostTimeValue(breakLevel));
    newRow->damage = static_cast<float>(GetBreakLevelValue(highestLevelRow->damage, breakLevel));
    return newRow;
}

int WeaponSystem::GetBreakLevelValue(float damage, float breakLevel) const {
    return RoundToInt(highLevelDamageFormula_.c +
                      (damage + highLevelDamageFormula_.a * breakLevel * breakLevel +
                       highLevelDamageFormula_.b * breakLevel));
}
int WeaponSystem::GetBreakLevelCostTimeValue(float breakLevel) const {
    return RoundToInt(highLevelTimeFormula_.Cubic(breakLevel));
}
int WeaponSystem::GetBreakLevelCostValue(float breakLevel, const WeaponInfo& weapon) const {
    auto chaptersAfterFirst = static_cast<float>(weapon.weaponData->breakChapter - 1);
    return RoundToInt(weapon.weaponData->breakCost *
                      ((costGrowthPerChapter_ * chaptersAfterFirst + 1) *
                       static_cast<float>(RoundToInt(highLevelCostFormula_.Cubic(breakLevel)))));
}

void WeaponSystem::UpdateWeaponPartCallBack(WeaponInfo& weapon, std::shared_ptr<WeaponPartInfo> part,
                                            bool isUpgradeRunning) {
    weapon.partInfo[part->partID] = part;
    if (weapon.currentShowWeaponPart && weapon.currentShowWeaponPart->partID == part->partID)
        weapon.currentShowWeaponPart = part;
    onUpdateWeaponPart.Raise(&weapon, part.get(), isUpgradeRunning);
    AudioController::Instance().PlayOneShot(AudioName::UI_WeaponPartLevelUp);
}

void WeaponSystem::UpdateWeaponSystemInfo(const WeaponInfo& weapon, const WeaponPartInfo& part,
                                          double remainingSeconds) {
    for (const auto& listedWeapon : weaponList) {
        const bool isAffected = listedWeapon->owenState == OwnState::Owend || listedWeapon.get() == &weapon;
        if (!isAffected || listedWeapon->weaponID != weapon.weaponID) continue;
        auto attachedPart = listedWeapon->partInfo.find(part.partID);
        if (attachedPart != listedWeapon->partInfo.end())
            attachedPart->second->remainLevelUpTime = remainingSeconds;
    }
}

void WeaponSystem::RaisePartUpdated(WeaponInfo& weapon, WeaponPartName partName, int level) {
    EventCenter::Dispatch(ConstKey::Event_OnUpdateWeaponPart, &weapon, partName, level);
    EventCenter::Dispatch(ConstKey::Event_OnEquipWeapon, currentWeapon);
}

void WeaponSystem::ReduceWeaponPartTime() {
    float timeFactor = MemberTimeFactor();
    for (const auto& weapon : weaponList) {
        if (weapon->owenState != OwnState::Owend) continue;
        for (const auto& [slot, part] : weapon->partInfo) {
            auto nextLevelPart = part->nextLevel();
            if (!nextLevelPart || nextLevelPart->remainLevelUpTime <= 0) continue;
            nextLevelPart->remainLevelUpTime += (1 - timeFactor) * (nextLevelPart->data->costTime * -60);
            nextLevelPart->levelTime =
                TimerMgr::Instance().GetNow().AddSeconds(nextLevelPart->remainLevelUpTime);
            Table<PlayerWeaponPartData>().Update(
                [&](const PlayerWeaponPartData& row) {
                    return row.weaponID == weapon->weaponID && row.partType == static_cast<int>(part->partID);
                },
                "levelUpTime", nextLevelPart->levelTime);
        }
    }
}

} // namespace game
