#include "game/player/weapons/HunterWeaponSystem.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/data/DataMgr.h"
#include "game/online/AnalyticsSDKManager.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/presentation/AudioController.h"
#include "game/presentation/AudioManager.h"

namespace game {

namespace {

template <class T>
SqlService<T>& Table() {
    return DataMgr::Instance().GetSqlService<T>();
}

// Reported under a token that the attribution service gave us.
void TellAttribution(const char* setting) {
    AnalyticsSDKManager::AnalyticsEvent(Settings::Text(setting), E_AnalyticsType::Adjust);
}

} // namespace

HunterWeaponSystem::HunterWeaponSystem(WeaponSystem& weapons)
    : ownerWeaponList(Table<HunterPlayerWeaponData>().tableList()), hunterPlayerData(Table<HunterPlayerData>().Where()) {
    for (const auto& row : Table<HunterPlayerWeaponDebrisData>().tableList()) WeaponDebirsDic[row->DebrisID] = row->Count;
    for (const auto& row : Table<HunterWeaponData>().tableList()) {
        WeaponInfo* general = weapons.GetWeapon(row->ID);
        if (!general || !Upgrade(row->ID, 0)) {
            Log::Error("rifle " + std::to_string(row->ID) + " is left out: it lacks " +
                       (general ? "its upgrade row of level 0" : "its row in WeaponData"));
            continue;
        }
        auto& weapon = *weaponList.emplace_back(std::make_unique<HunterWeaponInfo>(*this, row, *general));
        int level = 0;
        for (const auto& owned : ownerWeaponList)
            if (owned->WeaponID == row->ID) level = owned->Level;
        weapon.IsOwner = level > 0;
        SetLevel(weapon, level);
        weapon.IsNew = WeaponIsNew(row->ID);
        if (auto debris = WeaponDebirsDic.find(row->ID); debris != WeaponDebirsDic.end()) {
            weapon.DebrisCount = debris->second;
            weapon.IsFind = true;
        }
        weapon.IsEquip = hunterPlayerData->EquipWeapon == row->ID;
        for (const auto& [slot, part] : general->partInfo) part->level = 1;
    }
    currentWeapon = GetWeapon(hunterPlayerData->EquipWeapon);
    if (!currentWeapon && !weaponList.empty()) { // a rifle that the tables no longer hold
        currentWeapon = weaponList.front().get();
        currentWeapon->IsEquip = true;
        Log::Error("rifle " + std::to_string(hunterPlayerData->EquipWeapon) + " is unknown; the first one takes its place");
    }
    currShowWeapon = currentWeapon;
}

HunterWeaponInfo* HunterWeaponSystem::GetWeapon(int id) const {
    for (const auto& weapon : weaponList)
        if (weapon->WeaponId == id) return weapon.get();
    return nullptr;
}

bool HunterWeaponSystem::IsHaveWeapon(int id) const {
    return std::any_of(ownerWeaponList.begin(), ownerWeaponList.end(), [id](const auto& row) { return row->WeaponID == id; });
}

std::vector<int> HunterWeaponSystem::GetOwnWeaponList() const {
    std::vector<int> ids;
    for (const auto& row : ownerWeaponList) ids.push_back(row->WeaponID);
    return ids;
}

std::shared_ptr<HunterWeaponUpgrade> HunterWeaponSystem::Upgrade(int weaponId, int level) const {
    return Table<HunterWeaponUpgrade>().Where(
        [=](const HunterWeaponUpgrade& row) { return row.weaponId == weaponId && row.level == level; });
}

void HunterWeaponSystem::SetLevel(HunterWeaponInfo& weapon, int level) {
    weapon.Level = level;
    auto row = Upgrade(weapon.WeaponId, level);
    if (!row) {
        Log::Error("rifle " + std::to_string(weapon.WeaponId) + " has no upgrade row of level " + std::to_string(level));
        return;
    }
    weapon.HunterWeaponUpgrade = row;
    weapon.Power = row->power;
}

// ---- Fragments ----

void HunterWeaponSystem::StoreDebris(int id) {
    Table<HunterPlayerWeaponDebrisData>().Update([id](const auto& row) { return row.DebrisID == id; }, "Count",
                                                 WeaponDebirsDic[id]);
}

void HunterWeaponSystem::UpdateHunterWeaponDebris(int id, int count) {
    auto [debris, isNew] = WeaponDebirsDic.emplace(id, count);
    if (isNew) {
        HunterPlayerWeaponDebrisData row;
        row.DebrisID = id;
        row.Count = count;
        Table<HunterPlayerWeaponDebrisData>().Insert(row);
    } else {
        debris->second += count;
        StoreDebris(id);
    }
}

int HunterWeaponSystem::GetWeaponUpdateCoust(int weaponId, int level) const {
    auto row = Upgrade(weaponId, level);
    return row ? row->debris : 0;
}

// ---- Unlocking, level-up, purchase ----

void HunterWeaponSystem::HunterUnlockWeapon(int id) {
    HunterWeaponInfo* weapon = GetWeapon(id);
    auto first = Upgrade(id, 1);
    auto debris = WeaponDebirsDic.find(id);
    if (weapon && first && debris != WeaponDebirsDic.end() && debris->second >= first->debris && !IsHaveWeapon(id)) {
        HunterPlayerWeaponData owned;
        owned.WeaponID = id;
        owned.Level = 1;
        Table<HunterPlayerWeaponData>().Insert(owned);
        debris->second -= first->debris;
        StoreDebris(id);
        weapon->IsOwner = true;
        SetLevel(*weapon, 1);
        TellMilestones();
        AnalyticsSDKManager::AnalyticsEvent("gun_unlock", E_AnalyticsType::QarnData,
                                            {{"gun_name", weapon->weaponInfo.weaponData->logName}});
    }
    EventCenter::Dispatch(ConstKey::Event_HunterWeaponUnlockRefreshUI, weapon);
}

// The fourth to the seventh rifle are worth a word to the attribution service, once each.
void HunterWeaponSystem::TellMilestones() const {
    PreferenceStore& seen = Preferences();
    if (seen.Int("Unlock_weapon") != 0) return;
    constexpr std::pair<const char*, size_t> kMilestones[] = {
        {"Unlock_weapon2", 4}, {"Unlock_weapon3", 5}, {"Unlock_weapon4", 6}, {"Unlock_weapon5", 7}};
    for (auto [key, count] : kMilestones) {
        if (seen.Int(key) != 0 || ownerWeaponList.size() != count) continue;
        seen.SetInt(key, 1);
        TellAttribution((std::string("attribution.") + key).c_str());
        if (count == 7) seen.SetInt("Unlock_weapon", 1);
    }
}

void HunterWeaponSystem::HunterWeaponLevelUp(int weaponId, int debrisCost, int goldCost) {
    HunterWeaponInfo* weapon = GetWeapon(weaponId);
    auto owned = std::find_if(ownerWeaponList.begin(), ownerWeaponList.end(),
                              [=](const auto& row) { return row->WeaponID == weaponId; });
    if (!weapon || owned == ownerWeaponList.end()) {
        Log::Error("rifle " + std::to_string(weaponId) + " is not owned and can't rise");
        return;
    }
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, "WJ_up");
    ++(*owned)->Level;
    Table<HunterPlayerWeaponData>().Update(*owned);
    SetLevel(*weapon, (*owned)->Level);
    WeaponDebirsDic[weaponId] -= debrisCost;
    StoreDebris(weaponId);
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(-goldCost);
    EventCenter::Dispatch(ConstKey::Event_HunterWeaponLevelUp, weaponId);
    AnalyticsSDKManager::AnalyticsEvent("gun_upgrade", E_AnalyticsType::Firebase);
    TellAttribution("attribution.levelUp");
    AnalyticsSDKManager::AnalyticsEvent(
        "gun_upgrade", E_AnalyticsType::QarnData,
        {{"gun_name", weapon->weaponInfo.weaponData->logName}, {"gun_level", std::to_string(weapon->Level)}});
}

static int64_t PriceOf(const HunterWeaponInfo& weapon) {
    return weapon.weaponInfo.purchases.empty() ? 0 : weapon.weaponInfo.purchases.front().price;
}

int64_t HunterWeaponSystem::IsEnoughHunterGold() const { return hunterPlayerData->HunterCurrency - PriceOf(*currShowWeapon); }

void HunterWeaponInfo::BuyWeapon() {
    EventCenter::Dispatch(ConstKey::Newbie_OwnTypeWeapon);
    EventCenter::Dispatch(ConstKey::Newbie_OwnWeapon);
    HunterPlayerWeaponData owned;
    owned.WeaponID = WeaponId;
    owned.Level = 1;
    Table<HunterPlayerWeaponData>().Insert(owned);
    IsOwner = true;
    system_.SetLevel(*this, 1);
    system_.OnBuySuccess(*this);
}

void HunterWeaponSystem::OnBuySuccess(HunterWeaponInfo& weapon) {
    HunterPlayer::hunterPlayer->HunterGold.Spend(PriceOf(weapon));
    onBuysuccess.Raise(&weapon);
}

bool HunterWeaponSystem::WeaponIsNew(int weaponId) {
    return Preferences().Int("HunterWeaponCellIsNew_" + std::to_string(weaponId)) == 0;
}

bool HunterWeaponSystem::WeaponIsLevelUp(int weaponId) const {
    HunterWeaponInfo* weapon = GetWeapon(weaponId);
    auto next = weapon ? Upgrade(weaponId, weapon->Level + 1) : nullptr;
    auto debris = WeaponDebirsDic.find(weaponId);
    return next && (debris == WeaponDebirsDic.end() ? 0 : debris->second) >= next->debris;
}

// ---- The rifle in the hand ----

void HunterWeaponSystem::SelectWeapon(int weaponId) {
    if (currShowWeapon && currShowWeapon->WeaponId == weaponId) return;
    HunterWeaponInfo* last = std::exchange(currShowWeapon, GetWeapon(weaponId));
    onSelectWeapon.Raise(last, currShowWeapon);
}

void HunterWeaponSystem::EquipWeapon(int weaponInfoId) {
    SelectWeapon(weaponInfoId);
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
