#include "game/battle/Settlement.h"

#include <algorithm>

#include "engine/frame/Runtime.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/Kept.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/ui/notices/TellOnMainScreen.h"
#include "game/world/levels/Mission.h"

namespace game {

namespace {

HunterPlayer& Career() {
    return *HunterPlayer::hunterPlayer;
}

const HunterPlayerChapterData* PlayerProgressOn(const HuntingGround& ground) {
    const HunterPlayerChapterData* playerProgress = nullptr;
    for (const auto& row : Career().HunterPlayerChapterDatas)
        if (row->ChapterID == ground.ID) playerProgress = row.get();
    return playerProgress;
}

void ChangeScores(const HuntingGround& ground, int groundScoreChange, int totalScoreChange,
                  bool isProvisional) {
    Career().UpdateHunterChapterScore(ground.ID, groundScoreChange, isProvisional);
    Career().UpdateHunterScore(totalScoreChange, isProvisional);
}

std::string GainText(int gain) {
    return "+" + Grouped(gain);
}

// Adds the score of a win, and returns by how much the total score has changed.
int AddWinScore(const HuntingGround& ground, const HunterPlayerChapterData* playerProgress) {
    // The score may exceed a maximum that was lowered since.
    const int pointsToMax = ground.MaxScore - (playerProgress ? playerProgress->Score : 0);
    const int gain = std::clamp(pointsToMax, 0, ground.GetScore);
    ChangeScores(ground, gain, gain, false);
    return gain;
}

// Deducts the score of a loss, and returns by how much the total score has changed.
int DeductLoss(const HuntingGround& ground, const HunterPlayerChapterData* playerProgress) {
    // The total score loses no more than the player has on this ground.
    const int scoreChange =
        playerProgress ? std::max(ground.LoseScore, -playerProgress->Score) : ground.LoseScore;
    ChangeScores(ground, ground.LoseScore, scoreChange, false);
    return scoreChange;
}

int ScoreOfHits(const std::vector<AiHitShootInfo>& animalRecords) {
    int sum = 0;
    for (const AiHitShootInfo& animalRecord : animalRecords)
        if (IsAnimal(animalRecord) && animalRecord.Evaluate != E_ShootEvaluate::Miss &&
            !animalRecord.Scores.empty())
            sum += ScoreOf(animalRecord);
    return sum;
}

} // namespace

int ScoreOn(const HuntingGround& ground) {
    const HunterPlayerChapterData* playerProgress = PlayerProgressOn(ground);
    return playerProgress ? playerProgress->Score : Career().HunterScore;
}

int LossOn(const HuntingGround& ground) {
    return std::max(ground.LoseScore, -ScoreOn(ground));
}

void ChargeMatch(const HuntingGround& ground) {
    HunterPlayer& player = Career();
    player.HunterScore_InBattleShow = player.HunterScore;
    player.LoseScore_InBattleShow = LossOn(ground);
    HunterBulletSystem& bullets = Bullets();
    InTransaction([&] {
        player.UpdateHunterCurrency(-ground.EntranceCost);
        if (bullets.currentBullet) bullets.ChangeBulletNum(*bullets.currentBullet->hunterBullet, -1);
        ChangeScores(ground, player.LoseScore_InBattleShow, player.LoseScore_InBattleShow, false);
        player.UpdatePlayerShowData(E_PlayerShowData::BattleCount, 1);
        HuntStake stake;
        stake.Gold = ground.EntranceCost;
        stake.Score = -player.LoseScore_InBattleShow;
        Table<HuntStake>().Insert(stake);
    });
}

void RefundMatch() {
    const auto& ground = Hunt().HuntingGround;
    if (!ground || !Table<HuntStake>().Where()) return;
    HunterPlayer& player = Career();
    HunterBulletSystem& bullets = Bullets();
    const int stakeScoreChange = std::exchange(player.LoseScore_InBattleShow, 0);
    InTransaction([&] {
        Table<HuntStake>().DeleteAll();
        player.UpdateHunterCurrency(ground->EntranceCost);
        // The returned fee isn't a gain.
        player.UpdatePlayerShowData(E_PlayerShowData::AccumulativeGold, -ground->EntranceCost);
        if (bullets.currentBullet) bullets.ChangeBulletNum(*bullets.currentBullet->hunterBullet, 1);
        ChangeScores(*ground, -stakeScoreChange, -stakeScoreChange, false);
        player.UpdatePlayerShowData(E_PlayerShowData::BattleCount, -1);
    });
}

void TellCostOfAbandonedMatch() {
    if (!Table<HuntStake>().Where()) return;
    TellOnMainScreen([]() -> std::string {
        const auto stake = Table<HuntStake>().Where();
        if (!stake) return {}; // an earlier call has already shown the message
        InTransaction([] {
            Table<HuntStake>().DeleteAll();
            // Leaving a match counts as a loss.
            Table<HunterPlayerData>().Update(nullptr, "HunterWinningStreak", 0);
        });
        if (stake->Gold == 0 && stake->Score == 0) return {};
        return Words("hunt_left") + SumLine("hunt_141", -stake->Gold) + SumLine("word_score", -stake->Score);
    });
}

int ScoreOf(const AiHitShootInfo& animalRecord) {
    return animalRecord.ScoreKill + animalRecord.ScorePrecision;
}
int ScoreOf(const std::vector<AiHitShootInfo>& animalRecords) {
    int sum = 0;
    for (const AiHitShootInfo& animalRecord : animalRecords) sum += ScoreOf(animalRecord);
    return sum;
}
bool IsAnimal(const AiHitShootInfo& animalRecord) {
    return animalRecord.AIID != 0 || !animalRecord.AiPath.empty();
}

MatchTotals::MatchTotals(const std::vector<HuntRoundInfo>& rounds) {
    for (const HuntRoundInfo& round : rounds) {
        player += ScoreOfHits(round.Player_AiHitShootInfos);
        robot += ScoreOfHits(round.AI_AiHitShootInfos);
    }
}

MatchResult MatchTotals::Result() const {
    return player > robot ? MatchResult::Won : player < robot ? MatchResult::Lost : MatchResult::Draw;
}

Settlement Settlement::Settle(const HuntingGround& ground, MatchResult result, int robotScore) {
    HunterPlayer& player = Career();
    Settlement settlement{.result = result, .robotBefore = robotScore, .robotAfter = robotScore};
    int stakeScoreChange = std::exchange(player.LoseScore_InBattleShow, 0);
    ChangeScores(ground, -stakeScoreChange, -stakeScoreChange, true);
    settlement.playerBefore = player.HunterScore;
    settlement.groundScoreBefore = ScoreOn(ground);
    const HunterPlayerChapterData* playerProgress = PlayerProgressOn(ground);
    switch (result) {
    case MatchResult::Won:
        GameDebug::Log(FormatText("战斗胜利准备更改玩家排行榜分数：Award {0}  PlayerRankScore {1}",
                                  ground.Award, player.PlayerRankScore));
        player.UpdateHunterCurrency(ground.Award);
        player.UpdateRankScore(std::max(ground.Award, -player.PlayerRankScore));
        GameDebug::Log("战斗胜利更改玩家排行榜分数完成：PlayerRankScore  " + ToText(player.PlayerRankScore));
        player.UpdatePlayerShowData(E_PlayerShowData::BattleWinCount, 1);
        settlement.playerScore = GainText(AddWinScore(ground, playerProgress));
        settlement.playerMoney = GainText(ground.Award);
        settlement.robotScore = std::to_string(ground.LoseScore);
        settlement.robotAfter = std::max(0, robotScore + ground.LoseScore);
        break;
    case MatchResult::Lost:
        // Adds no win, but updates the share of wins.
        player.UpdatePlayerShowData(E_PlayerShowData::BattleWinCount, 0);
        settlement.playerScore = "-" + std::to_string(-DeductLoss(ground, playerProgress));
        settlement.robotScore = GainText(ground.GetScore);
        settlement.robotMoney = GainText(ground.Award);
        settlement.robotAfter = robotScore + ground.GetScore;
        break;
    case MatchResult::Draw:
        player.UpdateHunterCurrency(ground.EntranceCost);
        player.UpdateHunterChapterScore(ground.ID, 0, false); // adds nothing, but notifies the tasks
        settlement.playerMoney = settlement.robotMoney = GainText(ground.EntranceCost);
        break;
    }
    player.CheckLockChapter();
    settlement.playerAfter = player.HunterScore;
    return settlement;
}

const Settlement& LastSettlement() {
    return Runtime::Current().Part<Settlement>();
}

void SettleMatch(const std::vector<HuntRoundInfo>& rounds) {
    BattleHuntController& hunt = Hunt();
    const MatchTotals totals(rounds);
    const MatchResult result = totals.Result();
    // For the win streak, the mission's record, the tasks and the chest, a draw counts as won.
    const bool isWin = result != MatchResult::Lost;
    const int unlockedGroundBefore = Career().CurLockChapter, newGroundBefore = Career().NewGround;
    hunt.PlayerBattleResult = static_cast<int>(result);
    hunt.GameFinaShowChestId = -1;
    auto& settlement = Runtime::Current().Part<Settlement>() = {.result = result};
    InTransaction([&] {
        Table<HuntStake>().DeleteAll();
        if (hunt.m_mission)
            Career().UpdateHunterPlayerLevelScoreDatas(hunt.m_mission->missionID, totals.player, isWin);
        Tasks().BattleRecord(isWin);
        if (!hunt.HuntingGround) return;
        if (isWin)
            hunt.GameFinaShowChestId =
                CultivateSystem::Instance().huntingChestSystem->BattleGetChest(hunt.HuntingGround->ID);
        settlement = Settlement::Settle(*hunt.HuntingGround, result,
                                        hunt.HunterRobot ? hunt.HunterRobot->HunterScore : 0);
    });
    if (Career().NewGround != newGroundBefore) settlement.openedGroundID = Career().NewGround;
    if (unlockedGroundBefore != Career().CurLockChapter)
        EventCenter::Dispatch(ConstKey::Event_HunterUnLockChapterUpdate);
    if (hunt.HuntingGround)
        AnalyticsSDKManager::AnalyticsEvent("hunting_done", E_AnalyticsType::QarnData,
                                            {{"huntingground_name", "tour" + ToText(hunt.HuntingGround->ID)},
                                             {"hunting_result", ToText(static_cast<int>(result))}});
}

} // namespace game
