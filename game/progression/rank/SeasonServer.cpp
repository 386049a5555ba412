#include "game/progression/rank/SeasonServer.h"

#include <limits>
#include <utility>

#include "engine/base/Log.h"
#include "game/account/signin/Signin.h"
#include "game/core/ConstKey.h"
#include "game/core/GamePlay.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/player/HuntingTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/ui/notices/HunterNetworkError.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

using nlohmann::ordered_json;

constexpr int64_t kMaxTime = 100'000'000'000; // limit for times, in Unix seconds

// Returns 0 for a missing number, and for one that is too large for a season, place or score.
int ReadInt(const ordered_json& json, const char* name) {
    constexpr int64_t kMaxNumber = std::numeric_limits<int>::max();
    const int64_t number = NumberIn(json, name, kMaxNumber + 1);
    return number > kMaxNumber ? 0 : static_cast<int>(number);
}

// False after the account was deleted, while the game is about to end.
bool HasProfile() {
    return Table<HunterPlayerData>().Where() != nullptr;
}

bool IsOnMainScreen() {
    const UIController& windows = UIController::Instance();
    return !windows.IsSwitching() && windows.currentUI() &&
           windows.currentUI()->winName() == WinName::HunterMainUI;
}

} // namespace

// ---- The four calls ----

void SeasonServer::SendPlayer(Callback onSent) {
    PostWithRetry(
        "api/v1/user/info",
        [] {
            auto player = Table<PlayerData>().Where();
            return ordered_json{{"playerId", ServerCall::PlayerId()},
                                {"avatar", std::string(player->HeadImage)},
                                {"name", std::string(player->nickName)},
                                {"headBox", ""}};
        },
        onSent);
}

void SeasonServer::GetSeason(std::function<void(const HunterRankSeasonInfo&)> onReceived) {
    RequestWithRetry(
        [](ServerCall::Then onAnswer) { ServerCall::Get("api/v1/rank/season", {}, std::move(onAnswer)); },
        [onReceived = std::move(onReceived)](const ordered_json& data) {
            const HunterRankSeasonInfo seasonInfo{NumberIn(data, "end", kMaxTime),
                                                  NumberIn(data, "start", kMaxTime), ReadInt(data, "season"),
                                                  ReadInt(data, "previous")};
            if (seasonInfo.season < 1 || seasonInfo.end < 1 || seasonInfo.end == kMaxTime) return false;
            onReceived(seasonInfo);
            return true;
        });
}

void SeasonServer::SendScore(Callback onSent) {
    PostWithRetry(
        ConstKey::url_Server_HunterUpdateRankList,
        [] {
            auto careerRow = Table<HunterPlayerData>().Where();
            return ordered_json{{"playerId", ServerCall::PlayerId()},
                                {"tier", careerRow->PlayerRank},
                                {"score", careerRow->PlayerRankScore},
                                {"seasonId", careerRow->PlayerRankSeason}};
        },
        onSent);
}

void SeasonServer::GetList(std::function<void(const Leaderboard&)> onReceived) {
    RequestWithRetry(
        [](ServerCall::Then onAnswer) {
            constexpr size_t kMaxBytes = 4 << 20; // about 30,000 players
            ServerCall::Get(ConstKey::url_Server_HunterRankList, {}, std::move(onAnswer),
                            {.bytes = kMaxBytes});
        },
        [onReceived = std::move(onReceived)](const ordered_json& data) {
            if (!data.is_array()) return false;
            Leaderboard list;
            for (const ordered_json& player : data) {
                list.push_back({ReadInt(player, "rank"), ReadInt(player, "value"), TextIn(player, "playerId"),
                                TextIn(player, "name"), TextIn(player, "avatar"), TextIn(player, "headBox")});
                if (list.back().Rank < 1) return false;
            }
            onReceived(list);
            return true;
        });
}

// ---- Requests, which are repeated until they succeed ----

void SeasonServer::PostWithRetry(const std::string& path, const std::function<ordered_json()>& makeBody,
                                 const Callback& onSent) {
    RequestWithRetry(
        [=](ServerCall::Then onAnswer) { ServerCall::PostJson(path, makeBody(), std::move(onAnswer)); },
        [=](const ordered_json&) { return onSent(), true; });
}

void SeasonServer::RequestWithRetry(const SendRequest& sendRequest, const ReadAnswer& readAnswer) {
    if (!HasProfile()) return;
    sendRequest([=, this](const ServerAnswer& answer) {
        if (!HasProfile()) return;
        if (answer.ok && readAnswer(answer.data)) return void(hasJustRetried_ = false);
        Log::Error("the season's server: " + (answer.ok ? "an answer that can't be read" : answer.message) +
                   " " + answer.code);
        Ref<GamePlay> gamePlay = GamePlay::Instance();
        if (gamePlay && (answer.code == "-1" || answer.code == "401")) gamePlay->ResetLoginAllInfo();
        failedRequests_.push_back([=, this] { RequestWithRetry(sendRequest, readAnswer); });
        OfferRetry();
    });
}

void SeasonServer::OfferRetry() {
    Ref<GamePlay> gamePlay = GamePlay::Instance();
    if (!gamePlay || !gamePlay->AllInitComplete) return ShowRetryPanel();
    if (!retryPanelRoutine_) retryPanelRoutine_ = StartOnRoot(ShowRetryPanelOnMainScreen());
}

Routine SeasonServer::ShowRetryPanelOnMainScreen() {
    if (std::exchange(hasJustRetried_, false)) co_await Until([] { return !IsOnMainScreen(); });
    co_await Until(IsOnMainScreen);
    ShowRetryPanel();
}

void SeasonServer::ShowRetryPanel() {
    Ref<UICommpont> uiRoot = UICommpont::Instance();
    if (uiRoot && uiRoot->HunterNetworkErrorPopup)
        uiRoot->HunterNetworkErrorPopup->Show({[this] { StartOnRoot(RetryFailedRequests()); }});
}

Routine SeasonServer::RetryFailedRequests() {
    hasJustRetried_ = true;
    if (!GamePlay::Instance()->CheckToken()) co_await Signin::Instance().Init({});
    for (const Callback& retryRequest : std::exchange(failedRequests_, {})) retryRequest();
}

} // namespace game
