// The windows of chests and tasks, with tables that the tests fill.
#include <map>

#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/program/Reach.h"
#include "engine/services/Preferences.h"
#include "engine/ui/controls/ScrollArea.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/screens/ScreenEvents.h"
#include "game/screens/main/HunterChestSlot.h"
#include "game/time/Deadline.h"
#include "tests/hud/HuntStage.h"
#include "tests/player/PlayerTest.h"
#include "tests/shop/QuickPhone.h"

using namespace game;
using Rewards = HuntingChestSystem::Rewards;

namespace {

struct ChestWindows : HuntStage {
    static HunterChestInfo MoneyReward(const char* currency, int count) {
        return {.AwardType = ChestAwardType::Currency, .CurrencyID = currency, .CurrencyCount = count};
    }
    static HunterChestInfo PiecesReward(int rifleId, int count) {
        Rifles().UpdateHunterWeaponDebris(rifleId, count);
        return {
            .AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = rifleId, .WeaponDebrisCount = count};
    }
    static HunterChestInfo BulletsReward(int bulletId, int count) {
        return {.AwardType = ChestAwardType::Bullet, .BulletID = bulletId, .BulletCount = count};
    }
    static void PutChest(size_t slot, int chestId, int state, int64_t secondsLeft = 0) {
        auto row = Table<HunterPlayerChestData>().tableList()[slot];
        row->ChestID = chestId, row->CurState = state;
        row->LastTime = secondsLeft ? Deadline::Now(Deadline::By::Device) + secondsLeft : 0;
    }
    void Tap(Vector2 point = {}) { // canvas units from the centre
        program.runtime.Step();
        Input::Touch(0, TouchPhase::Began, point, PointSpace::Canvas);
        program.runtime.Step();
        Input::Touch(0, TouchPhase::Ended, point, PointSpace::Canvas);
        program.runtime.Step();
    }
    void Tap(const std::string& textKey) { Tap(TextPosition(textKey)); } // the button with this text
    static Vector2 TextPosition(const std::string& textKey) {
        const std::string label = LanguageController::Instance().GetContent(textKey);
        auto view = UIController::Instance().currentUI()->viewBase();
        for (const auto& text : view->object->AllBelow<Text>())
            if (text->text == label) return Vector2(text->transform->Position());
        ADD_FAILURE() << "no text says " << label;
        return {};
    }
    static int Gold() { return static_cast<int>(Hunter().HunterGold.ownCount); }
    void Film(const std::string& name, double seconds, double interval = 0.1) {
        if (!kPictures) return Wait(seconds);
        for (int i = 0; i * interval < seconds; ++i) {
            Picture(name + "-" + (i < 10 ? "0" : "") + std::to_string(i));
            Wait(interval);
        }
    }
};

TEST_F(ChestWindows, AChestGivesOneCardAfterAnother) {
    const Rewards rewards = {BulletsReward(220201, 20), PiecesReward(639901, 12), PiecesReward(659901, 2),
                             MoneyReward("gold", 640)};
    Picture("warm-up");
    UIController::Instance().OpenWin(
        WinName::HunterChestUI_OpenChest, OpenFlag::Ignore,
        ChestOpening{.slot = 0, .chest = 120105, .rewards = rewards, .openedBy = "GiftBagUI_Special"});
    Until([] {
        return UIController::Instance().currentUI()->winName() == WinName::HunterChestUI_OpenChest &&
               UIController::Instance().currentUI()->isVisiable();
    });
    Film("a-arrive", 2);
    const struct {
        const char *pictureName, *quality;
        double seconds; // until the card has turned over; rare ones take longer
    } cards[] = {{"b-gold", "hunt_141", 2.4},
                 {"c-legendary", "hunt_111", 4.2},
                 {"d-rare", "hunt_109", 1.8},
                 {"e-bullet", "hunt_108", 1.8}};
    for (const auto& [pictureName, quality, seconds] : cards) {
        Tap();
        Film(pictureName, seconds);
        EXPECT_EQ(Shown("Text_pinzhi"), LanguageController::Instance().GetContent(quality)) << pictureName;
        Wait(1);
        Picture(pictureName);
    }
    EXPECT_EQ(Shown("GoldChip/Value"), "640") << "the coins have arrived";
    Tap();
    Wait(2);
    Picture("g-summary");
}

TEST_F(ChestWindows, ACardShowsHowManyPiecesTheRifleNeeds) {
    Picture("warm-up");
    auto& rifles = Rifles();
    const struct {
        const char* name;
        int rifleId, level, pieces, newPieces; // `newPieces`: from the chest, included in `pieces`
        const char *progress, *visibleMarks;
    } cards[] = {{"locked", 639901, 0, 12, 12, "12/20", "weaponLock "},
                 {"to-be-had", 649901, 0, 31, 9, "31/20", "weaponLock upgrade maxSlider "},
                 {"unlocked", 639901, 1, 3, 23, "3/15", ""}, // this chest brought the missing pieces
                 {"just-unlocked", 639901, 1, 0, 20, "0/15", ""},
                 {"enough", 629901, 3, 20, 12, "20/20", "upgrade maxSlider "},
                 {"at-the-top", 619901, 1, 5, 5, "MAX", "maxSlider "}};
    for (const auto& [name, rifleId, level, pieces, newPieces, progress, visibleMarks] : cards) {
        HunterWeaponInfo& rifle = *rifles.GetWeapon(rifleId);
        rifle.Level = level;
        rifle.HunterWeaponUpgrade = Table<HunterWeaponUpgrade>().Where(
            [&](const auto& row) { return row.weaponId == rifleId && row.level == level; });
        rifles.WeaponDebirsDic[rifleId] = pieces;
        const Rewards rewards = {{.AwardType = ChestAwardType::WeaponDebris,
                                  .WeaponDebrisID = rifleId,
                                  .WeaponDebrisCount = newPieces}};
        auto view = Open<UIViewBase>(WinName::HunterChestUI_OpenChest,
                                     ChestOpening{.chest = 120103, .rewards = rewards, .openedBy = "Push"});
        Wait(2);
        Tap(Vector2());
        Wait(4.5);
        Picture(std::string("rifle-") + name);
        std::string shownMarks;
        for (const char* mark : {"weaponLock", "upgrade", "maxSlider"})
            for (const auto& element : view->object->AllBelow<RectTransform>())
                if (element->object->name == mark) shownMarks += mark + std::string(" ");
        EXPECT_EQ(shownMarks, visibleMarks) << name;
        EXPECT_EQ(Shown("jindutiao_Text"), progress) << name;
        UIController::Instance().CloseWinImmediately(WinName::HunterChestUI_OpenChest);
    }
}

TEST_F(ChestWindows, ACardThatIsSkippedWhileItCountsLeavesNothingOnTheNext) {
    const Rewards rewards = {PiecesReward(639901, 12),
                             PiecesReward(619901, 5)}; // the second has its highest level
    Open<UIViewBase>(WinName::HunterChestUI_OpenChest, ChestOpening{.chest = 120103, .rewards = rewards});
    Wait(2);
    Tap(Vector2());
    Until([] { return Shown("Text_LEVEL") != "(not shown)"; });
    Wait(0.7);
    Tap(Vector2());
    Wait(2);
    EXPECT_EQ(Shown("jindutiao_Text"), "MAX");
}

TEST_F(ChestWindows, DetailsShowWhatIsInsideAndHowToOpenIt) {
    Picture("warm-up");
    PutChest(0, 120204, 2, 6127);
    PutChest(1, 120105, 1);
    PutChest(2, 120105, 2, 1800);
    PutChest(3, 120105, 2, 300);
    Hunter().UpdateHunterDiamond(100);
    const struct {
        const char* name;
        ChestPage page;
        const char* ways;
    } cases[] = {
        {"closed", {.chest = 120101, .slot = 3}, "closeButton_lv "},
        {"opening", {.chest = 120204, .isOpening = true}, "tishi_lv acce tishi_cheng 18 "},
        {"soon", {.chest = 120105, .isOpening = true, .slot = 2}, "tishi_lv lijihuoqu tishi_cheng 5 "},
        // Opening is free, so there is no video.
        {"for-nothing", {.chest = 120105, .isOpening = true, .slot = 3}, "tishi_cheng "},
        {"another", {.chest = 120105, .slot = 1, .isAnotherOpening = true}, "tishi_cheng 86 xuxianButton "},
        {"looked-at", {.chest = 121303, .isOnlyLookedAt = true}, ""}};
    for (const auto& [name, page, ways] : cases) {
        Ref<UIViewBase> view = Open<UIViewBase>(WinName::HunterChestUI_Info, page);
        Wait(1);
        Picture(std::string("info-") + name);
        std::string shownWays;
        for (const char* way : {"tishi_lv", "acce", "lijihuoqu", "tishi_cheng", "diamond_num", "xuxianButton",
                                "closeButton_lv"})
            for (const auto& element : view->object->AllBelow<RectTransform>())
                if (element->object->name == way)
                    shownWays += (element->Get<Text>() && way[0] == 'd' ? element->Get<Text>()->text : way) +
                                 std::string(" ");
        EXPECT_EQ(shownWays, ways) << name;
        if (page.isOnlyLookedAt) EXPECT_EQ(Shown("TimeLabel"), Words("chest_at_once"));
        UIController::Instance().CloseWinImmediately(WinName::HunterChestUI_Info);
    }
    Ref<UIViewBase> view = Open<UIViewBase>(WinName::HunterChestUI_Info,
                                            ChestPage{.chest = 120105, .slot = 1, .isAnotherOpening = true});
    for (const char* bubble : {"ShowMessage", "ShowMessageBullet", "ShowLeftTopTips"}) {
        Wait(0.5);
        World::Current().CallByName(view->object, bubble);
        Wait(0.5);
        Picture(std::string("info-") + bubble);
        EXPECT_FALSE(engine::VisibleObjects("closeTouchArea").empty());
        Tap(Vector2());
        EXPECT_TRUE(engine::VisibleObjects("closeTouchArea").empty()) << "it covers the buttons";
    }
}

TEST_F(ChestWindows, AChestThatBecomesReadyBehindAPopupDoesntMove) {
    PutChest(0, 120101, 2, 5);
    Open<UIViewBase>(WinName::HunterMainUI);
    ASSERT_TRUE(Shows(WinName::HunterMainUI));
    Open<UIViewBase>(WinName::HunterChestUI_Info, ChestPage{.chest = 120101, .isOpening = true});
    ASSERT_TRUE(Shows(WinName::HunterChestUI_Info));
    UIController::Instance().PopupWin(WinName::HunterShopGetGiftPOP);
    Wait(6);
    EXPECT_EQ(Window(), WinName::HunterShopGetGiftPOP) << "the popup stays in front";
}

TEST_F(ChestWindows, AChestCanStartAsSoonAsTheOtherIsReady) {
    PutChest(0, 120101, 2, 5);
    PutChest(1, 120105, 1);
    Open<UIViewBase>(WinName::HunterChestUI_Info,
                     ChestPage{.chest = 120105, .slot = 1, .isAnotherOpening = true});
    Wait(6);
    Play("tap closeButton_lv\nwait 1");
    EXPECT_EQ(Table<HunterPlayerChestData>().tableList()[1]->CurState, HuntingChestSystem::Opening);
    EXPECT_EQ(Window(), WinName::HunterMainUI);
}

TEST_F(ChestWindows, AFreeChestOpensBesideAnotherOne) {
    PutChest(0, 120105, 2, 5);
    PutChest(1, 120101, 1);
    Open<UIViewBase>(WinName::HunterChestUI_Info,
                     ChestPage{.chest = 120101, .slot = 1, .isAnotherOpening = true});
    Wait(6); // the other chest is ready now, but this one still opens at once
    EXPECT_EQ(Shown("TimeLabel"), Words("chest_at_once"));
    Play("tap openButton_cheng");
    EXPECT_TRUE(Shows(WinName::HunterChestUI_OpenChest));
}

TEST_F(ChestWindows, TheListOfAFullChestCanBeScrolled) {
    const Rewards manyRewards(40, MoneyReward("gold", 5));
    Ref<UIViewBase> view =
        Open<UIViewBase>(WinName::HunterChestUI_ShowChest, ShowChestRewardSummary{.Award = manyRewards});
    const auto list = view->object->AllBelow<ScrollArea>().at(0);
    ASSERT_TRUE(Until([&] { return list->NormalizedPosition().y < 0.9f; }));
    Input::Touch(0, TouchPhase::Began, {0, 0}, PointSpace::Canvas);
    program.runtime.Step();
    Input::Touch(0, TouchPhase::Moved, {0, 60}, PointSpace::Canvas);
    Wait(0.1);
    const float heldPosition = list->NormalizedPosition().y;
    EXPECT_GT(heldPosition, 0);
    Wait(1);
    EXPECT_FLOAT_EQ(list->NormalizedPosition().y, heldPosition);
    Input::Touch(0, TouchPhase::Ended, {0, 60}, PointSpace::Canvas);
}

TEST_F(ChestWindows, ARifleIsUnlockedFromTheSummaryWhichComesBack) {
    const Rewards rewards = {MoneyReward("gold", 640), PiecesReward(639901, 12), PiecesReward(649901, 20)};
    Open<UIViewBase>(WinName::HunterChestUI_ShowChest,
                     ShowChestRewardSummary{.Award = rewards, .openedBy = "GiftBagUI_Special"});
    Wait(3);
    Picture("summary-ready");
    Tap("rifle_unlock");
    ASSERT_TRUE(Shows(WinName::HunterWeaponCompare));
    Play("tap OtherUnlockBtn");
    ASSERT_TRUE(Shows(WinName::HunterWeaponGunLevelUp));
    Play("tap HunterWeaponGunLevelUp/CloseBtn");
    ASSERT_TRUE(Shows(WinName::HunterWeaponCompare));
    Input::Press("back");
    ASSERT_TRUE(Shows(WinName::HunterChestUI_ShowChest));
    Wait(1);
    Picture("summary-again");
    EXPECT_TRUE(Rifles().IsHaveWeapon(649901));
    EXPECT_EQ(engine::VisibleObjects("HunterRewardSummaryCell").size(), rewards.size());
    EXPECT_TRUE(engine::VisibleObjects("Ready").empty());
    Tap("button_continue");
    EXPECT_TRUE(Shows(WinName::GiftBagUI));
}

TEST_F(ChestWindows, ThePriceStaysVisibleWhileTheWindowCloses) {
    PutChest(0, 120204, 2, 6127);
    Hunter().UpdateHunterDiamond(100);
    Ref<UIViewBase> view =
        Open<UIViewBase>(WinName::HunterChestUI_Info, ChestPage{.chest = 120204, .isOpening = true});
    Wait(1);
    const Ref<SceneObject> price = engine::VisibleObjects("diamond_num").at(0);
    World::Current().CallByName(view->object, "OnClickOpenButton_cheng");
    for (; view && view->object->ActiveSelf(); program.runtime.Step())
        ASSERT_TRUE(price->ActiveSelf()) << "the slot is empty, but the chest wasn't free";
}

// The player may press the back key before the phone shows the video.
TEST_F(ChestWindows, AVideoShortensTheChestForWhichItWasStarted) {
    const auto phone = std::make_shared<QuickPhone>();
    phone->isSlow = true;
    PhoneSdk::Use(phone);
    double skippedSeconds = 0;
    Time::SetUnixClock([&, start = Time::UnixNow()] { return start + skippedSeconds; });
    for (auto [secondsLeft, opensTwinChest] : {std::pair(5000, false), {5000, true}, {3000, false}}) {
        PutChest(0, 120205, 2, secondsLeft);
        PutChest(1, 120205, 1);
        Open<UIViewBase>(WinName::HunterMainUI);
        ASSERT_TRUE(Shows(WinName::HunterMainUI));
        const auto view =
            Open<UIViewBase>(WinName::HunterChestUI_Info, ChestPage{.chest = 120205, .isOpening = true});
        ASSERT_TRUE(Shows(WinName::HunterChestUI_Info));
        World::Current().CallByName(view->object, "OnClickOpenButton_lv");
        Play("key back");
        ASSERT_TRUE(Shows(WinName::HunterMainUI));
        if (opensTwinChest) {
            Open<UIViewBase>(WinName::HunterChestUI_Info,
                             ChestPage{.chest = 120205, .slot = 1, .isAnotherOpening = true});
            ASSERT_TRUE(Shows(WinName::HunterChestUI_Info));
        }
        phone->ShowVideo();
        Wait(0.5);
        const auto slotRow = Table<HunterPlayerChestData>().tableList()[0];
        EXPECT_EQ(slotRow->ChestID, 120205) << "only the player opens the chest";
        if (secondsLeft > 3600)
            EXPECT_EQ(slotRow->LastTime - Deadline::Now(Deadline::By::Device), secondsLeft - 3600);
        Open<UIViewBase>(WinName::HunterTaskUI);
        ASSERT_TRUE(Shows(WinName::HunterTaskUI));
        skippedSeconds += 1500;
        Wait(3); // long enough for a window to open, and for the next video to be allowed
        EXPECT_EQ(Window(), WinName::HunterTaskUI) << "a ready chest doesn't open a window";
    }
}

// The popup about tasks must be gone on the main screen, even if the player returns before it closes by
// itself.
TEST_F(ChestWindows, NoPopupCoversTheOtherChests) {
    PutChest(0, 120101, HuntingChestSystem::Ready);
    Open<UIViewBase>(WinName::HunterMainUI);
    ASSERT_TRUE(Shows(WinName::HunterMainUI));
    Play("tap TimeToOpenChest\ntap tapOpen\ntap skipButton");
    ASSERT_TRUE(Shows(WinName::HunterChestUI_ShowChest));
    EXPECT_FALSE(engine::VisibleObjects("HunterTaskPopup").empty());
    Play("key back\nwait 0.3");
    EXPECT_TRUE(engine::VisibleObjects("HunterTaskPopup").empty());
}

// The store may deliver several chests at once, or one while the player opens another.
TEST_F(ChestWindows, SeveralChestsOpenOneAfterAnother) {
    for (int diamonds : {1, 2, 3})
        HuntingChestSystem::ShowOpened(120101, {MoneyReward("diamond", diamonds)}, "");
    for (int diamonds : {1, 2, 3}) {
        ASSERT_TRUE(Shows(WinName::HunterChestUI_OpenChest)) << diamonds;
        World::Current().CallByName(UIController::Instance().currentUI()->viewBase()->object,
                                    "OpenHunterChestShow");
        ASSERT_TRUE(Shows(WinName::HunterChestUI_ShowChest)) << diamonds;
        Wait(1);
        EXPECT_EQ(Shown("number"), "+" + std::to_string(diamonds));
        Input::Press("back");
    }
    EXPECT_TRUE(Shows(WinName::HunterMainUI));
}

// Taps everywhere and presses the back key without waiting. The chest must be paid out only once, and the
// player must get back to the main screen.
TEST_F(ChestWindows, AChestPaysOutOnceWhateverThePlayerPresses) {
    PutChest(0, 120103, 2, 3600);
    Hunter().UpdateHunterDiamond(15);
    const int goldBefore = Gold();
    Open<UIViewBase>(WinName::HunterChestUI_Info, ChestPage{.chest = 120103, .isOpening = true});
    Wait(1);
    const Vector2 buttonPosition = TextPosition("hunt_104");
    Tap(buttonPosition);
    Tap(buttonPosition);
    EXPECT_EQ(Table<HunterPlayerChestData>().tableList()[0]->ChestID, 0);
    const int goldAfter = Gold();
    EXPECT_GT(goldAfter, goldBefore);
    auto currentWindow = [] {
        return UIController::Instance().currentUI() ? UIController::Instance().currentUI()->winName()
                                                    : WinName::None;
    };
    bool wasSummaryShown = false;
    for (int i = 0; i < 400 && currentWindow() != WinName::HunterMainUI; ++i) {
        wasSummaryShown |= currentWindow() == WinName::HunterChestUI_ShowChest;
        Tap(i % 3 == 0 ? Vector2(0, -420) : i % 3 == 1 ? Vector2(-300, 100) : Vector2(620, -420));
        if (i % 5 == 0) Input::Press("back");
        Wait(0.05);
    }
    EXPECT_TRUE(wasSummaryShown);
    EXPECT_EQ(currentWindow(), WinName::HunterMainUI);
    EXPECT_EQ(Gold(), goldAfter);
    EXPECT_LE(Hunter().HunterDiamond, 15 - 10 + 4) << "the chest contains 3, plus a fifth at most";
    EXPECT_FALSE(AudioManager::Instance().GetMute(EAudioChannel::Voice));
}

TEST_F(ChestWindows, TheTutorialOfTheFirstChestAlwaysHasANextStep) {
    Picture("warm-up");
    auto firstSlotPosition = [] {
        for (const auto& each : Find("UIRoot")->AllBelow<HunterChestSlot>())
            if (each->Index == 0) return Vector2(each->transform->Position());
        return Vector2();
    };
    Chests().BattleGetChest(1);
    Open<UIViewBase>(WinName::HunterMainUI);
    Wait(5);
    Picture("first-a-main");
    Tap(firstSlotPosition());
    Wait(1.5);
    Picture("first-b-closed");
    Tap("chest_start");
    Wait(3);
    Picture("first-c-main");
    Tap(firstSlotPosition());
    Wait(1.5);
    Picture("first-d-opening");
    Tap("hunt_104"); // "Open now", free for a chest that takes five minutes
    Wait(2.5);
    Picture("first-e-chest");
    Tap(Vector2());
    Wait(3);
    Picture("first-f-card");
    Tap("hunt_118");
    Wait(2);
    Picture("first-g-summary");
    Tap("button_continue");
    Wait(2);
    Picture("first-h-main");
    EXPECT_TRUE(CultivateSystem::Instance().hunterGuideSystam->IsChestGuideEnd);
    EXPECT_EQ(UIController::Instance().currentUI()->winName(), WinName::HunterMainUI);
}

TEST_F(ChestWindows, OpeningAnEmptyChestLeadsBack) {
    Open<UIViewBase>(WinName::HunterChestUI_OpenChest);
    Wait(2);
    Tap(Vector2());
    Wait(2);
    Tap("button_continue");
    Wait(2);
    EXPECT_EQ(UIController::Instance().currentUI()->winName(), WinName::HunterMainUI);
}

TEST_F(ChestWindows, TheSummaryListsAllSkippedCards) {
    Picture("warm-up");
    Rewards rewards = {MoneyReward("gold", 1234567), MoneyReward("diamond", 250)};
    for (const auto& rifle : Table<HunterWeaponData>().tableList())
        rewards.push_back(PiecesReward(rifle->ID, 1200));
    for (const auto& bullet : Table<HunterBullet>().tableList())
        rewards.push_back(BulletsReward(bullet->ID, 999));
    Open<UIViewBase>(
        WinName::HunterChestUI_OpenChest,
        ChestOpening{.chest = 120105, .rewards = rewards, .openedBy = "HunterRankSeasonEndPopup"});
    Wait(2);
    Tap(Vector2());
    Wait(2.5);
    Picture("summary-first");
    Tap("hunt_118");
    Wait(0.9);
    Picture("summary-comes");
    Wait(3);
    Picture("summary-many");
    auto view = UIController::Instance().currentUI()->viewBase();
    std::map<std::string, size_t> shownCounts;
    for (const auto& element : view->object->AllBelow<RectTransform>()) ++shownCounts[element->object->name];
    EXPECT_EQ(shownCounts["jinbiIcon"], 1u);
    EXPECT_EQ(shownCounts["diamondIcon"], 1u);
    EXPECT_EQ(shownCounts["weaponIcon"], Table<HunterWeaponData>().tableList().size());
    EXPECT_EQ(shownCounts["bulletIcon"], Table<HunterBullet>().tableList().size());
    EventCounter seasonEndEvents(ConstKey::Event_closeHunterRankSeasonEndPopup);
    Input::Press("back");
    Wait(1);
    EXPECT_EQ(seasonEndEvents, 1);
    EXPECT_EQ(UIController::Instance().currentUI()->winName(), WinName::HunterMainUI);
}

TEST_F(ChestWindows, TasksAreCollectedOnce) {
    Picture("warm-up");
    HunterTaskSystem& tasks = Tasks();
    for (int i = 0; i < 3; ++i) tasks.BattleRecord(true);
    tasks.OpenChestRecord(1);
    Open<UIViewBase>(WinName::HunterTaskUI);
    Wait(1);
    Picture("tasks-daily");
    const int goldBefore = Gold();
    Tap("mp52");
    Tap("mp52"); // the next task, which pays diamonds
    EXPECT_EQ(Gold(), goldBefore + 150);
    EXPECT_EQ(Hunter().HunterDiamond, 3);
    Film("tasks-paid", 0.8, 0.2);
    auto view = UIController::Instance().currentUI()->viewBase();
    for (const char* tab : {"WeekClick", "AchieVementClick"}) {
        World::Current().CallByName(view->object, tab);
        Picture(std::string("tasks-") + tab);
    }
    Hunter().HunterWinningStreak = 4;
    World::Current().CallByName(view->object, "WeekClick");
    World::Current().CallByName(view->object, "AchieVementClick");
    std::string streaks;
    bool isStreak = false;
    for (const auto& text : view->object->AllBelow<Text>()) {
        if (text->object->name == "Des") isStreak = text->text.ends_with("in a row");
        if (text->object->name == "SliderNum" && isStreak) streaks += text->text + " ";
    }
    EXPECT_EQ(streaks, "2/3 4/6 4/8 ") << "one more win for the first";
    tasks.CurShowTask.clear();
    World::Current().CallByName(view->object, "DailyClick");
    Picture("tasks-none");
}

} // namespace
