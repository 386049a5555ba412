// The windows in which rifles are chosen, compared, unlocked and levelled up.
#include <set>

#include "engine/base/Random.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/player/weapons/RiflePages.h"
#include "tests/arsenal/ArsenalStage.h"
#include "tools/src/shared/MoreRifles.h"

using namespace game;

namespace {

struct RifleWindows : ArsenalStage {};

TEST_F(RifleWindows, TheListCanBeSortedAndKeepsItsOrder) {
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
    EXPECT_EQ(ListedInitials(), "OMFREN"); // equipped, owned, available, then those of later grounds
    Picture("list");
    Play("tap Sort1Btn\nwait 0.3\ntap Sort2Btn\nwait 0.3"); // from one drop-down list to the other
    EXPECT_TRUE(FindElement("Sort2List")->ActiveSelf() && !FindElement("Sort1List")->ActiveSelf());
    Play("tap Sort2Btn\nwait 0.3");
    EXPECT_FALSE(FindElement("Sort2List")->ActiveSelf());
    const struct {
        const char *key, *order;
        bool isOn;
    } choices[] = {
        {"Sort1List/Quality", "FRMOEN", true},    {"Sort2List/Damage", "FRMOEN", true},
        {"Sort1List/Quality", "FRMOEN", false},   {"Sort2List/AimTime", "OFRMEN", true},
        {"Sort2List/BulletTime", "ROMFEN", true}, {"Sort1List/Power", "FRMOEN", true},
    };
    for (const auto& [key, order, isOn] : choices) {
        SetSortKey(key, isOn);
        for (const auto& picture : Windows().currentUI()->viewBase()->object->AllBelow<Image>())
            EXPECT_TRUE(picture->object->name != "WeaponIcon" || picture->Enabled())
                << "the picture flickers";
        EXPECT_EQ(ListedInitials(), order) << key;
    }
    Picture("list-sorted");
    SetSortKey("Sort1List/Power", false);
    EXPECT_EQ(ListedInitials(), "ROMFEN");

    // The order stays after a look at a rifle, also if the player returns with the back key.
    for (bool usesBackKey : {false, true}) {
        Tap("CellParent/HunterWeaponCell");
        ASSERT_TRUE(Shows(WinName::HunterWeaponCompare));
        usesBackKey ? Windows().currentUI()->viewBase()->OnPhysicalBack() : Tap("TitleBar/Close");
        ASSERT_TRUE(Shows(WinName::BuyingHunterWeaponsUI));
        EXPECT_EQ(ListedInitials(), "ROMFEN");
        EXPECT_EQ(Shown("Sort2Btn/On/Key"), "Bullet time");
    }

    Tap("TitleBar/Close");
    Wait(1);
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
    EXPECT_EQ(ListedInitials(), "OMFREN");
    EXPECT_EQ(Shown("Sort2Btn/On/Key"), "(not shown)");
}

TEST_F(RifleWindows, ALevelIsPaidForOnceWhateverThePlayerTaps) {
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
    ASSERT_TRUE(
        OpenWindow(WinName::HunterWeaponCompare, ComparedRifles{Rifle(kFaithful), Rifle(kMoorKeeper)}));
    Picture("compare");
    const int64_t gold = Hunter().HunterGold.ownCount;
    for (int frame = 0; frame < 20; ++frame) {
        for (const char* button : {"LevelUpBtnOther", "LevelUpBtnOther", "LevelUpBtn", "EqiupOtherBtn"})
            if (Windows().currentUI()->winName() == WinName::HunterWeaponCompare) Tap(button);
        program.runtime.Step();
        if (frame == 8) Picture("compare-rises");
    }
    EXPECT_EQ(Rifle(kMoorKeeper)->Level, 2);
    EXPECT_EQ(Hunter().HunterGold.ownCount, gold - 120);
    EXPECT_EQ(Rifles().WeaponDebirsDic[kMoorKeeper], 25);
    ASSERT_TRUE(Shows(WinName::HunterWeaponGunLevelUp));
    EXPECT_EQ(Shown("LevelSliderNum"), "1");
    Wait(1);
    Picture("reached-1");
    Wait(0.75);
    Picture("reached-2");
    Wait(3);
    Picture("reached-3");
    EXPECT_EQ(Shown("LevelSliderNum"), "2");
    EXPECT_EQ(Shown("Tag/Power"), "1,070");
    EXPECT_EQ(Shown("SliderDebrisNum"), "25/15");
    EXPECT_LT(FindElement("Rays")->Get<Image>()->color.a, 0.2f) << "the rays are too bright";
    EXPECT_EQ(Shown("ScoreAdd/Value") + Shown("ScoreAdd/Add"), "15%+3%");
    auto continueButton = FindElement("CloseBtn")->Get<Button>();
    continueButton->Click();
    continueButton->Click();
    ASSERT_TRUE(Shows(WinName::HunterWeaponCompare));
    EXPECT_EQ(Shown("cardOther/Name"), "Moor Keeper");
    EXPECT_EQ(Shown("cardOther/Row/Level"), "2");
}

TEST_F(RifleWindows, TheComparisonReopensWithWhatThePlayerEarnedMeanwhile) {
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
    for (const char* shownGold : {"13,980", "18,980"}) {
        ASSERT_TRUE(
            OpenWindow(WinName::HunterWeaponCompare, ComparedRifles{Rifle(kFaithful), Rifle(kMoorKeeper)}));
        EXPECT_EQ(Shown("Gold/Money"), shownGold);
        Tap("TitleBar/Close");
        ASSERT_TRUE(Shows(WinName::BuyingHunterWeaponsUI));
        Hunter().UpdateHunterCurrency(5000);
    }
}

// If a popup opens at the same moment, it covers the comparison, but the back key still reaches the
// comparison.
TEST_F(RifleWindows, TheComparisonClosesAfterAPopupCoveredIt) {
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
    Windows().OpenWin(WinName::HunterWeaponCompare, OpenFlag::MoveIndex,
                      ComparedRifles{Rifle(kFaithful), Rifle(kMoorKeeper)});
    Windows().PopupWin(WinName::ChangeNamePopUI);
    ASSERT_TRUE(Shows(WinName::HunterWeaponCompare));
    Play("key back\nwait 1");
    Windows().CloseWin(WinName::ChangeNamePopUI);
    Wait(1);
    Play("tap HunterWeaponCompare/TitleBar/Close\nwait 1");
    EXPECT_TRUE(Shows(WinName::BuyingHunterWeaponsUI));
}

TEST_F(RifleWindows, WithoutGoldNoLevelRises) {
    Hunter().UpdateHunterCurrency(119 - static_cast<int>(Hunter().HunterGold.ownCount));
    ASSERT_TRUE(OpenWindow(WinName::HunterWeaponLevelUp, {Rifle(kMoorKeeper)}));
    EXPECT_EQ(FindElement("Cost")->Get<Text>()->color, Color(1, 0, 0, 1));
    Picture("levelup-poor");
    Tap("LevelUpBtn");
    Wait(1);
    EXPECT_EQ(Rifle(kMoorKeeper)->Level, 1);
    EXPECT_EQ(Hunter().HunterGold.ownCount, 119);
}

TEST_F(RifleWindows, ARifleIsUnlockedAndEquipped) {
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
    ASSERT_TRUE(
        OpenWindow(WinName::HunterWeaponCompare, ComparedRifles{Rifle(kFaithful), Rifle(kRidgeline)}));
    Picture("compare-ready");
    Tap("OtherUnlockBtn");
    ASSERT_TRUE(Shows(WinName::HunterWeaponGunLevelUp));
    EXPECT_GT(FindElement("WeaponIconUnlock")->transform->LocalPosition().x, -500)
        << "the rifle isn't in view yet";
    Picture("unlocked");
    EXPECT_EQ(Shown("WeaponName"), "Ridgeline 7");
    Tap("CloseBtn");
    ASSERT_TRUE(Shows(WinName::HunterWeaponCompare));
    EXPECT_EQ(Shown("card/Name") + ", " + Shown("cardOther/Name"), "Old Faithful, Ridgeline 7");
    Tap("EqiupOtherBtn");
    Tap("EqiupOtherBtn");
    ASSERT_TRUE(Shows(WinName::BuyingHunterWeaponsUI));
    EXPECT_EQ(Rifles().currentWeapon, Rifle(kRidgeline));
    EXPECT_EQ(ListedInitials()[0], 'R');
}

TEST_F(RifleWindows, ALockedRifleShowsWhatIsMissing) {
    ASSERT_TRUE(
        OpenWindow(WinName::HunterWeaponCompare, ComparedRifles{Rifle(kFaithful), Rifle(kFrostwhisper)}));
    Picture("compare-locked");
    EXPECT_EQ(Shown("MissingOther"), "13 more pieces");
    EXPECT_EQ(Shown("OtherUnlockBtn/Caption"), "(not shown)");
}

// Taps random controls, also while windows open and close.
TEST_F(RifleWindows, TapsOnEverythingLoseNothing) {
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
    auto totalWorth = [] { // gold and pieces, including what the levels have cost
        int64_t gold = Hunter().HunterGold.ownCount, pieces = 0;
        for (const auto& rifle : Rifles().weaponList) {
            pieces += Rifles().WeaponDebirsDic[rifle->WeaponId];
            if (rifle->WeaponId == kFaithful) continue;
            for (const auto& row : Table<HunterWeaponUpgrade>().tableList())
                if (row->weaponId == rifle->WeaponId && row->level > 0 && row->level <= rifle->Level)
                    gold += row->gold, pieces += row->debris;
        }
        return std::pair(gold, pieces);
    };
    for (int id : {kMoorKeeper, kRidgeline, kFrostwhisper}) Rifles().UpdateHunterWeaponDebris(id, 400);
    const auto worthBefore = totalWorth();
    std::set<WinName> seenWindows;
    int totalLevels = 0;
    for (int tap = 0; tap < 4000; ++tap) {
        program.runtime.Step();
        UIModel* currentWindow = Windows().currentUI();
        if (!currentWindow || !currentWindow->viewBase() || Windows().IsFreezeUI()) continue;
        seenWindows.insert(currentWindow->winName());
        if (ToText(currentWindow->winName()).find("Weapon") ==
            std::string::npos) { // another area of the game
            Windows().OpenWin(WinName::BuyingHunterWeaponsUI);
            continue;
        }
        const auto controls = currentWindow->viewBase()->object->AllBelow<Control>();
        const auto& control = Random::Pick(controls);
        if (auto button = control->Get<Button>())
            button->Click();
        else if (auto toggle = control->Get<Toggle>())
            toggle->Set(!toggle->IsOn());
    }
    EXPECT_EQ(totalWorth(), worthBefore);
    for (const auto& rifle : Rifles().weaponList) totalLevels += rifle->Level;
    EXPECT_GT(totalLevels, 8);
    EXPECT_TRUE(seenWindows.contains(WinName::HunterWeaponGunLevelUp) &&
                seenWindows.contains(WinName::HunterWeaponLevelUp));
    EXPECT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
}

TEST_F(RifleWindows, SixtyRiflesAndLargeNumbers) {
    for (const auto& row : Table<HunterWeaponUpgrade>().tableList()) {
        row->power *= 20, row->damage *= 10, row->speed *= 3, row->gold *= 10;
        row->debris *= 20, row->nextDebris *= 20;
    }
    Row<WeaponData>(kMoorKeeper)->name = "welcome_rifle"; // "Your first rifle", as long as a name may be
    tools::AddRiflesUpTo(60);
    Hunter().UpdateHunterCurrency(2'000'000'000);
    Hunter().UpdateHunterDiamond(999'999);
    Rifles().UpdateHunterWeaponDebris(kMoorKeeper, 9'999);
    ASSERT_TRUE(OpenWindow(WinName::BuyingHunterWeaponsUI));
    Wait(1);
    EXPECT_EQ(ListedInitials().size(), 60u);
    Picture("list-60-start");
    FindElement("Scroll")->Get<ScrollArea>()->SetVertical(0.5f);
    Wait(0.1);
    Picture("list-60");
    FindElement("Scroll")->Get<ScrollArea>()->SetVertical(0);
    Wait(0.1);
    Picture("list-60-end");
    ASSERT_TRUE(
        OpenWindow(WinName::HunterWeaponCompare, ComparedRifles{Rifle(kFaithful), Rifle(kMoorKeeper)}));
    Picture("compare-large");
    EXPECT_EQ(Shown("Damage/Left/Value"), "5,000");
    Tap("LevelUpBtnOther");
    ASSERT_TRUE(Shows(WinName::HunterWeaponGunLevelUp));
    Wait(5);
    Picture("reached-large");
}

} // namespace
