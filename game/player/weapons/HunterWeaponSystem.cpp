#include "game/player/weapons/HunterWeaponSystem.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/services/Settings.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/data/Rows.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Kept.h"
#include "game/player/PlayerEvents.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/presentation/sound/AudioController.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

namespace {

// Returns the row of this level. If the tables no longer have it, returns the highest one below it.
std::shared_ptr<HunterWeaponUpgrade> UpgradeRowAtOrBelow(int weaponId, int level) {
    std::shared_ptr<HunterWeaponUpgrade> highestLevelRow;
    for (const auto& row : Table<HunterWeaponUpgrade>().tableList())
        if (row->weaponId == weaponId && row->level <= level &&
            (!highestLevelRow || row->level > highestLevelRow->level))
            highestLevelRow = row;
    return highestLevelRow;
}

int64_t RiflePrice(const HunterWeaponInfo& weapon) {
    const std::vector<Purchase>& prices = weapon.weaponInfo.purchases;
    return prices.empty() ? 0 : prices.front().price;
}

void InsertOwnedRifle(int weaponId) {
    HunterPlayerWeaponData row;
    row.WeaponID = weaponId;
    row.Level = 1;
    Table<HunterPlayerWeaponData>().Insert(row);
}

// Reports an event to the attribution service. The setting holds the name that the service gave to the event.
void ReportToAttribution(const std::string& settingName) {
    AnalyticsSDKManager::AnalyticsEvent(Settings::Text("attribution." + settingName),
                                        E_AnalyticsType::Adjust);
}

} // namespace

HunterWeaponSystem::HunterWeaponSystem(WeaponSystem& weaponSystem)
    : ownerWeaponList(Table<HunterPlayerWeaponData>().tableList()),
      hunterPlayerData(Table<HunterPlayerData>().Where()) {
    for (const auto& row : Table<HunterPlayerWeaponDebrisData>().tableList())
        WeaponDebirsDic[row->DebrisID] = row->Count;
    for (const auto& row : Table<HunterWeaponData>().tableList()) {
        WeaponInfo* generalWeapon = weaponSystem.GetWeapon(row->ID);
        if (generalWeapon && UpgradeRow(row->ID, 0))
            AddRifle(row, *generalWeapon);
        else
            Log::Error("rifle " + std::to_string(row->ID) + " is left out: it lacks " +
                       (generalWeapon ? "its upgrade row of level 0" : "its row in WeaponData"));
    }
    int equippedId = hunterPlayerData->EquipWeapon;
    currentWeapon = GetWeapon(equippedId);
    if (!currentWeapon) {
        Log::Error("rifle " + std::to_string(equippedId) + " is unknown; the base one takes its place");
        currentWeapon = GetWeapon(kBaseRifle);
    }
    if (currentWeapon) currentWeapon->IsEquip = true;
    currShowWeapon = currentWeapon;
}

void HunterWeaponSystem::AddRifle(const std::shared_ptr<HunterWeaponData>& row, WeaponInfo& generalWeapon) {
    auto& weapon = *weaponList.emplace_back(std::make_unique<HunterWeaponInfo>(*this, row, generalWeapon));
    int level = 0;
    for (const auto& ownedRow : ownerWeaponList) {
        if (ownedRow->WeaponID != row->ID) continue;
        weapon.IsOwner = true;
        level = ownedRow->Level;
    }
    SetLevel(weapon, level);
    weapon.IsNew = WeaponIsNew(row->ID);
    if (auto debrisEntry = WeaponDebirsDic.find(row->ID); debrisEntry != WeaponDebirsDic.end()) {
        weapon.DebrisCount = debrisEntry->second;
        weapon.IsFind = true;
    }
    for (const auto& [slot, part] : generalWeapon.partInfo) part->level = 1;
}

HunterWeaponInfo* HunterWeaponSystem::GetWeapon(int id) const {
    for (const auto& weapon : weaponList)
        if (weapon->WeaponId == id) return weapon.get();
    return nullptr;
}

bool HunterWeaponSystem::IsHaveWeapon(int id) const {
    return std::ranges::any_of(ownerWeaponList, [id](const auto& row) { return row->WeaponID == id; });
}

std::vector<int> HunterWeaponSystem::GetOwnWeaponList() const {
    std::vector<int> ids;
    for (const auto& row : ownerWeaponList) ids.push_back(row->WeaponID);
    return ids;
}

void HunterWeaponSystem::SetLevel(HunterWeaponInfo& weapon, int level) {
    weapon.Level = level;
    weapon.HunterWeaponUpgrade = UpgradeRowAtOrBelow(weapon.WeaponId, level);
    weapon.Power = weapon.HunterWeaponUpgrade->power;
}

// ---- Pieces ----

void HunterWeaponSystem::UpdateHunterWeaponDebris(int id, int countChange) {
    auto [debrisEntry, isNew] = WeaponDebirsDic.emplace(id, countChange);
    if (isNew) {
        HunterPlayerWeaponDebrisData row;
        row.DebrisID = id;
        row.Count = countChange;
        Table<HunterPlayerWeaponDebrisData>().Insert(row);
    } else {
        debrisEntry->second += countChange;
        Table<HunterPlayerWeaponDebrisData>().Update([id](const auto& row) { return row.DebrisID == id; },
                                                     "Count", debrisEntry->second);
    }
}

int HunterWeaponSystem::GetWeaponUpdateCoust(int weaponId, int level) const {
    GameDebug::Log("pieces for rifle and level", weaponId, level);
    auto row = UpgradeRow(weaponId, level);
    return row ? row->debris : 0;
}

// ---- Unlocking, level-up, purchase ----

std::shared_ptr<HunterWeaponUpgrade> HunterWeaponSystem::UpgradeRow(int weaponId, int level) {
    return Table<HunterWeaponUpgrade>().Where(
        [=](const HunterWeaponUpgrade& row) { return row.weaponId == weaponId && row.level == level; });
}

void HunterWeaponSystem::HunterUnlockWeapon(int id) {
    HunterWeaponInfo* weapon = GetWeapon(id);
    auto firstLevelRow = UpgradeRow(id, 1);
    auto debrisEntry = WeaponDebirsDic.find(id);
    bool hasEnoughDebris =
        firstLevelRow && debrisEntry != WeaponDebirsDic.end() && debrisEntry->second >= firstLevelRow->debris;
    if (weapon && hasEnoughDebris && !IsHaveWeapon(id)) {
        InTransaction([&] {
            InsertOwnedRifle(id);
            UpdateHunterWeaponDebris(id, -firstLevelRow->debris);
        });
        weapon->IsOwner = true;
        SetLevel(*weapon, 1);
        ReportRifleMilestones();
        AnalyticsSDKManager::AnalyticsEvent("gun_unlock", E_AnalyticsType::QarnData,
                                            {{"gun_name", weapon->weaponInfo.weaponData->logName}});
    }
    EventCenter::Dispatch(ConstKey::Event_HunterWeaponUnlockRefreshUI, weapon);
}

// Tells the attribution service when the player owns four, five, six and seven rifles, once each.
void HunterWeaponSystem::ReportRifleMilestones() const {
    struct Milestone {
        size_t rifleCount;
        int milestoneNumber;
        const char* settingName;
    };
    constexpr Milestone kMilestones[] = {
        {4, 2, "fourthRifle"}, {5, 3, "fifthRifle"}, {6, 4, "sixthRifle"}, {7, 5, "seventhRifle"}};
    if (kReportedAllRifles) return;
    for (const Milestone& each : kMilestones) {
        const Kept<bool> isReported = KeptReportedRifles(each.milestoneNumber);
        if (ownerWeaponList.size() != each.rifleCount || isReported) continue;
        isReported = true;
        ReportToAttribution(each.settingName);
        if (each.rifleCount == 7) kReportedAllRifles = true;
    }
}

void HunterWeaponSystem::HunterWeaponLevelUp(int weaponId, int debrisCost, int goldCost) {
    HunterWeaponInfo* weapon = GetWeapon(weaponId);
    auto ownedRow =
        std::ranges::find_if(ownerWeaponList, [=](const auto& row) { return row->WeaponID == weaponId; });
    if (!weapon || ownedRow == ownerWeaponList.end()) {
        Log::Error("rifle " + std::to_string(weaponId) + " isn't owned and can't be levelled up");
        return;
    }
    PlayUISound("WJ_up");
    InTransaction([&] {
        ++(*ownedRow)->Level;
        Table<HunterPlayerWeaponData>().Update(*ownedRow);
        UpdateHunterWeaponDebris(weaponId, -debrisCost);
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(-goldCost);
    });
    SetLevel(*weapon, (*ownedRow)->Level);
    EventCenter::Dispatch(ConstKey::Event_HunterWeaponLevelUp, weaponId);
    AnalyticsSDKManager::AnalyticsEvent("gun_upgrade", E_AnalyticsType::Firebase);
    ReportToAttribution("rifleLevelUp");
    AnalyticsSDKManager::AnalyticsEvent(
        "gun_upgrade", E_AnalyticsType::QarnData,
        {{"gun_name", weapon->weaponInfo.weaponData->logName}, {"gun_level", std::to_string(weapon->Level)}});
}

int64_t HunterWeaponSystem::IsEnoughHunterGold() const {
    return currShowWeapon ? hunterPlayerData->HunterCurrency - RiflePrice(*currShowWeapon) : -1;
}

void HunterWeaponInfo::BuyWeapon() {
    if (IsOwner) return; // a second tap must not pay again
    EventCenter::Dispatch(ConstKey::Newbie_OwnTypeWeapon);
    EventCenter::Dispatch(ConstKey::Newbie_OwnWeapon);
    InTransaction([this] {
        InsertOwnedRifle(WeaponId);
        IsOwner = true;
        system_.SetLevel(*this, 1);
        system_.OnBuySuccess(*this);
    });
}

void HunterWeaponSystem::OnBuySuccess(HunterWeaponInfo& weapon) {
    HunterPlayer::hunterPlayer->HunterGold.Spend(RiflePrice(weapon));
    onBuysuccess.Raise(&weapon);
}

bool HunterWeaponSystem::WeaponIsNew(int weaponId) {
    return !KeptSeenRifle(weaponId);
}

bool HunterWeaponSystem::WeaponIsLevelUp(int weaponId) const {
    HunterWeaponInfo* weapon = GetWeapon(weaponId);
    auto nextLevelRow = weapon ? UpgradeRow(weaponId, weapon->Level + 1) : nullptr;
    auto debrisEntry = WeaponDebirsDic.find(weaponId);
    return nextLevelRow &&
           (debrisEntry == WeaponDebirsDic.end() ? 0 : debrisEntry->second) >= nextLevelRow->debris;
}

// Checks the gold, too. Otherwise, the red dot for rifles would almost always be shown, because after some
// hours of play there are enough pieces for most of them.
bool HunterWeaponSystem::CanLevelUp(int weaponId) const {
    return WeaponIsLevelUp(weaponId) &&
           UpgradeRow(weaponId, GetWeapon(weaponId)->Level + 1)->gold <= hunterPlayerData->HunterCurrency;
}

// ---- The equipped rifle ----

void HunterWeaponSystem::SelectWeapon(int weaponId) {
    if (currShowWeapon && currShowWeapon->WeaponId == weaponId) return;
    HunterWeaponInfo* previousWeapon = std::exchange(currShowWeapon, GetWeapon(weaponId));
    onSelectWeapon.Raise(previousWeapon, currShowWeapon);
}

void HunterWeaponSystem::EquipWeapon(int weaponId) {
    SelectWeapon(weaponId);
    EquipWeapon();
}

void HunterWeaponSystem::EquipWeapon() {
    if (!currShowWeapon) {
        Log::Error("no rifle is chosen that could be equipped");
        return;
    }
    Table<HunterPlayerData>().Update(nullptr, "EquipWeapon", currShowWeapon->WeaponId);
    if (currentWeapon) currentWeapon->IsEquip = false;
    currShowWeapon->IsEquip = true;
    currentWeapon = currShowWeapon;
    onEquipWeapon.Raise(currentWeapon);
    EventCenter::Dispatch(ConstKey::Event_HunterWeaponEquip, currentWeapon);
    AudioController::Instance().PlayOneShot(AudioName::UI_EquipWeapon);
}

} // namespace game
