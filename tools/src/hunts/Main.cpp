// tools/hunts: plays hunts one after another and prints statistics.
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <exception>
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
#include "tools/src/hunts/Measure.h"
#include "tools/src/hunts/Record.h"
#include "tools/src/hunts/Trips.h"

using namespace game;

namespace {

double HeapInUse() {
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

double Seconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void Tell(const char* name, double value, const char* unit) {
    std::printf("%-10s %10.1f %s\n", name, value, unit);
}

// Whether the last turn could still decide the match: the hunter who had it wasn't ahead before, but could
// win.
struct Openness {
    bool open = false;  // with the best last turn of either hunter in the whole run
    bool close = false; // with a turn that only a tenth of the hunter's own beat
};
Openness OpennessOf(const Trip& trip, const std::vector<Trip>& trips) {
    auto turnsOf = [](const Trip& of, bool player) -> const std::vector<int>& {
        return player ? of.turns : of.robotTurns;
    };
    const std::vector<int>&last = turnsOf(trip, trip.playerWasLast),
          &first = turnsOf(trip, !trip.playerWasLast);
    const int behind =
        std::accumulate(first.begin(), first.end(), 0) - std::accumulate(last.begin(), last.end() - 1, 0);
    int best = 0;
    std::vector<int> own;
    for (const Trip& other : trips)
        if (other.mission == trip.mission) {
            own.push_back(turnsOf(other, trip.playerWasLast).back());
            best = std::max({best, other.turns.back(), other.robotTurns.back()});
        }
    const auto good = own.end() - 1 - static_cast<std::ptrdiff_t>(own.size() / 10);
    std::ranges::nth_element(own, good);
    return {behind >= 0 && best > behind, behind >= 0 && *good > behind};
}

constexpr int kOfRecord = 60; // hunts; several on each of a ground's missions

// The player's past results, by which the game chooses rivals. `Restore` brings them back after a hunt.
class Record {
  public:
    void Restore() const {
        auto& rows = Table<HunterPlayerLevelScoreData>();
        rows.DeleteList(rows.tableList());
        for (const HunterPlayerLevelScoreData& each : rows_) rows.Insert(each);
        HunterPlayer::hunterPlayer->HunterWinningStreak = streak_;
    }

  private:
    static std::vector<HunterPlayerLevelScoreData> Rows() {
        std::vector<HunterPlayerLevelScoreData> rows;
        for (const auto& row : Table<HunterPlayerLevelScoreData>().tableList()) rows.push_back(*row);
        return rows;
    }
    std::vector<HunterPlayerLevelScoreData> rows_ = Rows();
    int streak_ = HunterPlayer::hunterPlayer->HunterWinningStreak;
};

// Plays `count` hunts, on the given missions in turn, and prints the figures. Mission 0 = a random one of the
// ground.
void HuntAll(int count, Plan plan, std::span<const int> missions, int level, uint64_t seed, float film,
             int usual, bool isFirst) {
    int errors = 0;
    const int listener = engine::Log::Listen([&](const engine::Log::Line& line) {
        if (line.level == engine::LogLevel::Error) ++errors;
    });
    std::vector<Trip> all;
    // Memory use varies with what a ground leaves loaded, so the least of this many hunts counts. The first
    // ones don't count, because they fill pools.
    const int few = std::max(1, count / 10);
    double played = 0, before = 1e300, after = 1e300;
    double beside = 0;
    int aimed = 0;
    int score = 0, robotScore = 0, shots = 0, kills = 0;
    {
        Trips trips(seed);
        if (film > 0) trips.Film(film);
        if (plan.rifle) trips.GrantRifle(plan.rifle, level);
        EventCenter::GetEvent(ConstKey::Event_Hunt_BuletFire)->Register([&shots](bool isFired) {
            shots += isFired && game::Hunt().IsPlayerRound;
        });
        std::optional<Record> record;
        if (usual >= 0) {
            Plan before = plan;
            before.skill = usual;
            for (int i = 0; i < kOfRecord; ++i) trips.Hunt(before);
        }
        if (usual >= 0 || isFirst) record.emplace();
        const double start = Seconds();
        for (int i = 0; i < count; ++i) {
            plan.mission = missions[static_cast<size_t>(i) % missions.size()];
            const Trip trip = trips.Hunt(plan);
            if (record) record->Restore();
            if (i >= few && i < 2 * few) before = std::min(before, HeapInUse());
            if (i >= count - few) after = std::min(after, HeapInUse());
            played += trip.seconds;
            score += trip.score;
            kills += trip.kills;
            robotScore += trip.robotScore;
            if (trip.robotTarget > 0) { // 0 = the player had no average score yet
                beside += std::abs(static_cast<float>(trip.robotScore) - trip.robotTarget);
                ++aimed;
            }
            all.push_back(trip);
        }
        Tell("speed", played / (Seconds() - start), "times real time");
        if (count >= 3 * few) Tell("growth", 100 * (after / before - 1), "% of memory");
    }
    engine::Log::Unlisten(listener);
    Tell("length", played / count, "s");
    auto share = [&](const char* name, auto&& of) {
        Tell(name, 100.0 * static_cast<double>(std::ranges::count_if(all, of)) / count, "%");
    };
    share("wins", [](const Trip& trip) { return trip.result > 0; });
    share("draws", [](const Trip& trip) { return trip.result == 0; });
    share("decided", [](const Trip& trip) { return !trip.robotWasToWin; });
    share("agreed", [](const Trip& trip) { return (trip.result < 0) == trip.robotWasToWin; });
    share("open", [&](const Trip& trip) { return OpennessOf(trip, all).open; });
    share("close", [&](const Trip& trip) { return OpennessOf(trip, all).close; });
    share("even", [](const Trip& trip) {
        return std::min(trip.score, trip.robotScore) >= 0.7 * std::max(trip.score, trip.robotScore);
    });
    Tell("kills", 1.0 * kills / count, "a hunt");
    Tell("shots", 1.0 * shots / std::max(kills, 1), "a kill");
    Tell("score", 1.0 * score / count, "points");
    Tell("robot", 1.0 * robotScore / count, "points");
    Tell("beside", beside / std::max(aimed, 1), "points");
    double turns = 0, seconds = 0, idle = 0, longest = 0;
    for (const Trip& trip : all) {
        turns += static_cast<double>(trip.robotTurns.size());
        seconds += trip.robotsPace.seconds;
        idle += trip.robotsPace.idle;
        longest = std::max(longest, trip.robotsPace.longest);
    }
    Tell("turn", seconds / turns, "s of the robot's");
    Tell("idle", idle / turns, "s of that");
    Tell("longest", longest, "s idle");
    Tell("errors", errors, "lines");
}

} // namespace

int main(int count, char** arguments) {
    CLI::App app("Hunts one after another, without pictures, a line a figure", "tools/hunts");
    app.footer("wins, draws  of the player\n"
               "decided      he was to win\n"
               "agreed       the robot won, or didn't, as was decided; a draw counts for the player\n"
               "open         before the last turn whoever had it wasn't ahead yet, and could still win with\n"
               "             the best turn that either side made there in this run\n"
               "close        the same with a turn as good as one in ten of his own\n"
               "even         the loser has at least 70 % of the winner's points\n"
               "idle         an empty view from the stand in the robot's turn; longest at a stretch\n"
               "beside       how far the robot's score lay from the one it was to stay above or below");
    app.set_help_flag("--help", "Show this and end");
    int hunts = 100;
    uint64_t seed = 1;
    Plan plan;
    app.add_option("--count", hunts, "How many")->check(CLI::Range(1, 1 << 30))->capture_default_str();
    app.add_option("--ground", plan.ground, "Where")->capture_default_str();
    app.add_option("--skill", plan.skill, "The player's: 0 shoots past most of the time, 100 like a master")
        ->check(CLI::Range(0, 100))
        ->capture_default_str();
    app.add_flag_callback(
        "--blind", [&plan] { plan.hunter = HunterKind::Blind; },
        "He presses, waits a second and lets go: aiming has to be worth more");
    std::vector<float> slide;
    app.add_option("--slide", slide,
                   "As --blind, but his finger always slides so far: X,Y, in pixels of a picture 1280 wide")
        ->delimiter(',')
        ->expected(2);
    int usual = -1;
    app.add_option("--usual", usual, "His record is of hunts at this skill, whatever he hunts like now")
        ->check(CLI::Range(0, 100));
    bool isFirst = false;
    app.add_flag("--first", isFirst, "Each hunt is his first one on its mission")->excludes("--usual");
    app.add_flag_callback(
        "--beginner", [&plan] { plan.hunter = HunterKind::Beginner; },
        "He follows late and doesn't aim ahead");
    app.add_option("--seed", seed, "The same one gives the same hunts")->capture_default_str();
    float film = 0;
    app.add_option("--film", film, "A picture every so many seconds in a scope, into build/hunts-pictures/");
    bool record = false;
    app.add_flag("--record", record, "Keep the turns for the robot; as many hunts on each mission");
    std::vector<int> missions{0};
    app.add_option("--mission", missions, "Only there; of several, on each in turn: ID,ID")->delimiter(',');
    app.add_option("--lifts-within", plan.liftsWithin,
                   "Seconds at most until he lifts the rifle: 0 for animals that move")
        ->check(CLI::Range(0., 1000.))
        ->capture_default_str();
    int level = 1;
    app.add_option("--rifle", plan.rifle, "With that one")->check(CLI::Range(1, 1 << 30));
    app.add_option("--level", level, "The rifle's")->check(CLI::Range(1, 1 << 30))->capture_default_str();
    bool measure = false;
    app.add_flag("--measure", measure,
                 "Lines for content/tables/measured.csv; as many hunts a line, on --mission");
    std::string who;
    double hours = 4;
    app.add_option("--evening", who, "A new player's: chests, tasks and rifles too, an event a line")
        ->check(CLI::IsMember({kPeople[0].name, kPeople[1].name, kPeople[2].name}));
    app.add_option("--hours", hours, "How long that lasts")
        ->check(CLI::Range(0.1, 1000.))
        ->capture_default_str();
    bool keepsRifle = false;
    app.add_flag("--keep-rifle", keepsRifle, "In an evening he never improves one nor takes another");
    CLI11_PARSE(app, count, arguments);
    if (!slide.empty()) {
        plan.hunter = HunterKind::Blind;
        plan.slide = {slide[0], slide[1]};
    }
    try {
        if (record)
            for (int mission : missions) RecordPlays(mission, hunts, seed);
        else if (measure)
            for (int mission : missions) MeasureHunts(mission, hunts, seed);
        else if (!who.empty())
            PlayEvening(*std::ranges::find(kPeople, who, &Person::name), hours, seed, !keepsRifle);
        else
            HuntAll(hunts, plan, missions, level, seed, film, usual, isFirst);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
