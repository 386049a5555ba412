#include <cstdio>
#include <map>
#include <string>

#include "engine/base/Log.h"
#include "tools/src/bench/Figure.h"

namespace {

std::map<std::string, double>& Budgets() {
    static std::map<std::string, double> budgets;
    return budgets;
}

// Name, value, unit, budget.
class Lines : public benchmark::BenchmarkReporter {
  public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            std::string name = run.run_name.function_name;
            if (run.error_occurred) {
                std::printf("%-58s %s\n", name.c_str(), run.error_message.c_str());
                continue;
            }
            double value = run.GetAdjustedRealTime(), budget = Budgets()[name];
            std::printf("%-58s %8.3f ms   budget %g%s\n", name.c_str(), value, budget,
                        value > budget ? "   OVER" : "");
        }
        std::fflush(stdout);
    }
};

} // namespace

Figure::Figure(const char* name, double budget, void (*measure)(benchmark::State&)) {
    Budgets()[name] = budget;
    benchmark::RegisterBenchmark(name, measure)->Unit(benchmark::kMillisecond)->UseRealTime();
}

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
    Lines lines;
    benchmark::RunSpecifiedBenchmarks(&lines);
}
