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
constexpr double kPatience = 41; // in seconds; longer than the game waits for any answer

constexpr const char* kWrongTypes =
    R"({"code": "200", "data": [7], "token": {}, "sdkId": 1, "expire": "soon"})";

// Too late, no answer, an HTTP error, a refusal, an expired session, cut off, of wrong types, and much too
// long.
const desktop::Fault kBad[] = {{.seconds = 40, .times = kManyTimes},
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
void PrintTo(const Belongings& all, std::ostream* out) {
    *out << all.gold << " gold, " << all.diamonds << " diamonds, " << all.uid << ", on the server "
         << all.user;
}

Belongings Owned() {
    const HunterPlayerData& hunter = DeskPlayer::Hunter();
    return {hunter.HunterCurrency, hunter.HunterDiamond, Table<PlayerData>().Where()->UID,
            Preferences().Text(ConstKey::PlayerServerUID)};
}

bool IsSignedIn() {
    return GamePlay::Instance()->ServerLoginSuccess;
}

// ---- Actions that make the game call the server ----

void Start(DeskPlayer& player) {
    player.Start(); // if the start hangs, the later checks fail
}
void LogIn(DeskPlayer& player) {
    GamePlay::Instance()->ResetLoginAllInfo();
    player.Start();
}
void Bind(DeskPlayer& player) {
    SetBound(LoginType::googlepc, "");
    player.Run(std::make_shared<GoogleSignInNode>(true),
               {std::make_shared<ServerBindNode>(LoginType::googlepc, false)});
}
void ReadBound(DeskPlayer& player) {
    Bind(player);
    SetBound(LoginType::googlepc, "");
    player.Run(std::make_shared<ServerBindNode>(LoginType::Default, true));
}
void Save(DeskPlayer& player) {
    player.Save(kPatience);
}
void Redeem(DeskPlayer& player) {
    CDKeySystem::Instance().ExchangeCDKey("FIRSTHUNT", {});
    player.runtime->Run(kPatience);
}
void AskForTime(DeskPlayer& player) {
    player.Start();
    player.runtime->Run(kPatience);
}

// ---- Checks that the call has had its effect ----

bool IsBound() {
    return GamePlay::Instance()->bindGoogle;
}
bool IsSaved() {
    return std::stod(Preferences().Text(ConstKey::UpDateDataVersion)) > Time::UnixNow() - kPatience - 2;
}
bool HasArchive() {
    return IsSignedIn() && !GoogleCloudSave::IsTipCloudSave();
}
bool HasCodesGift() {
    return Table<PlayerUsedCDKeyData>().GetTableLength() == 1;
}
bool KnowsSwitches() {
    bool isKnown = false;
    ConfigService::Instance().GetConfig(E_ConfigType::CommunityForum,
                                        [&](bool, const auto&) { isKnown = true; }, {});
    return isKnown;
}
bool IsInSeason() {
    return GamePlay::Instance()->AllInitComplete && Ranks().HunterRankDataInfos.size() == 30;
}

struct Call {
    const char* name;
    void (*make)(DeskPlayer&);
    bool (*hasWorked)();
    int gold = 0, diamonds = 0; // what the call gives the player
};

// Makes the call with each bad answer, then with a good one.
void Try(const Call& call) {
    for (const desktop::Fault& fault : kBad) {
        SCOPED_TRACE(call.name + Describe(fault));
        DeskPlayer player;
        ASSERT_GT(player.Start(), 0);
        // A tier that has seasons.
        Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "Guide"}, {107, 1});
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(77);
        player.Save();
        Belongings owned = Owned();

        auto& faults = player.server->faults;
        faults[call.name] = fault;
        call.make(player);
        EXPECT_LT(faults[call.name].times, kManyTimes) << "the game never made this call";
        EXPECT_EQ(Owned(), owned);
        faults.clear();

        if (auto& panel = UICommpont::Instance()->HunterNetworkErrorPopup; panel->object->ActiveSelf()) {
            panel->Click(); // tries again; the start can't go on without the season
            player.runtime->Run(10);
        } else {
            if (!IsSignedIn()) ASSERT_GT(player.Start(), 0);
            call.make(player);
        }
        EXPECT_TRUE(call.hasWorked());
        owned.gold += call.gold;
        owned.diamonds += call.diamonds;
        EXPECT_EQ(Owned(), owned);

        player.Save();
        player.End();
        std::filesystem::remove(player.File("Data_lock146.db"));
        ASSERT_GT(player.Start(), 0);
        EXPECT_EQ(Owned(), owned) << "restored from the server";
    }
}

TEST(Answers, SigningIn) {
    Try({"POST api/v1/user/login", LogIn, IsSignedIn});
    Try({"POST api/v1/user/bind", Bind, IsBound});
    Try({"GET api/v1/user/bind", ReadBound, IsBound});
}
TEST(Answers, SavingAndRestoring) {
    Try({"POST api/v1/user/archive", Save, IsSaved});
    Try({"GET api/v1/user/archive", Start, HasArchive});
}
TEST(Answers, EndingASeason) {
    for (const char* name : {"POST api/v1/user/info", "GET api/v1/rank/season", "POST api/v1/rank/update",
                             "GET api/v1/rank/current"})
        Try({name, Start, IsInSeason});
}
TEST(Answers, CodesSwitchesAndTheTime) {
    Try({"GET api/v1/activity/redeem", Redeem, HasCodesGift, 500, 20});
    Try({"GET api/v1/activity/config", Start, KnowsSwitches});
    Try({"GET ServerTime/", AskForTime, TimeUtil::IsSync});
}

TEST(Answers, DeletingTheAccount) {
    for (const desktop::Fault& fault : kBad) {
        if (fault.body == kWrongTypes) continue; // has the code "200", which is all that this call needs
        SCOPED_TRACE(Describe(fault));
        DeskPlayer player;
        ASSERT_GT(player.Start(), 0);
        const Belongings fresh = Owned();
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(77);
        player.Save();
        const Belongings owned = Owned();

        auto& faults = player.server->faults;
        faults["api/v1/user/unbind"] = fault;
        DeleteAccount();
        player.runtime->Run(kPatience);
        EXPECT_LT(faults["api/v1/user/unbind"].times, kManyTimes);
        EXPECT_EQ(Owned(), owned);
        faults.clear();

        DeleteAccount();
        player.runtime->Run(2);
        EXPECT_EQ(Table<HunterPlayerData>().GetTableLength(), 0);
        ASSERT_TRUE(UICommpont::Instance()->CloseGamePopup->object->ActiveInScene());
        ASSERT_GT(player.Start(), 0);
        EXPECT_EQ(Owned().gold, fresh.gold);
        EXPECT_NE(Owned().user, owned.user);
        EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());
    }
}

} // namespace
