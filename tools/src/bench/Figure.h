// A figure that the game must reach. Each file here measures some:
//
//     FIGURE("bake a 3,000-triangle skinned mesh", 0.5) {
//         … prepare …
//         for (auto _ : state) renderer.Bake(mesh);
//     }
#pragma once

#include <benchmark/benchmark.h>

struct Figure {
    // `budget`: milliseconds at most.
    Figure(const char* name, double budget, void (*measure)(benchmark::State&));
};

#define FIGURE(NAME, BUDGET) FIGURE_AT_LINE(NAME, BUDGET, __LINE__)
#define FIGURE_AT_LINE(NAME, BUDGET, LINE) FIGURE_CALLED(NAME, BUDGET, Measure##LINE, figure##LINE)
#define FIGURE_CALLED(NAME, BUDGET, FUNCTION, VARIABLE)                                                               \
    static void FUNCTION(benchmark::State& state);                                                                    \
    static const Figure VARIABLE(NAME, BUDGET, &FUNCTION);                                                            \
    static void FUNCTION(benchmark::State& state)
