// The main screen and the windows around it, in all states that a player can see.
#include <set>

#include <fmt/format.h>

#include "desktop/server/GameServer.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/program/Reach.h"
#include "engine/render/Display.h"
#include "engine/render/pictures/RenderTexture.h"
#include "engine/services/Hardware.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Carousel.h"
#include "engine/ui/controls/InputField.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/Device.h"
#include "game/core/EventCenter.h"
#include "game/core/Kept.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/TaskTables.h"
#include "game/player/Player.h"
#include "game/player/PlayerSetting.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/screens/main/HunterChestSlot.h"
#include "game/screens/main/HunterMainCell.h"
#include "game/screens/main/LivingGround.h"
#include "game/time/Deadline.h"
#include "game/time/TimeUtil.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/notices/GeneralTipWindowUI.h"
#include "tests/hud/HuntStage.h"

using namespace game;

namespace {

using Slots = HuntingChestSystem;

struct Menu : HuntStage {
    static void PutChest(int slotIndex, int chestId, int state, int64_t secondsLeft = 0) {
        auto row =
            Table<HunterPlayerChestData>().Where([=](const auto& each) { return each.Index == slotIndex; });
        row->ChestID = chestId;
        row->CurState = state;
        row->LastTime = secondsLeft ? Deadline::Now(Deadline::By::Device) + secondsLeft : 0;
        Table<HunterPlayerChestData>().Update(row);
    }
    // Opens the main screen from another window, because reopening the current window does nothing.
    void OpenMainScreen(const WinArgs& args = {}) {
        Open<UIViewBase>(WinName::HunterSetting);
        Wait(1);
        UIController::Instance().OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, args);
        Wait(3);
    }
    Ref<UIViewBase> MainView() { return UIController::Instance().GetView<UIViewBase>(WinName::HunterMainUI); }
    template <class T>
    Ref<T> FindElement(const char* path) {
        for (const auto& element : MainView()->object->AllBelow<T>(true))
            if (element->object->Path().ends_with(path)) return element;
        return nullptr;
    }
    bool IsVisible(const char* path) {
        auto rect = FindElement<RectTransform>(path);
        return rect && rect->object->ActiveInScene();
    }
};

TEST_F(Menu, TheBackgroundIsAntiAliasedLikeTheHunt) {
    Display::Open({.width = 64, .height = 32, .offscreen = true}).resting = true;
    Hardware::This().softwareRendering = false;
    Device::SetQuality(Quality::VeryHigh);
    OpenMainScreen();
    auto groundPicture = std::static_pointer_cast<RenderTexture>(FindFirst<LivingGround>()->Now->texture);
    EXPECT_EQ(groundPicture->Samples(), 4);
}

TEST_F(Menu, ShowsThePlayersBelongings) {
    PutChest(0, 120104, Slots::Ready);
    PutChest(1, 120205, Slots::Opening, 6127);
    PutChest(2, 120305, Slots::Closed);
    TimeUtil::SetServerTS(Deadline::Now(Deadline::By::Device) - 7200); // chests follow the device's clock
    OpenMainScreen();
    Picture("main");
    EXPECT_EQ(FindElement<Carousel>("scrollView")->object->Get<CanvasGroup>()->alpha, 1)
        << "the carousel has faded in";
    EXPECT_TRUE(IsVisible("chestSlots[0]/TimeToOpenChest"));
    EXPECT_EQ(Shown("OpeningChest/Time/daojishi_time").substr(0, 4), "01:4");
    EXPECT_TRUE(IsVisible("chestSlots[2]/Chest"));
    EXPECT_TRUE(IsVisible("chestSlots[3]/Empty"));

    auto grounds = FindElement<Carousel>("scrollView");
    EXPECT_EQ(grounds->Selected(), 2) << "the newest unlocked ground";
    grounds->ScrollTo(0);
    Wait(1);
    Picture("main-first-ground");
    EXPECT_EQ(Shown("StartBtnCost"), "0");
    EXPECT_EQ(Shown("LoseNum"), "(not shown)") << "a loss takes no score";
    Play("tap 936 180\nwait 1"); // between "Shop" and "Tasks", where the third ground's card would be
    EXPECT_EQ(grounds->Selected(), 0);
}

TEST_F(Menu, AFreeChestIsMarkedWhileAnotherOneOpens) {
    PutChest(1, 120201, Slots::Closed);
    PutChest(2, 120205, Slots::Closed);
    OpenMainScreen();
    EXPECT_TRUE(IsVisible("chestSlots[1]/Chest/Hint/openTime"))
        << "without another chest, opening takes time";
    PutChest(0, 120205, Slots::Opening, 6127);
    OpenMainScreen();
    Picture("chests");
    EXPECT_FALSE(IsVisible("chestSlots[1]/Chest/Hint/openTime"));
    EXPECT_TRUE(IsVisible("chestSlots[2]/Chest/Hint/openTime"));
}

// A payment may arrive while a popup covers the screen, and the screen isn't opened again afterwards.
TEST_F(Menu, ShowsAPaymentThatArrivedBehindAPopup) {
    Hunter().UpdateHunterCurrency(-static_cast<int>(Hunter().HunterGold.ownCount));
    Bullets().ChangeBulletNum(220201, 5);
    Bullets().EquipBullet(220201);
    OpenMainScreen();
    const auto fee = FindElement<Text>("StartBtnCost");
    EXPECT_NE(fee->color, Color(1)) << "the player can't afford the fee";
    UIController::Instance().PopupWin(WinName::GeneralTipWindowUI, OpenFlag::Popup, Notice{"Paid"});
    Wait(1);
    Hunter().UpdateHunterCurrency(1234);
    Hunter().UpdateHunterDiamond(163 - Hunter().HunterDiamond);
    Bullets().ChangeBulletNum(220201, 7);
    Rifles().UpdateHunterWeaponDebris(629901, 999);
    for (int i = 0; i < 30; ++i) Tasks().BattleRecord(true);
    Play("tap OKButton\nwait 2");
    ASSERT_EQ(Window(), WinName::HunterMainUI);
    EXPECT_EQ(Shown("Gold/Money"), "1,234");
    EXPECT_EQ(Shown("Diamonds/DiamondNum"), "163");
    EXPECT_EQ(Shown("BulletNum"), Words("hunt_154") + "12");
    EXPECT_EQ(fee->color, Color(1));
    EXPECT_TRUE(IsVisible("Rifle/RedDotTips[2]/redPoint"));
    EXPECT_TRUE(IsVisible("Tasks/RedDotTips[1]/redPoint"));
    EXPECT_TRUE(IsVisible("TaskGuide"));
}

// The notice says that another press of the back key quits the game. This is true for one second.
TEST_F(Menu, TheNoticeAboutQuittingIsVisibleForOneSecond) {
    OpenMainScreen();
    auto isNoticeVisible = [] {
        const auto notice = FindFirst<BlackFlyTip>();
        return notice && notice->object->Get<CanvasGroup>()->alpha > 0.05f;
    };
    Play("key back\nwait 0.7");
    EXPECT_TRUE(isNoticeVisible());
    Wait(0.3);
    EXPECT_FALSE(isNoticeVisible());
}

// Anything that moves makes the game redraw the whole screen.
TEST_F(Menu, StopsRedrawingWhenNothingMoves) {
    PutChest(0, 120104, Slots::Ready);
    PutChest(1, 120305, Slots::Closed);
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = false;
    OpenMainScreen();
    EXPECT_TRUE(IsVisible("HunterMainUI/Guide/Tail"));
    auto transformVersions = [this] {
        std::vector<uint32_t> versions;
        for (const auto& each : MainView()->object->AllBelow<Transform>())
            versions.push_back(each->Version());
        return versions;
    };
    auto versionsBefore = transformVersions();
    Wait(0.3);
    EXPECT_NE(transformVersions(), versionsBefore) << "the hints should pulse at first";
    Wait(5);
    versionsBefore = transformVersions();
    Wait(0.3);
    EXPECT_EQ(transformVersions(), versionsBefore);
}

TEST_F(Menu, HoldsTheLongestNameAndTheLargestNumbers) {
    Player::player->ChangeName("WWWWWWWWWWWWWWW");
    Hunter().UpdateHunterCurrency(987654321);
    Hunter().UpdateHunterDiamond(12345678);
    Hunter().UpdateHunterScore(1234567, true);
    Hunter().UpdateHunterChapterScore(3, 6000, true);
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = false;
    OpenMainScreen();
    Picture("main-largest");
    EXPECT_TRUE(FindElement<Text>("playerName")->plain) << "a name may contain <color=#FF0000>";
    auto frozenLake = FindElement<Carousel>("scrollView")->CellOf(2).As<HunterMainCell>();
    EXPECT_EQ(frozenLake->LoseNum->text, "-4");
    EXPECT_EQ(frozenLake->Score->text, "1,130/1,130") << "an earlier version gave more";
    EXPECT_TRUE(IsVisible("HunterMainUI/Guide"));
    Hunter().UpdateHunterScoreTest(20);
    for (const auto& ground : HunterMissionController::Instance().HunterMission)
        Preferences().Delete("UserSetOnceUnlockHuntGround" + Player::player->UID +
                             std::to_string(ground->ID));
    OpenMainScreen();
    FindElement<Carousel>("scrollView")->ScrollTo(1);
    Wait(1);
    Picture("main-locked");
    EXPECT_TRUE(IsVisible("startBtn_UnLock"));
    EXPECT_FALSE(IsVisible("HunterMainUI/Guide")) << "the hint is shown only once";
    EXPECT_EQ(Shown("UnlockScore"), "20/470") << "the card of the next ground";
    EXPECT_EQ(Shown("descText"), "70 to go");
}

// The unlocking of a ground is shown only once, and the ground stays unlocked.
TEST_F(Menu, TheUnlockingOfAGroundIsShownOnce) {
    OpenMainScreen();
    EXPECT_EQ(Hunter().NewGround, 0) << "the unlocking was shown";
    FindElement<Carousel>("scrollView")->ScrollTo(1);
    Wait(1);
    Hunter().UpdateHunterScore(-1200, true);
    OpenMainScreen();
    EXPECT_EQ(FindElement<Carousel>("scrollView")->Selected(), 1) << "stays where the player hunts";
    EXPECT_TRUE(IsVisible("StartBtn")) << "even after the score has dropped";
    Hunter().UpdateHunterScore(100, true);
    EXPECT_EQ(Hunter().NewGround, 0);
}

// A newer version may have more grounds, or lower the scores that unlock them.
TEST_F(Menu, AGroundThatAnUpdateOpensStaysOpen) {
    const HuntingGround& lastGround = *HunterMissionController::Instance().HunterMission.back();
    Hunter().UpdateHunterScoreTest(lastGround.UnlockScore);
    KeptOpenGround(Player::player->UID, lastGround.ID).Forget(); // as the older version left it
    OpenMainScreen();
    Hunter().UpdateHunterScore(lastGround.LoseScore, true);
    EXPECT_TRUE(Hunter().IsGroundOpen(lastGround)) << "the first hunt there was lost";
}

TEST_F(Menu, AWonChestFliesToItsSlotAndOpens) {
    PutChest(0, 120101, Slots::Closed);
    Preferences().SetInt("NewChestIndex", 0);
    UIController::Instance().OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, {"BattleEndBackHunterMainUI"});
    Wait(1);
    EXPECT_TRUE(IsVisible("chestFlyMask"));
    EXPECT_FALSE(IsVisible("UnLockEffectMask")) << "the chest would cover the new ground";
    Picture("chest-arrives");
    EXPECT_TRUE(Until([] { return IsHeard("baoxiangfeiru"); }, 1)) << "it falls into its place";
    Wait(1);
    EXPECT_TRUE(IsVisible("UnLockEffectMask"));
    EXPECT_FALSE(IsVisible("chestFlyMask"));
    EXPECT_EQ(Preferences().Int("NewChestIndex"), -1);
    EXPECT_TRUE(IsVisible("chestSlots[0]/Chest"));

    PutChest(0, 120101, Slots::Opening, 600);
    OpenMainScreen();
    EXPECT_TRUE(IsVisible("chestSlots[0]/OpeningChest"));
    PutChest(0, 120101, Slots::Opening, 5);
    CultivateSystem::Instance().hunterGuideSystam->ChangeChestGuide(ChestGuide::TowEnterMainUI);
    OpenMainScreen();
    EXPECT_TRUE(Until([this] { return IsVisible("chestSlots[0]/TimeToOpenChest"); })) << "by itself";
    Wait(1);
    EXPECT_EQ(Shown("GuideTipsText"), Words("hunt_257")) << "no longer the hint to open it faster";
    Play("tap TimeToOpenChest");
    EXPECT_TRUE(
        Table<HunterPlayerChestData>().Where([](const auto& row) { return row.Index == 0; })->ChestID == 0);
    EXPECT_TRUE(CultivateSystem::Instance().hunterGuideSystam->IsChestGuideEnd) << "the hints have ended";
}

TEST_F(Menu, NothingFliesInBehindAnotherWindow) {
    LogCapture log;
    PutChest(0, 120101, Slots::Opening, 5);
    PutChest(1, 120101, Slots::Closed);
    OpenMainScreen();
    Open<UIViewBase>(WinName::HunterSetting);
    Preferences().SetInt("NewChestIndex", 1); // as after a hunt
    Wait(5);
    EXPECT_EQ(log.Errors(), 0) << log.Text();
    OpenMainScreen();
    EXPECT_TRUE(IsVisible("chestSlots[0]/TimeToOpenChest"));
}

TEST_F(Menu, SettingsKeepThePlayersChoices) {
    Open<UIViewBase>(WinName::HunterSetting);
    Wait(1);
    Picture("settings");
    Play("tap soundToggle\ntap toggle4\nwait 0.5");
    Picture("settings-changed");
    EXPECT_FALSE(PlayerSetting::playerSetting->openEffect());
    EXPECT_EQ(Device::quality(), Quality::Low);
    Play("tap DeleteBtn\nwait 0.5");
    Picture("delete-account");
    const std::string oldLanguage = LanguageController::Instance().currentLanguage();
    Play("tap NoBtn\nwait 0.5\ntap language_btn\nwait 0.5");
    EXPECT_NE(LanguageController::Instance().currentLanguage(), oldLanguage);
    EXPECT_EQ(PlayerSetting::playerSetting->language(), LanguageController::Instance().currentLanguage());
    Picture("settings-other-language");
    Settings::Set("network", "none");
    Play("tap DeleteBtn\nwait 0.5\ntap YesBtn");
    EXPECT_TRUE(FindFirst<BlackFlyTip>()) << "else the account would seem to be gone";
    EXPECT_TRUE(Until([] { return Window() != WinName::HunterSetting; }, 3))
        << "closes, because the server can't be asked";
}

TEST_F(Menu, TheTwoSoundSwitchesAreIndependent) {
    // The profile comes from another device, where the music was off. On this device, it is on.
    PlayerSetting::playerSetting->SetOpenAudio(false);
    AudioManager& sounds = AudioManager::Instance();
    sounds.SetChannelVolume(EAudioChannel::Voice, 1);
    sounds.SetChannelVolume(EAudioChannel::Music, 1);
    Open<UIViewBase>(WinName::HunterSetting);
    Wait(1);
    Play("tap soundToggle\nwait 0.5");
    EXPECT_EQ(sounds.GetChannelVolume(EAudioChannel::Effect), 0);
    EXPECT_EQ(sounds.GetChannelVolume(EAudioChannel::Voice), 1);
}

TEST_F(Menu, ACodeShowsItsRewards) {
    Open<UIViewBase>(WinName::HunterSetting);
    Play("tap CdkBtn\nwait 1");
    Picture("redeem");
    const int64_t gold = Hunter().HunterGold.ownCount;
    const auto field = engine::VisibleObjects("InputCDKey").at(0)->Get<engine::InputField>();
    field->Write("FIRST");
    Play("key return\nwait 3"); // only one try in three seconds is allowed
    EXPECT_TRUE(field->IsFocused()) << "the player can correct the code";
    field->Write("FIRSTHUNT");
    auto& redeemFault = desk->server->faults["api/v1/activity/redeem"] = {.seconds = 4, .times = 100};
    Play("key return\nwait 3.5\nkey return\nwait 1");
    EXPECT_EQ(redeemFault.times, 99) << "the second answer would say that the code is used";
    Picture("redeem-reward");
    EXPECT_TRUE(IsHeard("Successful_Purchase"));
    EXPECT_EQ(Hunter().HunterGold.ownCount, gold + 500);
    EXPECT_EQ(engine::VisibleObjects("HunterRedeemCodePopUI/Award").size(), 1u);
    Play("key back\nwait 0.5\nkey back\nwait 0.5"); // closes the gifts, then the window
    EXPECT_EQ(Window(), WinName::HunterSetting);
}

TEST_F(Menu, AHuntThatThePlayerLeftIsLostAndReportedOnce) {
    Hunter().HunterWinningStreak = 2;
    Table<HuntStake>().Insert(HuntStake());
    OpenMainScreen();
    EXPECT_EQ(Hunter().HunterWinningStreak, 0);
    EXPECT_EQ(Table<HuntStake>().GetTableLength(), 0);
}

TEST_F(Menu, AHuntCostsItsFee) {
    const int fee = HunterMissionController::Instance().HunterMission.at(1)->EntranceCost;
    for (int missingGold : {1, 0}) {
        Hunter().UpdateHunterCurrency(fee - missingGold - static_cast<int>(Hunter().HunterGold.ownCount));
        OpenMainScreen();
        FindElement<Carousel>("scrollView")->ScrollTo(1);
        Wait(1);
        Play("tap StartBtn");
        Wait(1.5);
        EXPECT_EQ(UIController::Instance().currentUI()->winName() == WinName::HudUI_Hunt_GameStartPanel,
                  missingGold == 0);
    }
}

TEST_F(Menu, TheTutorialOnlyPointsAtAnOpenGround) {
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = false;
    Hunter().UpdateHunterScoreTest(0);
    Preferences().Delete("UserSetOnceUnlockHuntGround" + Player::player->UID + "3");
    OpenMainScreen();
    auto showGround = [this](int groundIndex) {
        FindElement<Carousel>("scrollView")->ScrollTo(groundIndex);
        Wait(1);
        Picture("guide-" + std::to_string(groundIndex));
    };
    showGround(2);
    EXPECT_ANY_THROW(Play("tap GuideStartBattle"));
    showGround(0);
    Play("tap GuideStartBattle\nwait 1.5");
    EXPECT_EQ(Window(), WinName::HudUI_Hunt_GameStartPanel);
}

TEST_F(Menu, DevelopersCanSetScores) {
    Settings::Set("developer", "1");
    OpenMainScreen();
    auto groundScore = [] { return Hunter().HunterPlayerChapterDatas.at(2)->Score; };
    const int scoreBefore = groundScore(), tierBefore = Hunter().PlayerRank;
    Play("tap TestBtn\nwait 0.3");
    FindElement<InputField>("scoreIF")->Write("7");
    Picture("main-developer");
    Play("tap TestGroundScore\ntap TestRank\nwait 0.5");
    EXPECT_EQ(groundScore(), scoreBefore + 7);
    EXPECT_EQ(Hunter().PlayerRank, tierBefore + 1);
    Settings::Set("developer", "0");
}

TEST_F(Menu, APromotionPlaysItsSound) {
    OpenMainScreen();
    Hunter().UpdateRankScore(1000);
    Ranks().CheckBattleEndRefreshRank();
    ASSERT_TRUE(Shows(WinName::HunterRankBattleEndUI));
    Play("key back");
    ASSERT_TRUE(Shows(WinName::HunterRankSeasonEndPopup));
    EXPECT_TRUE(Until([] { return IsHeard("guanqshengli"); }, 2));
}

// Windows that are due at the same time open one after another. The offer after a lost hunt comes last.
TEST_F(Menu, AnOfferWaitsForOtherWindows) {
    auto& ranks = Ranks();
    for (const auto& item : Table<PurchaseItemData>().tableList()) item->PushWeight = "1_1|2_1|3_1|4_1";
    Hunt().PlayerBattleResult = -1;
    ranks.IsNewSeason = true;
    HunterPlayerCurrentSeasonData seasonRow;
    seasonRow.Rank = 1;
    Table<HunterPlayerCurrentSeasonData>().Insert(seasonRow);
    OpenMainScreen();
    EXPECT_EQ(Window(), WinName::HunterRankSeasonEndPopup);
    EXPECT_TRUE(engine::VisibleObjects("HunterShopGiftPush").empty());
    Play("tap CloseBtn");
    EXPECT_TRUE(Shows(WinName::HunterShopGiftPush));
    Play("key back");
    EXPECT_TRUE(Shows(WinName::HunterMainUI)) << "the key closes only the offer";
}

TEST_F(Menu, ANewGroundIsShownFirstAndTheOfferOnlyOnce) {
    for (const auto& item : Table<PurchaseItemData>().tableList()) item->PushWeight = "1_1|2_1|3_1|4_1";
    Open<UIViewBase>(WinName::HunterMainUI);
    ASSERT_TRUE(Until([] { return Hunter().NewGround == 0; }));
    Wait(1);
    EXPECT_EQ(Window(), WinName::HunterMainUI) << "the offer covers the new ground";
    ASSERT_TRUE(Shows(WinName::HunterShopGiftPush));
    Play("key back\nwait 4");
    EXPECT_EQ(Window(), WinName::HunterMainUI) << "the same offer comes again";
}

// The player's gold, and the chests and tasks from which they can still get some.
struct Purse {
    int64_t gold = HunterPlayer::hunterPlayer->HunterGold.ownCount;
    std::vector<int> chestIds;
    std::set<int> reachedTasks; // not collected yet

    Purse() {
        for (const auto& slot : Table<HunterPlayerChestData>().tableList()) chestIds.push_back(slot->ChestID);
        for (const auto& task : Table<HunterPlayerTaskData>().tableList())
            if (task->State == 1) reachedTasks.insert(task->TaskID);
    }
    // Returns how much gold the player can have earned since `earlierPurse` at most, from the chests that
    // were opened and the tasks that were collected.
    int64_t MaxIncomeSince(const Purse& earlierPurse) const {
        float maxIncome = 0;
        for (size_t i = 0; i < chestIds.size(); ++i)
            if (auto chest = Row<HuntingChest>(earlierPurse.chestIds[i]); chest && chestIds[i] != chest->ID)
                maxIncome += static_cast<float>(chest->gold) * (1 + chest->awardFloat) + 1;
        for (int taskId : earlierPurse.reachedTasks)
            if (const std::string award = Row<HunterTask>(taskId)->TaskAward;
                !reachedTasks.contains(taskId) && award.starts_with("888888_"))
                maxIncome += std::stof(award.substr(7));
        return static_cast<int64_t>(maxIncome);
    }
};

// Taps random buttons, also during animations. Each reward must be paid only once, and there must always be a
// way back to the main screen.
TEST_F(Menu, RandomTapsPayEachRewardOnceAndLeadBack) {
    const int tapCount = std::getenv("HUNT_TAPS") ? std::atoi(std::getenv("HUNT_TAPS")) : 300;
    Random::Seed(std::getenv("HUNT_SEED") ? std::atoi(std::getenv("HUNT_SEED")) : 1);
    LogCapture log;
    std::string history; // the latest windows and taps, for the messages
    // Buttons that would start a hunt, delete the account or replace the player's save.
    const std::set<std::string> avoidedButtons = {"StartBtn", "GuideStartBattle", "YesBtn", "c1DownloadBtn"};
    auto tapRandomButton = [&] {
        std::vector<Ref<Button>> buttons;
        for (const auto& button : Find("UIRoot")->AllBelow<Button>())
            if (!avoidedButtons.contains(button->object->name)) buttons.push_back(button);
        if (buttons.empty()) return Wait(0.1);
        const auto& button = buttons[static_cast<size_t>(Random::Int(0, static_cast<int>(buttons.size())))];
        Vector2 point{0};
        if (!Reach(*button->object, point).empty()) return;
        const std::string tapStep = fmt::format("tap {} {}\n", point.x, point.y);
        history += button->object->name + " ";
        Play(Random::Int(0, 3) ? tapStep : tapStep + tapStep);
    };
    const std::vector<std::pair<WinName, WinArgs>> popups = {
        {WinName::HunterRankBattleEndUI, {}},
        {WinName::HunterRankSeasonEndPopup, {true}},
        {WinName::GoogleCloudPopUI, CloudPage{"C3"}},
        {WinName::HunterRankSeasonEndPopup, {}},
        {WinName::GoogleCloudPopUI, CloudPage{"C4"}},
        {WinName::GoogleCloudPopUI, CloudPage{"C6", "No answer"}},
    };
    OpenMainScreen();
    for (int i = 0; i < tapCount; ++i) {
        if (i % 100 == 0) {
            Hunter().UpdateHunterDiamond(100);
            for (int slot = 0; slot < 4; ++slot)
                PutChest(slot, 120101 + slot, slot % 2 ? Slots::Closed : Slots::Ready);
            Tasks().BattleRecord(true);
        }
        if (i % 50 == 25) { // windows that open by themselves
            const auto& [window, args] = popups[static_cast<size_t>(i / 50) % popups.size()];
            if (window == WinName::GoogleCloudPopUI)
                UIController::Instance().PopupWin(window, OpenFlag::Ignore, args);
            else
                UIController::Instance().OpenWin(window, OpenFlag::Ignore, args);
        }
        const Purse purseBefore;
        const WinName window = Window();
        history += "[" + ToText(window) + "] ";
        if (window == WinName::GiftBagUI || (window != WinName::HunterMainUI && Random::Int(0, 12) == 0))
            Play("key back");
        else
            tapRandomButton();
        Wait(Random::Float(0, 0.8f));
        const Purse purseNow;
        history = history.substr(history.size() - std::min<size_t>(history.size(), 600));
        ASSERT_LE(purseNow.gold - purseBefore.gold, purseNow.MaxIncomeSince(purseBefore)) << history;
        ASSERT_EQ(log.Errors(), 0) << log.Text() << history;
    }
    ASSERT_TRUE(Until([&] { return !UIController::Instance().IsFreezeUI(); }, 40)) << history;
    for (int i = 0; i < 100 && Window() != WinName::HunterMainUI; ++i) {
        i % 2 ? tapRandomButton() : Play("key back"); // some windows can only be closed with their button
        Wait(1);
    }
    EXPECT_EQ(Window(), WinName::HunterMainUI) << history;
}

} // namespace
