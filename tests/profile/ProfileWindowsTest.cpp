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
    const std::pair<const char*, const char*> typed[] = {
        {"abcdefghijklmnop", "abcdefghijklmno"}, {"狩狩狩狩狩狩狩狩", "狩狩狩狩狩狩狩"},
        {"Hunters狩狩狩狩", "Hunters狩狩狩狩"},  {"a*b", "ab"},
        {"a😀b✂c\uE000d\u0378e\nf", "abcdef"},   {"???????????????", "???????"},
    };
    for (auto [text, name] : typed) EXPECT_EQ(NameRules::Clean(text), name) << text;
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
    Show(WinName::HunterPlayerInfoUI);
    EXPECT_EQ(Shown("/BattleWinRate"), "42%");
    EXPECT_EQ(Shown("/PerfectKillRate"), "31%");
    EXPECT_EQ(Shown("/MaxRank"), Words("Rank_110"));
    EXPECT_EQ(Shown("/uidText"), "UID:40817263");
    EXPECT_TRUE(Part<Text>("/PlayerName")->plain);
    Picture("profile");
    hunter.BattleCount = 0;
    Part<UIViewBase>("HunterPlayerInfoUI")->Refresh({});
    EXPECT_EQ(Shown("/BattleWinRate"), "0%");
    constexpr int kMost = std::numeric_limits<int>::max();
    for (int* number :
         {&hunter.BattleCount, &hunter.BattleWinCount, &hunter.HunterWinningStreak, &hunter.MaxBattleWS,
          &hunter.KillPreyCount, &hunter.PerfectKillCount, &hunter.HeadKillCount, &hunter.HeartKillCount,
          &hunter.AccumulativeGold, &hunter.HunterScore})
        *number = kMost;
    hunter.HunterGold.ownCount = kMost, hunter.MaxRank = 118;
    Player::player->nickName = "WWWWWWWWWWWWWWW";
    Part<UIViewBase>("HunterPlayerInfoUI")->Refresh({});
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
    Show(WinName::HunterPlayerInfoUI);
    auto edit = Part<Button>("/NameBtn");
    edit->Click(), edit->Click();
    Settle();
    ASSERT_EQ(Current(), WinName::ChangeNamePopUI);
    Picture("name-empty");
    Part<InputField>("/inputlabel")->Type("   ");
    Press("/confimbtn");
    Settle();
    ASSERT_EQ(Current(), WinName::ChangeNamePopUI) << "nothing was typed";
    EXPECT_TRUE(Part<InputField>("/inputlabel")->IsFocused());
    Part<InputField>("/inputlabel")->EndEdit();
    const auto limit = Part<Text>("/Limit");
    const Color usual = limit->color;
    Part<InputField>("/inputlabel")->Focus();
    Part<InputField>("/inputlabel")->Type("ren* Alder the");
    Part<InputField>("/inputlabel")->Key("home", false, false);
    for (const char* typed : {"*", "W"}) Part<InputField>("/inputlabel")->Type(typed);
    Part<InputField>("/inputlabel")->Key("end", false, false);
    EXPECT_EQ(limit->color, usual);
    Part<InputField>("/inputlabel")->Type(" Longer");
    EXPECT_NE(limit->color, usual) << "the limit should light up when letters are cut off";
    Picture("name");
    auto save = Part<Button>("/confimbtn");
    save->Click(), save->Click();
    Settle();
    EXPECT_EQ(Player::player->nickName, "Wren Alder the");
    EXPECT_EQ(Current(), WinName::HunterPlayerInfoUI);
    EXPECT_EQ(Shown("/PlayerName"), "Wren Alder the");
}

TEST_F(ProfileWindows, ThePlayerCanChooseAPortraitAndSomeAreForMembers) {
    Show(WinName::HunterPlayerInfoUI);
    // In the order of the tables: seven portraits for everybody, then those for members.
    const auto choose = [this](size_t portrait, size_t shown) {
        Press("/headImageBtn");
        Settle();
        ASSERT_EQ(Current(), WinName::ChangeHeadImagePopUI);
        auto items = Windows().currentUI()->viewBase()->object->AllBelow<Button>();
        std::erase_if(items, [](const auto& button) { return button->object->name != "select"; });
        ASSERT_EQ(items.size(), shown);
        items[portrait]->Click();
        Settle();
    };
    choose(2, 7); // no membership is on sale
    Picture("portraits");
    Press("/confimbtn");
    Settle();
    EXPECT_EQ(Player::player->HeadImage, "touxiang_003");
    EXPECT_EQ(Current(), WinName::HunterPlayerInfoUI);
    PurchaseSystem::Instance().itemList.front()->m_data->type = static_cast<int>(PurchaseItemType::Vip);
    choose(8, 10);
    Picture("portraits-members");
    Press("/confimbtn");
    Settle();
    EXPECT_EQ(Player::player->HeadImage, "touxiang_003") << "the player isn't a member";
    Player::player->isVipLocal = true;
    choose(8, 10);
    Windows().currentUI()->viewBase()->OnPhysicalBack(); // saves the choice
    Settle();
    EXPECT_EQ(Player::player->HeadImage, "touxiang_009");
    EXPECT_EQ(Current(), WinName::HunterPlayerInfoUI);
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
    Show(WinName::HunterPlayerInfoUI);
    EXPECT_FALSE(IsShown("/googleBtnLogin"));
    Press("/GoogleBtn");
    ASSERT_TRUE(Until([] { return Current() == WinName::GoogleCloudPopUI; }, 10));
    Settle();
    Picture("cloud-offer");
    EXPECT_EQ(Shown("/LocalGold"), Grouped(Hunter().HunterGold.ownCount));
    EXPECT_EQ(Shown("/CloudGold"), Grouped(Hunter().HunterGold.ownCount + 30'000));
    Press("/c1DownloadBtn");
    Press("/c5OKBtn");
    EXPECT_TRUE(IsShown("GoogleCloudPopUI/C2"));
    Windows().currentUI()->viewBase()->OnPhysicalBack(); // the replaced game can't be continued
    EXPECT_EQ(Current(), WinName::GoogleCloudPopUI);
}

TEST_F(Accounts, TheOtherSaveIsReplacedOnlyAfterASecondConfirmation) {
    SaveElsewhere(30'000);
    const int& left = (desk->server->faults["POST api/v1/user/archive"] = {.times = 100}).times;
    Show(WinName::HunterMainUI);
    SignIn(LoginType::googlepc, [] {}, {});
    ASSERT_TRUE(Until([] { return Current() == WinName::GoogleCloudPopUI; }, 10));
    Settle();
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    Settle();
    Show(WinName::HunterPlayerInfoUI);
    GoogleCloudSave::UploadData2Cloud(true);
    Show(WinName::HunterMainUI);
    Wait(2);
    EXPECT_EQ(Current(), WinName::HunterMainUI) << "the question comes again at the next start";
    EXPECT_EQ(left, 100);

    Windows().PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, CloudPage{"C1"});
    Settle();
    Press("/c1CancleBtn");
    EXPECT_EQ(Shown("/C7Text"), Words("cloud_keep_text"));
    Picture("cloud-keep");
    Wait(2);
    EXPECT_EQ(left, 100);
    desk->server->faults["POST api/v1/user/archive"].seconds = 2;
    Press("/c7OKBtn");
    Show(WinName::GiftBagUI); // the player moves on meanwhile, for example into a hunt
    Wait(3);
    EXPECT_EQ(left, 99);
    EXPECT_FALSE(UICommpont::Instance()->CloseGamePopup->object->ActiveSelf());
    Windows().OpenWin(WinName::HunterMainUI);
    Wait(2);
    EXPECT_TRUE(UICommpont::Instance()->CloseGamePopup->object->ActiveSelf());
}

TEST_F(Accounts, AChoiceThatDidntReachTheServerIsAskedForAgain) {
    SaveElsewhere(30'000);
    desk->server->faults["POST api/v1/user/archive"] = {.status = 500, .times = 1};
    Show(WinName::HunterMainUI);
    SignIn(LoginType::googlepc, [] {}, {});
    ASSERT_TRUE(Until([] { return Current() == WinName::GoogleCloudPopUI; }, 10));
    Settle();
    Press("/c1CancleBtn");
    Press("/c7OKBtn");
    Wait(2);
    Press("/c3ReLoginBtn");
    Settle();
    Show(WinName::HunterTaskUI);
    Windows().OpenWin(WinName::HunterMainUI);
    EXPECT_TRUE(Until([] { return Current() == WinName::GoogleCloudPopUI; }, 5));
}

TEST_F(Accounts, SigningInAgainOffersTheSaveOfAnotherDevice) {
    Show(WinName::HunterMainUI);
    SignIn(LoginType::googlepc, [] {}, {});
    Wait(5);
    GamePlay::Instance()->ResetLoginAllInfo();
    SaveElsewhere(30'000);
    GoogleCloudSave::UploadData2Cloud(true);
    EXPECT_TRUE(Until([] { return Current() == WinName::GoogleCloudPopUI; }, 10));
}

// Both games show the same figures, but the other one contains a purchase.
TEST_F(Accounts, KeepingThisSaveWarnsOfPurchasesInTheOther) {
    DeliveredOrder rifle;
    rifle.OrderID = "7";
    const auto row = Table<DeliveredOrder>().Insert(rifle);
    SaveElsewhere(0);
    Table<DeliveredOrder>().DeleteList({row});
    Show(WinName::HunterMainUI);
    SignIn(LoginType::googlepc, [] {}, {});
    ASSERT_TRUE(Until([] { return Current() == WinName::GoogleCloudPopUI; }, 10));
    Settle();
    Press("/c1CancleBtn");
    EXPECT_EQ(Shown("/C7Text"), Words("cloud_keep_paid"));
    Picture("cloud-keep-paid");
}

TEST_F(Accounts, EqualSavesNeedNoChoice) {
    Show(WinName::HunterMainUI);
    SaveElsewhere(0);
    SignIn(LoginType::googlepc, [] {}, {});
    Wait(5);
    EXPECT_EQ(Current(), WinName::HunterMainUI);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());
}

TEST_F(Accounts, TheBackKeyDoesNothingBehindTheClosingNotice) {
    Show(WinName::HunterPlayerInfoUI);
    DeleteAccount();
    ASSERT_TRUE(Until([] { return UICommpont::Instance()->CloseGamePopup->object->ActiveSelf(); }, 5));
    Play("key back");
    Wait(1);
    EXPECT_EQ(Current(), WinName::HunterPlayerInfoUI);
    Play("tap CloseGamePopup/Window/CloseBtn");
    EXPECT_TRUE(Until([&] { return program.runtime.Quitting(); }, 2));
}

TEST_F(Accounts, DeletingTheAccountDeletesDamagedFilesAndNothingElse) {
    const char* const own = "notes.json.damaged";
    const char* const damaged[] = {"Data_lock146.db.unreadable2", "preferences.json.damaged"};
    for (const char* file : {damaged[0], damaged[1], own}) WriteFile(DataFiles::PathOf(file), "1");
    DeleteAccount();
    ASSERT_TRUE(Until([] { return UICommpont::Instance()->CloseGamePopup->object->ActiveSelf(); }, 5));
    for (const char* file : damaged) EXPECT_FALSE(DataFiles::Exists(file)) << file;
    EXPECT_TRUE(DataFiles::Exists(own));
}

TEST_F(Accounts, ASeasonsAnswerAfterTheDeletionOfTheAccountIsIgnored) {
    Ranks().CurPlayerInRankList = true;
    desk->server->faults["api/v1/rank/current"] = {.seconds = 1};
    Show(WinName::HunterPlayerInfoUI);
    Ranks().GetServiceRankList({});
    DeleteAccount();
    Wait(2);
    EXPECT_TRUE(UICommpont::Instance()->CloseGamePopup->object->ActiveSelf());
}

// The player's file was found damaged while the device was offline.
TEST(LostGame, IsOfferedFromTheCloudBeforeTheTutorialStartsOver) {
    const TemporaryFolder device;
    const RealGame::Options home{.folder = device.path, .desk = true};
    {
        RealGame game(home);
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
        GoogleCloudSave::UploadData2Cloud(true);
        game.program.runtime.Run(1);
    }
    std::ofstream(device.path + "/Data_lock146.db") << "damaged";
    {
        const RealGame away({.folder = device.path});
    }
    RealGame game(home);
    const UIController& windows = UIController::Instance();
    ASSERT_TRUE(game.Until([&] { return windows.IsInFront(WinName::GoogleCloudPopUI); }, 5));
    game.Play("tap c1CancleBtn\ntap c7OKBtn\nwait 2");
    EXPECT_EQ(windows.GetLastWinName(), WinName::HunterGuideStart);
    EXPECT_TRUE(UICommpont::Instance()->CloseGamePopup->object->ActiveSelf()) << "no hunt is needed first";
}

// The first account signs the player in, the second one is bound to it.
TEST_F(Accounts, EachButtonSignsInOrBindsItsAccount) {
    Show(WinName::HunterPlayerInfoUI);
    Press("/FaceBookBtn");
    EXPECT_TRUE(Until([] { return GamePlay::Instance()->bindFacebook; }, 10));
    Settle();
    EXPECT_TRUE(IsShown("/faceBookBtnLogin"));
    EXPECT_FALSE(IsShown("/googleBtnLogin"));
    Press("/GoogleBtn");
    EXPECT_TRUE(Until([] { return GamePlay::Instance()->bindGoogle; }, 10));
    Settle();
    EXPECT_TRUE(IsShown("/googleBtnLogin"));
    Picture("profile-bound");
}

// When the profile opens, it asks the server which accounts are bound. Here, the answer comes after a new
// sign-in.
TEST_F(Accounts, ALateAnswerDoesntHideASignIn) {
    Show(WinName::HunterMainUI);
    desk->server->faults["GET api/v1/user/bind"] = {.seconds = 4, .times = 1};
    Show(WinName::HunterPlayerInfoUI);
    Press("/GoogleBtn");
    ASSERT_TRUE(Until([] { return GamePlay::Instance()->bindGoogle; }, 3));
    Wait(5);
    EXPECT_TRUE(GamePlay::Instance()->bindGoogle);
    EXPECT_TRUE(IsShown("/googleBtnLogin"));
}

TEST_F(Accounts, ErrorsAreShown) {
    Show(WinName::HunterPlayerInfoUI);
    GamePlay::Instance()->ResetLoginAllInfo();
    desk->server->faults["api/v1/user/login"] = {.status = 500};
    Press("/GoogleBtn");
    ASSERT_TRUE(Until([] { return Current() == WinName::GoogleCloudPopUI; }, 20));
    Settle();
    EXPECT_EQ(Shown("/C3Tip"), FormatText(Words("hunt_230"), ""));
    Press("/c3ReLoginBtn");
    Settle();
    EXPECT_EQ(Current(), WinName::HunterPlayerInfoUI);
    Settings::Set("network", "none");
    Press("/GoogleBtn");
    Settle();
    EXPECT_EQ(Shown("/C3Tip"), Words("download01"));
}

TEST_F(Accounts, SigningInIsRewardedOnce) {
    int diamonds = Hunter().HunterDiamond;
    for (bool isFirst : {true, false}) {
        Show(WinName::HunterBindTipsUI);
        Picture("bind-tips");
        GamePlay::Instance()->bindGoogle = false;
        Press("/BindBtn");
        Wait(3);
        Settle();
        EXPECT_EQ(Current() == WinName::HunterChestUI_OpenChest, isFirst);
        EXPECT_EQ(Hunter().HunterDiamond >= diamonds + 100, isFirst);
        diamonds = Hunter().HunterDiamond;
        Show(WinName::HunterPlayerInfoUI);
    }
}

TEST_F(ProfileWindows, EachPageOfTheCloudDialogCanBeClosed) {
    for (const char* page : {"C1", "C2", "C3", "C4", "C5", "C7"}) {
        Windows().PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, CloudPage{page});
        Settle();
        ASSERT_EQ(Current(), WinName::GoogleCloudPopUI) << page;
        Picture(std::string("cloud-") + page);
        Windows().CloseWin(WinName::GoogleCloudPopUI);
        Settle();
    }
    for (const WinArgs& args : {WinArgs{}, WinArgs{CloudPage{"C9"}}}) {
        Windows().PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, args);
        Wait(1);
        Settle();
        EXPECT_NE(Current(), WinName::GoogleCloudPopUI);
    }
}

} // namespace
