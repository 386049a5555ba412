#include "game/player/weapons/WeaponPartInfo.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "game/core/GamePlay.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/Player.h"
#include "game/player/goods/Currencies.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/time/TimerMgr.h"
#include "game/ui/windows/UIGameData.h"

namespace game {

namespace {

// The price of skipping a wait: `diamonds` for every `seconds`, or for every `breakSeconds` above level 6.
struct WaitPrice {
    float seconds = 0, breakSeconds = 0, diamonds = 0;
};
WaitPrice PriceOfWaiting() {
    const auto& constants = Table<Constant>().tableList();
    if (constants.size() < 8) return {};
    const Constant& row = *constants[7];
    return {Util::ToFloat(row.value1), Util::ToFloat(row.value3), Util::ToFloat(row.value2)};
}

} // namespace

WeaponPartInfo::WeaponPartInfo(WeaponInfo& weapon, std::shared_ptr<WeaponPartData> row,
                               const std::vector<std::shared_ptr<PlayerWeaponPartData>>& playerRows)
    : weaponInfo(weapon), data(std::move(row)), partID(static_cast<WeaponPartName>(data->partID)) {
    level = partID == WeaponPartName::Muffler && weapon.weaponData->member == 1 ? 2 : data->level;
    purchase = Purchase::GetPurchase(data->cost_type, data->cost);
    auto slot = Table<WeaponPartTypeData>().Where([this](const WeaponPartTypeData& each) {
        return each.partID == data->partID && each.weaponType == data->weaponType;
    });
    breakable_ = slot && slot->isBreak;
    IsMaxLevel = level >= GetMaxLevel();
    if (breakable_) breakMaxLevel = weapon.weaponData->levelBreak - 6;

    for (const auto& higher : weapon.SelfPartData)
        if (higher->partID == data->partID && higher->level == level + 1) {
            next_ = std::make_shared<WeaponPartInfo>(weapon, higher, playerRows);
            break;
        }
    // The player's row of the level below contains the end of the upgrade to this level.
    for (const auto& below : playerRows)
        if (below->partType == data->partID && below->level + 1 == level) {
            levelTime = below->levelUpTime;
            break;
        }
    if (AlreadyPayForPart()) Watch(true);
}

void WeaponPartInfo::Watch(bool on) {
    Ref<GamePlay> root = GamePlay::Instance();
    if (!root) return;
    if (on)
        root->OnGameUpdate.Add(this, &WeaponPartInfo::OnUpdateWeaponPart);
    else
        root->OnGameUpdate.Remove(this, &WeaponPartInfo::OnUpdateWeaponPart);
}

int WeaponPartInfo::GetMaxLevel() const {
    if (breakable_) return weaponInfo.weaponData->levelBreak;
    return partID == WeaponPartName::Muffler ? 2 : 6;
}

std::shared_ptr<WeaponPartInfo> WeaponPartInfo::nextLevel() {
    if (!next_ && !IsMaxLevel && level < weaponInfo.weaponData->levelBreak)
        if (auto row = weaponInfo.system.GetNewWeaponPartData(weaponInfo.weaponID, data->partID, level + 1,
                                                              weaponInfo))
            next_ = std::make_shared<WeaponPartInfo>(weaponInfo, row, weaponInfo.PlayerPartRows());
    return next_;
}

int64_t WeaponPartInfo::UpdateCost(PurchaseType type) const {
    for (const Purchase& each : purchase)
        if (each.type == type) return each.price;
    return 0;
}

float WeaponPartInfo::CheckTime() const {
    return data->costTime * (Player::player->IsVip() ? UIGameData::Instance().WeaponPartVipTime : 1);
}

WeaponProperties WeaponPartInfo::Properties() const {
    return WeaponProperties::Of(*data);
}

// ---- Upgrading to this level ----

double WeaponPartInfo::Remaining() const {
    return levelTime - TimerMgr::Instance().GetNow();
}

void WeaponPartInfo::Update(PurchaseType type) {
    if (std::ranges::none_of(purchase, [type](const Purchase& each) { return each.type == type; })) return;
    auto again = [self = weak_from_this(), type] {
        if (auto part = self.lock()) part->Update(type);
    };
    if (!PayPrice(type, UpdateCost(type), again)) return;
    if (type == PurchaseType::Diamond || CheckTime() <= 0)
        GetObjDirect(1);
    else
        GetPartWithTimer();
}

void WeaponPartInfo::GetPartWithTimer() {
    levelTime = TimerMgr::Instance().GetNow().AddSeconds(CheckTime() * 60);
    auto& rows = Table<PlayerWeaponPartData>();
    rows.Update(
        [this](const PlayerWeaponPartData& row) {
            return row.weaponID == weaponInfo.weaponID && row.partType == data->partID;
        },
        "levelUpTime", levelTime);
    remainLevelUpTime = Remaining();
    Watch(true);
    auto fitted = weaponInfo.partInfo.find(partID);
    if (fitted == weaponInfo.partInfo.end()) return;
    weaponInfo.system.UpdateWeaponSystemInfo(weaponInfo, *fitted->second, remainLevelUpTime);
    weaponInfo.system.UpdateWeaponPartCallBack(weaponInfo, fitted->second, true);
}

void WeaponPartInfo::OnUpdateWeaponPart() {
    double remaining = Remaining();
    if (remaining == remainLevelUpTime) return;
    remainLevelUpTime = remaining;
    if (remaining > 0) return;
    Watch(false);
    CollectWeaponPart();
}

bool WeaponPartInfo::CanCollectWeaponPart() {
    if (!AlreadyPayForPart()) return false;
    remainLevelUpTime = Remaining();
    return remainLevelUpTime <= 0;
}

void WeaponPartInfo::CollectWeaponPart() {
    if (CanCollectWeaponPart()) GetObjDirect(1);
}

void WeaponPartInfo::GetObjDirect(int64_t) {
    // Keeps this object alive: the part that it replaces may hold the only reference to it.
    std::shared_ptr<WeaponPartInfo> self = shared_from_this();
    Table<PlayerWeaponPartData>().UpdateAll(
        [this](const PlayerWeaponPartData& row) {
            return row.weaponID == weaponInfo.weaponID && row.partType == data->partID;
        },
        {"levelUpTime", "level"}, {DateTime(), level});
    levelTime = {};
    remainLevelUpTime = 0;
    Watch(false);
    weaponInfo.system.UpdateWeaponPartCallBack(weaponInfo, self, false);
}

void WeaponPartInfo::OnVipChanged() {
    if (!Player::player->IsVip()) return;
    for (const auto& row : weaponInfo.PlayerPartRows())
        if (row->partType == data->partID) {
            levelTime = row->levelUpTime;
            return;
        }
}

double WeaponPartInfo::GetUpdatePrice() const {
    WaitPrice price = PriceOfWaiting();
    float step = level > 6 ? price.breakSeconds : price.seconds;
    const float steps = step > 0 ? std::ceil(static_cast<float>(remainLevelUpTime) / step) : 0;
    auto diamonds = static_cast<double>(RoundHalfEven(price.diamonds * steps));
    return diamonds <= 0 && price.diamonds > 0 ? std::trunc(price.diamonds) : diamonds;
}

void WeaponPartInfo::BuyUpdateRemoveTimer() {
    auto price = static_cast<int64_t>(std::ceil(GetUpdatePrice()));
    auto again = [self = weak_from_this()] {
        if (auto part = self.lock()) part->BuyUpdateRemoveTimer();
    };
    if (!PayPrice(PurchaseType::Diamond, price, again)) {
        Log::Error("not enough diamonds to finish a part of weapon " + std::to_string(weaponInfo.weaponID));
        return;
    }
    AnalyticsSDKManager::AnalyticsEvent("currency_change", E_AnalyticsType::QarnData,
                                        {{"change_count", "-" + std::to_string(price)},
                                         {"change_type", "gold"},
                                         {"change_reason", "weapon_buyweaponpart_buynow"}});
    GetObjDirect(1);
    Player::player->AddPartRemoveTimerTimes();
}

} // namespace game
