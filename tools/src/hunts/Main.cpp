// tools/hunts: plays hunts one after another and prints statistics.
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <exception>
#include <functional>
#include <numeric>
#include <optional>
#include <span>
#include <vector>

#include <malloc.h>

#include <CLI/CLI.hpp>

#include "engine/base/Log.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/data/Rows.h"
#include "game/data/player/HuntingTables.h"
#include "game/player/HunterPlayer.h"
#include "tools/src/hunts/Evening.h"
#include "tools/src/hunts/HuntRunner.h"
#include "tools/src/hunts/Measure.h"
#include "tools/src/hunts/Record.h"

using namespace game;

namespace {

double HeapBytesInUse() {
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

double NowInSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void PrintFigure(const char* name, double value, const char* unit) {
    std::printf("%-10s %10.1f %s\n", name, value, unit);
}

// Whether the last turn could still decide the match: the side that played it wasn't ahead before, but could
// win with a very good turn. The other hunts of the run on the same mission show how good a turn can be.
struct Openness {
    bool canWinWithBestTurn = false; // the best last turn in those hunts, by either side, would win
    bool canWinWithGoodTurn = false; // the best tenth of this side's last turns would win
};
Openness OpennessOf(const HuntResult& hunt, const std::vector<HuntResult>& hunts) {
    auto turnScoresOf = [](const HuntResult& result, bool isPlayer) -> const std::vector<int>& {
        return isPlayer ? result.turnScores : result.rivalTurnScores;
    };
    const std::vector<int>&secondSideScores = turnScoresOf(hunt, hunt.playerHadLastTurn),
          &firstSideScores = turnScoresOf(hunt, !hunt.playerHadLastTurn);
    const int pointsBehind = std::accumulate(firstSideScores.begin(), firstSideScores.end(), 0) -
                             std::accumulate(secondSideScores.begin(), secondSideScores.end() - 1, 0);
    int bestLastTurnScore = 0;
    std::vector<int> lastTurnScores;
    for (const HuntResult& otherHunt : hunts)
        if (otherHunt.mission == hunt.mission) {
            lastTurnScores.push_back(turnScoresOf(otherHunt, hunt.playerHadLastTurn).back());
            bestLastTurnScore =
                std::max({bestLastTurnScore, otherHunt.turnScores.back(), otherHunt.rivalTurnScores.back()});
        }
    const auto topTenthScore =
        lastTurnScores.end() - 1 - static_cast<std::ptrdiff_t>(lastTurnScores.size() / 10);
    std::ranges::nth_element(lastTurnScores, topTenthScore);
    return {pointsBehind >= 0 && bestLastTurnScore > pointsBehind,
            pointsBehind >= 0 && *topTenthScore > pointsBehind};
}

// With --usual, this many hunts come first. They give the player past results on a ground's missions.
constexpr int kPastHuntCount = 60;

// The player's past results, by which the game chooses rivals. `Restore` brings them back after a hunt.
class PastResults {
  public:
    void Restore() const {
        auto& table = Table<HunterPlayerLevelScoreData>();
        table.DeleteList(table.tableList());
        for (const HunterPlayerLevelScoreData& each : levelScores_) table.Insert(each);
        HunterPlayer::hunterPlayer->HunterWinningStreak = winningStreak_;
    }

  private:
    static std::vector<HunterPlayerLevelScoreData> CopyLevelScores() {
        std::vector<HunterPlayerLevelScoreData> rows;
        for (const auto& row : Table<HunterPlayerLevelScoreData>().tableList()) rows.push_back(*row);
        return rows;
    }
    std::vector<HunterPlayerLevelScoreData> levelScores_ = CopyLevelScores();
    int winningStreak_ = HunterPlayer::hunterPlayer->HunterWinningStreak;
};

// Plays `huntCount` hunts, on the given missions in turn, and prints the figures. Mission 0 = a random one
// of the ground.
void PlayHunts(int huntCount, HuntPlan plan, std::span<const int> missions, int rifleLevel, uint64_t seed,
               float filmInterval, int pastSkill, bool isAlwaysFirstHunt) {
    int errorCount = 0, shotCount = 0;
    const int listenerID = Log::Listen([&](const Log::Line& line) {
        if (line.level == LogLevel::Error) ++errorCount;
    });
    std::vector<HuntResult> hunts;
    auto sumOf = [&hunts](auto&& property) {
        double sum = 0;
        for (const HuntResult& hunt : hunts) sum += static_cast<double>(std::invoke(property, hunt));
        return sum;
    };
    {
        HuntRunner runner(seed);
        if (filmInterval > 0) runner.Film(filmInterval);
        if (plan.rifle) runner.GrantRifle(plan.rifle, rifleLevel);
        EventCenter::GetEvent(ConstKey::Event_Hunt_BuletFire)->Register([&shotCount](bool isFired) {
            shotCount += isFired && game::Hunt().IsPlayerRound;
        });
        std::optional<PastResults> pastResults;
        if (pastSkill >= 0) {
            HuntPlan pastPlan = plan;
            pastPlan.skill = pastSkill;
            for (int i = 0; i < kPastHuntCount; ++i) runner.Hunt(pastPlan);
        }
        if (pastSkill >= 0 || isAlwaysFirstHunt) pastResults.emplace();
        // Memory use varies with what a ground leaves loaded, so the least of a tenth of the hunts counts.
        // The first tenth doesn't count, because it fills pools.
        const int tenthOfHunts = std::max(1, huntCount / 10);
        double firstHeapBytes = 1e300, lastHeapBytes = 1e300;
        const double startTime = NowInSeconds();
        for (int i = 0; i < huntCount; ++i) {
            plan.mission = missions[static_cast<size_t>(i) % missions.size()];
            hunts.push_back(runner.Hunt(plan));
            if (pastResults) pastResults->Restore();
            if (i >= tenthOfHunts && i < 2 * tenthOfHunts)
                firstHeapBytes = std::min(firstHeapBytes, HeapBytesInUse());
            if (i >= huntCount - tenthOfHunts) lastHeapBytes = std::min(lastHeapBytes, HeapBytesInUse());
        }
        PrintFigure("speed", sumOf(&HuntResult::seconds) / (NowInSeconds() - startTime), "times real time");
        if (huntCount >= 3 * tenthOfHunts)
            PrintFigure("growth", 100 * (lastHeapBytes / firstHeapBytes - 1), "% of memory");
    }
    Log::Unlisten(listenerID);
    PrintFigure("length", sumOf(&HuntResult::seconds) / huntCount, "s");
    auto printPercentage = [&](const char* name, auto&& condition) {
        PrintFigure(name, 100 * sumOf(condition) / huntCount, "%");
    };
    printPercentage("wins", [](const HuntResult& hunt) { return hunt.result > 0; });
    printPercentage("draws", [](const HuntResult& hunt) { return hunt.result == 0; });
    printPercentage("decided", [](const HuntResult& hunt) { return !hunt.rivalWasToWin; });
    printPercentage("agreed", [](const HuntResult& hunt) { return (hunt.result < 0) == hunt.rivalWasToWin; });
    printPercentage("open",
                    [&](const HuntResult& hunt) { return OpennessOf(hunt, hunts).canWinWithBestTurn; });
    printPercentage("close",
                    [&](const HuntResult& hunt) { return OpennessOf(hunt, hunts).canWinWithGoodTurn; });
    printPercentage("even", [](const HuntResult& hunt) {
        return std::min(hunt.score, hunt.rivalScore) >= 0.7 * std::max(hunt.score, hunt.rivalScore);
    });
    const double kills = sumOf(&HuntResult::kills);
    PrintFigure("kills", kills / huntCount, "a hunt");
    PrintFigure("shots", shotCount / std::max(kills, 1.0), "a kill");
    PrintFigure("score", sumOf(&HuntResult::score) / huntCount, "points");
    PrintFigure("rival", sumOf(&HuntResult::rivalScore) / huntCount, "points");
    // Without an average score of the player, the rival has no target.
    auto hasTarget = [](const HuntResult& hunt) { return hunt.rivalTarget > 0; };
    const double totalDeviation = sumOf([&](const HuntResult& hunt) {
        return hasTarget(hunt) ? std::abs(static_cast<float>(hunt.rivalScore) - hunt.rivalTarget) : 0;
    });
    PrintFigure("beside", totalDeviation / std::max(sumOf(hasTarget), 1.0), "points");
    std::vector<double> rivalTurnSeconds;
    double totalIdleSeconds = 0, longestIdleSeconds = 0;
    for (const HuntResult& hunt : hunts) {
        for (const auto& [node, seconds] : hunt.rivalTurnTimes.secondsByNode)
            rivalTurnSeconds.push_back(seconds);
        totalIdleSeconds += hunt.rivalTurnTimes.idleSeconds;
        longestIdleSeconds = std::max(longestIdleSeconds, hunt.rivalTurnTimes.longestIdleSeconds);
    }
    std::ranges::sort(rivalTurnSeconds);
    const size_t turnCount = rivalTurnSeconds.size();
    PrintFigure("turn", rivalTurnSeconds[turnCount / 2], "s, the rival's median");
    PrintFigure("slow", rivalTurnSeconds[turnCount * 9 / 10], "s, the slowest tenth");
    PrintFigure("slowest", rivalTurnSeconds.back(), "s");
    PrintFigure("idle", totalIdleSeconds / static_cast<double>(turnCount), "s of a turn");
    PrintFigure("longest", longestIdleSeconds, "s idle");
    PrintFigure("errors", errorCount, "lines");
}

} // namespace

int main(int count, char** arguments) {
    CLI::App app("Plays hunts one after another without drawing, and prints statistics", "tools/hunts");
    app.footer(
        "The statistics are averages, or shares of the hunts in percent:\n"
        "speed        how much faster than in real time the hunts were played\n"
        "growth       how much the memory in use has grown from the first hunts to the last ones\n"
        "length       seconds that a hunt takes\n"
        "wins, draws  of the player\n"
        "decided      the game had decided before the hunt that the player should win\n"
        "agreed       the result was as decided; a draw counts as a win of the player\n"
        "open         the last turn could decide the match: the side that played it wasn't ahead before,\n"
        "             but could win with the best last turn of either side on this mission\n"
        "close        as open, but with a last turn that this side reaches in a tenth of the hunts\n"
        "even         the loser has at least 70 % of the winner's points\n"
        "kills        of the player; shots: those that the player needs for a kill\n"
        "score        points of the player; rival: points of the rival\n"
        "beside       difference between the rival's points and its target: the score that the rival\n"
        "             should reach to win, or not exceed to lose\n"
        "turn         seconds that half of the rival's turns take at most; slow: nine of ten of them;\n"
        "             slowest: the longest one\n"
        "idle         seconds of a turn in which the rifle is down; longest: the longest such pause of all "
        "hunts\n"
        "errors       lines that the game has logged as errors");
    app.set_help_flag("--help", "Show this help and exit");
    int huntCount = 100;
    uint64_t seed = 1;
    HuntPlan plan;
    app.add_option("--count", huntCount, "Number of hunts")
        ->check(CLI::Range(1, 1 << 30))
        ->capture_default_str();
    app.add_option("--ground", plan.ground, "Number of the hunting ground")->capture_default_str();
    app.add_option("--skill", plan.skill, "Skill of the player: 0 mostly misses, 100 hunts like a master")
        ->check(CLI::Range(0, 100))
        ->capture_default_str();
    app.add_flag_callback(
        "--blind", [&plan] { plan.hunter = HunterKind::Blind; },
        "The player presses, waits a second and lets go, without aiming");
    std::vector<float> slide;
    app.add_option("--slide", slide,
                   "As --blind, but the finger always slides by X,Y: pixels on a screen that is 1280 wide")
        ->delimiter(',')
        ->expected(2);
    int pastSkill = -1;
    app.add_option("--usual", pastSkill,
                   "First play 60 hunts with this skill. The game then chooses rivals by the results of "
                   "these hunts only")
        ->check(CLI::Range(0, 100));
    bool isAlwaysFirstHunt = false;
    app.add_flag("--first", isAlwaysFirstHunt,
                 "Play each hunt as the player's first one, without past results")
        ->excludes("--usual");
    app.add_flag_callback(
        "--beginner", [&plan] { plan.hunter = HunterKind::Beginner; },
        "The player follows late and doesn't aim ahead of moving animals");
    app.add_option("--seed", seed, "The same seed gives the same hunts")->capture_default_str();
    float filmInterval = 0;
    app.add_option(
        "--film", filmInterval,
        "Save pictures through the scope in build/hunts-pictures/, at intervals of this many seconds");
    bool isRecording = false;
    app.add_flag("--record", isRecording,
                 "Record turns for the rival, from --count hunts on each mission; see tools/plays");
    std::vector<int> missions{0};
    app.add_option("--mission", missions, "Hunt only on this mission, or on several in turn: ID,ID")
        ->delimiter(',');
    app.add_option("--lifts-within", plan.maxSecondsToLift,
                   "Seconds at most until the player raises the rifle; 0 = at once, even if the animal moves")
        ->check(CLI::Range(0., 1000.))
        ->capture_default_str();
    int rifleLevel = 1;
    app.add_option("--rifle", plan.rifle, "ID of the player's rifle")->check(CLI::Range(1, 1 << 30));
    app.add_option("--level", rifleLevel, "Level to which the rifle of --rifle is upgraded")
        ->check(CLI::Range(1, 1 << 30))
        ->capture_default_str();
    bool isMeasuring = false;
    app.add_flag("--measure", isMeasuring,
                 "Print the lines of --mission for content/tables/measured.csv, each from --count hunts");
    std::string personName;
    double eveningHours = 4;
    app.add_option("--evening", personName,
                   "Simulate the first hours of a new player, with chests, tasks and rifle upgrades. Prints "
                   "a line for each event")
        ->check(CLI::IsMember({kPeople[0].name, kPeople[1].name, kPeople[2].name}));
    app.add_option("--hours", eveningHours, "Hours that --evening plays")
        ->check(CLI::Range(0.1, 1000.))
        ->capture_default_str();
    bool keepsFirstRifle = false;
    app.add_flag("--keep-rifle", keepsFirstRifle,
                 "In --evening, always hunt with the first rifle, without upgrades");
    CLI11_PARSE(app, count, arguments);
    if (!slide.empty()) {
        plan.hunter = HunterKind::Blind;
        plan.slide = {slide[0], slide[1]};
    }
    try {
        if (isRecording)
            for (int mission : missions) RecordPlays(mission, huntCount, seed);
        else if (isMeasuring && missions[0] == 0)
            throw std::runtime_error("--measure needs --mission ID");
        else if (isMeasuring)
            for (int mission : missions) MeasureHunts(mission, huntCount, seed);
        else if (!personName.empty())
            PlayEvening(*std::ranges::find(kPeople, personName, &Person::name), eveningHours, seed,
                        !keepsFirstRifle);
        else
            PlayHunts(huntCount, plan, missions, rifleLevel, seed, filmInterval, pastSkill,
                      isAlwaysFirstHunt);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
