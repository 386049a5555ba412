#include "game/player/goods/Stamina.h"

#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/goods/Currencies.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/time/TimerMgr.h"

namespace game {

namespace {

const char* BalanceName(energyType type) {
    switch (type) {
    case energyType::pve: return "energyValue";
    case energyType::pvp: return "pvpEnergyValue";
    case energyType::gve: return "gveEnergyValue";
    }
    return "";
}

// Returns the name that reports use, or null for `gve`, which isn't reported.
const char* NameInReports(energyType type) {
    return type == energyType::pve ? "normal" : type == energyType::pvp ? "PVP" : nullptr;
}

void ReportStamina(const char* eventName, energyType type) {
    if (const char* name = NameInReports(type))
        AnalyticsSDKManager::AnalyticsEvent(eventName, E_AnalyticsType::QarnData, {{"energy_type", name}});
}

std::unique_ptr<EnergyGood> MakeEnergyGood(const std::string& id) {
    auto row = Table<GoodsData>().Where([&](const GoodsData& each) { return each.goodsID == id; });
    return row ? std::make_unique<EnergyGood>(*row) : nullptr;
}

// Takes the price and calls `grant`, in one transaction.
bool PayAndGrant(PurchaseType currency, int64_t price, std::function<void()> retry,
                 const std::function<void()>& grant) {
    if (currency != PurchaseType::Diamond && currency != PurchaseType::Gold) return false;
    bool isPaid = false;
    InTransaction([&] {
        isPaid = PayPrice(currency, price, std::move(retry));
        if (isPaid) grant();
    });
    return isPaid;
}

} // namespace

// ---- Refills ----

EnergyGood::EnergyGood(const GoodsData& row)
    : goodsID_(row.goodsID), prices_(Purchase::GetPurchase(row.cost_type, row.cost)) {}

int64_t EnergyGood::PriceIn(PurchaseType currency) const {
    for (const Purchase& each : prices_)
        if (each.type == currency) return each.price;
    return 0;
}

bool EnergyGood::BuyGood(PurchaseType currency, int64_t count) {
    return PayAndGrant(
        currency, PriceIn(currency), [=, this] { BuyGood(currency, count); }, [&] { GetObjDirect(count); });
}

bool EnergyGood::BuyGood(PurchaseType currency, int64_t count, energyType energytype) {
    int64_t price = PriceIn(currency);
    if (auto constants = Row<Constant>(1); constants && energytype != energyType::gve) {
        price = Util::ToInt(energytype == energyType::pvp ? constants->value11 : constants->value10);
        if (count == 1) price /= 2;
    }
    if (!PayAndGrant(
            currency, price, [=, this] { BuyGood(currency, count, energytype); },
            [&] { GetObjDirect(count, energytype); }))
        return false;
    AnalyticsSDKManager::AnalyticsEvent("currency_change", E_AnalyticsType::QarnData,
                                        {{"change_count", "-" + std::to_string(price)},
                                         {"change_type", currency == PurchaseType::Diamond ? "gold" : "cash"},
                                         {"change_reason", "energy_buy"}});
    return true;
}

void EnergyGood::GetObjDirect(int64_t count) {
    PlayerOtherModes::Instance().Energy(energyType::pve).GetObjDirect(count);
}

void EnergyGood::GetObjDirect(int64_t count, energyType energytype) {
    PlayUISound("tilibuchong");
    AnalyticsSDKManager::AnalyticsEvent("energy_buy", E_AnalyticsType::Firebase, {});
    PlayerOtherModes::Instance().Energy(energytype).GetObjDirect(count);
    ReportStamina("energy_buy", energytype);
}

// ---- The player's stamina ----

EnergyValue::EnergyValue(energyType type) : energytype(type), balance_(BalanceName(type)) {
    constexpr int kInitialStamina[] = {0, 6, 10};
    energyValue =
        balance_.IsStored() ? static_cast<int>(balance_.Count()) : kInitialStamina[static_cast<int>(type)];
    energyTime = balance_.BelowMaxSince();
    auto constants = Row<Constant>(1);
    if (!constants) return;
    energyOne = MakeEnergyGood(constants->value3);
    energyFull = MakeEnergyGood(constants->value4);
    const std::pair<const SqlText&, const SqlText&> recoveryTimeAndMax[] = {
        {constants->value1, constants->value2},
        {constants->value5, constants->value6},
        {constants->value7, constants->value8}};
    recoveryTime = Util::ToInt(recoveryTimeAndMax[static_cast<int>(type)].first);
    MaxNotVIPEnergy = Util::ToInt(recoveryTimeAndMax[static_cast<int>(type)].second);
}

int EnergyValue::MaxEnergy() const {
    const Player& player = *Player::player;
    if (energytype == energyType::pve) return MaxNotVIPEnergy + (player.IsVip() ? 2 : 0);
    auto premiumRow =
        player.CheckHavePVPPremium() ? Row<Constant>(energytype == energyType::pvp ? 19 : 22) : nullptr;
    return MaxNotVIPEnergy + (premiumRow ? Util::ToInt(premiumRow->value1) : 0);
}

void EnergyValue::StoreEnergyTime(DateTime belowMaxSince) {
    balance_.SetBelowMaxSince(energyTime = belowMaxSince);
}

bool EnergyValue::ChangeEnergy(float energyChange) {
    if (energyChange < 0 && static_cast<float>(energyValue) + energyChange < 0) return false;
    if (energyChange == 0) return true;
    InTransaction([&] {
        if (energyChange < 0 && energyValue >= MaxEnergy()) StoreEnergyTime(TimerMgr::Instance().GetNow());
        GetObjDirect(static_cast<int>(energyChange));
    });
    return true;
}

void EnergyValue::ChangeMaxEnergy() {
    if (energyValue > MaxEnergy()) ChangeEnergy(static_cast<float>(MaxEnergy() - energyValue));
}

void EnergyValue::GetObjDirect(int64_t energyChange) {
    energyValue += static_cast<int>(energyChange);
    if (energyValue <= 0) {
        if (energytype == energyType::pve)
            AnalyticsSDKManager::AnalyticsEvent("energy_out", E_AnalyticsType::Firebase, {});
        ReportStamina("energy_out", energytype);
    }
    balance_.SetCount(energyValue);
    OnEnergyChanged.Raise(energyValue);
    if (energyChange != 0) OnEnergyChangedValue.Raise(static_cast<int>(energyChange));
    EventCenter::Dispatch(ConstKey::Event_OnEnergyChanged, energyValue);
    EventCenter::Dispatch(ConstKey::Event_OnEnergyChangedWithOffset, energyValue,
                          static_cast<int>(energyChange), energytype);
}

int EnergyValue::GetRemainSecondsToNext() {
    const DateTime now = TimerMgr::Instance().GetNow();
    if (energyTime == DateTime()) energyTime = now;
    return RecoveryTime() - static_cast<int>(now - energyTime);
}

void EnergyValue::TimerAddEnergy(int addedEnergy) {
    InTransaction([&] {
        GetObjDirect(addedEnergy);
        StoreEnergyTime(energyValue == MaxEnergy() ? DateTime() : energyTime.AddSeconds(RecoveryTime()));
    });
}

bool EnergyValue::BuyOneEnergy(PurchaseType currency) {
    return energyOne && energyOne->BuyGood(currency, 1, energytype);
}

bool EnergyValue::BuyFullEnergy(PurchaseType currency) {
    const int missingStamina = MaxEnergy() - energyValue;
    return missingStamina > 0 && energyFull && energyFull->BuyGood(currency, missingStamina, energytype);
}

} // namespace game
