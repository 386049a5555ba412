// The main screen and the windows beside it, in every state that a player can meet.
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/services/Preferences.h"
#include "engine/ui/Carousel.h"
#include "engine/ui/InputField.h"
#include "game/core/Device.h"
#include "game/core/EventCenter.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/TaskTables.h"
#include "game/player/Player.h"
#include "game/player/PlayerSetting.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/screens/main/HunterChestSlot.h"
#include "game/screens/main/HunterMainCell.h"
#include "game/time/Deadline.h"
#include "tests/hud/HuntStage.h"

using namespace game;

namespace {

using Slots = HuntingChestSystem;

struct Menu : HuntStage {
    static void Chest(int index, int chest, int state, int64_t secondsLeft = 0) {
        auto row =
            Table<HunterPlayerChestData>().Where([=](const auto& each) { return each.Index == index; });
        row->ChestID = chest;
        row->CurState = state;
        row->LastTime = secondsLeft ? Deadline::Now(Deadline::By::Device) + secondsLeft : 0;
        Table<HunterPlayerChestData>().Update(row);
    }
    void Main(const WinArgs& args = {}) { // from another window, as nothing happens to the present one
        Open<UIViewBase>(WinName::HunterSetting);
        Wait(1);
        UIController::Instance().OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, args);
        Wait(3);
    }
    Ref<UIViewBase> View() { return UIController::Instance().GetView<UIViewBase>(WinName::HunterMainUI); }
    template <class T>
    Ref<T> Part(const char* path) {
        for (const auto& part : View()->object->AllBelow<T>(true))
            if (part->object->Path().ends_with(path)) return part;
        return nullptr;
    }
    bool Seen(const char* path) {
        auto rect = Part<engine::RectTransform>(path);
        return rect && rect->object->ActiveInScene();
    }
};

TEST_F(Menu, ShowsWhatThePlayerHas) {
    Chest(0, 120104, Slots::Ready);
    Chest(1, 120205, Slots::Opening, 6127);
    Chest(2, 120305, Slots::Closed);
    Main();
    Picture("main");
    EXPECT_TRUE(Seen("chestSlots[0]/TimeToOpenChest"));
    EXPECT_EQ(Shown("OpeningChest/Time/daojishi_time").substr(0, 4), "01:4");
    EXPECT_TRUE(Seen("chestSlots[2]/Chest"));
    EXPECT_TRUE(Seen("chestSlots[3]/Empty"));

    auto grounds = Part<engine::Carousel>("scrollView");
    EXPECT_EQ(grounds->Selected(), 2) << "the newest open one";
    grounds->ScrollTo(0);
    Wait(1);
    Picture("main-first-ground");
    EXPECT_EQ(Shown("StartBtnCost"), "0");
}

TEST_F(Menu, HoldsTheLongestNameAndTheLargestNumbers) {
    Player::player->ChangeName("WWWWWWWWWWWWWWW");
    Hunter().UpdateHunterCurrency(987654321);
    Hunter().UpdateHunterDiamond(12345678);
    Hunter().UpdateHunterScore(1234567, true);
    Hunter().UpdateHunterChapterScore(3, 6000, true);
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = false;
    Main();
    Picture("main-largest");
    EXPECT_TRUE(Seen("HunterMainUI/Guide"));
    Hunter().UpdateHunterScoreTest(0);
    for (const auto& ground : HunterMissionController::Instance().HunterMission)
        engine::Preferences().Delete("UserSetOnceUnlockHuntGround" + Player::player->UID +
                                     std::to_string(ground->ID));
    Main();
    Part<engine::Carousel>("scrollView")->ScrollTo(1);
    Wait(1);
    Picture("main-locked");
    EXPECT_TRUE(Seen("startBtn_UnLock"));
    EXPECT_FALSE(Seen("HunterMainUI/Guide")) << "it points only once";
    EXPECT_EQ(Shown("descText"), std::to_string(Row<HuntingGround>(2)->UnlockScore) + " points to go");
}

// What the player has seen of a new ground, they aren't shown again; and it stays open.
TEST_F(Menu, AGroundOpensOnce) {
    Main();
    EXPECT_EQ(Hunter().NewGround, 0) << "the lock has sprung open";
    Hunter().UpdateHunterScore(-1200, true);
    Main();
    Part<engine::Carousel>("scrollView")->ScrollTo(1);
    Wait(1);
    EXPECT_TRUE(Seen("StartBtn")) << "also when the score has fallen";
    Hunter().UpdateHunterScore(100, true);
    EXPECT_EQ(Hunter().NewGround, 0);
}

TEST_F(Menu, AWonChestFliesInAndOpens) {
    Chest(0, 120101, Slots::Closed);
    engine::Preferences().SetInt("NewChestIndex", 0);
    UIController::Instance().OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, {"BattleEndBackHunterMainUI"});
    Wait(1.6);
    EXPECT_TRUE(Seen("chestFlyMask"));
    Picture("chest-arrives");
    Wait(1.5);
    EXPECT_FALSE(Seen("chestFlyMask"));
    EXPECT_EQ(engine::Preferences().Int("NewChestIndex"), -1);
    EXPECT_TRUE(Seen("chestSlots[0]/Chest"));

    Chest(0, 120101, Slots::Opening, 600);
    Main();
    EXPECT_TRUE(Seen("chestSlots[0]/OpeningChest"));
    Chest(0, 120101, Slots::Opening, 5);
    Main();
    EXPECT_TRUE(Until([this] { return Seen("chestSlots[0]/TimeToOpenChest"); })) << "by itself";
    Play("tap TimeToOpenChest");
    EXPECT_TRUE(
        Table<HunterPlayerChestData>().Where([](const auto& row) { return row.Index == 0; })->ChestID == 0);
    EXPECT_TRUE(CultivateSystem::Instance().hunterGuideSystam->IsChestGuideEnd) << "nobody points any more";
}

TEST_F(Menu, NothingFliesInBehindAnotherWindow) {
    engine::LogCapture log;
    Chest(0, 120101, Slots::Opening, 5);
    Chest(1, 120101, Slots::Closed);
    Main();
    Open<UIViewBase>(WinName::HunterSetting);
    engine::Preferences().SetInt("NewChestIndex", 1); // as after a hunt
    Wait(5);
    EXPECT_EQ(log.Errors(), 0) << log.Text();
    Main();
    EXPECT_TRUE(Seen("chestSlots[0]/TimeToOpenChest"));
}

TEST_F(Menu, SettingsHoldWhatIsChosen) {
    Open<UIViewBase>(WinName::HunterSetting);
    Wait(1);
    Picture("settings");
    Play("tap soundToggle\ntap toggle4\nwait 0.5");
    Picture("settings-changed");
    EXPECT_FALSE(PlayerSetting::playerSetting->openEffect());
    EXPECT_EQ(Device::quality(), Quality::Low);
    Play("tap DeleteBtn\nwait 0.5");
    Picture("delete-account");
    Play("tap NoBtn\nwait 0.5\ntap language_btn\nwait 0.5");
    EXPECT_EQ(PlayerSetting::playerSetting->language(), "Chinese");
    Picture("settings-chinese");
    Play("tap CdkBtn\nwait 1");
    Picture("redeem");
}

TEST_F(Menu, AHuntCostsItsFee) {
    const int fee = HunterMissionController::Instance().HunterMission.at(1)->EntranceCost;
    for (int missing : {1, 0}) {
        Hunter().UpdateHunterCurrency(fee - missing - static_cast<int>(Hunter().HunterGold.ownCount));
        Main();
        Part<engine::Carousel>("scrollView")->ScrollTo(1);
        Wait(1);
        Play("tap StartBtn");
        Wait(1.5);
        EXPECT_EQ(UIController::Instance().currentUI()->winName() == WinName::HudUI_Hunt_GameStartPanel,
                  missing == 0);
    }
}

// Fingers everywhere, also while something moves: there is always a way back.
TEST_F(Menu, NoTapLeadsAstray) {
    Hunter().UpdateHunterDiamond(500);
    const int taps = std::getenv("HUNT_TAPS") ? std::atoi(std::getenv("HUNT_TAPS")) : 150;
    engine::Random::Seed(std::getenv("HUNT_SEED") ? std::atoi(std::getenv("HUNT_SEED")) : 1);
    UIController& windows = UIController::Instance();
    std::string way;
    auto isMain = [&] {
        return windows.currentUI() && windows.currentUI()->winName() == WinName::HunterMainUI;
    };
    for (int i = 0; i < 4; ++i) Chest(i, 120101 + i, i % 2 ? Slots::Closed : Slots::Ready);
    Main();
    for (int i = 0; i < taps; ++i) {
        const int x = engine::Random::Int(-1080, 1080), y = engine::Random::Int(-540, 540);
        if (isMain() && x > 200 && y < -250) continue;             // no hunt
        if (x > -560 && x < -80 && y > -310 && y < -140) continue; // nor the end of the account
        Play("tap " + std::to_string(x) + " " + std::to_string(y));
        Wait(engine::Random::Float(0, 0.8f));
        const std::string now = windows.currentUI() ? ToText(windows.currentUI()->winName()) : "none";
        if (!way.ends_with(now + " ")) way += now + " ";
    }
    ASSERT_TRUE(Until([&] { return !windows.IsFreezeUI(); }, 40)) << way;
    for (int i = 0; i < 12 && !isMain(); ++i) {
        Play("key back");
        Wait(2);
    }
    EXPECT_TRUE(isMain()) << way;
}

} // namespace
