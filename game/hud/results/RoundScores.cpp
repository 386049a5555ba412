#include "game/hud/results/RoundScores.h"

#include <algorithm>

#include "game/battle/Settlement.h"

namespace game {

namespace {

using Infos = std::vector<AiHitShootInfo>;

int Sum(const Infos& infos) {
    int sum = 0;
    for (const AiHitShootInfo& info : infos) sum += ScoreOf(info);
    return sum;
}

} // namespace

RoundScores::RoundScores(const HuntRoundInfo& round)
    : player(Sum(round.Player_AiHitShootInfos)), robot(Sum(round.AI_AiHitShootInfos)) {
    for (const AiHitShootInfo& own : round.Player_AiHitShootInfos) {
        if (!IsAnimal(own)) continue;
        RoundLine& line = lines.emplace_back();
        line.preyID = own.AIID;
        line.player = own.Scores.empty() ? 0 : ScoreOf(own);
        line.playerEvaluate = own.Evaluate;
        // Each hunter's list has the order in which he hit them.
        const Infos& others = round.AI_AiHitShootInfos;
        auto other = std::find_if(others.begin(), others.end(), [&](const auto& info) {
            return info.AIID == own.AIID && info.AiPath == own.AiPath;
        });
        if (other == others.end()) continue;
        line.robot = other->Scores.empty() ? 0 : ScoreOf(*other);
        line.robotEvaluate = other->Evaluate;
    }
}

} // namespace game
