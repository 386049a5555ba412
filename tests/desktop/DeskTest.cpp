// The whole game, with the desktop's stand-ins for the server, the accounts and the network.
#include "tests/data/DiskWaits.h"
#include "tests/desktop/Player.h"

#include "engine/frame/Time.h"
#include "engine/services/PhoneSdk.h"
#include "game/account/DeleteAccount.h"
#include "game/account/cloud/Archives.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/Accounts.h"
#include "game/core/ConstKey.h"
#include "game/core/LanguageController.h"
#include "game/data/CompressTools.h"
#include "game/data/player/ShopTables.h"
#include "game/http/ServerCall.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/codes/CDKeySystem.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/screens/profile/Account.h"
#include "game/start/StartLoading.h"
#include "game/ui/windows/UICommpont.h"

using namespace game;

namespace {

TEST(DeskTest, APlayerAboveTheFirstTiersGetsASeason) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "Guide"}, {107, 1});
    const double seconds = player.Start();
    ASSERT_GT(seconds, 0) << "the start waits for a server";
    EXPECT_LT(seconds, 2);
    const HunterRankSystem& ranks = Ranks();
    EXPECT_EQ(ranks.HunterRankDataInfos.size(), 30u);
    EXPECT_TRUE(ranks.CurPlayerInRankList);
    EXPECT_GT(ranks.SecondsToSeasonEnd(), 0);
    EXPECT_FALSE(UICommpont::Instance()->HunterNetworkErrorPopup->object->ActiveSelf());
}

TEST(DeskTest, AStartSignsInOnlyWithoutAValidSession) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    player.Save();
    const std::string user = Preferences().Text(ConstKey::PlayerServerUID);
    const int& loginsLeft = (player.server->faults["api/v1/user/login"] = {.times = 100}).times;
    ASSERT_GT(player.Start(), 0);
    EXPECT_EQ(loginsLeft, 100) << "the session was still valid";

    GamePlay::Instance()->ResetLoginAllInfo();
    player.silentPhone = {"silentSignIn"};
    EXPECT_NEAR(player.Start(), 5, 1);
    EXPECT_EQ(loginsLeft, 99);
    PhoneSdk::Send("UACommunication", "LoginSuccessCallBack",
                   R"({"channel": 0, "type": "google", "sdkId": "late", "token": "too"})");
    player.runtime->Run(5);
    EXPECT_EQ(loginsLeft, 99);
    EXPECT_FALSE(GamePlay::Instance()->bindGoogle);
    EXPECT_EQ(Preferences().Text(ConstKey::PlayerServerUID), user);

    Settings::Set("network", "none");
    const double seconds = player.Start();
    EXPECT_TRUE(seconds > 0 && seconds < 2) << seconds;
    EXPECT_FALSE(GamePlay::Instance()->ServerLoginSuccess);
    Settings::Set("network", "auto");
}

TEST(DeskTest, TwoDevicesShareAnAccountWithoutLosingProgress) {
    DeskPlayer first, second;
    second.server = first.server;
    ASSERT_GT(first.Start(), 0);
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
    const int richGold = first.Hunter().HunterCurrency;
    first.Save();
    first.SignInWithGoogle();
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave()) << "the server's save is this device's own";
    const std::string user = Preferences().Text(ConstKey::PlayerServerUID);
    first.End();

    ASSERT_GT(second.Start(), 0);
    const int poorGold = second.Hunter().HunterCurrency;
    second.Save();
    EXPECT_NE(Preferences().Text(ConstKey::PlayerServerUID), user);
    second.SignInWithGoogle();
    EXPECT_EQ(Preferences().Text(ConstKey::PlayerServerUID), user);
    ASSERT_TRUE(GoogleCloudSave::IsTipCloudSave());
    EXPECT_EQ(GoogleCloudSave::GetHunterPlayerSomeDataFromJson().gold, std::to_string(richGold));
    second.Save(); // must not overwrite the server's save before the player has chosen one
    EXPECT_EQ(second.Hunter().HunterCurrency, poorGold);
    ASSERT_GT(second.Start(), 0);
    ASSERT_TRUE(GoogleCloudSave::IsTipCloudSave()) << "it is still there after a restart";
    ASSERT_TRUE(GoogleCloudSave::CloudData2Local());
    second.Save();
    ASSERT_GT(second.Start(), 0);
    EXPECT_EQ(second.Hunter().HunterCurrency, richGold);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(1);
    second.Save();
    second.End();

    ASSERT_GT(first.Start(), 0);
    EXPECT_TRUE(GoogleCloudSave::IsTipCloudSave());
    EXPECT_EQ(first.Hunter().HunterCurrency, richGold);
    first.server->faults["POST api/v1/user/archive"] = {.status = 500, .times = 1};
    GoogleCloudSave::KeepLocal();
    first.runtime->Run(1);
    ASSERT_TRUE(GoogleCloudSave::IsTipCloudSave()) << "the server still has the other save";
    GamePlay::Instance()->ServerToken = "ended"; // the first press only finds out that the session has ended
    for (int press = 0; press < 2; ++press) {
        GoogleCloudSave::KeepLocal();
        first.runtime->Run(5);
    }
    ASSERT_GT(first.Start(), 0);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());

    // This device loses its save, but still knows that it has uploaded the one in the cloud.
    std::filesystem::remove(first.File("Data_lock146.db"));
    ASSERT_GT(first.Start(), 0);
    EXPECT_EQ(first.Hunter().HunterCurrency, richGold);
}

// Applies to purchases that the store hasn't delivered yet, and to those that the discarded save contains.
TEST(DeskTest, PurchasesAreKeptWhicheverSaveThePlayerChooses) {
    for (const bool isPutOff : {false, true}) {
        DeskPlayer first, second;
        second.server = first.server;
        ASSERT_GT(first.Start(), 0);
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
        first.SignInWithGoogle();
        first.Save();
        first.End();

        ASSERT_GT(second.Start(), 0);
        Settings::Set("desk.account", "other"); // the cloud keeps this account's save, with its purchases
        second.SignInWithGoogle();
        second.Buy(3003);
        second.Save();
        Settings::Set("desk.account", "hunter");
        second.SignInWithGoogle();
        ASSERT_TRUE(GoogleCloudSave::IsTipCloudSave());
        if (isPutOff) GoogleCloudSave::AskLater();
        for (const bool isLost : {false, true}) {
            second.desk->phone->loseNextPurchase = isLost;
            second.Buy(3001);
        }
        second.Recover();
        EXPECT_EQ(second.Hunter().HunterDiamond, 1200 + (isPutOff ? 240 : 160));
        if (isPutOff) ASSERT_GT(second.Start(), 0);
        ASSERT_TRUE(GoogleCloudSave::CloudData2Local());
        for (int start = 0; start < 2; ++start) {
            ASSERT_GT(second.Start(), 0);
            second.Recover();
            EXPECT_EQ(second.Hunter().HunterDiamond, 240) << isPutOff << start;
        }
    }
}

// Saves the game of another account, from another device.
void SaveAsOther(DeskPlayer& other) {
    Settings::Set("desk.account", "other");
    EXPECT_GT(other.Start(), 0);
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
    other.SignInWithGoogle();
    other.Save();
    other.End();
    Settings::Set("desk.account", "hunter");
}

// Makes the next upload find a save from another device.
void StartBesideAnotherDevice(DeskPlayer& player) {
    EXPECT_GT(player.Start(), 0);
    player.Save();
    player.runtime->Run(60);
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(1);
    OwnStamps::Forget(); // the server's save now counts as another device's
}

TEST(DeskTest, ACloudSaveIsOnlyOfferedToItsOwnAccount) {
    DeskPlayer player;
    StartBesideAnotherDevice(player);
    for (const char* account : {"hunter", "third", "hunter", "other"}) {
        GamePlay::Instance()->ResetLoginAllInfo();
        Settings::Set("desk.account", account);
        if (std::string_view(account) == "third") // the game can't know whether this account has a save
            player.server->faults["GET api/v1/user/archive"] = {.status = 500, .times = 1};
        player.SignInWithGoogle();
        EXPECT_EQ(GoogleCloudSave::IsTipCloudSave(), std::string_view(account) == "hunter");
    }
    Settings::Set("desk.account", "hunter");
}

TEST(DeskTest, AnIncompleteSaveDoesntOverwriteAnotherDevices) {
    DeskPlayer player;
    StartBesideAnotherDevice(player);
    player.Save();
    auto keepsLocalSave = [&] {
        GoogleCloudSave::KeepLocal();
        player.runtime->Run(1);
        return !GoogleCloudSave::IsTipCloudSave();
    };
    {
        // Enough space for the server's file, but not for this device's save.
        const FullDisk nearlyFullDisk(1'000'000);
        PlayerUsedCDKeyData code;
        code.Key = std::string(2'000'000, 'a');
        Table<PlayerUsedCDKeyData>().Insert(code);
        EXPECT_FALSE(keepsLocalSave());
    }
    EXPECT_TRUE(keepsLocalSave());
}

// The session ends, and by then the phone has another account. Purchases that an account's save contains stay
// with the account. Others move to the next one.
TEST(DeskTest, OnlyPurchasesOutsideTheAccountsSaveMoveToTheNextAccount) {
    DeskPlayer player;
    auto signInAs = [&](const char* account) {
        GamePlay::Instance()->ResetLoginAllInfo();
        Settings::Set("desk.account", account);
        // The second attempt succeeds.
        player.server->faults["GET api/v1/user/archive"] = {.status = 500, .times = 1};
        player.SignInWithGoogle();
        GoogleCloudSave::CheckNeedPop();
        player.Save();
    };
    ASSERT_GT(player.Start(), 0);
    signInAs("other");
    player.End();
    std::filesystem::remove_all(player.folder + "/data"); // as on a new device
    ASSERT_GT(player.Start(), 0);
    player.Buy(3001); // before the player signs in to an account
    signInAs("hunter");
    ASSERT_GT(player.Start(), 0);
    player.Recover();
    player.server->faults["POST api/v1/user/archive"] = {.status = 500, .times = 1};
    player.Buy(3003);
    for (const auto& [account, diamonds] : {std::pair("other", 1200), {"hunter", 160}}) {
        signInAs(account);
        ASSERT_TRUE(GoogleCloudSave::CloudData2Local()) << account;
        ASSERT_GT(player.Start(), 0);
        player.Recover();
        EXPECT_EQ(player.Hunter().HunterDiamond, diamonds) << account;
    }
}

// Another device has overwritten the save that contained the purchase.
TEST(DeskTest, APurchaseThatTheAccountsSaveHasLostMovesToTheNextAccount) {
    DeskPlayer other, player;
    SaveAsOther(other);
    player.server = other.server;
    ASSERT_GT(player.Start(), 0);
    player.SignInWithGoogle();
    const std::string otherSave = CompressTools::CompressString(DataMgr::PlayerSql2Json());
    player.Buy(3003);
    ServerCall::PostForm(ConstKey::url_Server_CloudSql,
                         {{"id", ServerCall::PlayerId()}, {"content", otherSave}}, {});
    player.runtime->Run(60);
    GoogleCloudSave::CheckServerAgain();
    player.runtime->Run(1);
    GoogleCloudSave::CheckNeedPop();

    GamePlay::Instance()->ResetLoginAllInfo();
    Settings::Set("desk.account", "other");
    player.SignInWithGoogle();
    ASSERT_TRUE(GoogleCloudSave::CloudData2Local());
    ASSERT_GT(player.Start(), 0);
    player.Recover();
    EXPECT_EQ(player.Hunter().HunterDiamond, 1200);
    Settings::Set("desk.account", "hunter");
}

TEST(DeskTest, APurchaseThatIsDeliveredAtTheStartIsUploadedAtOnce) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    player.Save();
    player.desk->phone->loseNextPurchase = true;
    player.Buy(3001);
    ASSERT_GT(player.Start(), 0);
    player.Recover();
    std::filesystem::remove(player.File("Data_lock146.db")); // leaves the purchase only in the cloud save
    ASSERT_GT(player.Start(), 0);
    player.Recover();
    EXPECT_EQ(player.Hunter().HunterDiamond, 160);
}

// The second purchase is paid for while the game waits to be closed, and the store reports it twice.
TEST(DeskTest, APurchaseDuringTheChoiceOfASaveGivesTheSameInTheOtherSave) {
    DeskPlayer player;
    StartBesideAnotherDevice(player);
    player.Buy(3001);
    const int diamonds = player.Hunter().HunterDiamond; // includes the bonus of the first purchase of a kind
    ASSERT_TRUE(GoogleCloudSave::CloudData2Local());
    const std::string latePurchase = R"({"purchaseOrderId": "late", "responseCode": 0, "productId": ")" +
                                     PurchaseSystem::Instance().GetPurchaseItems(3003)->sku + R"("})";
    for (int i = 0; i < 2; ++i) PhoneSdk::Send("UACommunication", "PurchaseCallBack", latePurchase);
    player.runtime->Run(1);
    ASSERT_GT(player.Start(), 0);
    EXPECT_LT(player.Hunter().HunterDiamond, diamonds);
    for (int start = 0; start < 2; ++start) {
        player.Recover();
        EXPECT_EQ(player.Hunter().HunterDiamond, diamonds + 1200);
        ASSERT_GT(player.Start(), 0);
    }
}

// The session has ended, and by then the phone has another account, with a save from another device.
TEST(DeskTest, OnlyThePlayersOwnAccountIsDeleted) {
    const std::string_view visitor = "a visitor", savesFirst = "has an account, and saves first";
    for (const std::string_view playerCase : {visitor, savesFirst, std::string_view("has an account")}) {
        SCOPED_TRACE(playerCase);
        DeskPlayer other, player;
        SaveAsOther(other);
        player.server = other.server;
        ASSERT_GT(player.Start(), 0);
        if (playerCase != visitor) player.SignInWithGoogle();
        Settings::Set("desk.account", "other");
        player.desk->phone->Call("", "login", {"google"});
        GamePlay::Instance()->ServerToken = "ended";
        if (playerCase == savesFirst) {
            player.runtime->Run(60); // after this time, the game checks the server's save before an upload
            player.Save(5);
        }
        for (int press = 0; press < 2; ++press) {
            DeleteAccount();
            player.runtime->Run(10);
        }
        EXPECT_EQ(Table<HunterPlayerData>().GetTableLength(), 1);
        player.SignInWithGoogle();
        EXPECT_TRUE(GoogleCloudSave::IsTipCloudSave()) << "the other account's save is gone";
        Settings::Set("desk.account", "hunter");
    }
}

// The first start found no server, or couldn't download the account's save, so the player hasn't seen it.
TEST(DeskTest, OnlyACloudSaveThatThePlayerHasSeenIsDeleted) {
    for (const bool isSignedIn : {false, true}) {
        SCOPED_TRACE(isSignedIn);
        DeskPlayer other, player;
        SaveAsOther(other);
        player.server = other.server;
        player.server->faults["api/v1/user/login"] = {.status = 500, .times = 1};
        ASSERT_GT(player.Start(), 0);
        Settings::Set("desk.account", "other");
        player.desk->phone->Call("", "login", {"google"});
        if (isSignedIn) {
            player.server->faults["GET api/v1/user/archive"] = {.status = 500, .times = 1};
            ASSERT_GT(player.Start(), 0);
        }
        auto isDeleted = [&] {
            DeleteAccount();
            player.runtime->Run(10);
            return Table<HunterPlayerData>().GetTableLength() == 0;
        };
        EXPECT_EQ(isDeleted(), !isSignedIn);
        ASSERT_GT(player.Start(), 0);
        EXPECT_TRUE(GoogleCloudSave::IsTipCloudSave()) << "the account's save is gone";
        GoogleCloudSave::AskLater();
        EXPECT_TRUE(isDeleted());
        Settings::Set("desk.account", "hunter");
    }
}

// The purchase is delivered only after the player has chosen a save, or has deleted the account instead.
TEST(DeskTest, ADeletedProfileReceivesNoPurchases) {
    DeskPlayer player;
    StartBesideAnotherDevice(player);
    player.Save();
    player.desk->phone->loseNextPurchase = true;
    player.Buy(3001);
    player.Recover();
    DeleteAccount();
    player.runtime->Run(10);
    ASSERT_GT(player.Start(), 0);
    player.Recover();
    EXPECT_EQ(player.Hunter().HunterDiamond, 160);
}

// The player signs in to another account while the upload waits for a slow server, or for the check before
// it.
TEST(DeskTest, ALateUploadDoesntOverwriteTheNextAccountsSave) {
    for (const auto& [call, seconds] :
         {std::pair("POST api/v1/user/archive", 20.0f), {"GET api/v1/user/archive", 5.0f}}) {
        DeskPlayer first, second;
        second.server = first.server;
        ASSERT_GT(first.Start(), 0);
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
        const int richGold = first.Hunter().HunterCurrency;
        first.SignInWithGoogle();
        first.Save();
        first.End();

        ASSERT_GT(second.Start(), 0);
        second.Save();
        second.runtime->Run(400); // after this time, the game checks the server's save before an upload
        second.server->faults[call] = {.seconds = seconds, .times = 1};
        for (int i = 0; i < 2; ++i) second.Save(0.5);
        second.SignInWithGoogle();
        second.runtime->Run(30);
        GoogleCloudSave::CheckNeedPop();
        second.Save();
        second.End();
        std::filesystem::remove(first.File("Data_lock146.db"));
        ASSERT_GT(first.Start(), 0);
        EXPECT_EQ(first.Hunter().HunterCurrency, richGold) << call;
    }
}

TEST(DeskTest, ARefusedSignInIsReportedAsFailed) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    ASSERT_TRUE(GamePlay::Instance()->ServerLoginSuccess) << "the start's own session";
    auto signInSucceeds = [&] {
        bool isSignedIn = false, hasEnded = false;
        SignIn(LoginType::googlepc, [&] { isSignedIn = true; }, [&] { hasEnded = true; });
        player.runtime->Run(20);
        EXPECT_TRUE(hasEnded);
        return isSignedIn;
    };
    player.server->faults["api/v1/user/login"] = {.code = "500", .times = 1};
    EXPECT_FALSE(signInSucceeds());
    EXPECT_TRUE(signInSucceeds());
}

TEST(DeskTest, AWrongClockDoesntEndASeasonTwice) {
    for (auto [wrongDays, laterDays] : {std::pair(7, 7), {25, 7}, {365, 0}, {-200, 7}, {-9000, 7}}) {
        DeskPlayer player;
        ASSERT_GT(player.Start(), 0);
        Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "Guide"}, {112, 1});
        for (int days : {0, wrongDays, 0, laterDays}) {
            player.server->clockAhead = days * 86400;
            ASSERT_GT(player.Start(), 0);
            player.runtime->Run(5);
        }
        EXPECT_EQ(Table<HunterSeasonEndData>().GetTableLength(), 1) << wrongDays;
    }
}

// The server has the right time.
TEST(DeskTest, ADeviceWhoseClockIsADayOffKeepsTodaysTasks) {
    // Far from midnight, when the tasks are replaced.
    const double noon = DateTime(2026, 12, 29, 12).LocalToUtc().ToUnix();
    Time::SetUnixClock([noon] { return noon; });
    for (int days : {-1, 1}) {
        DeskPlayer player;
        player.server->clockAhead = -days * 86400;
        ASSERT_GT(player.Start(), 0);
        player.runtime->Run(5);
        const auto isTaskWon = [] { return Table<HunterPlayerTaskData>().tableList()[0]->IsWin; };
        Tasks().BattleRecord(true);
        for (int start = 0; start < 3; ++start) {
            ASSERT_GT(player.Start(), 0);
            player.runtime->Run(5);
            EXPECT_EQ(isTaskWon(), 1) << days << " days ahead, start " << start;
        }
    }
}

TEST(DeskTest, ThePhoneWritesInTheBackground) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    const int waitsBefore = diskWaits;
    for (const char* account : {"google", "facebook"}) player.desk->phone->Call("", "login", {account});
    EXPECT_EQ(diskWaits, waitsBefore) << "a busy disk would freeze the picture";
    player.End();
    const std::string file = player.File("phone.json");
    EXPECT_NE(ReadFile(file).value_or("").find("facebook"), std::string::npos);
    EXPECT_FALSE(Disk::MayForget(file));
}

TEST(DeskTest, AnUploadWithoutAnAnswerStillCountsAsOwn) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    player.Save();
    const std::string lastUploadTime = Preferences().Text(ConstKey::UpDateDataVersion);
    EXPECT_GT(Disk::Syncs(player.folder + "/server/server.db-wal"), 0)
        << "a power cut could bring back an older save";
    player.runtime->Run(5);
    player.server->faults["api/v1/user/archive"] = {.seconds = 40, .times = 1};
    for (int i = 0; i < 3; ++i) GoogleCloudSave::UploadData2Cloud(true);
    player.runtime->Run(0.5);
    // If the game were killed now, the next start would find this file.
    const std::string preferencesWhenKilled = ReadFile(player.File("preferences.json")).value();
    EXPECT_FALSE(Disk::MayForget(player.File("preferences.json"))) << "a power cut could undo this";
    player.runtime->Run(0.5);
    EXPECT_EQ(Preferences().Text(ConstKey::UpDateDataVersion), lastUploadTime);
    player.End();
    std::ofstream(player.File("preferences.json")) << preferencesWhenKilled;
    ASSERT_GT(player.Start(), 0);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());
}

// This device's save is lost, but the server has one. The game restores it at once, or offers it if the
// download fails at first, and never overwrites it.
TEST(DeskTest, ADeviceWithoutItsSaveDoesntOverwriteTheCloudSave) {
    const std::string cutOffAnswer =
        R"({"code": "200", "data": {"content": "H4sIAAAAAAAAA6tWKkktLlGyUlAqS8wpTtVR"}})";
    const struct {
        const char* description;
        std::optional<std::string> damagedSave; // content of the device's save; nullopt = deleted
        desktop::Fault answer;                  // to the first download; only used if the save is deleted
    } cases[] = {{"damaged", std::string(50'000, 'x'), {}},
                 {"empty, as after a power cut", "", {}},
                 {"no answer", {}, {.status = 500, .times = 1}},
                 {"an answer that can't be read", {}, {.body = cutOffAnswer, .times = 1}}};
    for (const auto& [description, damagedSave, answer] : cases) {
        SCOPED_TRACE(description);
        DeskPlayer player;
        ASSERT_GT(player.Start(), 0);
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
        const int64_t richGold = player.Hunter().HunterCurrency;
        player.Save();
        player.End();
        const std::string file = player.File("Data_lock146.db");
        if (damagedSave) {
            std::ofstream(file) << *damagedSave;
        } else {
            std::filesystem::remove(file);
            player.server->faults["GET api/v1/user/archive"] = answer;
        }
        ASSERT_GT(player.Start(), 0);
        EXPECT_EQ(std::filesystem::exists(file + ".unreadable1"), damagedSave.has_value());
        EXPECT_EQ(player.Hunter().HunterCurrency == richGold, damagedSave.has_value());
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(1);
        player.Save();
        ASSERT_EQ(GoogleCloudSave::IsTipCloudSave(), !damagedSave);
        if (!damagedSave) ASSERT_TRUE(GoogleCloudSave::CloudData2Local());
        ASSERT_GT(player.Start(), 0);
        EXPECT_EQ(player.Hunter().HunterCurrency, richGold + damagedSave.has_value());
    }
}

// The game stays open, or the laptop sleeps, while the player continues on another device.
TEST(DeskTest, AfterAPauseAnotherDevicesSaveIsFoundAndNotOverwritten) {
    const std::pair<const char*, std::function<void(DeskPlayer&)>> comebacks[] = {
        {"a save",
         [](DeskPlayer& player) {
             player.runtime->Run(60);
             player.Save();
         }},
        {"a save after a sleep",
         [](DeskPlayer& player) {
             Time::missed += 3600;
             player.Save();
         }},
        {"the window comes to the front", [](DeskPlayer& player) {
             player.runtime->Run(3600);
             for (bool isInFront : {false, true}) Application::TellFocus(isInFront);
             player.runtime->Run(1);
         }}};
    for (const auto& [description, comeBack] : comebacks) {
        DeskPlayer player;
        ASSERT_GT(player.Start(), 0);
        player.Save();
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(1);
        OwnStamps::Forget(); // the server's save now counts as another device's
        const int& uploadsLeft = (player.server->faults["POST api/v1/user/archive"] = {.times = 100}).times;
        comeBack(player);
        EXPECT_TRUE(GoogleCloudSave::IsTipCloudSave()) << description;
        player.Save();
        EXPECT_EQ(uploadsLeft, 100) << description;
    }
}

// The game started without a network or a server, or has lost its session since.
TEST(DeskTest, SavingSignsInIfThereIsNoSession) {
    for (const char* causeText : {"no network", "no server", "forgotten", "ended"}) {
        const std::string_view cause = causeText;
        DeskPlayer player;
        ASSERT_GT(player.Start(), 0);
        player.Save();
        if (cause != "ended") GamePlay::Instance()->ResetLoginAllInfo();
        if (cause == "no network") Settings::Set("network", "none");
        if (cause == "no server") player.server->faults["api/v1/user/login"] = {.status = 500, .times = 1};
        if (cause.starts_with("no ")) ASSERT_GT(player.Start(), 0);
        Settings::Set("network", "auto");
        if (cause == "ended") GamePlay::Instance()->ServerToken = "ended";
        ASSERT_EQ(GamePlay::Instance()->ServerLoginSuccess, cause == "ended");
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
        const int64_t richGold = player.Hunter().HunterCurrency;
        player.runtime->Run(60);
        player.Save(5);
        player.End();
        std::filesystem::remove(player.File("Data_lock146.db"));
        ASSERT_GT(player.Start(), 0);
        EXPECT_EQ(player.Hunter().HunterCurrency, richGold) << causeText;
    }
}

TEST(DeskTest, ADamagedServerStartsOverWithoutHarmingThePlayer) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
    const int64_t richGold = player.Hunter().HunterCurrency;
    player.Save();
    player.End();
    player.server.reset();
    const std::string file = player.folder + "/server/server.db";
    std::filesystem::resize_file(file, 9000);
    player.server = std::make_shared<desktop::GameServer>(player.folder + "/server");
    ASSERT_GT(player.Start(), 0);
    EXPECT_TRUE(std::filesystem::exists(file + ".unreadable1"));
    EXPECT_TRUE(GamePlay::Instance()->ServerLoginSuccess);
    EXPECT_EQ(player.Hunter().HunterCurrency, richGold);
}

TEST(DeskTest, ThePhonesOwnCloudSaveIsUploadedOnceTheGameRuns) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    const int64_t gold = player.Hunter().HunterCurrency;
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
    const std::string phoneSave = DataMgr::PlayerSql2Json();
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(-5000);
    player.Save();
    GoogleCloudSave::SetResultFromGoogle(true);
    ASSERT_TRUE(DataMgr::Json2PlayerSql(phoneSave, false));
    player.runtime->Run(1);
    player.End();
    std::filesystem::remove(player.File("Data_lock146.db"));
    ASSERT_GT(player.Start(), 0);
    EXPECT_EQ(player.Hunter().HunterCurrency, gold + 5000);
}

TEST(DeskTest, ManySavesInARowCauseTwoUploadsAndTheLastIsComplete) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    player.Save(10);
    auto& uploadFault = player.server->faults["POST api/v1/user/archive"] = {.seconds = 2, .times = 100};
    for (int i = 0; i < 10; ++i) player.Save(0.1); // as a pack with ten chests does
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
    const int64_t gold = player.Hunter().HunterCurrency;
    player.runtime->Run(10);
    EXPECT_EQ(uploadFault.times, 98);
    player.End();
    std::filesystem::remove(player.File("Data_lock146.db"));
    ASSERT_GT(player.Start(), 0);
    EXPECT_EQ(player.Hunter().HunterCurrency, gold);
}

TEST(DeskTest, AnAccountBelongsToOnePlayerWhoHasOneOfEachKind) {
    DeskPlayer first, second;
    second.server = first.server;
    auto bind = [](DeskPlayer& player, const char* account, LoginType type) {
        Settings::Set("desk.account", account);
        SetBoundAccount(type, ""); // as on a device that doesn't know the account yet
        FSMTreeNode::Node phoneSignIn = std::make_shared<FaceBookSignInNode>();
        if (type == LoginType::googlepc) phoneSignIn = std::make_shared<GoogleSignInNode>(true);
        const std::string user = Preferences().Text(ConstKey::PlayerServerUID);
        player.Run(phoneSignIn, {std::make_shared<ServerBindNode>(type, false)});
        EXPECT_EQ(Preferences().Text(ConstKey::PlayerServerUID), user);
        return AccountFieldsOf(type).isBound;
    };
    ASSERT_GT(first.Start(), 0);
    EXPECT_TRUE(bind(first, "hunter", LoginType::googlepc));
    EXPECT_TRUE(bind(first, "hunter", LoginType::googlepc)) << "the answer may have been lost";
    EXPECT_TRUE(bind(first, "hunter", LoginType::facebook));
    EXPECT_FALSE(bind(first, "other", LoginType::googlepc));
    first.End();
    ASSERT_GT(second.Start(), 0);
    EXPECT_FALSE(bind(second, "hunter", LoginType::googlepc)) << "the account belongs to the first hunter";
    EXPECT_TRUE(bind(second, "other", LoginType::googlepc));
    Settings::Set("desk.account", "hunter");
}

TEST(DeskTest, AnAccountNeedsItsTokenWhichIsNeverLogged) {
    LogCapture log;
    DeskPlayer owner, thief;
    thief.server = owner.server;
    ASSERT_GT(owner.Start(), 0);
    const std::string user = Preferences().Text(ConstKey::PlayerServerUID);
    const std::string token = GamePlay::Instance()->ServerToken;
    ASSERT_FALSE(token.empty());
    EXPECT_FALSE(log.Has(token));
    owner.End();
    EXPECT_EQ(ReadFile(owner.File("preferences.json"))->find(token), std::string::npos);
    ASSERT_GT(thief.Start(), 0);
    Preferences().SetText(ConstKey::PlayerServerUID, user);
    GamePlay::Instance()->ResetLoginAllInfo();
    ASSERT_GT(thief.Start(), 0);
    EXPECT_NE(Preferences().Text(ConstKey::PlayerServerUID), user);
}

TEST(DeskTest, ACodeGivesItsRewardsOnce) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    const int gold = player.Hunter().HunterCurrency, diamonds = player.Hunter().HunterDiamond;
    int grantedCount = 0;
    auto enterCode = [&](const char* code) {
        CDKeySystem::Instance().ExchangeCDKey(
            code, [&](const auto& awards) { grantedCount += int(awards.size()); });
    };
    enterCode("FIRST HUNT");
    enterCode("FIRSTHUNT"); // a second tap
    player.runtime->Run(1);
    for (const char* code : {"FIRSTHUNT", "firsthunt", "SPRING2025", "YEAR2100", "short", "no-hyphen"})
        enterCode(code);
    player.runtime->Run(1);
    EXPECT_EQ(grantedCount, 2);
    EXPECT_EQ(player.Hunter().HunterCurrency, gold + 500);
    EXPECT_EQ(player.Hunter().HunterDiamond, diamonds + 20);
}

TEST(DeskTest, ACodeIsRedeemedAfterTheSessionIsRenewed) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    const int gold = player.Hunter().HunterCurrency;
    GamePlay::Instance()->ServerToken = "ended";
    for (int i = 0; i < 2; ++i) {
        CDKeySystem::Instance().ExchangeCDKey("FIRSTHUNT", {});
        player.runtime->Run(3);
        EXPECT_EQ(player.Hunter().HunterCurrency, gold + i * 500);
    }
}

// The answer to the first code arrives last.
TEST(DeskTest, EachCodeGetsItsOwnAnswer) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    player.server->faults["api/v1/activity/redeem"] = {.seconds = 2, .times = 1};
    std::string grantedTexts;
    for (std::string code : {"FIRSTHUNT", "CARTRIDGE"})
        CDKeySystem::Instance().ExchangeCDKey(code, [&grantedTexts, code](const auto& awards) {
            grantedTexts += code + " " + std::to_string(awards.size()) + ";";
        });
    player.runtime->Run(1);
    auto isMarkedAsUsed = [](const char* code) {
        return Table<PlayerUsedCDKeyData>().Where([=](const auto& row) { return row.Key == code; }) !=
               nullptr;
    };
    EXPECT_TRUE(isMarkedAsUsed("CARTRIDGE") && !isMarkedAsUsed("FIRSTHUNT"));
    player.runtime->Run(2);
    EXPECT_TRUE(isMarkedAsUsed("FIRSTHUNT"));
    EXPECT_EQ(grantedTexts, "CARTRIDGE 1;FIRSTHUNT 2;");
}

// Changes from the start itself are also kept until the disk has space.
TEST(DeskTest, TheGameStartsOnAFullDisk) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    player.isDiskFull = true;
    EXPECT_GT(player.Start(), 0);
    Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", int64_t{7});
    ASSERT_GT(player.Start(), 0);
    EXPECT_EQ(player.Hunter().HunterCurrency, 7);
}

TEST(DeskTest, AnUploadAfterAnUpdateOnAFullDiskIsMarkedAsOlder) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    Table<PlayerData>().Update(nullptr, "UserVersion", 100);
    player.isDiskFull = true;
    ASSERT_GT(player.Start(), 0);
    const std::string archive = DataMgr::PlayerSql2JsonTask("1")();
    EXPECT_EQ(FirstRow(archive, "PlayerData")["UserVersion"], 100) << "its rifles wouldn't be converted";
}

TEST(DeskTest, ANewPlayerOnAFullDiskIsAskedToFreeSpace) {
    DeskPlayer player;
    player.isDiskFull = true;
    EXPECT_EQ(player.Start(), 0);
    EXPECT_EQ(StartLoading::Instance()->textSli->text, Words("start_no_room"));
    EXPECT_GT(player.Start(), 0);
}

} // namespace
