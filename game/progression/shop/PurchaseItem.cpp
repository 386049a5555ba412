#include "game/progression/shop/PurchaseItem.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/services/Preferences.h"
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
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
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

void CountPackage(int id) {
    PlayerGiftSystem& packages = PlayerGiftSystem::Instance();
    auto bought = packages.GetData(id);
    if (!bought) bought = std::make_shared<PlayerGiftNumData>();
    ++bought->buyNum;
    packages.SaveData(id, bought);
}

} // namespace

PurchaseItem::PurchaseItem(std::shared_ptr<PurchaseItemData> row)
    : m_data(std::move(row)), iapData(ProductOf(*m_data)), sku(iapData ? iapData->googlePlay : ""),
      contents_(ReadContents()) {}

std::string PurchaseItem::Label() const {
    return "good " + std::to_string(m_data->ID);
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
    if (m_data->type != static_cast<int>(PurchaseItemType::Chest)) return m_data->diamond_price;
    int price = 0;
    for (auto [chest, count] : ChestsIn(*m_data)) price += Row<HuntingChest>(chest)->cost * count;
    return price;
}

bool PurchaseItem::BringsSomething() const {
    return !contents_.empty() || m_data->portrait != 0 || !ChestsIn(*m_data).empty();
}

std::string PurchaseItem::FirstPurchaseKey(int ID) {
    return "UserSetOnceFirstRecharge" + Player::player->UID + std::to_string(ID);
}

bool PurchaseItem::IsDoubled() const {
    return m_data->isDouble == 1 && engine::Preferences().Int(FirstPurchaseKey(m_data->ID)) != 1;
}

Rewards PurchaseItem::ReadContents() const {
    Rewards contents;
    const CultivateSystem& systems = CultivateSystem::Instance();
    const char* kUnknown = "PurchaseItemData={0} 没有找到目标{1}:{2}";
    for (std::string_view part : Util::Split(m_data->weapon, '_')) {
        const int id = Util::ToInt(part);
        if (id == 0) continue;
        if (systems.hunterWeaponSystem->GetWeapon(id))
            contents.push_back(
                {.AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = id, .WeaponDebrisCount = 1});
        else
            GameDebug::LogError(FormatText(kUnknown, m_data->ID, "武器,weaponId", id));
    }
    for (std::string_view entry : Util::Split(m_data->bullet, '|')) {
        const std::vector<std::string_view> parts = Util::Split(entry, '_');
        const int id = Util::ToInt(parts[0]), count = parts.size() > 1 ? Util::ToInt(parts[1]) : 0;
        if (id == 0 || count <= 0) continue;
        if (systems.hunterBulletSystem->GetBullet(id))
            contents.push_back({.AwardType = ChestAwardType::Bullet, .BulletID = id, .BulletCount = count});
        else
            GameDebug::LogError(FormatText(kUnknown, m_data->ID, "子弹,bulletId", id));
    }
    for (auto [which, amount] :
         {std::pair("diamond", m_data->diamond), {"gold", m_data->gold}, {"gold", m_data->hunterGold}})
        if (amount > 0)
            contents.push_back(
                {.AwardType = ChestAwardType::Currency, .CurrencyID = which, .CurrencyCount = amount});
    return contents;
}

// ---- Buying ----

void PurchaseItem::BuyIap(const std::string& place, Done done, std::function<void()> failed) {
    StorePurchases::Instance().Buy(*this, place, std::move(done), std::move(failed));
}

void PurchaseItem::BuyItemUseDiamond(const std::string&, Done done, std::function<void()> failed) {
    HunterPlayer& player = *HunterPlayer::hunterPlayer;
    const int price = DiamondPrice();
    const bool isSold = price > 0 && BringsSomething();
    if (!isSold) engine::Log::Error(Label() + " can't be had for diamonds");
    if (isSold && player.HunterDiamond < price)
        BlackFlyTipSpawner::Show(LanguageController::Instance().GetContent("hunt_210"));
    if (!isSold || player.HunterDiamond < price) {
        if (failed) failed();
        return;
    }
    Rewards rewards;
    Together([&] {
        player.UpdateHunterDiamond(-price);
        rewards = Unpack();
    });
    if (done) done(rewards);
    if (m_data->type == static_cast<int>(PurchaseItemType::Chest))
        HuntingChestSystem::ShowOpened(ChestsIn(*m_data).front().first, rewards, "GiftBagUI_Special");
}

// ---- Granting ----

Rewards PurchaseItem::GetObjDirect(float times) {
    const bool isFirst = times != 0 && IsDoubled();
    Rewards rewards;
    Together([&] {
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
    });
    if (isFirst) engine::Preferences().SetInt(FirstPurchaseKey(m_data->ID), 1);
    if (m_data->unAdvertising) Player::player->SetUnAD(true);
    return rewards;
}

Rewards PurchaseItem::Unpack(float times, bool doubled) {
    Rewards rewards;
    Together([&] {
        for (HunterChestInfo each : contents_) {
            if (each.AwardType == ChestAwardType::WeaponDebris) // enough to unlock it
                each.WeaponDebrisCount = CultivateSystem::Instance().hunterWeaponSystem->GetWeaponUpdateCoust(
                    each.WeaponDebrisID, 1);
            if (each.AwardType == ChestAwardType::Currency)
                each.CurrencyCount = static_cast<int>(times * static_cast<float>(each.CurrencyCount) *
                                                      (std::exchange(doubled, false) ? 2.0f : 1.0f));
            HuntingChestSystem::Grant(each);
            rewards = HuntingChestSystem::MergeChestData(std::move(rewards), {each});
        }
        for (auto [chest, count] : ChestsIn(*m_data))
            for (int i = 0; i < count; ++i)
                rewards = HuntingChestSystem::MergeChestData(
                    std::move(rewards), CultivateSystem::Instance().huntingChestSystem->OpenChest(chest));
        Player::player->GetHeadImage(m_data->portrait);
        if (m_data->score > 0) Player::player->currencyIntegral.GetObjDirect(m_data->score);
    });
    return rewards;
}

} // namespace game
