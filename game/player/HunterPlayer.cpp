#include "game/player/HunterPlayer.h"

#include <algorithm>

#include "engine/services/Settings.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/ShopTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterMissionController.h"
#include "game/player/Kept.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/progression/tasks/HunterTaskSystem.h"

namespace game {

namespace {

constexpr size_t kMaxResults = 11; // number of results that are kept for each mission

// Stores a column of the profile's row, after it was changed in memory.
template <class T>
void StoreColumn(T HunterPlayerData::* column) {
    Table<HunterPlayerData>().Store(column);
}

// Appends a value to a list such as "1_0_1", and drops the oldest values if there are more than
// `kMaxResults`.
std::string AppendToHistory(const std::string& history, const std::string& value) {
    std::vector<std::string_view> values;
    if (!history.empty()) values = Util::Split(history, '_');
    if (values.size() >= kMaxResults) values.erase(values.begin(), values.end() - (kMaxResults - 1));
    std::string newHistory;
    for (std::string_view each : values) newHistory.append(each) += "_";
    return newHistory + value;
}

float Fraction(int count, int total) {
    return count == 0 || total == 0 ? 0 : static_cast<float>(count) / static_cast<float>(total);
}

void AddMatchScore(HunterPlayerLevelScoreData& missionRecord, int matchScore) {
    missionRecord.Scores = AppendToHistory(missionRecord.Scores, std::to_string(matchScore));
    float sum = 0;
    std::vector<std::string_view> scores = Util::Split(missionRecord.Scores, '_');
    for (std::string_view each : scores) sum += Util::ToFloat(each);
    missionRecord.ScoreRate = sum / static_cast<float>(scores.size());
}

void AddMatchResult(HunterPlayerLevelScoreData& missionRecord, bool isWin) {
    missionRecord.Results = AppendToHistory(missionRecord.Results, isWin ? "1" : "0");
    int wins = 0, streak = 0;
    std::vector<std::string_view> results = Util::Split(missionRecord.Results, '_');
    for (std::string_view result : results) {
        bool isWon = result == "1";
        wins += isWon;
        streak = isWon ? streak + 1 : 0;
    }
    missionRecord.WinRate = Fraction(wins, static_cast<int>(results.size()));
    missionRecord.WinningStreak = streak;
}

} // namespace

void HunterPlayer::Init(AsyncLoadProcess process) {
    process.Reset();
    hunterPlayer = std::make_unique<HunterPlayer>();
}

HunterPlayer::HunterPlayer()
    : data(Table<HunterPlayerData>().Where()),
      HunterPlayerChapterDatas(Table<HunterPlayerChapterData>().tableList()),
      HunterPlayerLevelScoreDatas(Table<HunterPlayerLevelScoreData>().tableList()) {
    AddMissingGrounds();
    CheckLockChapter();
}

// Adds the grounds that are new in this version of the game. Their score starts at 0.
void HunterPlayer::AddMissingGrounds() {
    std::vector<std::shared_ptr<HunterPlayerChapterData>> newRows;
    for (const auto& ground : Table<HuntingGround>().tableList()) {
        auto isOfGround = [&](const auto& row) { return row->ChapterID == ground->ID; };
        if (std::ranges::any_of(HunterPlayerChapterDatas, isOfGround)) continue;
        newRows.push_back(std::make_shared<HunterPlayerChapterData>());
        newRows.back()->ChapterID = ground->ID;
    }
    if (!newRows.empty()) Table<HunterPlayerChapterData>().InsertAll(newRows);
}

// ---- Money ----

void HunterPlayer::UpdateHunterCurrency(int goldChange) {
    HunterGold.ownCount += goldChange;
    StoreColumn(&HunterPlayerData::HunterCurrency);
    if (goldChange > 0) UpdatePlayerShowData(E_PlayerShowData::AccumulativeGold, goldChange);
    if (goldChange < 0) AnalyticsSDKManager::UserSet_Hunt("cum_cost_coins", -goldChange);
}

void HunterPlayer::UpdateHunterDiamond(int diamondChange) {
    HunterDiamond += diamondChange;
    StoreColumn(&HunterPlayerData::HunterDiamond);
}

// ---- Scores ----

void HunterPlayer::CheckLockChapter() {
    const auto& grounds = HunterMissionController::Instance().HunterMission;
    int newestGroundNumber = CurLockChapter;
    for (size_t i = 0; i < grounds.size(); ++i)
        if (HunterScore >= grounds[i]->UnlockScore) newestGroundNumber = static_cast<int>(i) + 1;
    // The main screen calls this each time it opens. Without a change, nothing is written, because every
    // write reports an error while the disk is full.
    if (newestGroundNumber == CurLockChapter) return;
    CurLockChapter = newestGroundNumber;
    StoreColumn(&HunterPlayerData::CurLockChapter);
}

void HunterPlayer::UpdateHunterScore(int scoreChange, bool isProvisional) {
    SetHunterScore(HunterScore + scoreChange);
    if (HunterScore > 0 && !isProvisional) Tasks().GetScoreRecord(HunterScore);
}

void HunterPlayer::SetHunterScore(int score) {
    HunterScore = std::max(0, score);
    EventCenter::Dispatch(ConstKey::Event_Hunt_Score);
    StoreColumn(&HunterPlayerData::HunterScore);
    if (HunterScore > kBestScore) kBestScore = HunterScore;
    OpenGrounds();
}

// ---- Grounds ----

namespace {

Kept<bool> OpenedFlag(const HuntingGround& ground) {
    return KeptOpenGround(Player::player->UID, ground.ID);
}

void ReportOpenedGround(const HuntingGround& ground) {
    using Reports = AnalyticsSDKManager;
    const std::string groundId = std::to_string(ground.ID);
    Reports::AnalyticsEvent("unlock_tour" + groundId, E_AnalyticsType::Firebase, {});
    if (const std::string settingName = "attribution.ground" + groundId; Settings::Has(settingName))
        Reports::AnalyticsEvent(Settings::Text(settingName), E_AnalyticsType::Adjust, {});
    Reports::AnalyticsEvent("huntingground_unlock", E_AnalyticsType::QarnData,
                            {{"huntingground_name", "tour" + groundId}});
}

} // namespace

bool HunterPlayer::IsGroundOpen(const HuntingGround& ground) const {
    return HunterScore >= ground.UnlockScore || OpenedFlag(ground);
}

void HunterPlayer::OpenGrounds() {
    for (const auto& ground : HunterMissionController::Instance().HunterMission) {
        const Kept<bool> isOpened = OpenedFlag(*ground);
        if (HunterScore < ground->UnlockScore || isOpened) continue;
        isOpened = true;
        if (ground->UnlockScore <= 0) { // open from the start
            EventCenter::Dispatch(ConstKey::Event_HuntGiftGroupShelf);
            continue;
        }
        const std::string& playerUid = Player::player->UID;
        auto& unlockRecords = Table<UnLockHunterGroundRecord>();
        auto existingRecord = unlockRecords.Where(
            [&](const auto& row) { return row.hunterGroundID == ground->ID && row.playerUid == playerUid; });
        auto unlockRecord = existingRecord ? existingRecord : std::make_shared<UnLockHunterGroundRecord>();
        unlockRecord->hunterGroundID = ground->ID;
        unlockRecord->playerUid = playerUid;
        unlockRecord->hunterGroundStatus = 1;
        if (existingRecord)
            unlockRecords.Update(unlockRecord);
        else
            unlockRecords.Insert(unlockRecord);
        NewGround = ground->ID;
        ReportOpenedGround(*ground);
    }
}

void HunterPlayer::UpdateHunterChapterScore(int groundId, int scoreChange, bool isProvisional) {
    for (const auto& groundScore : HunterPlayerChapterDatas) {
        if (groundScore->ChapterID != groundId) continue;
        groundScore->Score = std::max(0, groundScore->Score + scoreChange);
        Table<HunterPlayerChapterData>().Update(groundScore);
        if (groundScore->Score > 0 && !isProvisional)
            Tasks().GetScoreInCharpterRecord(groundScore->Score, groundId);
        return;
    }
}

void HunterPlayer::UpdateHunterChapterScoreTest(int groundId, int scoreChange) {
    UpdateHunterChapterScore(groundId, scoreChange, true);
    int sum = 0;
    for (const auto& groundScore : HunterPlayerChapterDatas) sum += groundScore->Score;
    SetHunterScore(sum);
}

// ---- The last hunts ----

void HunterPlayer::UpdateWinningStreak(bool isWin) {
    if (!isWin) {
        HunterWinningStreak = 0; // stored with the next change of this row, later in the settlement
        return;
    }
    ++HunterWinningStreak;
    if (MaxBattleWS < HunterWinningStreak) UpdatePlayerShowData(E_PlayerShowData::MaxBattleWS, 1);
    StoreColumn(&HunterPlayerData::HunterWinningStreak);
    Tasks().WinningStreakRecord(HunterWinningStreak);
}

std::shared_ptr<HunterPlayerLevelScoreData> HunterPlayer::FindMissionRecord(int missionID) const {
    for (const auto& record : HunterPlayerLevelScoreDatas)
        if (record->MissionID == missionID) return record;
    return nullptr;
}

void HunterPlayer::UpdateHunterPlayerLevelScoreDatas(int missionID, int matchScore, bool isWin) {
    UpdateWinningStreak(isWin);
    auto missionRecord = FindMissionRecord(missionID);
    bool isNewRecord = !missionRecord;
    if (isNewRecord) {
        missionRecord = std::make_shared<HunterPlayerLevelScoreData>();
        missionRecord->MissionID = missionID;
    }
    AddMatchScore(*missionRecord, matchScore);
    AddMatchResult(*missionRecord, isWin);
    if (isNewRecord)
        Table<HunterPlayerLevelScoreData>().Insert(missionRecord);
    else
        Table<HunterPlayerLevelScoreData>().Update(missionRecord);
}

// ---- Career ----

void HunterPlayer::UpdatePlayerShowData(E_PlayerShowData statistic, int addedValue) {
    auto addToColumn = [&](int HunterPlayerData::* column) {
        data.get()->*column += addedValue;
        StoreColumn(column);
    };
    auto updateWinRate = [&] {
        BattleWinRate = Fraction(BattleWinCount, BattleCount);
        StoreColumn(&HunterPlayerData::BattleWinRate);
    };
    auto updatePerfectRate = [&] {
        PerfectKillRate = Fraction(PerfectKillCount, KillPreyCount);
        StoreColumn(&HunterPlayerData::PerfectKillRate);
    };
    switch (statistic) {
    case E_PlayerShowData::MaxRank: break;
    case E_PlayerShowData::AccumulativeGold: // the sum must not overflow
        AccumulativeGold =
            static_cast<int>(std::min<int64_t>(int64_t{AccumulativeGold} + addedValue, INT32_MAX));
        StoreColumn(&HunterPlayerData::AccumulativeGold);
        break;
    case E_PlayerShowData::BattleCount: addToColumn(&HunterPlayerData::BattleCount), updateWinRate(); break;
    case E_PlayerShowData::BattleWinCount:
        addToColumn(&HunterPlayerData::BattleWinCount), updateWinRate();
        break;
    case E_PlayerShowData::MaxBattleWS: addToColumn(&HunterPlayerData::MaxBattleWS); break;
    case E_PlayerShowData::KillPreyCount:
        addToColumn(&HunterPlayerData::KillPreyCount), updatePerfectRate();
        break;
    case E_PlayerShowData::PerfectKillCount:
        addToColumn(&HunterPlayerData::PerfectKillCount), updatePerfectRate();
        break;
    case E_PlayerShowData::HeadKillCount: addToColumn(&HunterPlayerData::HeadKillCount); break;
    case E_PlayerShowData::HeartKillCount: addToColumn(&HunterPlayerData::HeartKillCount); break;
    }
}

// ---- Season ----

void HunterPlayer::UpdateRankScore(int scoreChange) {
    PlayerRankScore += scoreChange;
    StoreColumn(&HunterPlayerData::PlayerRankScore);
}

void HunterPlayer::UpdatePlayerRankData(const std::array<int, 3>& rankSeasonScore) {
    PlayerRank = rankSeasonScore[0];
    PlayerRankSeason = rankSeasonScore[1];
    PlayerRankScore = rankSeasonScore[2];
    Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "PlayerRankSeason", "PlayerRankScore"},
                                        {PlayerRank, PlayerRankSeason, PlayerRankScore});
}

void HunterPlayer::UpdatePlayerMaxRankData(int tier) {
    MaxRank = tier;
    StoreColumn(&HunterPlayerData::MaxRank);
}

void HunterPlayer::UpdatePlayerRanking(int place) {
    LastPlayerRanking = PlayerRanking;
    PlayerRanking = place;
    StoreColumn(&HunterPlayerData::PlayerRanking);
}

// ---- Guide ----

void HunterPlayer::UpdateHunterGuide(int hunterGuide) {
    HunterGuideTimes = hunterGuide;
    StoreColumn(&HunterPlayerData::HunterGuideTimes);
}
void HunterPlayer::UpdatePlayerGuide() {
    Guide = 1;
    StoreColumn(&HunterPlayerData::Guide);
}
void HunterPlayer::UpdatePlayerChestGuide() {
    data->ChestGuide = 1;
    StoreColumn(&HunterPlayerData::ChestGuide);
}

} // namespace game
