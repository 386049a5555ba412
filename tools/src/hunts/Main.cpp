// Hunts one after another, and tells in figures how it went.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <exception>

#include <malloc.h>

#include <CLI/CLI.hpp>

#include "engine/base/Log.h"
#include "tools/src/hunts/Evening.h"
#include "tools/src/hunts/Measure.h"
#include "tools/src/hunts/Record.h"
#include "tools/src/hunts/Trips.h"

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

void HuntAll(int count, const Plan& plan, int level, uint64_t seed, float film) {
    int errors = 0;
    const int listener = engine::Log::Listen([&](const engine::Log::Line& line) {
        if (line.level == engine::LogLevel::Error) ++errors;
    });
    int wins = 0, decided = 0, agreed = 0;
    // What a ground leaves loaded comes and goes: of several hunts the least counts. The first ones fill
    // pools.
    const int few = std::max(1, count / 10);
    double played = 0, before = 1e300, after = 1e300;
    int score = 0, robotScore = 0;
    {
        Trips trips(seed);
        if (film > 0) trips.Film(film);
        if (plan.rifle) trips.GrantRifle(plan.rifle, level);
        const double start = Seconds();
        for (int i = 0; i < count; ++i) {
            const Trip trip = trips.Hunt(plan);
            if (i >= few && i < 2 * few) before = std::min(before, HeapInUse());
            if (i >= count - few) after = std::min(after, HeapInUse());
            played += trip.seconds;
            score += trip.score;
            robotScore += trip.robotScore;
            wins += trip.result > 0;
            decided += !trip.robotWasToWin;
            agreed += (trip.result > 0) == !trip.robotWasToWin;
        }
        Tell("speed", played / (Seconds() - start), "times real time");
        if (count >= 3 * few) Tell("growth", 100 * (after / before - 1), "% of memory");
    }
    engine::Log::Unlisten(listener);
    Tell("length", played / count, "s");
    Tell("wins", 100.0 * wins / count, "%");
    Tell("decided", 100.0 * decided / count, "%");
    Tell("agreed", 100.0 * agreed / count, "%");
    Tell("score", 1.0 * score / count, "points");
    Tell("robot", 1.0 * robotScore / count, "points");
    Tell("errors", errors, "lines");
}

} // namespace

int main(int count, char** arguments) {
    CLI::App app("Hunts one after another, without pictures, a line a figure", "tools/hunts");
    app.set_help_flag("--help", "Show this and end");
    int hunts = 100;
    uint64_t seed = 1;
    Plan plan;
    app.add_option("--count", hunts, "How many")->check(CLI::PositiveNumber)->capture_default_str();
    app.add_option("--ground", plan.ground, "Where")->capture_default_str();
    app.add_option("--skill", plan.skill, "The player's: 0 shoots past most of the time, 100 like a master")
        ->check(CLI::Range(0, 100))
        ->capture_default_str();
    app.add_option("--seed", seed, "The same one gives the same hunts")->capture_default_str();
    float film = 0;
    app.add_option("--film", film, "A picture every so many seconds, into build/hunts-pictures/");
    bool record = false;
    app.add_flag("--record", record, "Keep the turns for the robot; as many hunts on each mission");
    app.add_option("--mission", plan.mission, "Only there");
    int level = 1;
    app.add_option("--rifle", plan.rifle, "With that one")->check(CLI::PositiveNumber);
    app.add_option("--level", level, "The rifle's")->check(CLI::PositiveNumber)->capture_default_str();
    bool measure = false;
    app.add_flag("--measure", measure, "Lines for content/tables/measured.csv; as many hunts a line, on --mission");
    std::string who;
    double hours = 4;
    app.add_option("--evening", who, "A new player's: chests, tasks and rifles too, an event a line")
        ->check(CLI::IsMember({kPeople[0].name, kPeople[1].name, kPeople[2].name}));
    app.add_option("--hours", hours, "How long that lasts")->check(CLI::PositiveNumber)->capture_default_str();
    CLI11_PARSE(app, count, arguments);
    try {
        if (record)
            RecordPlays(plan.mission, hunts, seed);
        else if (measure)
            MeasureHunts(plan.mission, hunts, seed);
        else if (!who.empty())
            PlayEvening(*std::ranges::find(kPeople, who, &Person::name), hours, seed);
        else
            HuntAll(hunts, plan, level, seed, film);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
