#include "game/progression/shop/PurchaseItem.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/player/ShopTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerGiftSystem.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/goods/Balances.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/Kept.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/shop/GiftShelves.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/progression/shop/StorePurchases.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"

namespace game {

using Rewards = PurchaseItem::Rewards;

namespace {

std::shared_ptr<IapData> ProductOf(const PurchaseItemData& row) {
    if (row.iapID.empty()) return nullptr;
    return Table<IapData>().Where([&](const IapData& product) { return product.iapID == row.iapID; });
}

std::vector<std::pair<int, int>> ChestsIn(const PurchaseItemData& row) {
    return HuntingChestSystem::SplitPurchaseItemDataChest(row.chest == "0" ? "" : row.chest);
}

bool IsOfHoliday(const PurchaseItemData& row) {
    return row.type >= static_cast<int>(PurchaseItemType::ThanksSpecialItem) &&
           row.type <= static_cast<int>(PurchaseItemType::ThanksSeal);
}

void CountPackage(int id) {
    PlayerGiftSystem& packages = PlayerGiftSystem::Instance();
    auto bought = packages.GetData(id);
    if (!bought) bought = std::make_shared<PlayerGiftNumData>();
    ++bought->buyNum;
    packages.SaveData(id, bought);
}

} // namespace

PurchaseItem::PurchaseItem(std::shared_ptr<PurchaseItemData> row)
    : m_data(std::move(row)), iapData(ProductOf(*m_data)), sku(iapData ? iapData->googlePlay : "") {
    ReadContents();
}

std::string PurchaseItem::Label() const {
    return "item " + std::to_string(m_data->ID);
}

// ---- Offer ----

std::string PurchaseItem::IapPrice() const {
    if (!iapData) return {};
    std::string price = "US$" + ToText(iapData->usd_price);
    for (const DetailsInfo& details : PurchaseSystem::Instance().goodsList)
        if (details.productId == sku && !details.currencyPrice.empty()) price = details.currencyPrice;
    return price;
}

int PurchaseItem::DiamondPrice() const {
    if (!IsChest()) return m_data->diamond_price;
    int price = 0;
    for (auto [chest, count] : ChestsIn(*m_data)) price += Row<HuntingChest>(chest)->cost * count;
    return price;
}

std::string PurchaseItem::FindProblem() const {
    if (!unknown_.empty()) return unknown_;
    const size_t chests = ChestsIn(*m_data).size();
    const bool namesChests = !m_data->chest.empty() && m_data->chest != "0";
    if (namesChests && chests < Util::Split(m_data->chest, '|').size())
        return "there is no chest " + m_data->chest;
    if (contents_.empty() && chests == 0 && m_data->portrait == 0 && m_data->score <= 0)
        return "it brings nothing";

    if (m_data->Stype != static_cast<int>(HunterShopGetWayType::cash)) return {};
    if (sku.empty()) return "it has no product in the store";
    const auto& products = PurchaseSystem::Instance().goodsList; // empty until the store has answered
    const bool isKnown =
        products.empty() || std::ranges::find(products, sku, &DetailsInfo::productId) != products.end();
    return isKnown ? "" : "the store doesn't know " + sku;
}

bool PurchaseItem::CanBeSold() const {
    const std::string missing = FindProblem();
    if (!missing.empty()) Log::Error(Label() + " isn't sold: " + missing);
    return missing.empty();
}

bool PurchaseItem::IsDoubled() const {
    return m_data->isDouble == 1 && KeptFirstPurchase(Player::player->UID, m_data->ID) != 1;
}

void PurchaseItem::ReadContents() {
    const CultivateSystem& systems = CultivateSystem::Instance();
    auto note = [this](const char* kind, std::string_view entry, const char* what, int id) {
        GameDebug::LogError(
            FormatText("PurchaseItemData={0} 没有找到目标{1}{2},weaponId:{3}", m_data->ID, kind, entry, id));
        if (unknown_.empty()) unknown_ = "there is no " + std::string(what) + " " + std::to_string(id);
    };
    for (std::string_view part : Util::Split(m_data->weapon, '_')) {
        const int id = Util::ToInt(part);
        if (id == 0) continue;
        if (systems.hunterWeaponSystem->GetWeapon(id))
            contents_.push_back(
                {.AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = id, .WeaponDebrisCount = 1});
        else
            note("武器", part, "rifle", id);
    }
    for (std::string_view entry : Util::Split(m_data->bullet, '|')) {
        const std::vector<std::string_view> parts = Util::Split(entry, '_');
        const int id = Util::ToInt(parts[0]), count = parts.size() > 1 ? Util::ToInt(parts[1]) : 0;
        if (id == 0 || count <= 0) continue;
        if (systems.hunterBulletSystem->GetBullet(id))
            contents_.push_back({.AwardType = ChestAwardType::Bullet, .BulletID = id, .BulletCount = count});
        else
            note("子弹", entry, "bullet", id);
    }
    for (auto [which, amount] : {std::pair("diamond", m_data->diamond),
                                 {"gold", m_data->gold},
                                 {"gold", m_data->hunterGold},
                                 {"pvpGold", m_data->pvpGold}})
        if (amount > 0)
            contents_.push_back(
                {.AwardType = ChestAwardType::Currency, .CurrencyID = which, .CurrencyCount = amount});
}

// ---- Buying ----

void PurchaseItem::BuyIap(const std::string& place, Done done, std::function<void()> failed) {
    StorePurchases::Instance().Buy(*this, place, std::move(done), std::move(failed));
}

void PurchaseItem::BuyIap(int, const std::string& cartType, ProductCallback callBack,
                          ProductCallback failed) {
    BuyIap(
        cartType,
        [this, callBack = std::move(callBack)](const Rewards&) {
            if (callBack) callBack(sku);
        },
        [failed = std::move(failed)] {
            if (failed) failed("购买失败");
        });
}

void PurchaseItem::BuyCallBack(bool isSuccess) {
    if (!isSuccess) return;
    StorePurchases::PlaySound();
    GetObjDirect(1);
    RaiseSold();
}

void PurchaseItem::RaiseSold() {
    onBuySuccess.Raise(sku);
    onBuySuccess.Clear();
}

void PurchaseItem::BuyItemUseDiamond(const std::string& place, Done done, std::function<void()> failed) {
    HunterPlayer& player = *HunterPlayer::hunterPlayer;
    const int price = DiamondPrice();
    const bool isSold = price > 0 && CanBeSold();
    if (!isSold) Log::Error(Label() + " can't be had for diamonds");
    if (!isSold || player.HunterDiamond < price) {
        BlackFlyTipSpawner::Show(Words(isSold ? "hunt_210" : "hunt_235"));
        if (failed) failed();
        return;
    }
    Rewards rewards;
    InTransaction([&] {
        player.UpdateHunterDiamond(-price);
        rewards = Unpack();
    });
    if (done) done(rewards);
    if (IsChest())
        HuntingChestSystem::ShowOpened(ChestsIn(*m_data).front().first, rewards, place);
    else if (m_data->type != static_cast<int>(PurchaseItemType::Gold))
        StorePurchases::PlaySound();
}

// ---- Granting ----

Rewards PurchaseItem::Grant(float times) {
    const bool isFirst = times != 0 && IsDoubled();
    Rewards rewards;
    InTransaction([&] {
        rewards = Unpack(times == 0 ? 1 : times, isFirst);
        if (isFirst) {
            FirstPurchaseStatus bought;
            bought.goodsID = m_data->ID;
            bought.playerUid = Player::player->UID;
            bought.PurchaseStatus = 1;
            Table<FirstPurchaseStatus>().Insert(bought);
        }
        GiftShelves::Instance().CountSale(*this);
        if (IsPackage()) CountPackage(m_data->ID);
        if (m_data->unAdvertising) StoredBalance(StoredBalance::kNoAds).SetCount(1);
    });
    if (isFirst) KeptFirstPurchase(Player::player->UID, m_data->ID) = 1;
    if (m_data->unAdvertising) Player::player->SetUnAD(true);
    return rewards;
}

Rewards PurchaseItem::Unpack(float times, bool doubled) {
    GameDebug::Log(FormatText("PurchaseItem {0} {1} GetObjDirect Items.count={2}", m_data->ID, m_data->iapID,
                              contents_.size()));
    Rewards rewards;
    // Multiplies an amount by `times`. If `doubled` is set, the first call also doubles its amount.
    // Calculates in floats, where 1.3 * 100 is 130 and not 129.
    auto amount = [&](int count) {
        return static_cast<int>(times * static_cast<float>(count) * (std::exchange(doubled, false) ? 2 : 1));
    };
    InTransaction([&] {
        for (HunterChestInfo each : contents_) {
            if (each.AwardType == ChestAwardType::WeaponDebris) // as many pieces as unlock the rifle
                each.WeaponDebrisCount = Rifles().GetWeaponUpdateCoust(each.WeaponDebrisID, 1);
            if (each.AwardType == ChestAwardType::Currency) each.CurrencyCount = amount(each.CurrencyCount);
            HuntingChestSystem::Grant(each);
            rewards = HuntingChestSystem::MergeChestData(std::move(rewards), {each});
        }
        for (auto [chest, count] : ChestsIn(*m_data))
            for (int i = 0; i < count; ++i)
                rewards = HuntingChestSystem::MergeChestData(std::move(rewards), Chests().OpenChest(chest));
        Player::player->GetHeadImage(m_data->portrait);
        if (m_data->score > 0) Player::player->currencyIntegral.GetObjDirect(amount(m_data->score));
        if (m_data->score > 0 && IsOfHoliday(*m_data))
            PlayerOtherModes::Instance().ThanksgivingDayIntegral.GetObjDirect(amount(m_data->score));
    });
    return rewards;
}

} // namespace game
