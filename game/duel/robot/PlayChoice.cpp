#include "game/duel/robot/PlayChoice.h"

#include "engine/base/Random.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/GameDebug.h"

namespace game {

ScoreWindow FindScoreWindow(const std::vector<ScoreFileInfo>& plays, float target, bool robotWins) {
    auto score = [&](int play) { return static_cast<float>(plays[static_cast<size_t>(play)].S); };
    const int end = static_cast<int>(plays.size()) - 1;

    // Finds the play with this score, or else the next one below it.
    int low = 0, high = end, at = high / 2;
    while (low <= high && score(at) != target) {
        if (score(at) > target)
            high = at - 1;
        else
            low = at + 1;
        at = (low + high) / 2;
    }
    while (robotWins && at < end && score(at) < target) ++at;

    // Widens the window to about ten plays: to lower scores if the rival is to lose, to higher ones if it is
    // to win. Always includes all plays with the same score.
    constexpr int kPlays = 10;
    const float same = score(at);
    int left = kPlays;
    ScoreWindow window{at, at};
    for (int play = at; play >= 0 && (score(play) == same || (!robotWins && left > 0)); --play, --left)
        window.first = play;
    for (int play = at; play <= end; ++play) {
        --left;
        if (score(play) != same && !(robotWins && left >= 0)) break;
        window.last = play;
    }
    return window;
}

const ScoreFileInfo& SelectScoreFileInfo(const std::vector<ScoreFileInfo>& plays, float target,
                                         bool robotWins) {
    auto [first, last] = FindScoreWindow(plays, target, robotWins);
    const ScoreFileInfo& chosen = plays[static_cast<size_t>(Random::Int(first, last))];
    if (GameDebug::activeLog()) {
        std::string scores;
        for (int play = first; play <= last; ++play)
            scores += (scores.empty() ? "" : ",") + std::to_string(plays[static_cast<size_t>(play)].S);
        GameDebug::Log("BR----[" + scores + "]");
        GameDebug::Log(FormatText("{0}Select Score: {1} isSuc={2} result={3}", "BR----", target, robotWins,
                                  ToText(chosen)));
    }
    return chosen;
}

Routine BattleHuntController::InitAI(float score, bool robotWins, int levelID, AIPaths paths) {
    GameDebug::Log(
        FormatText("BR----BattleHuntControll InitAI level={0} score={1} {2}", levelID, score, robotWins));
    IsRobotToWin = robotWins;
    RobotTarget = score;
    AiPaths = paths;
    std::vector<ScoreFileInfo> plays;
    co_await FindPlays(levelID, std::move(paths), plays);
    AiDatas.clear();
    if (plays.empty()) {
        GameDebug::LogError("BR----Load AI Data Exception UnCatch");
        co_return;
    }
    co_await LoadTurns(levelID, SelectScoreFileInfo(plays, score, robotWins).FM, AiDatas);
    co_await NextFrame();
}

} // namespace game
