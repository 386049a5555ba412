// The player's profile, its popups, and the dialog of the cloud save.
#include <fstream>

#include "desktop/server/GameServer.h"
#include "engine/base/Files.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/painting/Font.h"
#include "game/account/DeleteAccount.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/core/WinName.h"
#include "game/data/CompressTools.h"
#include "game/data/DataFiles.h"
#include "game/data/player/ShopTables.h"
#include "game/player/NameRules.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/screens/profile/Account.h"
#include "game/ui/windows/UICommpont.h"
#include "tests/profile/WindowStage.h"

using namespace game;

namespace {

TEST(NameRulesTest, KeepNamesShortAndReadable) {
    const std::pair<const char*, const char*> cases[] = {
        {"abcdefghijklmnop", "abcdefghijklmno"}, {"狩狩狩狩狩狩狩狩", "狩狩狩狩狩狩狩"},
        {"Hunters狩狩狩狩", "Hunters狩狩狩狩"},  {"a*b", "ab"},
        {"a😀b✂c\uE000d\u0378e\nf", "abcdef"},   {"???????????????", "???????"},
    };
    for (auto [typedName, name] : cases) EXPECT_EQ(NameRules::Clean(typedName), name) << typedName;
    EXPECT_EQ(NameRules::Width("Hunters狩狩狩狩"), 15);
    EXPECT_EQ(NameRules::Trimmed("  Wren Alder "), "Wren Alder");
    EXPECT_EQ(NameRules::Trimmed("   "), "");
}

struct ProfileWindows : WindowStage {};

TEST_F(ProfileWindows, ShowTheTotalsOfAllHunts) {
    HunterPlayer& hunter = Hunter();
    hunter.BattleCount = 7, hunter.BattleWinCount = 3, hunter.PerfectKillRate = 0.319f;
    hunter.PlayerRank = 108, hunter.MaxRank = 110;
    Player::player->nickName = "<b>Wren</b>";
    OpenWindow(WinName::HunterPlayerInfoUI);
    EXPECT_EQ(Shown("/BattleWinRate"), "42%");
    EXPECT_EQ(Shown("/PerfectKillRate"), "31%");
    EXPECT_EQ(Shown("/MaxRank"), Words("Rank_110"));
    EXPECT_EQ(Shown("/uidText"), "UID:40817263");
    EXPECT_TRUE(FindElement<Text>("/PlayerName")->plain);
    Picture("profile");
    hunter.BattleCount = 0;
    FindElement<UIViewBase>("HunterPlayerInfoUI")->Refresh({});
    EXPECT_EQ(Shown("/BattleWinRate"), "0%");
    constexpr int kMaxInt = std::numeric_limits<int>::max();
    for (int* number :
         {&hunter.BattleCount, &hunter.BattleWinCount, &hunter.HunterWinningStreak, &hunter.MaxBattleWS,
          &hunter.KillPreyCount, &hunter.PerfectKillCount, &hunter.HeadKillCount, &hunter.HeartKillCount,
          &hunter.AccumulativeGold, &hunter.HunterScore})
        *number = kMaxInt;
    hunter.HunterGold.ownCount = kMaxInt, hunter.MaxRank = 118;
    Player::player->nickName = "WWWWWWWWWWWWWWW";
    FindElement<UIViewBase>("HunterPlayerInfoUI")->Refresh({});
    Wait(0.1);
    Picture("profile-most");
    Press("/copyBtn");
    EXPECT_EQ(Application::Clipboard(), "40817263");
}

TEST_F(ProfileWindows, NamesAreShownInEveryAlphabet) {
    for (char32_t letter : {U'\u0416', U'\u03BB', U'\u0141', U'\u1EC5', U'\u01A1', U'\u0300', U'\u72E9'})
        EXPECT_NE(Font::Named("strong")->GlyphOf(letter).index, 0u) << static_cast<int>(letter);
}

TEST_F(ProfileWindows, ThePlayerCanChangeTheirName) {
    OpenWindow(WinName::HunterPlayerInfoUI);
    auto editButton = FindElement<Button>("/NameBtn");
    editButton->Click(), editButton->Click();
    WaitUntilReady();
    ASSERT_EQ(CurrentWindow(), WinName::ChangeNamePopUI);
    Picture("name-empty");
    FindElement<InputField>("/inputlabel")->Type("   ");
    Press("/confimbtn");
    WaitUntilReady();
    ASSERT_EQ(CurrentWindow(), WinName::ChangeNamePopUI) << "nothing was typed";
    EXPECT_TRUE(FindElement<InputField>("/inputlabel")->IsFocused());
    FindElement<InputField>("/inputlabel")->EndEdit();
    const auto limit = FindElement<Text>("/Limit");
    const Color usualColor = limit->color;
    FindElement<InputField>("/inputlabel")->Focus();
    FindElement<InputField>("/inputlabel")->Type("ren* Alder the");
    FindElement<InputField>("/inputlabel")->Key("home", false, false);
    for (const char* typedText : {"*", "W"}) FindElement<InputField>("/inputlabel")->Type(typedText);
    FindElement<InputField>("/inputlabel")->Key("end", false, false);
    EXPECT_EQ(limit->color, usualColor);
    FindElement<InputField>("/inputlabel")->Type(" Longer");
    EXPECT_NE(limit->color, usualColor) << "the limit should light up when letters are cut off";
    Picture("name");
    auto saveButton = FindElement<Button>("/confimbtn");
    saveButton->Click(), saveButton->Click();
    WaitUntilReady();
    EXPECT_EQ(Player::player->nickName, "Wren Alder the");
    EXPECT_EQ(CurrentWindow(), WinName::HunterPlayerInfoUI);
    EXPECT_EQ(Shown("/PlayerName"), "Wren Alder the");
}

TEST_F(ProfileWindows, ThePlayerCanChooseAPortraitAndSomeAreForMembers) {
    OpenWindow(WinName::HunterPlayerInfoUI);
    // In the order of the tables: seven portraits for everybody, then those for members.
    const auto choosePortrait = [this](size_t index, size_t shownCount) {
        Press("/headImageBtn");
        WaitUntilReady();
        ASSERT_EQ(CurrentWindow(), WinName::ChangeHeadImagePopUI);
        auto portraits = Windows().currentUI()->viewBase()->object->AllBelow<Button>();
        std::erase_if(portraits, [](const auto& button) { return button->object->name != "select"; });
        ASSERT_EQ(portraits.size(), shownCount);
        portraits[index]->Click();
        WaitUntilReady();
    };
    choosePortrait(2, 7); // no membership is on sale
    Picture("portraits");
    Press("/confimbtn");
    WaitUntilReady();
    EXPECT_EQ(Player::player->HeadImage, "touxiang_003");
    EXPECT_EQ(CurrentWindow(), WinName::HunterPlayerInfoUI);
    PurchaseSystem::Instance().itemList.front()->m_data->type = static_cast<int>(PurchaseItemType::Vip);
    choosePortrait(8, 10);
    Picture("portraits-members");
    Press("/confimbtn");
    WaitUntilReady();
    EXPECT_EQ(Player::player->HeadImage, "touxiang_003") << "the player isn't a member";
    Player::player->isVipLocal = true;
    choosePortrait(8, 10);
    Windows().currentUI()->viewBase()->OnPhysicalBack(); // saves the choice
    WaitUntilReady();
    EXPECT_EQ(Player::player->HeadImage, "touxiang_009");
    EXPECT_EQ(CurrentWindow(), WinName::HunterPlayerInfoUI);
}

struct Accounts : WindowStage {
    // Makes the server return a newer save from another device, with so much more gold.
    void SaveElsewhere(int moreGold) {
        Hunter().UpdateHunterCurrency(moreGold);
        Player::player->SetUpDateDataVersion("1234567890");
        const std::string archive = CompressTools::CompressString(DataMgr::PlayerSql2Json());
        Hunter().UpdateHunterCurrency(-moreGold);
        desk->server->faults["api/v1/user/archive"] = {.body = R"({"code": "200", "data": {"content": ")" +
                                                               archive + R"("}})"};
    }
};

TEST_F(Accounts, SigningInOffersTheSaveOfAnotherDevice) {
    SaveElsewhere(30'000);
    OpenWindow(WinName::HunterPlayerInfoUI);
    EXPECT_FALSE(IsShown("/googleBtnLogin"));
    Press("/GoogleBtn");
    ASSERT_TRUE(Until([] { return CurrentWindow() == WinName::GoogleCloudPopUI; }, 10));
    WaitUntilReady();
    Picture("cloud-offer");
    EXPECT_EQ(Shown("/LocalGold"), Grouped(Hunter().HunterGold.ownCount));
    EXPECT_EQ(Shown("/CloudGold"), Grouped(Hunter().HunterGold.ownCount + 30'000));
    Press("/c1DownloadBtn");
    Press("/c5OKBtn");
    EXPECT_TRUE(IsShown("GoogleCloudPopUI/C2"));
    Windows().currentUI()->viewBase()->OnPhysicalBack(); // the replaced game can't be continued
    EXPECT_EQ(CurrentWindow(), WinName::GoogleCloudPopUI);
}

TEST_F(Accounts, TheOtherSaveIsReplacedOnlyAfterASecondConfirmation) {
    SaveElsewhere(30'000);
    const int& uploadsLeft = (desk->server->faults["POST api/v1/user/archive"] = {.times = 100}).times;
    OpenWindow(WinName::HunterMainUI);
    SignIn(LoginType::googlepc, [] {}, {});
    ASSERT_TRUE(Until([] { return CurrentWindow() == WinName::GoogleCloudPopUI; }, 10));
    WaitUntilReady();
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    WaitUntilReady();
    OpenWindow(WinName::HunterPlayerInfoUI);
    GoogleCloudSave::UploadData2Cloud(true);
    OpenWindow(WinName::HunterMainUI);
    Wait(2);
    EXPECT_EQ(CurrentWindow(), WinName::HunterMainUI) << "the question comes again at the next start";
    EXPECT_EQ(uploadsLeft, 100);

    Windows().PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, CloudPage{"C1"});
    WaitUntilReady();
    Press("/c1CancleBtn");
    EXPECT_EQ(Shown("/C7Text"), Words("cloud_keep_text"));
    Picture("cloud-keep");
    Wait(2);
    EXPECT_EQ(uploadsLeft, 100);
    desk->server->faults["POST api/v1/user/archive"].seconds = 2;
    Press("/c7OKBtn");
    OpenWindow(WinName::GiftBagUI); // the player moves on meanwhile, for example into a hunt
    Wait(3);
    EXPECT_EQ(uploadsLeft, 99);
    EXPECT_FALSE(UICommpont::Instance()->CloseGamePopup->object->ActiveSelf());
    Windows().OpenWin(WinName::HunterMainUI);
    Wait(2);
    EXPECT_TRUE(UICommpont::Instance()->CloseGamePopup->object->ActiveSelf());
}

TEST_F(Accounts, AChoiceThatDidntReachTheServerIsAskedForAgain) {
    SaveElsewhere(30'000);
    desk->server->faults["POST api/v1/user/archive"] = {.status = 500, .times = 1};
    OpenWindow(WinName::HunterMainUI);
    SignIn(LoginType::googlepc, [] {}, {});
    ASSERT_TRUE(Until([] { return CurrentWindow() == WinName::GoogleCloudPopUI; }, 10));
    WaitUntilReady();
    Press("/c1CancleBtn");
    Press("/c7OKBtn");
    Wait(2);
    Press("/c3ReLoginBtn");
    WaitUntilReady();
    OpenWindow(WinName::HunterTaskUI);
    Windows().OpenWin(WinName::HunterMainUI);
    EXPECT_TRUE(Until([] { return CurrentWindow() == WinName::GoogleCloudPopUI; }, 5));
}

TEST_F(Accounts, SigningInAgainOffersTheSaveOfAnotherDevice) {
    OpenWindow(WinName::HunterMainUI);
    SignIn(LoginType::googlepc, [] {}, {});
    Wait(5);
    GamePlay::Instance()->ResetLoginAllInfo();
    SaveElsewhere(30'000);
    GoogleCloudSave::UploadData2Cloud(true);
    EXPECT_TRUE(Until([] { return CurrentWindow() == WinName::GoogleCloudPopUI; }, 10));
}

// Both games show the same figures, but the other one contains a purchase.
TEST_F(Accounts, KeepingThisSaveWarnsOfPurchasesInTheOther) {
    DeliveredOrder order;
    order.OrderID = "7";
    const auto row = Table<DeliveredOrder>().Insert(order);
    SaveElsewhere(0);
    Table<DeliveredOrder>().DeleteList({row});
    OpenWindow(WinName::HunterMainUI);
    SignIn(LoginType::googlepc, [] {}, {});
    ASSERT_TRUE(Until([] { return CurrentWindow() == WinName::GoogleCloudPopUI; }, 10));
    WaitUntilReady();
    Press("/c1CancleBtn");
    EXPECT_EQ(Shown("/C7Text"), Words("cloud_keep_paid"));
    Picture("cloud-keep-paid");
}

TEST_F(Accounts, EqualSavesNeedNoChoice) {
    OpenWindow(WinName::HunterMainUI);
    SaveElsewhere(0);
    SignIn(LoginType::googlepc, [] {}, {});
    Wait(5);
    EXPECT_EQ(CurrentWindow(), WinName::HunterMainUI);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());
}

TEST_F(Accounts, TheBackKeyDoesNothingBehindTheClosingNotice) {
    OpenWindow(WinName::HunterPlayerInfoUI);
    DeleteAccount();
    ASSERT_TRUE(Until([] { return UICommpont::Instance()->CloseGamePopup->object->ActiveSelf(); }, 5));
    Play("key back");
    Wait(1);
    EXPECT_EQ(CurrentWindow(), WinName::HunterPlayerInfoUI);
    Play("tap CloseGamePopup/Window/CloseBtn");
    EXPECT_TRUE(Until([&] { return program.runtime.Quitting(); }, 2));
}

TEST_F(Accounts, DeletingTheAccountDeletesDamagedFilesAndNothingElse) {
    const char* const playersFile = "notes.json.damaged";
    const char* const damagedFiles[] = {"Data_lock146.db.unreadable2", "preferences.json.damaged"};
    for (const char* file : {damagedFiles[0], damagedFiles[1], playersFile})
        WriteFile(DataFiles::PathOf(file), "1");
    DeleteAccount();
    ASSERT_TRUE(Until([] { return UICommpont::Instance()->CloseGamePopup->object->ActiveSelf(); }, 5));
    for (const char* file : damagedFiles) EXPECT_FALSE(DataFiles::Exists(file)) << file;
    EXPECT_TRUE(DataFiles::Exists(playersFile));
}

TEST_F(Accounts, ASeasonsAnswerAfterTheDeletionOfTheAccountIsIgnored) {
    Ranks().CurPlayerInRankList = true;
    desk->server->faults["api/v1/rank/current"] = {.seconds = 1};
    OpenWindow(WinName::HunterPlayerInfoUI);
    Ranks().GetServiceRankList({});
    DeleteAccount();
    Wait(2);
    EXPECT_TRUE(UICommpont::Instance()->CloseGamePopup->object->ActiveSelf());
}

// The player's file was found damaged while the device was offline.
TEST(LostGame, IsOfferedFromTheCloudBeforeTheTutorialStartsOver) {
    const TemporaryFolder folder;
    const RealGame::Options onlineOptions{.folder = folder.path, .desk = true};
    {
        RealGame game(onlineOptions);
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
        GoogleCloudSave::UploadData2Cloud(true);
        game.program.runtime.Run(1);
    }
    std::ofstream(folder.path + "/Data_lock146.db") << "damaged";
    {
        const RealGame offlineGame({.folder = folder.path});
    }
    RealGame game(onlineOptions);
    const UIController& windows = UIController::Instance();
    ASSERT_TRUE(game.Until([&] { return windows.IsInFront(WinName::GoogleCloudPopUI); }, 5));
    game.Play("tap c1CancleBtn\ntap c7OKBtn\nwait 2");
    EXPECT_EQ(windows.GetLastWinName(), WinName::HunterGuideStart);
    EXPECT_TRUE(UICommpont::Instance()->CloseGamePopup->object->ActiveSelf()) << "no hunt is needed first";
}

// The first account signs the player in, the second one is bound to it.
TEST_F(Accounts, EachButtonSignsInOrBindsItsAccount) {
    OpenWindow(WinName::HunterPlayerInfoUI);
    Press("/FaceBookBtn");
    EXPECT_TRUE(Until([] { return GamePlay::Instance()->bindFacebook; }, 10));
    WaitUntilReady();
    EXPECT_TRUE(IsShown("/faceBookBtnLogin"));
    EXPECT_FALSE(IsShown("/googleBtnLogin"));
    Press("/GoogleBtn");
    EXPECT_TRUE(Until([] { return GamePlay::Instance()->bindGoogle; }, 10));
    WaitUntilReady();
    EXPECT_TRUE(IsShown("/googleBtnLogin"));
    Picture("profile-bound");
}

// When the profile opens, it asks the server which accounts are bound. Here, the answer comes after a new
// sign-in.
TEST_F(Accounts, ALateAnswerDoesntHideASignIn) {
    OpenWindow(WinName::HunterMainUI);
    desk->server->faults["GET api/v1/user/bind"] = {.seconds = 4, .times = 1};
    OpenWindow(WinName::HunterPlayerInfoUI);
    Press("/GoogleBtn");
    ASSERT_TRUE(Until([] { return GamePlay::Instance()->bindGoogle; }, 3));
    Wait(5);
    EXPECT_TRUE(GamePlay::Instance()->bindGoogle);
    EXPECT_TRUE(IsShown("/googleBtnLogin"));
}

TEST_F(Accounts, ErrorsAreShown) {
    OpenWindow(WinName::HunterPlayerInfoUI);
    GamePlay::Instance()->ResetLoginAllInfo();
    desk->server->faults["api/v1/user/login"] = {.status = 500};
    Press("/GoogleBtn");
    ASSERT_TRUE(Until([] { return CurrentWindow() == WinName::GoogleCloudPopUI; }, 20));
    WaitUntilReady();
    EXPECT_EQ(Shown("/C3Tip"), FormatText(Words("hunt_230"), ""));
    Press("/c3ReLoginBtn");
    WaitUntilReady();
    EXPECT_EQ(CurrentWindow(), WinName::HunterPlayerInfoUI);
    Settings::Set("network", "none");
    Press("/GoogleBtn");
    WaitUntilReady();
    EXPECT_EQ(Shown("/C3Tip"), Words("download01"));
}

TEST_F(Accounts, SigningInIsRewardedOnce) {
    int diamonds = Hunter().HunterDiamond;
    for (bool isFirst : {true, false}) {
        OpenWindow(WinName::HunterBindTipsUI);
        Picture("bind-tips");
        GamePlay::Instance()->bindGoogle = false;
        Press("/BindBtn");
        Wait(3);
        WaitUntilReady();
        EXPECT_EQ(CurrentWindow() == WinName::HunterChestUI_OpenChest, isFirst);
        EXPECT_EQ(Hunter().HunterDiamond >= diamonds + 100, isFirst);
        diamonds = Hunter().HunterDiamond;
        OpenWindow(WinName::HunterPlayerInfoUI);
    }
}

TEST_F(ProfileWindows, EachPageOfTheCloudDialogCanBeClosed) {
    for (const char* page : {"C1", "C2", "C3", "C4", "C5", "C7"}) {
        Windows().PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, CloudPage{page});
        WaitUntilReady();
        ASSERT_EQ(CurrentWindow(), WinName::GoogleCloudPopUI) << page;
        Picture(std::string("cloud-") + page);
        Windows().CloseWin(WinName::GoogleCloudPopUI);
        WaitUntilReady();
    }
    for (const WinArgs& args : {WinArgs{}, WinArgs{CloudPage{"C9"}}}) {
        Windows().PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, args);
        Wait(1);
        WaitUntilReady();
        EXPECT_NE(CurrentWindow(), WinName::GoogleCloudPopUI);
    }
}

} // namespace
