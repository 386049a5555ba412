#include "game/player/weapons/WeaponInfo.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/LocalFileMgr.h"
#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/PlayerEvents.h"
#include "game/player/goods/Currencies.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"

namespace game {

namespace {

constexpr int kNormalLevels = 6; // levels of a part in the tables; higher ones are computed
constexpr int kFirstWeaponId = 130101;

} // namespace

WeaponInfo::WeaponInfo(WeaponSystem& theSystem, std::shared_ptr<WeaponData> row)
    : weaponData(std::move(row)), weaponID(weaponData->ID), type(static_cast<WeaponType>(weaponData->type)),
      name(weaponData->name), arrowCountOnce(std::max(weaponData->arrowCountOnce, 1)), system(theSystem) {
    purchases = Purchase::GetPurchase(weaponData->costType, weaponData->cost);
    if (weaponData->iapID != 0) {
        std::string productId = std::to_string(weaponData->iapID);
        if (auto productRow =
                Table<IapData>().Where([&](const IapData& each) { return each.iapID == productId; })) {
            iapID = productRow->iapID;
            dicount = Util::ToFloat(Random::Pick(Util::Split(productRow->discount, '_')));
            goodType = GoodType::RMB;
        }
    }
    isDicount = dicount != 1;
    SelfPartData = Table<WeaponPartData>().WhereList(
        [this](const WeaponPartData& part) { return part.weaponID == weaponID; });
    EventCenter::GetEvent(ConstKey::Event_VIPChange)->Register(this, &WeaponInfo::OnVipChanged);
}

WeaponInfo::~WeaponInfo() = default;

// ---- Parts ----

std::vector<std::shared_ptr<PlayerWeaponPartData>> WeaponInfo::PlayerPartRows() const {
    return Table<PlayerWeaponPartData>().WhereList(
        [this](const PlayerWeaponPartData& part) { return part.weaponID == weaponID; });
}

static std::shared_ptr<WeaponPartData> FindLevelRow(const std::vector<std::shared_ptr<WeaponPartData>>& rows,
                                                    int partId, int level) {
    for (const auto& row : rows)
        if (row->partID == partId && row->level == level) return row;
    return nullptr;
}

void WeaponInfo::InitPlayerData(bool isOwned,
                                const std::vector<std::shared_ptr<PlayerWeaponPartData>>& partData) {
    if (isOwned) {
        owenState = OwnState::Owend;
        for (const auto& playerRow : partData) {
            auto slot = static_cast<WeaponPartName>(playerRow->partType);
            if (partInfo.contains(slot)) continue;
            auto levelRow = FindLevelRow(SelfPartData, playerRow->partType, playerRow->level);
            bool isRowComputed = playerRow->level > kNormalLevels ||
                                 (slot == WeaponPartName::Muffler && playerRow->level >= 3);
            if (!levelRow && isRowComputed)
                levelRow =
                    system.GetNewWeaponPartData(weaponID, playerRow->partType, playerRow->level, *this);
            if (levelRow)
                partInfo[slot] = std::make_shared<WeaponPartInfo>(*this, levelRow, PlayerPartRows());
            else
                Log::Error("weapon " + std::to_string(weaponID) + " has no part " +
                           std::to_string(playerRow->partType) + " of level " +
                           std::to_string(playerRow->level));
        }
    } else {
        for (const auto& slotRow : Table<WeaponPartTypeData>().tableList()) {
            if (slotRow->weaponType != weaponData->type) continue;
            auto levelRow = FindLevelRow(SelfPartData, slotRow->partID, 1);
            if (!levelRow) {
                owenState = OwnState::Error;
                return;
            }
            partInfo[static_cast<WeaponPartName>(slotRow->partID)] =
                std::make_shared<WeaponPartInfo>(*this, levelRow, PlayerPartRows());
        }
    }
    if (auto arrowRest = partInfo.find(WeaponPartName::Rest); arrowRest != partInfo.end())
        currentShowWeaponPart = arrowRest->second;
}

void WeaponInfo::UpdatePart(WeaponPartName partName, PurchaseType currency) {
    auto attachedPart = partInfo.find(partName);
    if (attachedPart == partInfo.end()) return;
    if (auto nextLevelPart = attachedPart->second->nextLevel()) nextLevelPart->Update(currency);
    std::shared_ptr<WeaponPartInfo> currentPart = partInfo[partName];
    onUpdatePart.Raise(currentPart);
    system.RaisePartUpdated(*this, partName, currentPart->level);
}

int64_t WeaponInfo::UpdatePartPrice() const {
    auto shownPart = system.currShowWeapon ? system.currShowWeapon->currentShowWeaponPart : nullptr;
    auto shownNextLevelPart = shownPart ? shownPart->nextLevel() : nullptr;
    auto attachedPart = shownNextLevelPart ? partInfo.find(shownNextLevelPart->partID) : partInfo.end();
    auto ownNextLevelPart = attachedPart != partInfo.end() ? attachedPart->second->nextLevel() : nullptr;
    return ownNextLevelPart ? ownNextLevelPart->UpdateCost(PurchaseType::Gold) : 0;
}

std::shared_ptr<WeaponPartInfo> WeaponInfo::GetPartInfo(WeaponPartName partName, int level) {
    auto levelRow = level > kNormalLevels
                        ? system.GetNewWeaponPartData(weaponID, static_cast<int>(partName), level, *this)
                        : FindLevelRow(SelfPartData, static_cast<int>(partName), level);
    return levelRow ? std::make_shared<WeaponPartInfo>(*this, levelRow, PlayerPartRows()) : nullptr;
}

std::shared_ptr<WeaponPartInfo> WeaponInfo::GetNextLevelPart(WeaponPartName partName) {
    auto attachedPart = partInfo.find(partName);
    if (attachedPart == partInfo.end()) return nullptr;
    auto levelRow = FindLevelRow(SelfPartData, static_cast<int>(partName), attachedPart->second->level + 1);
    return levelRow ? std::make_shared<WeaponPartInfo>(*this, levelRow, PlayerPartRows()) : nullptr;
}

void WeaponInfo::InitPartData(int level) {
    for (WeaponPartName slot :
         {WeaponPartName::Rest, WeaponPartName::Arrow, WeaponPartName::Body, WeaponPartName::String})
        if (!partInfo.contains(slot))
            if (auto levelRow = system.GetNewWeaponPartData(weaponID, static_cast<int>(slot), level, *this))
                partInfo[slot] = std::make_shared<WeaponPartInfo>(*this, levelRow, PlayerPartRows());
}

// ---- Properties ----

WeaponProperties WeaponInfo::Properties() const {
    return WeaponProperties::Of(*weaponData);
}

WeaponProperties WeaponInfo::MaxProperties() const {
    const WeaponData& row = *weaponData;
    return {row.max_damage,      row.max_range, row.max_stability, row.max_reloadTime,
            row.max_fullBowTime, row.max_zoom,  row.max_maxArrow,  row.max_shotInterval};
}

float WeaponInfo::GetWeaponProperty(WeaponPropertyType property) const {
    float sum = WeaponPropertyExtension::GetWeaponPropertyBaseValue(*this, property);
    for (const auto& [slot, part] : partInfo)
        sum += WeaponPropertyExtension::GetWeaponPropertyBaseValue(*part, property);
    return sum;
}

float WeaponInfo::GetUiAmplifierStability() const {
    float sum = weaponData->amplifierStability;
    for (const auto& [slot, part] : partInfo) sum += part->data->amplifierStability;
    return sum;
}

int WeaponInfo::GetWeaponLevel() const {
    int sum = 0;
    for (const auto& [slot, part] : partInfo) sum += part->level;
    return sum;
}

float WeaponInfo::GetPartInfoNormallevelAdd() const {
    int sum = 0;
    for (const auto& [slot, part] : partInfo) sum += std::min(part->level, kNormalLevels) - 1;
    return static_cast<float>(sum);
}

float WeaponInfo::GetPartInfoBreaklevelProgress() const {
    int reachedBreakLevels = 0, possibleBreakLevels = 0;
    for (const auto& [slot, part] : partInfo) {
        reachedBreakLevels += std::max(part->level - kNormalLevels, 0);
        possibleBreakLevels += part->breakMaxLevel;
    }
    return possibleBreakLevels == 0
               ? 1
               : static_cast<float>(reachedBreakLevels) / static_cast<float>(possibleBreakLevels);
}

bool WeaponInfo::WeaponIsMaxLevel() const {
    return std::ranges::all_of(partInfo, [](const auto& each) { return each.second->IsMaxLevel; });
}

// ---- Price ----

bool WeaponInfo::ContainPurchase(PurchaseType currency) const {
    return std::ranges::any_of(purchases, [currency](const Purchase& each) { return each.type == currency; });
}

int64_t WeaponInfo::PriceOf(PurchaseType currency, int64_t count) const {
    float priceFactor = Special_discount != 1       ? Special_discount
                        : isDicount && dicount != 0 ? 1 - dicount
                                                    : 1;
    for (const Purchase& each : purchases)
        if (each.type == currency) return Reduced(count * each.price, priceFactor);
    return 0;
}

bool WeaponInfo::BuyGood(PurchaseType currency, int64_t count) {
    if (owenState == OwnState::Owend) return false;
    if (currency == PurchaseType::ThankIntegral) return PayWithPoints();
    int64_t price = PriceOf(currency, count);
    if (!PayPrice(currency, price, [this, currency, count] { BuyGood(currency, count); })) return false;
    GetObjDirect(count);
    if (currency == PurchaseType::PVPGold) return true;
    std::string currencyName = currency == PurchaseType::Diamond ? "gold" : "cash"; // names in the reports
    AnalyticsSDKManager::AnalyticsEvent(
        "purchase_weapon", E_AnalyticsType::QarnData,
        {{"weapon_id", std::to_string(weaponID)}, {"buy_type", currencyName}});
    AnalyticsSDKManager::AnalyticsEvent("currency_change", E_AnalyticsType::QarnData,
                                        {{"change_count", "-" + std::to_string(price)},
                                         {"change_type", currencyName},
                                         {"change_reason", "weapon_buyweapon"}});
    return true;
}

bool WeaponInfo::BuyWeapon(PurchaseType currency, int64_t count, float priceFactor) {
    Special_discount = priceFactor;
    return BuyGood(currency, count);
}

void WeaponInfo::GetObjDirect(int64_t) {
    AnalyticsSDKManager::AnalyticsEvent("buyweapon", E_AnalyticsType::Firebase);
    if (owenState == OwnState::Owend) return;
    owenState = OwnState::Owend;
    EventCenter::Dispatch(ConstKey::Newbie_OwnTypeWeapon);
    EventCenter::Dispatch(ConstKey::Newbie_OwnWeapon);
    StoreOwnership(weaponID != kFirstWeaponId);
    if (weaponID == kFirstWeaponId) system.EquipWeapon(this);
    system.onBuysuccess.Raise(this);
}

void WeaponInfo::StoreOwnership(bool includesParts) {
    PlayerWeaponData weaponRow;
    weaponRow.weaponID = weaponID;
    Table<PlayerWeaponData>().Insert(weaponRow);
    if (!includesParts) return;
    std::vector<std::shared_ptr<PlayerWeaponPartData>> partRows;
    for (auto part = partInfo.rbegin(); part != partInfo.rend(); ++part) {
        partRows.push_back(std::make_shared<PlayerWeaponPartData>());
        partRows.back()->weaponID = weaponID;
        partRows.back()->partType = static_cast<int>(part->second->partID);
        partRows.back()->level = part->second->level;
    }
    Table<PlayerWeaponPartData>().InsertAll(partRows);
}

void WeaponInfo::RefreshWeaponDiscount() {
    isDicount = false;
    dicount = 1;
    auto applySavedDiscount = [this](const std::string& idKey, const std::string& valueKey) {
        if (LocalFileMgr::GetInt(idKey, -1) != weaponID) return;
        isDicount = true;
        dicount = LocalFileMgr::GetFloat(valueKey);
    };
    std::string typeName = ToText(type);
    applySavedDiscount("SpecialDiscountWeaponInfoID", "SpecialDiscountWeaponInfo");
    // The normal discount replaces the special one if both are for this weapon.
    applySavedDiscount("NormalDiscountWeaponInfoID" + typeName, "NormalDiscountWeaponInfo" + typeName);
}

void WeaponInfo::SetTemporaryDiscount(float discount) {
    isDicount = true;
    dicount = discount;
}

} // namespace game
