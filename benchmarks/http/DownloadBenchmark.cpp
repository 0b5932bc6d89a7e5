// 200 MB over loopback, by our client and by curl from the same server. The bar is half of curl's speed.
#include "network/http/HttpClient.h"
#include "platform/package/Files.h"
#include "platform/package/Package.h"
#include "support/LocalServer.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdio>

namespace {

// The server is told to send this many bytes, and both downloads are checked against it.
constexpr long downloadBytes = 200'000'000;
const std::string package = BOOK_BENCHMARK_OUTPUT "/package/";

double secondsOfClient(const std::string& url)
{
    // Starts before the client exists, so that setting up the connection counts as well.
    const auto start = std::chrono::steady_clock::now();
    const boost::posix_time::seconds timeout(5);
    httpclient::HttpClient client(httpclient::Method::GET, url, timeout, timeout, timeout, 65536);
    char block[4096];
    long total = 0;
    // A count of 0 means the end of the body and ends the loop.
    while (const long count = client.rdbuf()->sgetn(block, sizeof block))
        total += count;
    // A download that broke off early would otherwise pass for a fast one.
    if (total != downloadBytes)
        throw std::runtime_error("The download is incomplete");
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// By curl's own clock, which leaves out the start of its process.
double secondsOfCurl(const std::string& url)
{
    // LC_ALL=C makes curl write the time with a decimal point, as fscanf reads it below. A proxy
    // set in the environment is left out.
    const std::string command = "LC_ALL=C curl --silent --noproxy '*' --output /dev/null --cacert '" + package +
                                "cacert.pem' --cert '" + package +
                                "client.pem' --write-out '%{size_download} %{time_total}' " + url;
    // pclose also runs when the check below throws, and waits for curl to end.
    const std::unique_ptr<FILE, int (*)(FILE*)> output(popen(command.c_str(), "r"), pclose);
    long total = 0;
    double seconds = 0;
    if (std::fscanf(output.get(), "%ld %lf", &total, &seconds) != 2 || total != downloadBytes)
        throw std::runtime_error("curl failed");
    return seconds;
}

void download(benchmark::State& state)
{
    pelio2d::Package::setFolder(package);
    pelio2d::Files::setWritableFolder(BOOK_BENCHMARK_OUTPUT "/writable");
    support::LocalServer server(package);
    server.addRule("{\"fill\": " + std::to_string(downloadBytes) + "}");
    const std::string url = state.range(0) ? server.url("/") : server.plainUrl("/");

    double ours = 0, curl = 0;
    for (auto _ : state) {
        const double seconds = secondsOfClient(url);
        state.SetIterationTime(seconds);
        ours += seconds;
        // Taking turns lets a busy spell of the machine hit both.
        curl += secondsOfCurl(url);
    }
    state.SetBytesProcessed(state.iterations() * downloadBytes);
    // Both load the same bytes, so the speeds relate inversely to the times: 0.2 s for curl and
    // 0.4 s for ours give 0.5, which is the bar.
    state.counters["speed_relative_to_curl"] = curl / ours;
}
BENCHMARK(download)->ArgName("tls")->Arg(0)->Arg(1)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
