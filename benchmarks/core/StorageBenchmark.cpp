#include "core/DataStorage.h"

#include <benchmark/benchmark.h>

// Bar: a million reads a second from four threads at once, all together.

static void readSettings(benchmark::State& state)
{
    if (state.thread_index() == 0)
        for (int i = 0; i < 100; i++)
            zu::PersistentData["sharedNumberOfFinishedLevel" + std::to_string(i)] = i;
    int64_t sum = 0;
    for (auto _ : state)
        sum += int(zu::PersistentData["sharedNumberOfFinishedLevel42"]);
    benchmark::DoNotOptimize(sum);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(readSettings)->Threads(4)->UseRealTime();

BENCHMARK_MAIN();
