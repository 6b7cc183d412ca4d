#include <benchmark/benchmark.h>

#include "base/Tasks.h"

using namespace base;

namespace {

Task<> WaitForEver(FrameLoop& frames, CancellationToken ct) {
    for (;;) co_await frames.NextAsync(ct);
}

/// What one routine costs that waits for the next frame, again and again.
void WaitOneFrame(benchmark::State& state) {
    FrameLoop frames;
    CancellationSource end;
    const int routines = 1000;
    for (int i = 0; i < routines; ++i) Forget(WaitForEver(frames, end.Token()), "a bench");
    for (auto _ : state) frames.RunFrame(0.016f);
    state.SetItemsProcessed(state.iterations() * routines);
    end.Cancel();
}
BENCHMARK(WaitOneFrame);

Task<int> Add(int a, int b) { co_return a + b; }
Task<int> AddTwice(int a) { co_return co_await Add(a, 1) + co_await Add(a, 2); }

/// A call that returns a task and ends without ever waiting.
void CallRoutine(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(AddTwice(3).GetResult());
    state.SetItemsProcessed(state.iterations() * 3);
}
BENCHMARK(CallRoutine);

}   // namespace
