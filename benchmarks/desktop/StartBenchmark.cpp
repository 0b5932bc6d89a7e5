#include "desktop/Program.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

namespace {

const std::string folder = BOOK_BENCHMARK_OUTPUT, messages = folder + "/log.txt";

pid_t startBook(std::vector<std::string> more)
{
    more.insert(more.end(), {"--package", BOOK_SAMPLE_PACKAGE, "--writable", folder});
    return desktop::startProgram(more, messages);
}

} // namespace

/// From the program's start to the book's first frame, with Java and without a window. The bar is 250 ms.
static void firstFrame(benchmark::State& state)
{
    const std::string picture = folder + "/frame-1.png";
    for (auto _ : state) {
        std::remove(picture.c_str());
        const auto start = std::chrono::steady_clock::now();
        const pid_t program = startBook({"--pictures", "1,1000000", "--to", folder});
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

/// From the library's loading to the moment at which the first scene can be shown, as the book itself tells it. A
/// phone's Java is there before the library, so here there is none. The bar is 150 ms.
static void readiness(benchmark::State& state)
{
    const std::string sentence = "Ready for the first scene ";
    for (auto _ : state) {
        desktop::end(startBook({"--no-java", "--verbose", "--frames", "1"}));
        const std::string said = desktop::contentOf(messages);
        const size_t at = said.find(sentence);
        if (at == said.npos)
            return state.SkipWithError("the book did not start");
        state.SetIterationTime(std::stod(said.substr(at + sentence.size())) / 1000);
    }
}
BENCHMARK(readiness)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
