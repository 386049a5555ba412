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

constexpr size_t kKept = 11; // number of results that are kept for each mission

// Stores a column of the profile's row, after it was changed in memory.
template <class T>
void Store(T HunterPlayerData::* column) {
    Table<HunterPlayerData>().Store(column);
}

// Appends an entry to a list such as "1_0_1", and drops the oldest entries if there are more than `kKept`.
std::string Appended(const std::string& list, const std::string& entry) {
    std::vector<std::string_view> entries;
    if (!list.empty()) entries = Util::Split(list, '_');
    if (entries.size() >= kKept) entries.erase(entries.begin(), entries.end() - (kKept - 1));
    std::string all;
    for (std::string_view each : entries) all.append(each) += "_";
    return all + entry;
}

float Share(int part, int whole) {
    return part == 0 || whole == 0 ? 0 : static_cast<float>(part) / static_cast<float>(whole);
}

void AddScore(HunterPlayerLevelScoreData& record, int score) {
    record.Scores = Appended(record.Scores, std::to_string(score));
    float sum = 0;
    std::vector<std::string_view> scores = Util::Split(record.Scores, '_');
    for (std::string_view each : scores) sum += Util::ToFloat(each);
    record.ScoreRate = sum / static_cast<float>(scores.size());
}

void AddResult(HunterPlayerLevelScoreData& record, bool isWin) {
    record.Results = Appended(record.Results, isWin ? "1" : "0");
    int wins = 0, streak = 0;
    std::vector<std::string_view> results = Util::Split(record.Results, '_');
    for (std::string_view each : results) {
        bool won = each == "1";
        wins += won;
        streak = won ? streak + 1 : 0;
    }
    record.WinRate = Share(wins, static_cast<int>(results.size()));
    record.WinningStreak = streak;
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
    std::vector<std::shared_ptr<HunterPlayerChapterData>> added;
    for (const auto& ground : Table<HuntingGround>().tableList()) {
        auto ofGround = [&](const auto& row) { return row->ChapterID == ground->ID; };
        if (std::ranges::any_of(HunterPlayerChapterDatas, ofGround)) continue;
        added.push_back(std::make_shared<HunterPlayerChapterData>());
        added.back()->ChapterID = ground->ID;
    }
    if (!added.empty()) Table<HunterPlayerChapterData>().InsertAll(added);
}

// ---- Money ----

void HunterPlayer::UpdateHunterCurrency(int valueChange) {
    HunterGold.ownCount += valueChange;
    Store(&HunterPlayerData::HunterCurrency);
    if (valueChange > 0) UpdatePlayerShowData(E_PlayerShowData::AccumulativeGold, valueChange);
    if (valueChange < 0) AnalyticsSDKManager::UserSet_Hunt("cum_cost_coins", -valueChange);
}

void HunterPlayer::UpdateHunterDiamond(int changeValue) {
    HunterDiamond += changeValue;
    Store(&HunterPlayerData::HunterDiamond);
}

// ---- Scores ----

void HunterPlayer::CheckLockChapter() {
    const auto& grounds = HunterMissionController::Instance().HunterMission;
    int newest = CurLockChapter;
    for (size_t i = 0; i < grounds.size(); ++i)
        if (HunterScore >= grounds[i]->UnlockScore) newest = static_cast<int>(i) + 1;
    // The main screen calls this each time it opens. Without a change, nothing is written, because every
    // write reports an error while the disk is full.
    if (newest == CurLockChapter) return;
    CurLockChapter = newest;
    Store(&HunterPlayerData::CurLockChapter);
}

void HunterPlayer::UpdateHunterScore(int valueChange, bool isSetRoundScore) {
    SetScore(HunterScore + valueChange);
    if (HunterScore > 0 && !isSetRoundScore) Tasks().GetScoreRecord(HunterScore);
}

void HunterPlayer::SetScore(int score) {
    HunterScore = std::max(0, score);
    EventCenter::Dispatch(ConstKey::Event_Hunt_Score);
    Store(&HunterPlayerData::HunterScore);
    if (HunterScore > kBestScore) kBestScore = HunterScore;
    OpenGrounds();
}

// ---- Grounds ----

namespace {

Kept<bool> OpenedFlag(const HuntingGround& ground) {
    return KeptOpenGround(Player::player->UID, ground.ID);
}

void Report(const HuntingGround& ground) {
    using Reports = AnalyticsSDKManager;
    const std::string id = std::to_string(ground.ID);
    Reports::AnalyticsEvent("unlock_tour" + id, E_AnalyticsType::Firebase, {});
    if (const std::string token = "attribution.ground" + id; Settings::Has(token))
        Reports::AnalyticsEvent(Settings::Text(token), E_AnalyticsType::Adjust, {});
    Reports::AnalyticsEvent("huntingground_unlock", E_AnalyticsType::QarnData,
                            {{"huntingground_name", "tour" + id}});
}

} // namespace

bool HunterPlayer::IsGroundOpen(const HuntingGround& ground) const {
    return HunterScore >= ground.UnlockScore || OpenedFlag(ground);
}

void HunterPlayer::OpenGrounds() {
    for (const auto& ground : HunterMissionController::Instance().HunterMission) {
        const Kept<bool> mark = OpenedFlag(*ground);
        if (HunterScore < ground->UnlockScore || mark) continue;
        mark = true;
        if (ground->UnlockScore <= 0) { // open from the start
            EventCenter::Dispatch(ConstKey::Event_HuntGiftGroupShelf);
            continue;
        }
        const std::string& uid = Player::player->UID;
        auto& records = Table<UnLockHunterGroundRecord>();
        auto known = records.Where(
            [&](const auto& row) { return row.hunterGroundID == ground->ID && row.playerUid == uid; });
        auto record = known ? known : std::make_shared<UnLockHunterGroundRecord>();
        record->hunterGroundID = ground->ID;
        record->playerUid = uid;
        record->hunterGroundStatus = 1;
        if (known)
            records.Update(record);
        else
            records.Insert(record);
        NewGround = ground->ID;
        Report(*ground);
    }
}

void HunterPlayer::UpdateHunterChapterScore(int chapter, int valueChange, bool isSetRoundScore) {
    for (const auto& ground : HunterPlayerChapterDatas) {
        if (ground->ChapterID != chapter) continue;
        ground->Score = std::max(0, ground->Score + valueChange);
        Table<HunterPlayerChapterData>().Update(ground);
        if (ground->Score > 0 && !isSetRoundScore) Tasks().GetScoreInCharpterRecord(ground->Score, chapter);
        return;
    }
}

void HunterPlayer::UpdateHunterChapterScoreTest(int chapter, int valueChange) {
    UpdateHunterChapterScore(chapter, valueChange, true);
    int sum = 0;
    for (const auto& ground : HunterPlayerChapterDatas) sum += ground->Score;
    SetScore(sum);
}

// ---- The last hunts ----

void HunterPlayer::CountStreak(bool isWin) {
    if (!isWin) {
        HunterWinningStreak = 0; // stored with the next change of this row, later in the settlement
        return;
    }
    ++HunterWinningStreak;
    if (MaxBattleWS < HunterWinningStreak) UpdatePlayerShowData(E_PlayerShowData::MaxBattleWS, 1);
    Store(&HunterPlayerData::HunterWinningStreak);
    Tasks().WinningStreakRecord(HunterWinningStreak);
}

std::shared_ptr<HunterPlayerLevelScoreData> HunterPlayer::RecordOf(int missionID) const {
    for (const auto& record : HunterPlayerLevelScoreDatas)
        if (record->MissionID == missionID) return record;
    return nullptr;
}

void HunterPlayer::UpdateHunterPlayerLevelScoreDatas(int missionID, int playerScoreAll, bool isWin) {
    CountStreak(isWin);
    auto record = RecordOf(missionID);
    bool isNew = !record;
    if (isNew) {
        record = std::make_shared<HunterPlayerLevelScoreData>();
        record->MissionID = missionID;
    }
    AddScore(*record, playerScoreAll);
    AddResult(*record, isWin);
    if (isNew)
        Table<HunterPlayerLevelScoreData>().Insert(record);
    else
        Table<HunterPlayerLevelScoreData>().Update(record);
}

// ---- Career ----

void HunterPlayer::UpdatePlayerShowData(E_PlayerShowData what, int value) {
    auto add = [&](int HunterPlayerData::* column) {
        data.get()->*column += value;
        Store(column);
    };
    auto wins = [&] {
        BattleWinRate = Share(BattleWinCount, BattleCount);
        Store(&HunterPlayerData::BattleWinRate);
    };
    auto perfect = [&] {
        PerfectKillRate = Share(PerfectKillCount, KillPreyCount);
        Store(&HunterPlayerData::PerfectKillRate);
    };
    switch (what) {
    case E_PlayerShowData::MaxRank: break;
    case E_PlayerShowData::AccumulativeGold: // the sum must not overflow
        AccumulativeGold = static_cast<int>(std::min<int64_t>(int64_t{AccumulativeGold} + value, INT32_MAX));
        Store(&HunterPlayerData::AccumulativeGold);
        break;
    case E_PlayerShowData::BattleCount: add(&HunterPlayerData::BattleCount), wins(); break;
    case E_PlayerShowData::BattleWinCount: add(&HunterPlayerData::BattleWinCount), wins(); break;
    case E_PlayerShowData::MaxBattleWS: add(&HunterPlayerData::MaxBattleWS); break;
    case E_PlayerShowData::KillPreyCount: add(&HunterPlayerData::KillPreyCount), perfect(); break;
    case E_PlayerShowData::PerfectKillCount: add(&HunterPlayerData::PerfectKillCount), perfect(); break;
    case E_PlayerShowData::HeadKillCount: add(&HunterPlayerData::HeadKillCount); break;
    case E_PlayerShowData::HeartKillCount: add(&HunterPlayerData::HeartKillCount); break;
    }
}

// ---- Season ----

void HunterPlayer::UpdateRankScore(int score) {
    PlayerRankScore += score;
    Store(&HunterPlayerData::PlayerRankScore);
}

void HunterPlayer::UpdatePlayerRankData(const std::array<int, 3>& rankSeasonScore) {
    PlayerRank = rankSeasonScore[0];
    PlayerRankSeason = rankSeasonScore[1];
    PlayerRankScore = rankSeasonScore[2];
    Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "PlayerRankSeason", "PlayerRankScore"},
                                        {PlayerRank, PlayerRankSeason, PlayerRankScore});
}

void HunterPlayer::UpdatePlayerMaxRankData(int updataRank) {
    MaxRank = updataRank;
    Store(&HunterPlayerData::MaxRank);
}

void HunterPlayer::UpdatePlayerRanking(int rank) {
    LastPlayerRanking = PlayerRanking;
    PlayerRanking = rank;
    Store(&HunterPlayerData::PlayerRanking);
}

// ---- Guide ----

void HunterPlayer::UpdateHunterGuide(int hunterGuide) {
    HunterGuideTimes = hunterGuide;
    Store(&HunterPlayerData::HunterGuideTimes);
}
void HunterPlayer::UpdatePlayerGuide() {
    Guide = 1;
    Store(&HunterPlayerData::Guide);
}
void HunterPlayer::UpdatePlayerChestGuide() {
    data->ChestGuide = 1;
    Store(&HunterPlayerData::ChestGuide);
}

} // namespace game
