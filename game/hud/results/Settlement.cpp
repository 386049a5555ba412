#include "game/hud/results/Settlement.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/progression/ProgressionEvents.h"

namespace game {

namespace {

HunterPlayer& Player() {
    return *HunterPlayer::hunterPlayer;
}

const HunterPlayerChapterData* RowOn(const HuntingGround& ground) {
    const HunterPlayerChapterData* found = nullptr;
    for (const auto& row : Player().HunterPlayerChapterDatas)
        if (row->ChapterID == ground.ID) found = row.get();
    return found;
}

void MoveScores(const HuntingGround& ground, int onGround, int total, bool mayStillChange) {
    Player().UpdateHunterChapterScore(ground.ID, onGround, mayStillChange);
    Player().UpdateHunterScore(total, mayStillChange);
}

std::string Plus(int value) {
    return "+" + std::to_string(value);
}

// The text of what the player's score changed by.
std::string Win(const HuntingGround& ground, int score) {
    int gain = std::clamp(ground.MaxScore - score, 0, ground.GetScore); // the score may be of older tables
    MoveScores(ground, gain, gain, false);
    return Plus(gain);
}

std::string Lose(const HuntingGround& ground, const HunterPlayerChapterData* row, int score) {
    // Never more than the ground has given.
    const int loss = row ? std::max(ground.LoseScore, -score) : ground.LoseScore;
    MoveScores(ground, ground.LoseScore, loss, false);
    return loss == 0 ? "-0" : std::to_string(loss);
}

} // namespace

void BookDeal(const std::function<void()>& work) {
    engine::Guarded("a match's deal", nullptr, [&] { Together(work); });
}

int ScoreOn(const HuntingGround& ground) {
    const HunterPlayerChapterData* row = RowOn(ground);
    return row ? row->Score : Player().HunterScore;
}

void ChargeMatch(const HuntingGround& ground) {
    HunterPlayer& player = Player();
    player.HunterScore_InBattleShow = player.HunterScore;
    player.LoseScore_InBattleShow = std::max(ground.LoseScore, -ScoreOn(ground));
    HunterBulletSystem& bullets = Bullets();
    BookDeal([&] {
        player.UpdateHunterCurrency(-ground.EntranceCost);
        if (bullets.currentBullet) bullets.ChangeBulletNum(*bullets.currentBullet->hunterBullet, -1);
        MoveScores(ground, player.LoseScore_InBattleShow, player.LoseScore_InBattleShow, false);
        player.UpdatePlayerShowData(E_PlayerShowData::BattleCount, 1);
    });
}

Settlement Settlement::Settle(const HuntingGround& ground, MatchResult result, int robotScore) {
    HunterPlayer& player = Player();
    Settlement shown;
    shown.robotBefore = shown.robotAfter = robotScore;
    int grounds = player.CurLockChapter;
    BookDeal([&] {
        int stake = std::exchange(player.LoseScore_InBattleShow, 0);
        MoveScores(ground, -stake, -stake, true);
        shown.playerBefore = player.HunterScore;
        const HunterPlayerChapterData* row = RowOn(ground);
        int score = row ? row->Score : 0;
        switch (result) {
        case MatchResult::Won:
            GameDebug::Log(FormatText("战斗胜利准备更改玩家排行榜分数：Award {0}  PlayerRankScore {1}",
                                      ground.Award, player.PlayerRankScore));
            player.UpdateHunterCurrency(ground.Award);
            player.UpdateRankScore(std::max(ground.Award, -player.PlayerRankScore));
            GameDebug::Log("战斗胜利更改玩家排行榜分数完成：PlayerRankScore  " +
                           ToText(player.PlayerRankScore));
            player.UpdatePlayerShowData(E_PlayerShowData::BattleWinCount, 1);
            shown.playerScore = Win(ground, score);
            shown.playerMoney = Plus(ground.Award);
            shown.robotScore = std::to_string(ground.LoseScore);
            shown.robotAfter = std::max(0, robotScore + ground.LoseScore);
            break;
        case MatchResult::Lost:
            player.UpdatePlayerShowData(E_PlayerShowData::BattleWinCount, 0); // the share of wins has fallen
            shown.playerScore = Lose(ground, row, score);
            shown.robotScore = Plus(ground.GetScore);
            shown.robotMoney = Plus(ground.Award);
            shown.robotAfter = robotScore + ground.GetScore;
            break;
        case MatchResult::Draw:
            player.UpdateHunterCurrency(ground.EntranceCost);
            player.UpdateHunterChapterScore(ground.ID, 0, false); // the tasks hear of it
            shown.playerMoney = shown.robotMoney = Plus(ground.EntranceCost);
            break;
        }
        player.CheckLockChapter();
    });
    shown.playerAfter = player.HunterScore;
    shown.opensGround = grounds != player.CurLockChapter;
    if (shown.opensGround) EventCenter::Dispatch(ConstKey::Event_HunterUnLockChapterUpdate);
    return shown;
}

} // namespace game
