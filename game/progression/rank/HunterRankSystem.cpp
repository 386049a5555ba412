#include "game/progression/rank/HunterRankSystem.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/frame/Timers.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/player/HuntingTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/http/ServerCall.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/progression/Kept.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/rank/NewcomerTiers.h"
#include "game/progression/rank/SeasonRules.h"
#include "game/progression/rank/SeasonServer.h"
#include "game/ui/notices/WaitLoadingTools.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

constexpr int kSettlingSeconds = 600; // seconds at a season's end in which no hunt may start
constexpr int kNewSeasonDelay = 3;    // seconds until the server has the new season
constexpr double kMaxListAge = 30;    // seconds after which the list is fetched again

std::shared_ptr<HunterPlayerData> CareerRow() {
    return Table<HunterPlayerData>().Where();
}

} // namespace

HunterRankSystem::HunterRankSystem(AsyncLoadProcess process) : server_(std::make_unique<SeasonServer>()) {
    EventCenter::GetEvent(ConstKey::Event_ChangeName)->Register([self = Ref<HunterRankSystem>(this)] {
        // Sends the new name to the server, which shows it to other players on the leaderboard.
        if (self && !self->IsNewPlayeRank) self->EnterSeason({});
    });
    LoadSeasonEnd();
    CurPlayerRankdData = Row<HunterRank>(CareerRow()->PlayerRank);
    if (!CurPlayerRankdData) {
        Log::Error("tier " + std::to_string(CareerRow()->PlayerRank) +
                   " is unknown; the first takes its place");
        SetTierAndScore(SeasonRules::kFirstTier, CareerRow()->PlayerRankSeason, CareerRow()->PlayerRankScore);
    }
    IsNewPlayeRank = CurPlayerRankdData->isAlone == 1;
    if (IsNewPlayeRank) UpdateNewcomerPlace();
    IsNewSeason = HasUnseenSeasonEnd();
    if (IsNewPlayeRank)
        process.SetComplete();
    else
        EnterSeason([process]() mutable { process.SetComplete(); });
}
HunterRankSystem::~HunterRankSystem() = default;

bool HunterRankSystem::CheckCanEnterBattle() const {
    return IsSeasonKnown() && SecondsToSeasonEnd() <= kSettlingSeconds;
}

bool HunterRankSystem::IsSeasonKnown() const {
    return !IsNewPlayeRank && CareerRow()->HunterRankRefreshTime != 0;
}

int64_t HunterRankSystem::SecondsToSeasonEnd() const {
    return std::max<int64_t>(0, CareerRow()->HunterRankRefreshTime - Deadline::Now());
}

void HunterRankSystem::CheckBattleEndRefreshRank() {
    auto showBetterPlace = [](const Leaderboard& list) {
        UIController::Instance().OpenWin(WinName::HunterRankBattleEndUI, OpenFlag::MoveIndex,
                                         PlaceWon{list, HunterPlayer::hunterPlayer->LastPlayerRanking});
    };
    if (IsNewPlayeRank) {
        Leaderboard listIfImproved = UpdateNewcomerPlace();
        if (IsNewSeason) // a newcomers' leaderboard has ended; the main screen shows the result
            EventCenter::Dispatch(ConstKey::Event_HunterRankTimeEndRafresh);
        else if (!listIfImproved.empty())
            showBetterPlace(listIfImproved);
        if (!IsNewPlayeRank) EnterSeason({});
        return;
    }
    if (!CurPlayerInRankList) return;
    auto waitPanel = WaitLoadingTools::Instance();
    if (waitPanel) waitPanel->ActiveWithTimeHunt(5);
    server_->SendScore([=, this] {
        GetServiceRankList([=, this] {
            if (waitPanel) waitPanel->SetActiveHunt(false);
            const int place = SeasonRules::PlaceOf(ServerCall::PlayerId(), HunterRankDataInfos);
            // The server may answer late, when the next hunt has begun. `HunterRankBattleEndUI` only opens
            // above the main screen.
            const UIModel* openWindow = UIController::Instance().currentUI();
            if (openWindow && openWindow->winName() != WinName::HunterMainUI) return;
            if (place > 0 && place < HunterPlayer::hunterPlayer->LastPlayerRanking)
                showBetterPlace(HunterRankDataInfos);
        });
    });
}

void HunterRankSystem::BindEndRefreshRankList() {
    if (IsNewPlayeRank) return;
    auto waitPanel = WaitLoadingTools::Instance();
    if (waitPanel) waitPanel->ActiveWithTimeHunt(5);
    server_->SendScore([=, this] {
        GetServiceRankList([waitPanel] {
            if (waitPanel) waitPanel->SetActiveHunt(false);
        });
    });
}

void HunterRankSystem::RefreshList(Callback onRefreshed) {
    const bool isFresh = IsNewPlayeRank || Time::WithMissed() - listFetchTime_ < kMaxListAge;
    if (!isFresh)
        GetServiceRankList(std::move(onRefreshed));
    else if (onRefreshed)
        onRefreshed();
}

// ---- Newcomers, among simulated hunters ----

Leaderboard HunterRankSystem::UpdateNewcomerPlace() {
    const int oldPlace = CareerRow()->PlayerRanking;
    const int score = CareerRow()->PlayerRankScore;
    const int64_t secondsLeft = Table<PlayerData>().Where()->NewPlayerRankRefreshTime - Deadline::Now();
    // A newcomers' leaderboard lasts two days. If more than three are left, the clock was wrong when it
    // began.
    constexpr int64_t kThreeDays = 259'200;
    if (secondsLeft > kThreeDays) Player::player->InitNewPlayerRankRefreshTime();
    if (CurPlayerRankdData->isAlone == 1 && secondsLeft < 0) EndNewcomerPeriod();
    const Leaderboard list = NewcomerTiers::ListOf(CurPlayerRankdData->ID, score);
    HunterRankDataInfos = list;
    CurPlayerInRankList = !list.empty();
    if (list.empty()) { // the player has left the newcomers' tiers
        IsNewPlayeRank = false;
        return {};
    }
    const int place = SeasonRules::PlaceOf(ServerCall::PlayerId(), list);
    if (place == 1) return MoveUpFromFirstPlace(list);
    SetLeaderboardPlace(place);
    return place < oldPlace ? list : Leaderboard();
}

// Ends the two days of a newcomers' leaderboard. If the player is among the best, they move up, and the
// window for a season's end shows it.
void HunterRankSystem::EndNewcomerPeriod() {
    const int place = CareerRow()->PlayerRanking, score = CareerRow()->PlayerRankScore;
    InTransaction([&] {
        if (place <= CurPlayerRankdData->areaA) {
            StoreLeaderboard(NewcomerTiers::ListOf(CurPlayerRankdData->ID, score));
            RecordSeasonEnd(SeasonEndState::Up, place);
            SetTierAndScore(CurPlayerRankdData->ID + 1, CareerRow()->PlayerRankSeason, score);
            IsNewSeason = true;
        }
        Player::player->InitNewPlayerRankRefreshTime();
    });
}

Leaderboard HunterRankSystem::MoveUpFromFirstPlace(const Leaderboard& list) {
    InTransaction([&] {
        StoreLeaderboard(list);
        RecordSeasonEnd(SeasonEndState::Up, 1);
        SetTierAndScore(CurPlayerRankdData->ID + 1, CareerRow()->PlayerRankSeason, 0);
        HunterRankDataInfos = NewcomerTiers::ListOf(CurPlayerRankdData->ID, 0);
        SetLeaderboardPlace(SeasonRules::PlaceOf(ServerCall::PlayerId(), HunterRankDataInfos));
    });
    NewPlayerRankIsRankUP = true;
    return list;
}

// ---- Seasons, on the server's leaderboard ----

void HunterRankSystem::EnterSeason(Callback onEntered) {
    server_->SendPlayer([=, this] {
        server_->GetSeason([=, this](const HunterRankSeasonInfo& seasonInfo) {
            ApplySeason(seasonInfo);
            server_->SendScore([=, this] { GetServiceRankList(onEntered); });
        });
    });
}

void HunterRankSystem::ApplySeason(const HunterRankSeasonInfo& seasonInfo) {
    const auto careerRow = CareerRow();
    InTransaction([&] {
        Table<HunterPlayerData>().Update(nullptr, "HunterRankRefreshTime", seasonInfo.end);
        // A season earlier than the stored one means that a clock is wrong. In that case, no season has
        // ended, neither now nor when the clock is right again.
        const int oldSeason = careerRow->PlayerRankSeason;
        const Kept<int> seasonBeforeWrongClock = KeptSeasonBeforeWrongClock(ServerCall::PlayerId());
        const bool isClockCorrected = seasonInfo.season == seasonBeforeWrongClock;
        if (seasonInfo.season < oldSeason)
            seasonBeforeWrongClock = std::max<int>(seasonBeforeWrongClock, oldSeason);
        if (oldSeason == 0 || seasonInfo.season <= oldSeason || isClockCorrected)
            return SetTierAndScore(careerRow->PlayerRank, seasonInfo.season, careerRow->PlayerRankScore);
        seasonBeforeWrongClock = 0;
        const int place = careerRow->PlayerRanking;
        const auto tierChange =
            SeasonRules::MoveAtEnd(Table<HunterRank>().tableList(), careerRow->PlayerRank, place);
        RecordSeasonEnd(tierChange.state, place);
        SetTierAndScore(tierChange.tier, seasonInfo.season, 0);
        IsNewSeason = true;
    });
    ScheduleNextSeason(seasonInfo.end);
}

// Asks for the new season once this one has ended. Waits for at least `kMaxListAge` seconds, in case the
// server is late.
void HunterRankSystem::ScheduleNextSeason(int64_t endTime) {
    nextSeasonStart_.Set(
        std::max(endTime + kNewSeasonDelay, Deadline::Now() + static_cast<int64_t>(kMaxListAge)),
        [this] { EnterSeason([] { EventCenter::Dispatch(ConstKey::Event_HunterRankTimeEndRafresh); }); });
}

void HunterRankSystem::GetServiceRankList(Callback onReceived) {
    server_->GetList([=, this](const Leaderboard& list) {
        // After the end of a season, the server already returns the next one's list, where nobody has a
        // score. Ignore it until the old season is settled: the reward depends on the old place.
        if (CurPlayerInRankList && IsSeasonKnown() && SecondsToSeasonEnd() == 0) {
            if (onReceived) onReceived();
            return EventCenter::Dispatch(ConstKey::Event_RankListDataGetEnd);
        }
        listFetchTime_ = Time::WithMissed();
        HunterRankDataInfos = list;
        CurPlayerInRankList = !list.empty();
        if (int place = SeasonRules::PlaceOf(ServerCall::PlayerId(), list)) SetLeaderboardPlace(place);
        if (!HasUnseenSeasonEnd()) StoreLeaderboard(list); // otherwise the old list still has to be shown
        if (onReceived) onReceived();
        EventCenter::Dispatch(ConstKey::Event_RankListDataGetEnd);
    });
}

// ---- The result of a season, until the player has seen it ----

void HunterRankSystem::RecordSeasonEnd(SeasonEndState state, int place) {
    HunterSeasonEndData seasonEnd;
    seasonEnd.State = static_cast<int>(state);
    seasonEnd.Tier = CurPlayerRankdData->ID;
    seasonEnd.Place = place;
    Table<HunterSeasonEndData>().Insert(seasonEnd);
    LoadSeasonEnd();
}

bool HunterRankSystem::HasUnseenSeasonEnd() {
    return Table<HunterSeasonEndData>().GetTableLength() > 0;
}

void HunterRankSystem::LoadSeasonEnd() {
    const auto& seasonEnds = Table<HunterSeasonEndData>().tableList();
    const HunterSeasonEndData latestSeasonEnd =
        seasonEnds.empty() ? HunterSeasonEndData() : *seasonEnds.back();
    constexpr int kMaxState = static_cast<int>(SeasonEndState::Mid); // a damaged file may hold other values
    CurSeasonEndState = static_cast<SeasonEndState>(std::clamp(latestSeasonEnd.State, 0, kMaxState));
    LastSeasonEndPlayerRank = latestSeasonEnd.Tier;
    SeasonEndPlayeRanking = latestSeasonEnd.Place;
}

void HunterRankSystem::FinishSeason(
    std::function<void(int chestID, const std::vector<HunterChestInfo>&)> onFinished) {
    if (std::exchange(isFinishingSeason_, true)) return; // the button was pressed twice
    int chestId = 0;
    HuntingChestSystem::Rewards rewards;
    InTransaction([&] {
        for (const auto& seasonEnd : Table<HunterSeasonEndData>().tableList()) {
            auto tier = Row<HunterRank>(seasonEnd->Tier);
            bool hasMovedDown = seasonEnd->State == static_cast<int>(SeasonEndState::Down);
            int wonChestId = tier && !hasMovedDown ? SeasonRules::ChestFor(*tier, seasonEnd->Place) : 0;
            if (wonChestId == 0) continue;
            chestId = wonChestId;
            rewards = HuntingChestSystem::MergeChestData(rewards, Chests().OpenChest(wonChestId));
        }
        Table<HunterSeasonEndData>().DeleteAll();
        StoreLeaderboard(HunterRankDataInfos);
    });
    CurSeasonEndState = SeasonEndState::None;
    IsNewSeason = NewPlayerRankIsRankUP = false;
    auto finishOnce = [=, self = Ref<HunterRankSystem>(this)] {
        if (self && std::exchange(self->isFinishingSeason_, false)) onFinished(chestId, rewards);
    };
    const bool isLeavingNewcomers = IsNewPlayeRank && CurPlayerRankdData->isAlone != 1;
    if (!isLeavingNewcomers) return finishOnce();
    IsNewPlayeRank = false;
    EnterSeason(finishOnce);
    // Longest wait for the server, in seconds. If a request fails, the main screen offers to retry it.
    constexpr float kMaxWait = 5;
    After(kMaxWait, engine::Clock::Real, finishOnce);
}

Leaderboard HunterRankSystem::GetLocalSeasonData() const {
    Leaderboard list;
    for (const auto& row : Table<HunterPlayerCurrentSeasonData>().tableList())
        list.push_back({row->Rank, row->Value, row->PlayerId, row->Name, row->Avatar, row->HeadBox});
    return list;
}

void HunterRankSystem::StoreLeaderboard(const Leaderboard& list) const {
    std::vector<std::shared_ptr<HunterPlayerCurrentSeasonData>> rows;
    for (const HunterRankDataInfo& hunter : list) {
        auto& row = *rows.emplace_back(std::make_shared<HunterPlayerCurrentSeasonData>());
        row.Rank = hunter.Rank;
        row.Value = hunter.Value;
        row.PlayerId = hunter.PlayerId;
        row.Name = hunter.Name;
        row.Avatar = hunter.Avatar;
        row.HeadBox = hunter.HeadBox;
    }
    InTransaction([&] {
        Table<HunterPlayerCurrentSeasonData>().DeleteAll();
        Table<HunterPlayerCurrentSeasonData>().InsertAll(rows);
    });
}

// ---- The player's row; `HunterPlayer` doesn't exist yet while the game starts ----

void HunterRankSystem::SetTierAndScore(int tierId, int season, int score) {
    const bool isNewHighestTier = tierId > CareerRow()->MaxRank;
    if (HunterPlayer::hunterPlayer) {
        HunterPlayer::hunterPlayer->UpdatePlayerRankData({tierId, season, score});
        if (isNewHighestTier) HunterPlayer::hunterPlayer->UpdatePlayerMaxRankData(tierId);
    } else {
        Table<HunterPlayerData>().UpdateAll(
            nullptr, {"PlayerRank", "PlayerRankSeason", "PlayerRankScore", "MaxRank"},
            {tierId, season, score, isNewHighestTier ? tierId : CareerRow()->MaxRank});
    }
    CurPlayerRankdData = Row<HunterRank>(tierId);
}

void HunterRankSystem::SetLeaderboardPlace(int place) {
    if (HunterPlayer::hunterPlayer)
        HunterPlayer::hunterPlayer->UpdatePlayerRanking(place);
    else
        Table<HunterPlayerData>().Update(nullptr, "PlayerRanking", place);
}

} // namespace game
