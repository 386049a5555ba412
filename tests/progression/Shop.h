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

    ShopBase() { Again(); }
    ~ShopBase() override { engine::Time::SetUnixClock({}); }

    // Runs the game again on the same phone.
    void Again(const std::function<void()>& change = {}) {
        Start(change);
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
    static std::string OnShelf() {
        std::string ids;
        for (const game::PurchaseItem* item : game::PurchaseSystem::Instance().OnShelf())
            ids += (ids.empty() ? "" : " ") + std::to_string(item->m_data->ID);
        return ids;
    }
    static void Unlock(int ground) {
        Hunter().UpdateHunterScoreTest(Row<game::HuntingGround>(ground)->UnlockScore);
        Hunter().CheckLockChapter();
        game::EventCenter::Dispatch(game::ConstKey::Event_HunterUnLockChapterUpdate);
    }
    void Run(double seconds = 0.1) { device.runtime->Run(seconds); }
    int64_t Midnight() const { // seconds until midnight
        const game::DateTime local = game::DateTime::FromUnix(now).UtcToLocal();
        return static_cast<int64_t>(local.Date().AddDays(1) - local);
    }

    static void Add(Belongings& all, const game::HunterChestInfo& more) {
        switch (more.AwardType) {
        case game::ChestAwardType::Currency: all[more.CurrencyID] += more.CurrencyCount; break;
        case game::ChestAwardType::WeaponDebris:
            all["rifle " + std::to_string(more.WeaponDebrisID)] += more.WeaponDebrisCount;
            break;
        case game::ChestAwardType::Bullet:
            all["bullet " + std::to_string(more.BulletID)] += more.BulletCount;
            break;
        }
    }
    static Belongings Owned() {
        Belongings all{{"gold", static_cast<int>(Hunter().HunterGold.ownCount)},
                       {"diamond", Hunter().HunterDiamond}};
        for (const auto& row : Table<game::HunterPlayerWeaponDebrisData>().tableList())
            all["rifle " + std::to_string(row->DebrisID)] = row->Count;
        for (const auto& row : Table<game::HunterPlayerBulletData>().tableList())
            all["bullet " + std::to_string(row->BulletID)] = row->ReleaseNum;
        return all;
    }
};
