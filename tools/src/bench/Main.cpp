#include <algorithm>
#include <cstdio>
#include <map>
#include <string>

#include "engine/base/Log.h"
#include "tools/src/bench/Figure.h"

namespace {

// The fastest of several rounds counts. The others were slowed down by other programs.
constexpr const char* kFastestRoundName = "best";

std::map<std::string, double>& Budgets() {
    static std::map<std::string, double> budgets;
    return budgets;
}

// Versions of the library have different names for the fields of a skipped run.
bool IsSkipped(const auto& run) {
    if constexpr (requires { run.skipped; })
        return run.skipped != 0;
    else
        return run.error_occurred;
}
std::string WhySkipped(const auto& run) {
    if constexpr (requires { run.skip_message; })
        return run.skip_message;
    else
        return run.error_message;
}

// Prints a line for each figure: name, value, unit and budget.
class Lines : public benchmark::BenchmarkReporter {
  public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (!IsSkipped(run) && run.aggregate_name != kFastestRoundName) continue;
            std::string name = run.run_name.function_name;
            if (IsSkipped(run)) {
                std::printf("%-58s %s\n", name.c_str(), WhySkipped(run).c_str());
                continue;
            }
            double milliseconds = run.GetAdjustedRealTime(), budget = Budgets()[name];
            std::printf("%-58s %8.3f ms   budget %g%s\n", name.c_str(), milliseconds, budget,
                        milliseconds > budget ? "   OVER" : "");
        }
        std::fflush(stdout);
    }
};

} // namespace

Figure::Figure(const char* name, double budget, void (*measure)(benchmark::State&)) {
    Budgets()[name] = budget;
    benchmark::RegisterBenchmark(name, measure)
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime()
        ->MinTime(0.2)
        ->Repetitions(5)
        ->ReportAggregatesOnly()
        ->ComputeStatistics(kFastestRoundName, [](const std::vector<double>& roundTimes) {
            return *std::ranges::min_element(roundTimes);
        });
}

Figure::Figure(const std::string& name, double budget, std::function<double()> measureMilliseconds) {
    Budgets()[name] = budget;
    benchmark::RegisterBenchmark(name.c_str(),
                                 [measureMilliseconds](benchmark::State& state) {
                                     for (auto _ : state)
                                         state.SetIterationTime(measureMilliseconds() / 1000);
                                 })
        ->Unit(benchmark::kMillisecond)
        ->UseManualTime()
        ->Iterations(1)
        ->Repetitions(2) // the library computes no statistics for a single one
        ->ReportAggregatesOnly()
        ->ComputeStatistics(kFastestRoundName,
                            [](const std::vector<double>& roundTimes) { return roundTimes.front(); });
}

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
    engine::Log::SetWriting(false); // figures only
    Lines reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
}
