#include "desktop/Program.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

/// From the program's start to the book's first frame, without a window. The bar is 300 ms.
static void firstFrame(benchmark::State& state)
{
    const std::string folder = BOOK_BENCHMARK_OUTPUT, picture = folder + "/frame-1.png";
    for (auto _ : state) {
        std::remove(picture.c_str());
        const auto start = std::chrono::steady_clock::now();
        const pid_t program = desktop::startProgram(
            {"--package", BOOK_BENCHMARK_PACKAGE, "--writable", folder, "--pictures", "1", "--to", folder},
            folder + "/log.txt");
        while (access(picture.c_str(), F_OK) != 0) {
            if (waitpid(program, nullptr, WNOHANG) != 0)
                return state.SkipWithError("the program ended before its first frame");
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        kill(program, SIGTERM);
        desktop::end(program);
    }
}
BENCHMARK(firstFrame)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
