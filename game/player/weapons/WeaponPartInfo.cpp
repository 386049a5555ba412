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
struct SkipPrice {
    float seconds = 0, breakSeconds = 0, diamonds = 0;
};
SkipPrice ReadSkipPrice() {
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
    auto partTypeRow = Table<WeaponPartTypeData>().Where([this](const WeaponPartTypeData& each) {
        return each.partID == data->partID && each.weaponType == data->weaponType;
    });
    hasBreakLevels_ = partTypeRow && partTypeRow->isBreak;
    IsMaxLevel = level >= GetMaxLevel();
    if (hasBreakLevels_) breakMaxLevel = weapon.weaponData->levelBreak - 6;

    for (const auto& partRow : weapon.SelfPartData)
        if (partRow->partID == data->partID && partRow->level == level + 1) {
            nextLevelPart_ = std::make_shared<WeaponPartInfo>(weapon, partRow, playerRows);
            break;
        }
    // The player's row of the level below contains the end of the upgrade to this level.
    for (const auto& playerRow : playerRows)
        if (playerRow->partType == data->partID && playerRow->level + 1 == level) {
            levelTime = playerRow->levelUpTime;
            break;
        }
    if (AlreadyPayForPart()) WatchUpgrade(true);
}

void WeaponPartInfo::WatchUpgrade(bool isWatching) {
    Ref<GamePlay> gamePlay = GamePlay::Instance();
    if (!gamePlay) return;
    if (isWatching)
        gamePlay->OnGameUpdate.Add(this, &WeaponPartInfo::OnUpdateWeaponPart);
    else
        gamePlay->OnGameUpdate.Remove(this, &WeaponPartInfo::OnUpdateWeaponPart);
}

int WeaponPartInfo::GetMaxLevel() const {
    if (hasBreakLevels_) return weaponInfo.weaponData->levelBreak;
    return partID == WeaponPartName::Muffler ? 2 : 6;
}

std::shared_ptr<WeaponPartInfo> WeaponPartInfo::nextLevel() {
    if (!nextLevelPart_ && !IsMaxLevel && level < weaponInfo.weaponData->levelBreak)
        if (auto row = weaponInfo.system.GetNewWeaponPartData(weaponInfo.weaponID, data->partID, level + 1,
                                                              weaponInfo))
            nextLevelPart_ = std::make_shared<WeaponPartInfo>(weaponInfo, row, weaponInfo.PlayerPartRows());
    return nextLevelPart_;
}

int64_t WeaponPartInfo::UpdateCost(PurchaseType currency) const {
    for (const Purchase& each : purchase)
        if (each.type == currency) return each.price;
    return 0;
}

float WeaponPartInfo::CheckTime() const {
    return data->costTime * (Player::player->IsVip() ? UIGameData::Instance().WeaponPartVipTime : 1);
}

WeaponProperties WeaponPartInfo::Properties() const {
    return WeaponProperties::Of(*data);
}

// ---- Upgrading to this level ----

double WeaponPartInfo::RemainingSeconds() const {
    return levelTime - TimerMgr::Instance().GetNow();
}

void WeaponPartInfo::Update(PurchaseType currency) {
    if (std::ranges::none_of(purchase, [currency](const Purchase& each) { return each.type == currency; }))
        return;
    auto retry = [self = weak_from_this(), currency] {
        if (auto part = self.lock()) part->Update(currency);
    };
    if (!PayPrice(currency, UpdateCost(currency), retry)) return;
    if (currency == PurchaseType::Diamond || CheckTime() <= 0)
        GetObjDirect(1);
    else
        GetPartWithTimer();
}

void WeaponPartInfo::GetPartWithTimer() {
    levelTime = TimerMgr::Instance().GetNow().AddSeconds(CheckTime() * 60);
    auto& table = Table<PlayerWeaponPartData>();
    table.Update(
        [this](const PlayerWeaponPartData& row) {
            return row.weaponID == weaponInfo.weaponID && row.partType == data->partID;
        },
        "levelUpTime", levelTime);
    remainLevelUpTime = RemainingSeconds();
    WatchUpgrade(true);
    auto attachedPart = weaponInfo.partInfo.find(partID);
    if (attachedPart == weaponInfo.partInfo.end()) return;
    weaponInfo.system.UpdateWeaponSystemInfo(weaponInfo, *attachedPart->second, remainLevelUpTime);
    weaponInfo.system.UpdateWeaponPartCallBack(weaponInfo, attachedPart->second, true);
}

void WeaponPartInfo::OnUpdateWeaponPart() {
    double remainingSeconds = RemainingSeconds();
    if (remainingSeconds == remainLevelUpTime) return;
    remainLevelUpTime = remainingSeconds;
    if (remainingSeconds > 0) return;
    WatchUpgrade(false);
    CollectWeaponPart();
}

bool WeaponPartInfo::CanCollectWeaponPart() {
    if (!AlreadyPayForPart()) return false;
    remainLevelUpTime = RemainingSeconds();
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
    WatchUpgrade(false);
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
    SkipPrice skipPrice = ReadSkipPrice();
    float secondsPerStep = level > 6 ? skipPrice.breakSeconds : skipPrice.seconds;
    const float stepCount =
        secondsPerStep > 0 ? std::ceil(static_cast<float>(remainLevelUpTime) / secondsPerStep) : 0;
    auto diamonds = static_cast<double>(RoundHalfEven(skipPrice.diamonds * stepCount));
    return diamonds <= 0 && skipPrice.diamonds > 0 ? std::trunc(skipPrice.diamonds) : diamonds;
}

void WeaponPartInfo::BuyUpdateRemoveTimer() {
    auto price = static_cast<int64_t>(std::ceil(GetUpdatePrice()));
    auto retry = [self = weak_from_this()] {
        if (auto part = self.lock()) part->BuyUpdateRemoveTimer();
    };
    if (!PayPrice(PurchaseType::Diamond, price, retry)) {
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
