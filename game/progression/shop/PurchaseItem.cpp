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

std::shared_ptr<IapData> FindProduct(const PurchaseItemData& row) {
    if (row.iapID.empty()) return nullptr;
    return Table<IapData>().Where([&](const IapData& product) { return product.iapID == row.iapID; });
}

std::vector<std::pair<int, int>> ChestsIn(const PurchaseItemData& row) {
    return HuntingChestSystem::SplitPurchaseItemDataChest(row.chest == "0" ? "" : row.chest);
}

bool IsHolidayItem(const PurchaseItemData& row) {
    return row.type >= static_cast<int>(PurchaseItemType::ThanksSpecialItem) &&
           row.type <= static_cast<int>(PurchaseItemType::ThanksSeal);
}

void CountPackagePurchase(int itemId) {
    PlayerGiftSystem& giftSystem = PlayerGiftSystem::Instance();
    auto giftRow = giftSystem.GetData(itemId);
    if (!giftRow) giftRow = std::make_shared<PlayerGiftNumData>();
    ++giftRow->buyNum;
    giftSystem.SaveData(itemId, giftRow);
}

} // namespace

PurchaseItem::PurchaseItem(std::shared_ptr<PurchaseItemData> row)
    : m_data(std::move(row)), iapData(FindProduct(*m_data)), sku(iapData ? iapData->googlePlay : "") {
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
    for (auto [chestId, count] : ChestsIn(*m_data)) price += Row<HuntingChest>(chestId)->cost * count;
    return price;
}

std::string PurchaseItem::FindProblem() const {
    if (!contentError_.empty()) return contentError_;
    const size_t chestCount = ChestsIn(*m_data).size();
    const bool hasChestText = !m_data->chest.empty() && m_data->chest != "0";
    if (hasChestText && chestCount < Util::Split(m_data->chest, '|').size())
        return "there is no chest " + m_data->chest;
    if (contents_.empty() && chestCount == 0 && m_data->portrait == 0 && m_data->score <= 0)
        return "it brings nothing";

    if (m_data->Stype != static_cast<int>(HunterShopGetWayType::cash)) return {};
    if (sku.empty()) return "it has no product in the store";
    const auto& products = PurchaseSystem::Instance().goodsList; // empty until the store has answered
    const bool isKnownToStore =
        products.empty() || std::ranges::find(products, sku, &DetailsInfo::productId) != products.end();
    return isKnownToStore ? "" : "the store doesn't know " + sku;
}

bool PurchaseItem::CanBeSold() const {
    const std::string problem = FindProblem();
    if (!problem.empty()) Log::Error(Label() + " isn't sold: " + problem);
    return problem.empty();
}

bool PurchaseItem::IsDoubled() const {
    return m_data->isDouble == 1 && KeptFirstPurchase(Player::player->UID, m_data->ID) != 1;
}

void PurchaseItem::ReadContents() {
    const CultivateSystem& systems = CultivateSystem::Instance();
    auto reportUnknown = [this](const char* kindInChinese, std::string_view entryText, const char* kindName,
                                int id) {
        GameDebug::LogError(FormatText("PurchaseItemData={0} 没有找到目标{1}{2},weaponId:{3}", m_data->ID,
                                       kindInChinese, entryText, id));
        if (contentError_.empty())
            contentError_ = "there is no " + std::string(kindName) + " " + std::to_string(id);
    };
    for (std::string_view idText : Util::Split(m_data->weapon, '_')) {
        const int id = Util::ToInt(idText);
        if (id == 0) continue;
        if (systems.hunterWeaponSystem->GetWeapon(id))
            contents_.push_back(
                {.AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = id, .WeaponDebrisCount = 1});
        else
            reportUnknown("武器", idText, "rifle", id);
    }
    for (std::string_view bulletText : Util::Split(m_data->bullet, '|')) {
        const std::vector<std::string_view> idAndCount = Util::Split(bulletText, '_');
        const int id = Util::ToInt(idAndCount[0]),
                  count = idAndCount.size() > 1 ? Util::ToInt(idAndCount[1]) : 0;
        if (id == 0 || count <= 0) continue;
        if (systems.hunterBulletSystem->GetBullet(id))
            contents_.push_back({.AwardType = ChestAwardType::Bullet, .BulletID = id, .BulletCount = count});
        else
            reportUnknown("子弹", bulletText, "bullet", id);
    }
    for (auto [currencyId, amount] : {std::pair("diamond", m_data->diamond),
                                      {"gold", m_data->gold},
                                      {"gold", m_data->hunterGold},
                                      {"pvpGold", m_data->pvpGold}})
        if (amount > 0)
            contents_.push_back(
                {.AwardType = ChestAwardType::Currency, .CurrencyID = currencyId, .CurrencyCount = amount});
}

// ---- Buying ----

void PurchaseItem::BuyIap(const std::string& openedBy, Done onBought, std::function<void()> onFailed) {
    StorePurchases::Instance().Buy(*this, openedBy, std::move(onBought), std::move(onFailed));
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

void PurchaseItem::BuyItemUseDiamond(const std::string& openedBy, Done onBought,
                                     std::function<void()> onFailed) {
    HunterPlayer& career = *HunterPlayer::hunterPlayer;
    const int price = DiamondPrice();
    const bool isForSale = price > 0 && CanBeSold();
    if (!isForSale) Log::Error(Label() + " can't be had for diamonds");
    if (!isForSale || career.HunterDiamond < price) {
        BlackFlyTipSpawner::Show(Words(isForSale ? "hunt_210" : "hunt_235"));
        if (onFailed) onFailed();
        return;
    }
    Rewards rewards;
    InTransaction([&] {
        career.UpdateHunterDiamond(-price);
        rewards = Unpack();
    });
    if (onBought) onBought(rewards);
    if (IsChest())
        HuntingChestSystem::ShowOpened(ChestsIn(*m_data).front().first, rewards, openedBy);
    else if (m_data->type != static_cast<int>(PurchaseItemType::Gold))
        StorePurchases::PlaySound();
}

// ---- Granting ----

Rewards PurchaseItem::Grant(float multiplier) {
    const bool isFirstPurchase = multiplier != 0 && IsDoubled();
    Rewards rewards;
    InTransaction([&] {
        rewards = Unpack(multiplier == 0 ? 1 : multiplier, isFirstPurchase);
        if (isFirstPurchase) {
            FirstPurchaseStatus purchaseRow;
            purchaseRow.goodsID = m_data->ID;
            purchaseRow.playerUid = Player::player->UID;
            purchaseRow.PurchaseStatus = 1;
            Table<FirstPurchaseStatus>().Insert(purchaseRow);
        }
        GiftShelves::Instance().CountSale(*this);
        if (IsPackage()) CountPackagePurchase(m_data->ID);
        if (m_data->unAdvertising) StoredBalance(StoredBalance::kNoAds).SetCount(1);
    });
    if (isFirstPurchase) KeptFirstPurchase(Player::player->UID, m_data->ID) = 1;
    if (m_data->unAdvertising) Player::player->SetUnAD(true);
    return rewards;
}

Rewards PurchaseItem::Unpack(float multiplier, bool isFirstDoubled) {
    GameDebug::Log(FormatText("PurchaseItem {0} {1} GetObjDirect Items.count={2}", m_data->ID, m_data->iapID,
                              contents_.size()));
    Rewards rewards;
    // Multiplies an amount by `multiplier`. If `isFirstDoubled` is set, the first call also doubles its
    // amount. Calculates in floats, where 1.3 * 100 is 130 and not 129.
    auto multiplyAmount = [&](int amount) {
        return static_cast<int>(multiplier * static_cast<float>(amount) *
                                (std::exchange(isFirstDoubled, false) ? 2 : 1));
    };
    InTransaction([&] {
        for (HunterChestInfo reward : contents_) {
            if (reward.AwardType == ChestAwardType::WeaponDebris) // as many pieces as unlock the rifle
                reward.WeaponDebrisCount = Rifles().GetWeaponUpdateCoust(reward.WeaponDebrisID, 1);
            if (reward.AwardType == ChestAwardType::Currency)
                reward.CurrencyCount = multiplyAmount(reward.CurrencyCount);
            HuntingChestSystem::Grant(reward);
            rewards = HuntingChestSystem::MergeChestData(std::move(rewards), {reward});
        }
        for (auto [chestId, count] : ChestsIn(*m_data))
            for (int i = 0; i < count; ++i)
                rewards = HuntingChestSystem::MergeChestData(std::move(rewards), Chests().OpenChest(chestId));
        Player::player->GetHeadImage(m_data->portrait);
        if (m_data->score > 0) Player::player->currencyIntegral.GetObjDirect(multiplyAmount(m_data->score));
        if (m_data->score > 0 && IsHolidayItem(*m_data))
            PlayerOtherModes::Instance().ThanksgivingDayIntegral.GetObjDirect(multiplyAmount(m_data->score));
    });
    return rewards;
}

} // namespace game
