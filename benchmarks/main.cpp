#include "benchmarks/Figure.h"
#include "tests/support/Driver.h"

#include <cstdio>
#include <map>
#include <string>

namespace {

std::map<std::string, double> &limits() {
    static std::map<std::string, double> all;
    return all;
}

// Newer versions of the library have another word for it.
bool hasFailed(const auto &run) {
    if constexpr (requires { run.skipped; })
        return bool(run.skipped);
    else
        return run.error_occurred;
}

// One line for each figure: name, value, limit.
class FigureReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context &) override { return true; }

    void ReportRuns(const std::vector<Run> &runs) override {
        for (const Run &run : runs) {
            const std::string name = run.run_name.function_name;
            const auto counter = run.counters.find("figure");
            const double value = counter != run.counters.end() ? counter->second.value : run.GetAdjustedRealTime();
            const auto limit = limits().find(name);
            if (limit == limits().end()) {
                std::printf("%-40s %12.4f\n", name.c_str(), value);
                continue;
            }
            const bool over = hasFailed(run) || value > limit->second;
            std::printf("%-40s %12.4f %12.4f%s%s%s\n", name.c_str(), value, limit->second, over ? "  OVER" : "",
                        run.report_label.empty() ? "" : "  ", run.report_label.c_str());
            missed += over;
        }
    }

    int missed = 0;
};

} // namespace

figures::Limit::Limit(const char *name, double most) {
    limits()[name] = most;
}

int main(int count, char **arguments) {
    setenv("ALSOFT_DRIVERS", "null", 0); // sounds are mixed for nobody, also on a machine without a sound device
    Driver::framesPerDrawing = 1;
    figures::beChild();
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments))
        return 1;
    std::printf("%-40s %12s %12s\n", "figure", "value", "limit");
    FigureReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    return reporter.missed > 0;
}
