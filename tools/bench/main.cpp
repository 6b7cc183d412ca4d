/*
 * Runs the benchmarks that the command line selects, and ends with 1 on an argument it does not
 * know.
 */
#include <benchmark/benchmark.h>

#include "base/log/EngineLog.h"

int main(int count, char** words) {
    base::EngineLog::SetFilter(base::LogLevel::Warning);   // each fight tells of itself
    benchmark::Initialize(&count, words);
    if (benchmark::ReportUnrecognizedArguments(count, words)) return 1;
    benchmark::RunSpecifiedBenchmarks();
}
