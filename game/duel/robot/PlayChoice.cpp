#include "game/duel/robot/PlayChoice.h"

#include "engine/base/Random.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/GameDebug.h"

namespace game {

ScoreWindow FindScoreWindow(const std::vector<ScoreFileInfo>& plays, float targetScore, bool isRobotToWin) {
    auto scoreAt = [&](int playIndex) { return static_cast<float>(plays[static_cast<size_t>(playIndex)].S); };
    const int lastIndex = static_cast<int>(plays.size()) - 1;

    // Finds the play with this score, or else the next one below it.
    int lowIndex = 0, highIndex = lastIndex, centreIndex = highIndex / 2;
    while (lowIndex <= highIndex && scoreAt(centreIndex) != targetScore) {
        if (scoreAt(centreIndex) > targetScore)
            highIndex = centreIndex - 1;
        else
            lowIndex = centreIndex + 1;
        centreIndex = (lowIndex + highIndex) / 2;
    }
    while (isRobotToWin && centreIndex < lastIndex && scoreAt(centreIndex) < targetScore) ++centreIndex;

    // Widens the window to about ten plays: to lower scores if the rival is to lose, to higher ones if it is
    // to win. Always includes all plays with the same score.
    constexpr int kWindowSize = 10;
    const float centreScore = scoreAt(centreIndex);
    int playsLeft = kWindowSize;
    ScoreWindow window{centreIndex, centreIndex};
    for (int i = centreIndex; i >= 0 && (scoreAt(i) == centreScore || (!isRobotToWin && playsLeft > 0));
         --i, --playsLeft)
        window.first = i;
    for (int i = centreIndex; i <= lastIndex; ++i) {
        --playsLeft;
        if (scoreAt(i) != centreScore && !(isRobotToWin && playsLeft >= 0)) break;
        window.last = i;
    }
    return window;
}

const ScoreFileInfo& SelectScoreFileInfo(const std::vector<ScoreFileInfo>& plays, float targetScore,
                                         bool isRobotToWin) {
    auto [first, last] = FindScoreWindow(plays, targetScore, isRobotToWin);
    const ScoreFileInfo& chosenPlay = plays[static_cast<size_t>(Random::Int(first, last))];
    if (GameDebug::activeLog()) {
        std::string scoreList;
        for (int i = first; i <= last; ++i)
            scoreList += (scoreList.empty() ? "" : ",") + std::to_string(plays[static_cast<size_t>(i)].S);
        GameDebug::Log("BR----[" + scoreList + "]");
        GameDebug::Log(FormatText("{0}Select Score: {1} isSuc={2} result={3}", "BR----", targetScore,
                                  isRobotToWin, ToText(chosenPlay)));
    }
    return chosenPlay;
}

Routine BattleHuntController::InitAI(float targetScore, bool isRobotToWin, int levelID, AIPaths paths) {
    GameDebug::Log(FormatText("BR----BattleHuntControll InitAI level={0} score={1} {2}", levelID, targetScore,
                              isRobotToWin));
    IsRobotToWin = isRobotToWin;
    RobotTarget = targetScore;
    AiPaths = paths;
    std::vector<ScoreFileInfo> recordedPlays;
    co_await FindPlays(levelID, std::move(paths), recordedPlays);
    AiDatas.clear();
    if (recordedPlays.empty()) {
        GameDebug::LogError("BR----Load AI Data Exception UnCatch");
        co_return;
    }
    co_await LoadTurns(levelID, SelectScoreFileInfo(recordedPlays, targetScore, isRobotToWin).FM, AiDatas);
    co_await NextFrame();
}

} // namespace game
