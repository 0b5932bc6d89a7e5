// 200 MB in 2,000 files, by the updater, and by curl piped into sha1sum plus writing the same files. The bar is twice
// that time, and 20 MB of extra memory.
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"
#include "services/updater/Updater.h"
#include "support/LocalServer.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>

namespace {

namespace fs = std::filesystem;

constexpr int fileCount = 2000, fileBytes = 100'000;
// The order matters: package and mirror are built from top, which must be initialised before them.
const std::string top = BOOK_BENCHMARK_OUTPUT "/files/", package = top + "package/", mirror = top + "writable/mirror";

template <class Work>
double secondsOf(Work work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void writeFiles(const std::string& folder)
{
    fs::create_directories(folder);
    // Each number from 1000 to 2999 has four digits, so number and filler make exactly 100,000
    // bytes, and no two files are alike.
    const std::string filler(fileBytes - 4, 'x');
    for (int number = 1000; number < 1000 + fileCount; number++)
        std::ofstream(folder + "/" + std::to_string(number)) << number << filler;
}

void update(const std::string& url)
{
    auto end = zu::Updater::State::None;
    // Each report overwrites the one before, so what remains is the last state, and only Done
    // counts as success.
    zu::Updater(url, "game/en/android", mirror, false).update([&](auto state, double) { end = state; }, true, false);
    if (end != zu::Updater::State::Done)
        throw std::runtime_error("The update failed");
}

void fetchWithTools(const std::string& url)
{
    // A pipeline's exit code is that of its last command, so a failure of curl itself goes unseen.
    // Instead grep fails when the digest is the excluded one, which stands for nothing fetched.
    // The names of the certificates and the request are relative to the folder that cd enters.
    const std::string command = "cd '" + top + "' && curl --silent --fail --noproxy '*' --cacert package/cacert.pem " +
                                "--cert package/client.pem --header Expect: --data-binary @request " + url +
                                "/file/multiget | sha1sum | grep -qv ^da39a3ee";
    if (std::system(command.c_str()) != 0)
        throw std::runtime_error("curl fetched nothing");
    // The pipeline only computes a digest of the stream, so the writing of the files is added
    // here.
    writeFiles(mirror);
}

double peakMegabytes()
{
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    // Linux gives this in kilobytes. It is the highest value so far and never falls, so a
    // difference shows only growth beyond the earlier peak: from 50 to 62 MB gives 12.
    return double(usage.ru_maxrss) / 1024;
}

void download(benchmark::State& state)
{
    writeFiles(top + "packs/game/1/all");
    fs::create_directories(top + "writable");
    pelio2d::setLogSink([](auto...) {});
    pelio2d::Package::setFolder(package);
    pelio2d::Files::setWritableFolder(top + "writable");
    support::LocalServer server(package);
    server.usePacks(top + "packs");
    const std::string url = server.url("/asset/application");

    // The first run makes the server compute its digests, and gives the request for curl.
    const double memoryBefore = peakMegabytes();
    update(url);
    state.counters["extra_MB"] = peakMegabytes() - memoryBefore;
    std::ofstream(top + "request") << server.requests("multiget").at(0).body;

    double ours = 0, tools = 0;
    for (auto _ : state) {
        // Both sides start without the mirror, and removing it stays outside the measured time.
        fs::remove_all(mirror);
        tools += secondsOf([&] { fetchWithTools(url); });
        fs::remove_all(mirror);
        const double seconds = secondsOf([&] { update(url); });
        // Only the updater's time counts as the iteration; that of the tools enters just the
        // ratio, where 3 s against 2 s gives 1.5.
        state.SetIterationTime(seconds);
        ours += seconds;
    }
    state.counters["time_relative_to_tools"] = ours / tools;
    // The mirror is complete after the last iteration, so this update has nothing to fetch.
    state.counters["nothing_new_ms"] = 1000 * secondsOf([&] { update(url); });
    fs::remove_all(top);
}
BENCHMARK(download)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
