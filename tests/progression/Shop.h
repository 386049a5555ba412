// A test of the shop: what the player owns, the items by their IDs, and a clock that the test moves.
#pragma once

#include <map>

#include "engine/frame/Time.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "tests/player/PlayerTest.h"

struct ShopBase : PlayerTest {
    using Rewards = game::PurchaseItem::Rewards;
    using Belongings = std::map<std::string, int>;
    static constexpr int kGold = 2001, kDiamonds = 3001, kFreeChest = 1001, kFreeDiamonds = 3005;

    double now = 1.79e9;

    ShopBase() { RestartShop(); }
    ~ShopBase() override { engine::Time::SetUnixClock({}); }

    // Runs the game again on the same phone.
    void RestartShop(const std::function<void()>& editTables = {}) {
        Start(editTables);
        StartShop();
    }
    // Sets the clock and starts the shop. `IsKilledBefore` starts the game without the shop.
    void StartShop() {
        engine::Time::SetUnixClock([this] { return now; });
        game::PurchaseSystem::Instance().Init({});
    }

    static game::PurchaseItem& Item(int id) { return *game::PurchaseSystem::Instance().GetPurchaseItems(id); }
    // Returns the item's slot among the free offers of its kind, in the order of the table.
    static int SlotOf(const game::PurchaseItemData& item) {
        int slot = 0;
        for (const auto& row : Table<game::PurchaseItemData>().tableList())
            slot += row->ID < item.ID && row->type == item.type && row->Stype >= 4;
        return slot;
    }
    static std::string PacksOnSale() {
        std::string ids;
        for (const game::PurchaseItem* item : game::PurchaseSystem::Instance().OnShelf())
            ids += (ids.empty() ? "" : " ") + std::to_string(item->m_data->ID);
        return ids;
    }
    static void UnlockGround(int ground) {
        Hunter().UpdateHunterScoreTest(Row<game::HuntingGround>(ground)->UnlockScore);
        Hunter().CheckLockChapter();
        game::EventCenter::Dispatch(game::ConstKey::Event_HunterUnLockChapterUpdate);
    }
    void Run(double seconds = 0.1) { device.runtime->Run(seconds); }
    int64_t SecondsToMidnight() const {
        const game::DateTime localTime = game::DateTime::FromUnix(now).UtcToLocal();
        return static_cast<int64_t>(localTime.Date().AddDays(1) - localTime);
    }

    static void AddReward(Belongings& belongings, const game::HunterChestInfo& reward) {
        switch (reward.AwardType) {
        case game::ChestAwardType::Currency: belongings[reward.CurrencyID] += reward.CurrencyCount; break;
        case game::ChestAwardType::WeaponDebris:
            belongings["rifle " + std::to_string(reward.WeaponDebrisID)] += reward.WeaponDebrisCount;
            break;
        case game::ChestAwardType::Bullet:
            belongings["bullet " + std::to_string(reward.BulletID)] += reward.BulletCount;
            break;
        }
    }
    static Belongings PlayerBelongings() {
        Belongings belongings{{"gold", static_cast<int>(Hunter().HunterGold.ownCount)},
                              {"diamond", Hunter().HunterDiamond}};
        for (const auto& row : Table<game::HunterPlayerWeaponDebrisData>().tableList())
            belongings["rifle " + std::to_string(row->DebrisID)] = row->Count;
        for (const auto& row : Table<game::HunterPlayerBulletData>().tableList())
            belongings["bullet " + std::to_string(row->BulletID)] = row->ReleaseNum;
        return belongings;
    }
};
