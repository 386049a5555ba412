#include "game/hud/results/MatchTotals.h"

#include <algorithm>

namespace game {

namespace {

using Infos = std::vector<AiHitShootInfo>;

int ScoreOf(const AiHitShootInfo& info) {
    return info.ScoreKill + info.ScorePrecision;
}
bool IsAnimal(const AiHitShootInfo& info) { // else: the shots that hit none
    return info.AIID != 0 || !info.AiPath.empty();
}

int Sum(const Infos& infos) {
    int sum = 0;
    for (const AiHitShootInfo& info : infos) sum += ScoreOf(info);
    return sum;
}
int SumOfHits(const Infos& infos) {
    int sum = 0;
    for (const AiHitShootInfo& info : infos)
        if (IsAnimal(info) && info.Evaluate != E_ShootEvaluate::Miss && !info.Scores.empty())
            sum += ScoreOf(info);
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

MatchTotals::MatchTotals(const std::vector<HuntRoundInfo>& rounds) {
    for (const HuntRoundInfo& round : rounds) {
        player += SumOfHits(round.Player_AiHitShootInfos);
        robot += SumOfHits(round.AI_AiHitShootInfos);
    }
}

MatchResult MatchTotals::Result() const {
    return player > robot ? MatchResult::Won : player < robot ? MatchResult::Lost : MatchResult::Draw;
}

} // namespace game
