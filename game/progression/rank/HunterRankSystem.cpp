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

constexpr int kSettling = 600;    // seconds at a season's end in which no hunt may start
constexpr int kAfterTheEnd = 3;   // seconds until the server has the new season
constexpr double kListIsOld = 30; // seconds after which the list is fetched again

std::shared_ptr<HunterPlayerData> Stored() {
    return Table<HunterPlayerData>().Where();
}

} // namespace

HunterRankSystem::HunterRankSystem(AsyncLoadProcess process) : server_(std::make_unique<SeasonServer>()) {
    EventCenter::GetEvent(ConstKey::Event_ChangeName)->Register([self = Ref<HunterRankSystem>(this)] {
        // Sends the new name to the server, which shows it to other players on the leaderboard.
        if (self && !self->IsNewPlayeRank) self->EnterSeason({});
    });
    LoadSeasonEnd();
    CurPlayerRankdData = Row<HunterRank>(Stored()->PlayerRank);
    if (!CurPlayerRankdData) {
        Log::Error("tier " + std::to_string(Stored()->PlayerRank) + " is unknown; the first takes its place");
        SetTier(SeasonRules::kFirstTier, Stored()->PlayerRankSeason, Stored()->PlayerRankScore);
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
    return IsSeasonKnown() && SecondsToSeasonEnd() <= kSettling;
}

bool HunterRankSystem::IsSeasonKnown() const {
    return !IsNewPlayeRank && Stored()->HunterRankRefreshTime != 0;
}

int64_t HunterRankSystem::SecondsToSeasonEnd() const {
    return std::max<int64_t>(0, Stored()->HunterRankRefreshTime - Deadline::Now());
}

void HunterRankSystem::CheckBattleEndRefreshRank() {
    auto show = [](const Leaderboard& list) {
        UIController::Instance().OpenWin(WinName::HunterRankBattleEndUI, OpenFlag::MoveIndex,
                                         PlaceWon{list, HunterPlayer::hunterPlayer->LastPlayerRanking});
    };
    if (IsNewPlayeRank) {
        Leaderboard better = UpdateNewcomerPlace();
        if (IsNewSeason) // a newcomers' leaderboard has ended; the main screen shows the result
            EventCenter::Dispatch(ConstKey::Event_HunterRankTimeEndRafresh);
        else if (!better.empty())
            show(better);
        if (!IsNewPlayeRank) EnterSeason({});
        return;
    }
    if (!CurPlayerInRankList) return;
    auto wait = WaitLoadingTools::Instance();
    if (wait) wait->ActiveWithTimeHunt(5);
    server_->SendScore([=, this] {
        GetServiceRankList([=, this] {
            if (wait) wait->SetActiveHunt(false);
            const int place = SeasonRules::PlaceOf(ServerCall::PlayerId(), HunterRankDataInfos);
            // The server may answer late, when the next hunt has begun. `HunterRankBattleEndUI` only opens
            // above the main screen.
            const UIModel* open = UIController::Instance().currentUI();
            if (open && open->winName() != WinName::HunterMainUI) return;
            if (place > 0 && place < HunterPlayer::hunterPlayer->LastPlayerRanking) show(HunterRankDataInfos);
        });
    });
}

void HunterRankSystem::BindEndRefreshRankList() {
    if (IsNewPlayeRank) return;
    auto wait = WaitLoadingTools::Instance();
    if (wait) wait->ActiveWithTimeHunt(5);
    server_->SendScore([=, this] {
        GetServiceRankList([wait] {
            if (wait) wait->SetActiveHunt(false);
        });
    });
}

void HunterRankSystem::RefreshList(Then then) {
    const bool isFresh = IsNewPlayeRank || Time::WithMissed() - listTime_ < kListIsOld;
    if (!isFresh)
        GetServiceRankList(std::move(then));
    else if (then)
        then();
}

// ---- Newcomers, among simulated hunters ----

Leaderboard HunterRankSystem::UpdateNewcomerPlace() {
    const int before = Stored()->PlayerRanking;
    const int score = Stored()->PlayerRankScore;
    const int64_t left = Table<PlayerData>().Where()->NewPlayerRankRefreshTime - Deadline::Now();
    // A newcomers' leaderboard lasts two days. If more than three are left, the clock was wrong when it
    // began.
    constexpr int64_t kThreeDays = 259'200;
    if (left > kThreeDays) Player::player->InitNewPlayerRankRefreshTime();
    if (CurPlayerRankdData->isAlone == 1 && left < 0) EndNewcomerPeriod();
    const Leaderboard list = NewcomerTiers::ListOf(CurPlayerRankdData->ID, score);
    HunterRankDataInfos = list;
    CurPlayerInRankList = !list.empty();
    if (list.empty()) { // the player has left the newcomers' tiers
        IsNewPlayeRank = false;
        return {};
    }
    const int place = SeasonRules::PlaceOf(ServerCall::PlayerId(), list);
    if (place == 1) return WinTier(list);
    SetPlace(place);
    return place < before ? list : Leaderboard();
}

// Ends the two days of a newcomers' leaderboard. If the player is among the best, they move up, and the
// window for a season's end shows it.
void HunterRankSystem::EndNewcomerPeriod() {
    const int place = Stored()->PlayerRanking, score = Stored()->PlayerRankScore;
    InTransaction([&] {
        if (place <= CurPlayerRankdData->areaA) {
            StoreList(NewcomerTiers::ListOf(CurPlayerRankdData->ID, score));
            RecordSeasonEnd(SeasonEndState::Up, place);
            SetTier(CurPlayerRankdData->ID + 1, Stored()->PlayerRankSeason, score);
            IsNewSeason = true;
        }
        Player::player->InitNewPlayerRankRefreshTime();
    });
}

Leaderboard HunterRankSystem::WinTier(const Leaderboard& list) {
    InTransaction([&] {
        StoreList(list);
        RecordSeasonEnd(SeasonEndState::Up, 1);
        SetTier(CurPlayerRankdData->ID + 1, Stored()->PlayerRankSeason, 0);
        HunterRankDataInfos = NewcomerTiers::ListOf(CurPlayerRankdData->ID, 0);
        SetPlace(SeasonRules::PlaceOf(ServerCall::PlayerId(), HunterRankDataInfos));
    });
    NewPlayerRankIsRankUP = true;
    return list;
}

// ---- Seasons, on the server's leaderboard ----

void HunterRankSystem::EnterSeason(Then then) {
    server_->SendPlayer([=, this] {
        server_->GetSeason([=, this](const HunterRankSeasonInfo& season) {
            Apply(season);
            server_->SendScore([=, this] { GetServiceRankList(then); });
        });
    });
}

void HunterRankSystem::Apply(const HunterRankSeasonInfo& season) {
    const auto player = Stored();
    InTransaction([&] {
        Table<HunterPlayerData>().Update(nullptr, "HunterRankRefreshTime", season.end);
        // A season earlier than the stored one means that a clock is wrong. In that case, no season has
        // ended, neither now nor when the clock is right again.
        const int before = player->PlayerRankSeason;
        const Kept<int> left = KeptSeasonLeft(ServerCall::PlayerId());
        const bool isBack = season.season == left;
        if (season.season < before) left = std::max<int>(left, before);
        if (before == 0 || season.season <= before || isBack)
            return SetTier(player->PlayerRank, season.season, player->PlayerRankScore);
        left = 0;
        const int place = player->PlayerRanking;
        const auto move = SeasonRules::AtEnd(Table<HunterRank>().tableList(), player->PlayerRank, place);
        RecordSeasonEnd(move.state, place);
        SetTier(move.tier, season.season, 0);
        IsNewSeason = true;
    });
    ScheduleNextSeason(season.end);
}

// Asks for the new season once this one has ended. Waits for at least `kListIsOld` seconds, in case the
// server is late.
void HunterRankSystem::ScheduleNextSeason(int64_t end) {
    seasonEnd_.Set(std::max(end + kAfterTheEnd, Deadline::Now() + static_cast<int64_t>(kListIsOld)), [this] {
        EnterSeason([] { EventCenter::Dispatch(ConstKey::Event_HunterRankTimeEndRafresh); });
    });
}

void HunterRankSystem::GetServiceRankList(Then then) {
    server_->GetList([=, this](const Leaderboard& list) {
        // After the end of a season, the server already returns the next one's list, where nobody has a
        // score. Ignore it until the old season is settled: the reward depends on the old place.
        if (CurPlayerInRankList && IsSeasonKnown() && SecondsToSeasonEnd() == 0) {
            if (then) then();
            return EventCenter::Dispatch(ConstKey::Event_RankListDataGetEnd);
        }
        listTime_ = Time::WithMissed();
        HunterRankDataInfos = list;
        CurPlayerInRankList = !list.empty();
        if (int place = SeasonRules::PlaceOf(ServerCall::PlayerId(), list)) SetPlace(place);
        if (!HasUnseenSeasonEnd()) StoreList(list); // otherwise the old list still has to be shown
        if (then) then();
        EventCenter::Dispatch(ConstKey::Event_RankListDataGetEnd);
    });
}

// ---- The result of a season, until the player has seen it ----

void HunterRankSystem::RecordSeasonEnd(SeasonEndState state, int place) {
    HunterSeasonEndData end;
    end.State = static_cast<int>(state);
    end.Tier = CurPlayerRankdData->ID;
    end.Place = place;
    Table<HunterSeasonEndData>().Insert(end);
    LoadSeasonEnd();
}

bool HunterRankSystem::HasUnseenSeasonEnd() {
    return Table<HunterSeasonEndData>().GetTableLength() > 0;
}

void HunterRankSystem::LoadSeasonEnd() {
    const auto& ends = Table<HunterSeasonEndData>().tableList();
    const HunterSeasonEndData last = ends.empty() ? HunterSeasonEndData() : *ends.back();
    constexpr int kLastState = static_cast<int>(SeasonEndState::Mid); // a damaged file may hold other values
    CurSeasonEndState = static_cast<SeasonEndState>(std::clamp(last.State, 0, kLastState));
    LastSeasonEndPlayerRank = last.Tier;
    SeasonEndPlayeRanking = last.Place;
}

void HunterRankSystem::FinishSeason(
    std::function<void(int chestID, const std::vector<HunterChestInfo>&)> then) {
    if (std::exchange(finishing_, true)) return; // the button was pressed twice
    int chest = 0;
    HuntingChestSystem::Rewards rewards;
    InTransaction([&] {
        for (const auto& end : Table<HunterSeasonEndData>().tableList()) {
            auto tier = Row<HunterRank>(end->Tier);
            bool isDown = end->State == static_cast<int>(SeasonEndState::Down);
            int won = tier && !isDown ? SeasonRules::ChestFor(*tier, end->Place) : 0;
            if (won == 0) continue;
            chest = won;
            rewards = HuntingChestSystem::MergeChestData(rewards, Chests().OpenChest(won));
        }
        Table<HunterSeasonEndData>().DeleteAll();
        StoreList(HunterRankDataInfos);
    });
    CurSeasonEndState = SeasonEndState::None;
    IsNewSeason = NewPlayerRankIsRankUP = false;
    auto end = [=, self = Ref<HunterRankSystem>(this)] {
        if (self && std::exchange(self->finishing_, false)) then(chest, rewards);
    };
    const bool isLeaving = IsNewPlayeRank && CurPlayerRankdData->isAlone != 1;
    if (!isLeaving) return end();
    IsNewPlayeRank = false;
    EnterSeason(end);
    // Longest wait for the server, in seconds. If a request fails, the main screen offers to retry it.
    constexpr float kPatience = 5;
    After(kPatience, engine::Clock::Real, end);
}

Leaderboard HunterRankSystem::GetLocalSeasonData() const {
    Leaderboard list;
    for (const auto& row : Table<HunterPlayerCurrentSeasonData>().tableList())
        list.push_back({row->Rank, row->Value, row->PlayerId, row->Name, row->Avatar, row->HeadBox});
    return list;
}

void HunterRankSystem::StoreList(const Leaderboard& list) const {
    std::vector<std::shared_ptr<HunterPlayerCurrentSeasonData>> rows;
    for (const HunterRankDataInfo& each : list) {
        auto& row = *rows.emplace_back(std::make_shared<HunterPlayerCurrentSeasonData>());
        row.Rank = each.Rank;
        row.Value = each.Value;
        row.PlayerId = each.PlayerId;
        row.Name = each.Name;
        row.Avatar = each.Avatar;
        row.HeadBox = each.HeadBox;
    }
    InTransaction([&] {
        Table<HunterPlayerCurrentSeasonData>().DeleteAll();
        Table<HunterPlayerCurrentSeasonData>().InsertAll(rows);
    });
}

// ---- The player's row; `HunterPlayer` doesn't exist yet while the game starts ----

void HunterRankSystem::SetTier(int tier, int season, int score) {
    const bool isBest = tier > Stored()->MaxRank;
    if (HunterPlayer::hunterPlayer) {
        HunterPlayer::hunterPlayer->UpdatePlayerRankData({tier, season, score});
        if (isBest) HunterPlayer::hunterPlayer->UpdatePlayerMaxRankData(tier);
    } else {
        Table<HunterPlayerData>().UpdateAll(nullptr,
                                            {"PlayerRank", "PlayerRankSeason", "PlayerRankScore", "MaxRank"},
                                            {tier, season, score, isBest ? tier : Stored()->MaxRank});
    }
    CurPlayerRankdData = Row<HunterRank>(tier);
}

void HunterRankSystem::SetPlace(int place) {
    if (HunterPlayer::hunterPlayer)
        HunterPlayer::hunterPlayer->UpdatePlayerRanking(place);
    else
        Table<HunterPlayerData>().Update(nullptr, "PlayerRanking", place);
}

} // namespace game
