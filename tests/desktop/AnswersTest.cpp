// Answers each call to the game server in every bad way. The game must go on, and the player must lose
// nothing. A good answer afterwards must have its full effect, exactly once.
#include "game/account/DeleteAccount.h"
#include "game/account/signin/Accounts.h"
#include "game/core/ConstKey.h"
#include "game/data/player/ShopTables.h"
#include "game/online/activities/ConfigService.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/codes/CDKeySystem.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/time/TimeUtil.h"
#include "game/ui/windows/UICommpont.h"
#include "tests/desktop/Player.h"

using namespace game;

namespace {

constexpr int kManyTimes = 1000;
constexpr double kWaitSeconds = 41; // longer than the game waits for any answer

constexpr const char* kWrongTypes =
    R"({"code": "200", "data": [7], "token": {}, "sdkId": 1, "expire": "soon"})";

// Too late, no answer, an HTTP error, a refusal, an expired session, cut off, of wrong types, and much too
// long.
const desktop::Fault kBadAnswers[] = {
    {.seconds = 40, .times = kManyTimes},
    {.silent = true, .times = kManyTimes},
    {.status = 500, .times = kManyTimes},
    {.code = "500", .times = kManyTimes},
    {.code = "-1", .times = kManyTimes},
    {.body = R"({"code": "200", "data": {"content": "H4s)", .times = kManyTimes},
    {.body = kWrongTypes, .times = kManyTimes},
    {.bytes = 100 << 20, .times = kManyTimes}};

std::string Describe(const desktop::Fault& fault) {
    return ": late " + std::to_string(fault.seconds) + " silent " + std::to_string(fault.silent) +
           " status " + std::to_string(fault.status) + " " + fault.code + fault.body + " " +
           std::to_string(fault.bytes);
}

struct Belongings {
    int64_t gold = 0, diamonds = 0;
    std::string uid, user;
    bool operator==(const Belongings&) const = default;
};
void PrintTo(const Belongings& belongings, std::ostream* stream) {
    *stream << belongings.gold << " gold, " << belongings.diamonds << " diamonds, " << belongings.uid
            << ", on the server " << belongings.user;
}

Belongings CurrentBelongings() {
    const HunterPlayerData& hunter = DeskPlayer::Hunter();
    return {hunter.HunterCurrency, hunter.HunterDiamond, Table<PlayerData>().Where()->UID,
            Preferences().Text(ConstKey::PlayerServerUID)};
}

bool IsSignedIn() {
    return GamePlay::Instance()->ServerLoginSuccess;
}

// ---- Actions that make the game call the server ----

void RestartGame(DeskPlayer& player) {
    player.Start(); // if the start hangs, the later checks fail
}
void LogIn(DeskPlayer& player) {
    GamePlay::Instance()->ResetLoginAllInfo();
    player.Start();
}
void BindAccount(DeskPlayer& player) {
    SetBoundAccount(LoginType::googlepc, "");
    player.Run(std::make_shared<GoogleSignInNode>(true),
               {std::make_shared<ServerBindNode>(LoginType::googlepc, false)});
}
void ReadBoundAccounts(DeskPlayer& player) {
    BindAccount(player);
    SetBoundAccount(LoginType::googlepc, "");
    player.Run(std::make_shared<ServerBindNode>(LoginType::Default, true));
}
void SaveGame(DeskPlayer& player) {
    player.Save(kWaitSeconds);
}
void RedeemCode(DeskPlayer& player) {
    CDKeySystem::Instance().ExchangeCDKey("FIRSTHUNT", {});
    player.runtime->Run(kWaitSeconds);
}
void AskForTime(DeskPlayer& player) {
    player.Start();
    player.runtime->Run(kWaitSeconds);
}

// ---- Checks that the call has had its effect ----

bool IsBound() {
    return GamePlay::Instance()->bindGoogle;
}
bool IsSaved() {
    return std::stod(Preferences().Text(ConstKey::UpDateDataVersion)) > Time::UnixNow() - kWaitSeconds - 2;
}
bool HasArchive() {
    return IsSignedIn() && !GoogleCloudSave::IsTipCloudSave();
}
bool HasCodesGift() {
    return Table<PlayerUsedCDKeyData>().GetTableLength() == 1;
}
bool HasSwitches() {
    bool hasAnswer = false;
    ConfigService::Instance().GetConfig(E_ConfigType::CommunityForum,
                                        [&](bool, const auto&) { hasAnswer = true; }, {});
    return hasAnswer;
}
bool IsInSeason() {
    return GamePlay::Instance()->AllInitComplete && Ranks().HunterRankDataInfos.size() == 30;
}

struct Call {
    const char* name;
    void (*triggerCall)(DeskPlayer&);
    bool (*hasWorked)();
    int gold = 0, diamonds = 0; // what the call gives the player
};

// Makes the call with each bad answer, then with a good one.
void TestBadAnswers(const Call& call) {
    for (const desktop::Fault& fault : kBadAnswers) {
        SCOPED_TRACE(call.name + Describe(fault));
        DeskPlayer player;
        ASSERT_GT(player.Start(), 0);
        // A tier that has seasons.
        Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "Guide"}, {107, 1});
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(77);
        player.Save();
        Belongings expectedBelongings = CurrentBelongings();

        auto& faults = player.server->faults;
        faults[call.name] = fault;
        call.triggerCall(player);
        EXPECT_LT(faults[call.name].times, kManyTimes) << "the game never made this call";
        EXPECT_EQ(CurrentBelongings(), expectedBelongings);
        faults.clear();

        if (auto& panel = UICommpont::Instance()->HunterNetworkErrorPopup; panel->object->ActiveSelf()) {
            panel->Click(); // tries again; the start can't go on without the season
            player.runtime->Run(10);
        } else {
            if (!IsSignedIn()) ASSERT_GT(player.Start(), 0);
            call.triggerCall(player);
        }
        EXPECT_TRUE(call.hasWorked());
        expectedBelongings.gold += call.gold;
        expectedBelongings.diamonds += call.diamonds;
        EXPECT_EQ(CurrentBelongings(), expectedBelongings);

        player.Save();
        player.End();
        std::filesystem::remove(player.File("Data_lock146.db"));
        ASSERT_GT(player.Start(), 0);
        EXPECT_EQ(CurrentBelongings(), expectedBelongings) << "restored from the server";
    }
}

TEST(Answers, SigningIn) {
    TestBadAnswers({"POST api/v1/user/login", LogIn, IsSignedIn});
    TestBadAnswers({"POST api/v1/user/bind", BindAccount, IsBound});
    TestBadAnswers({"GET api/v1/user/bind", ReadBoundAccounts, IsBound});
}
TEST(Answers, SavingAndRestoring) {
    TestBadAnswers({"POST api/v1/user/archive", SaveGame, IsSaved});
    TestBadAnswers({"GET api/v1/user/archive", RestartGame, HasArchive});
}
TEST(Answers, EndingASeason) {
    for (const char* name : {"POST api/v1/user/info", "GET api/v1/rank/season", "POST api/v1/rank/update",
                             "GET api/v1/rank/current"})
        TestBadAnswers({name, RestartGame, IsInSeason});
}
TEST(Answers, CodesSwitchesAndTheTime) {
    TestBadAnswers({"GET api/v1/activity/redeem", RedeemCode, HasCodesGift, 500, 20});
    TestBadAnswers({"GET api/v1/activity/config", RestartGame, HasSwitches});
    TestBadAnswers({"GET ServerTime/", AskForTime, TimeUtil::IsSync});
}

TEST(Answers, DeletingTheAccount) {
    for (const desktop::Fault& fault : kBadAnswers) {
        if (fault.body == kWrongTypes) continue; // has the code "200", which is all that this call needs
        SCOPED_TRACE(Describe(fault));
        DeskPlayer player;
        ASSERT_GT(player.Start(), 0);
        const Belongings freshBelongings = CurrentBelongings();
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(77);
        player.Save();
        const Belongings oldBelongings = CurrentBelongings();

        auto& faults = player.server->faults;
        faults["api/v1/user/unbind"] = fault;
        DeleteAccount();
        player.runtime->Run(kWaitSeconds);
        EXPECT_LT(faults["api/v1/user/unbind"].times, kManyTimes);
        EXPECT_EQ(CurrentBelongings(), oldBelongings);
        faults.clear();

        DeleteAccount();
        player.runtime->Run(2);
        EXPECT_EQ(Table<HunterPlayerData>().GetTableLength(), 0);
        ASSERT_TRUE(UICommpont::Instance()->CloseGamePopup->object->ActiveInScene());
        ASSERT_GT(player.Start(), 0);
        EXPECT_EQ(CurrentBelongings().gold, freshBelongings.gold);
        EXPECT_NE(CurrentBelongings().user, oldBelongings.user);
        EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());
    }
}

} // namespace
