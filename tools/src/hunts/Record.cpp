#include "tools/src/hunts/Record.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <iterator>
#include <limits>
#include <map>
#include <stdexcept>
#include <tuple>
#include <vector>

#include "engine/base/Files.h"
#include "game/battle/RecordedPlays.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/WorldTables.h"
#include "game/duel/robot/PlayFiles.h"
#include "tools/src/authoring/PlayBook.h"
#include "tools/src/hunts/Career.h"
#include "tools/src/hunts/HuntRunner.h"

using namespace game;

namespace {

// From the first rifle to one that beats even the best players at the end of the game.
constexpr OwnedRifle kRecordedRifles[] = {{619901, 1}, {629901, 3}, {639901, 6},
                                          {649901, 9}, {659902, 9}, {649902, 16}};

// The rifles of weak, average and good hunters. A match is played with a single rifle, so each of them needs
// enough turns to make up matches.
using RivalRifles = std::array<OwnedRifle, 3>;
constexpr size_t kRivalRifleCount = 3;
// Turns to keep for the same node, routes and rifle, even if nearly all their shots miss.
constexpr size_t kMinTurns = 3;

// Returns how many turns to keep for the same node, routes and rifle. Long matches need fewer for the same
// number of combinations.
size_t KeptTurnCount(const std::vector<BattleRecoderInfo>& turns) {
    const bool isLongMatch =
        std::ranges::any_of(turns, [](const BattleRecoderInfo& turn) { return turn.NodeID >= 2; });
    return isLongMatch ? 5 : 8;
}

// Returns the rivals' rifles for a ground. They only have what players can have by then: no rifles of later
// grounds and, on the first ground, no upgraded ones.
RivalRifles RivalRiflesOn(const HuntingGround& ground) {
    std::vector<OwnedRifle> availableRifles;
    for (OwnedRifle rifle : kRecordedRifles) {
        if (Row<HunterWeaponData>(rifle.id)->unlock_chapter > ground.ID) continue;
        if (ground.ID == 1) rifle.level = 1;
        availableRifles.push_back(rifle);
    }
    const size_t tooStrongRifleIndex = TooStrongRifleIndex(ground, availableRifles, 2, 1);
    return {availableRifles[tooStrongRifleIndex - 2], availableRifles[tooStrongRifleIndex],
            availableRifles[tooStrongRifleIndex + 1]};
}

// Seconds until the simulated player raises the rifle, and then fires. Short, because players later have to
// watch this turn.
constexpr float kMaxSecondsToLift = 0.3f, kMaxSecondsToAim = 2.4f;

HuntPlan HuntPlanFor(int ground, const RivalRifles& rifles, int mission, int huntIndex, int huntCount) {
    // Many hunts are of low skill. Their scores vary most, and even players who hardly ever hit must be able
    // to win.
    const float skillFraction =
        static_cast<float>(huntIndex) / static_cast<float>(std::max(1, huntCount - 1));
    return {.ground = ground,
            .mission = mission,
            .hunter = static_cast<HunterKind>(huntIndex % 5),
            .skill = static_cast<int>(100 * std::pow(skillFraction, 1.6f)),
            .maxSecondsToLift = kMaxSecondsToLift,
            .maxSecondsToAim = kMaxSecondsToAim,
            .rifle = rifles[static_cast<size_t>(huntIndex) % kRivalRifleCount].id};
}

// Returns about how many seconds a player watches the turn.
double WatchSeconds(const BattleRecoderInfo& turn) {
    constexpr double kHitSeconds = 4.4, kMissSeconds = 2.9; // from the shot until the next aim
    // Touches are timed by the animals, which are slower while the rival aims.
    const double slowMotionFactor = Row<HunterWeaponData>(turn.WeaponID)->bulletTime;
    double seconds = 0;
    for (size_t i = 0; i < turn.ShootInfos.size(); ++i) {
        const auto& touchSamples = turn.ShootInfos[i].Operate;
        seconds += (turn.CalcInfos[i].AIID > 0 ? kHitSeconds : kMissSeconds) +
                   slowMotionFactor * (touchSamples.back()[0] - touchSamples[1][0]);
    }
    return seconds;
}
constexpr double kMaxTurnSeconds = 29.5; // longer turns are left out if there are others

// Removes turns until `keptTurnCount` are left, so that each score still has a turn that suits it and is
// short.
void KeepMostDiverseTurns(std::vector<BattleRecoderInfo>& turns, size_t keptTurnCount) {
    // Even the weakest rival should hit with every third bullet, or else it seems to shoot blindly.
    auto hasEnoughHits = [](const BattleRecoderInfo& turn) {
        auto hitCount = std::ranges::count_if(turn.CalcInfos, [](const auto& shot) { return shot.AIID > 0; });
        return hitCount > 0 && 3 * hitCount >= std::ssize(turn.CalcInfos);
    };
    std::ranges::stable_sort(turns, {}, &BattleRecoderInfo::Score);
    for (size_t i = 0; i < turns.size() && turns.size() > kMinTurns;)
        if (hasEnoughHits(turns[i]) && WatchSeconds(turns[i]) < kMaxTurnSeconds)
            ++i;
        else
            turns.erase(turns.begin() + static_cast<std::ptrdiff_t>(i));

    // Returns how bad it is to watch this turn: as bad as a score that is off by so many points. One long
    // turn is worse than two short ones.
    auto waitPenalty = [](const BattleRecoderInfo& turn) {
        constexpr double kShotSeconds = 6;
        const double shotCount = WatchSeconds(turn) / kShotSeconds;
        return static_cast<int>(shotCount * shotCount);
    };
    const int worstScore = turns.front().Score, bestScore = turns.back().Score;
    // Returns how badly the turns suit the scores from the worst to the best one, if `removedTurn` is
    // removed.
    auto misfitWithout = [&](const BattleRecoderInfo& removedTurn) {
        int totalMisfit = 0;
        for (int targetScore = worstScore; targetScore <= bestScore; targetScore += 3) {
            int minMisfit = std::numeric_limits<int>::max();
            for (const BattleRecoderInfo& turn : turns)
                if (&turn != &removedTurn)
                    minMisfit = std::min(minMisfit, std::abs(turn.Score - targetScore) + waitPenalty(turn));
            totalMisfit += minMisfit;
        }
        return totalMisfit;
    };
    while (turns.size() > keptTurnCount) // keeps the worst and the best one
        turns.erase(std::ranges::min_element(turns.begin() + 1, turns.end() - 1, {}, misfitWithout));
}

// Selects the turns to keep: for each node, each combination of its animals' routes, and each rifle.
std::vector<BattleRecoderInfo> SelectTurns(std::vector<BattleRecoderInfo> turns, const RivalRifles& rifles) {
    const size_t keptTurnCount = KeptTurnCount(turns);
    std::map<std::tuple<int, std::string, size_t>, std::vector<BattleRecoderInfo>> turnGroups;
    for (BattleRecoderInfo& turn : turns)
        for (size_t rifleIndex = 0; rifleIndex < kRivalRifleCount; ++rifleIndex)
            if (rifles[rifleIndex].id == turn.WeaponID) {
                turnGroups[{turn.NodeID, GetMappingKey(turn.AIPathInfos), rifleIndex}].push_back(
                    std::move(turn));
                break;
            }
    turns.clear();
    for (auto& [key, group] : turnGroups) {
        KeepMostDiverseTurns(group, keptTurnCount);
        std::ranges::move(group, std::back_inserter(turns));
    }
    return turns;
}

std::string TurnsAsJson(const std::vector<BattleRecoderInfo>& turns) {
    std::string text = "[";
    for (const BattleRecoderInfo& turn : turns) text += (text.size() > 1 ? ",\n" : "\n") + TurnText(turn);
    return text + "\n]\n";
}

} // namespace

void RecordPlays(int requestedMission, int huntCount, uint64_t seed) {
    HuntRunner runner(seed);
    bool isMissionFound = false;
    for (const auto& ground : std::vector(Table<HuntingGround>().tableList())) {
        const RivalRifles rifles = RivalRiflesOn(*ground);
        for (const OwnedRifle& rifle : rifles) runner.GrantRifle(rifle.id, rifle.level);
        for (std::string_view missionText : Util::Split(ground->ConnectLevel, '|')) {
            const int mission = Util::ToInt(missionText);
            if (requestedMission && requestedMission != mission) continue;
            isMissionFound = true;
            std::vector<BattleRecoderInfo> turns;
            for (int huntIndex = 0; huntIndex < huntCount; ++huntIndex) {
                HuntPlan plan = HuntPlanFor(ground->ID, rifles, mission, huntIndex, huntCount);
                plan.onPlayerTurn = [&](const BattleRecoderInfo& turn) { turns.push_back(turn); };
                runner.Hunt(plan);
            }
            turns = SelectTurns(std::move(turns), rifles);
            const std::string file = "content/plays/" + std::to_string(mission) + ".json";
            std::filesystem::create_directories("content/plays");
            if (!WriteFile(file, TurnsAsJson(turns))) throw std::runtime_error(file + " can't be written");
            std::printf("%s: %zu turns\n", file.c_str(), turns.size());
        }
    }
    if (!isMissionFound)
        throw std::runtime_error("no ground has mission " + std::to_string(requestedMission));
}
