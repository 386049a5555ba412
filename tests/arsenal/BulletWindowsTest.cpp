// The list of bullets, and the window of a single kind.
#include "desktop/phone/DesktopPhone.h"
#include "engine/frame/Time.h"
#include "game/core/WinName.h"
#include "game/player/weapons/RiflePages.h"
#include "tests/arsenal/ArsenalStage.h"
#include "tests/progression/Shop.h"

namespace {

struct BulletWindows : ArsenalStage {
    BulletWindows() {
        for (auto [id, count] : {std::pair(220201, 24), {220202, 8}, {220401, 12}})
            Bullets().ChangeBulletNum(id, count);
        Bullets().EquipBullet(220201);
    }
};

TEST_F(BulletWindows, TheListCanBeSortedAndKeepsItsOrder) {
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterBulletsUI));
    EXPECT_EQ(ListedInitials(), "HNRPL"); // the equipped kind, others in stock, those for sale
    Picture("bullets");
    const struct {
        const char *key, *order;
        bool isOn;
    } choices[] = {
        {"Sort1List/ReleaseCount", "HNRPL", true},
        {"Sort2List/bulletNum", "HNRPL", true},
        {"Sort1List/ReleaseCount", "HRNPL", false},
        {"Sort2List/Penetration", "HNRPL", true},
    };
    for (const auto& [key, order, isOn] : choices) {
        SetSortKey(key, isOn);
        EXPECT_EQ(ListedInitials(), order) << key;
    }
    Tap("Sort1Btn");
    Wait(0.3);
    Tap("Sort1List/Touch"); // sorting by "None" doesn't put the equipped kind first
    EXPECT_EQ(ListedInitials(), "NRHPL");
    Picture("bullets-sorted");

    Tap("CellParent/HunterWeaponCell");
    ASSERT_TRUE(Shows(WinName::HunterBulletInfoView));
    EXPECT_EQ(Shown("Bullet/Name"), "Night Needle");
    Tap("EquipBtn");
    ASSERT_TRUE(Shows(WinName::BuyingHunterBulletsUI));
    EXPECT_EQ(Bullets().currentBullet->BulletId, 220401);
    EXPECT_EQ(ListedInitials(), "NRHPL");
}

TEST_F(BulletWindows, EachKindOffersTheActionsThatArePossible) {
    Bullets().GetBullet(220302)->hunterBullet->NumType = 1;
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterBulletsUI));
    const struct {
        int id;
        const char *name, *stockText, *equipButton, *notice;
    } bullets[] = {{220101, "plain", "∞", "Equip", "(not shown)"},
                   {220201, "equipped", "24", "(not shown)", "Equipped"},
                   {220202, "other", "8", "Equip", "(not shown)"},
                   {220301, "none", "0", "(not shown)", "None in stock"},
                   {220302, "endless, but not owned", "0", "(not shown)", "None in stock"}};
    for (const auto& [id, name, stockText, equipButton, notice] : bullets) {
        ASSERT_TRUE(OpenWindow(WinName::HunterBulletInfoView, BulletPage{Bullets().GetBullet(id)}));
        Picture(std::string("bullet-") + name);
        EXPECT_EQ(Shown("Bullet/ReleaseCount"), stockText) << name;
        EXPECT_EQ(Shown("EquipBtn/Caption"), equipButton) << name;
        EXPECT_EQ(Shown("LockRightText"), notice) << name;
        Tap("TitleBar/Close");
        ASSERT_TRUE(Shows(WinName::BuyingHunterBulletsUI));
    }
}

TEST_F(BulletWindows, TheWindowSaysThatABulletIsUsedUp) {
    Bullets().EquipBullet(220401);
    Bullets().ChangeBulletNum(220401, -12);
    Hunter().UpdateRankScore(60); // the hunt has also improved the player's rank, which is shown first
    Windows().OpenWin(WinName::HunterMainUI, OpenFlag::MoveIndex, {std::string("BattleEndBackHunterMainUI")});
    ASSERT_TRUE(Shows(WinName::HunterRankBattleEndUI));
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    ASSERT_TRUE(Shows(WinName::HunterBulletInfoView));
    Picture("bullet-gone");
    EXPECT_EQ(Shown("tips"), "<color=#9A7EB7>Night Needle</color><color=#FF0000> is used up</color>");
    EXPECT_EQ(Bullets().currentBullet->BulletId, HunterBulletSystem::kBaseBullet);
    Tap("TitleBar/Close");
    EXPECT_TRUE(Shows(WinName::HunterMainUI)); // the player is told only once
}

// The desktop's store asks for confirmation in its own panel. The player must get what the pack showed,
// and then come back to the bullet's window.
TEST_F(BulletWindows, APackIsBoughtInTheStore) {
    double unixTime = static_cast<double>(Table<HuntGiftGroup>().tableList()[0]->ShelfTime) + 3600;
    Time::SetUnixClock([&] { return unixTime; });
    ShopBase::UnlockGround(2);
    ASSERT_TRUE(OpenWindow(WinName::HunterBulletInfoView, BulletPage{Bullets().GetBullet(220302)}));
    Picture("pack");
    const ShopBase::Belongings ownedBefore = ShopBase::PlayerBelongings();
    EXPECT_EQ(Shown("hunterShopExtraGift[0]/giftNum") + Shown("hunterShopExtraGift[0]/giftName"),
              "40 huntsFrost Cap");
    Tap("cashBuyButton");
    Wait(1);
    Picture("pack-asks");
    Play("tap DeskPanel/Window/OK");
    ASSERT_TRUE(Shows(WinName::HunterChestUI_OpenChest));
    ShopBase::Belongings ownedAfter = ShopBase::PlayerBelongings();
    EXPECT_EQ(ownedAfter["bullet 220302"], 40);
    EXPECT_EQ(ownedAfter["gold"] - ownedBefore.at("gold"), 2500);
    EXPECT_EQ(ownedAfter["diamond"] - ownedBefore.at("diamond"), 80);
    Play("tap tapOpen\nwait 1\ntap skipButton\nwait 4\ntap HunterChestUI_ShowChest/CloseBtn");
    ASSERT_TRUE(Shows(WinName::HunterBulletInfoView));
    EXPECT_EQ(Shown("Bullet/ReleaseCount"), "40");

    // The game isn't told about the next purchase. The main screen delivers it later, with `ConsumeOrder`.
    desk->phone->loseNextPurchase = true;
    PurchaseSystem::Instance().GetPurchaseItems(3001)->BuyIap("", {});
    Wait(1);
    Play("tap DeskPanel/Window/OK");
    Wait(2);
    EXPECT_TRUE(Shows(WinName::HunterBulletInfoView));
    PurchaseSystem::Instance().ConsumeOrder();
    ASSERT_TRUE(Shows(WinName::HunterShopGetGiftPOP));
    EXPECT_EQ(Shown("rewardText"), "160");
    Picture("pack-late");
    Tap("CloseBtn");

    unixTime += 200 * 3600; // no pack is on sale any more
    Wait(0.5);
    EXPECT_EQ(Shown("cashBuyButtonText"), "(not shown)");
}

} // namespace
