// A benchmark with a time budget. It is defined like this:
//
//     FIGURE("bake a 3,000-triangle skinned mesh", 0.5) {
//         … prepare …
//         for (auto _ : state) renderer.Bake(mesh);
//     }
#pragma once

#include <functional>
#include <string>

#include <benchmark/benchmark.h>

struct Figure {
    // `budget` is in milliseconds.
    Figure(const char* name, double budget, void (*measure)(benchmark::State&));
    // For a time that can't be measured in a loop, such as that of a frame in a whole hunt.
    // `measureMilliseconds` returns it.
    Figure(const std::string& name, double budget, std::function<double()> measureMilliseconds);
};

#define FIGURE_JOIN(A, B) A##B
#define FIGURE_NAMED(NAME, BUDGET, LINE)                                                                     \
    static void FIGURE_JOIN(Measure, LINE)(benchmark::State & state);                                        \
    static const Figure FIGURE_JOIN(figure, LINE)(NAME, BUDGET, &FIGURE_JOIN(Measure, LINE));                \
    static void FIGURE_JOIN(Measure, LINE)(benchmark::State & state)
#define FIGURE(NAME, BUDGET) FIGURE_NAMED(NAME, BUDGET, __COUNTER__)
