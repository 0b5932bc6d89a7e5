/*
 * Plays generated pages in forked child processes and reports the seeds that fail. main makes
 * batches of Play records, Runner forks a child for a record, and the child writes to a log and to
 * a shared Progress. When wait returns, the parent reads both, fills in failure and end, and main
 * prints them. With --reduce the same Runner plays the page with ranges of items left out, down to
 * single items. fixAddresses has to come first in main, because it may start the program anew.
 */
#include "random/Page.h"
#include "random/Player.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <random>
#include <string>
#include <sys/mman.h>
#include <sys/personality.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

using namespace random_pages;

namespace {

constexpr auto HELP = R"(random_pages plain|scripted FOLDER [option]...

Plays pages that change themselves at random while the engine works on them, each in a process of its own. A seed makes
the same page every time, and nothing in it depends on the clock or on addresses.

  plain          calls of the document engine, without the script layer
  scripted       the same as Python, in pages of a running scene
  FOLDER         takes a log for each page that fails, SEED.txt

  --seed N       the first page; the others follow
  --pages N      ends after so many
  --seconds N    or after this time
  --jobs N       pages at a time
  --reduce       leaves out of the first page whatever its failure doesn't need, and writes it to SEED.rml
)";

/// Of processor time: a busy machine is no fault of the page.
constexpr int HANG_SECONDS = 120;
/// For a page that waits for something instead.
constexpr int STANDSTILL_SECONDS = 1800;

// pages and seconds stay 0 when not given. goesOn in main then plays one page, and a nonzero
// seconds takes precedence over pages.
struct Options {
    bool scripted = false, reduces = false;
    std::string folder;
    uint64_t seed = std::random_device()();
    int pages = 0, seconds = 0, jobs = int(std::thread::hardware_concurrency());
};

// seed and leftOut go in. log, failure and end are filled in by the parent process, since a
// child's changes to its own copy are lost with it.
struct Play {
    uint64_t seed;
    std::set<int> leftOut = {};
    std::string log = {};
    /// Empty when all went well.
    std::string failure = {};
    Progress end = {};
};

/// The line that tells best what happened.
std::string findCause(const std::string& log)
{
    // The first line with one of the signs wins, whichever sign that is. Lines about an uncaught
    // exception are collected meanwhile, in case no such line follows.
    std::string line, cause;
    for (std::ifstream lines(log); std::getline(lines, line);) {
        for (const char* sign : {"SUMMARY: ", "An assertion failed: ", " are left"}) {
            if (line.find(sign) != line.npos)
                return line;
        }
        if (line.find("terminate called") != line.npos || line.find("what(): ") != line.npos)
            cause += line;
    }
    return cause;
}

class Runner {
public:
    explicit Runner(const Options& options) : options(options) {}

    /// Several at a time.
    void run(std::vector<Play>& plays)
    {
        std::map<pid_t, Running> running;
        size_t next = 0;
        while (next < plays.size() || !running.empty()) {
            if (next < plays.size() && int(running.size()) < options.jobs) {
                // start keeps a pointer into plays, so the vector must not grow while children
                // run.
                Running started = start(plays[next++]);
                running.emplace(started.process, started);
                continue;
            }
            int status = 0;
            // Blocks until some child ends. An id that isn't in the map, such as the -1 of an
            // interrupted wait, is passed over.
            const auto ended = running.find(wait(&status));
            if (ended == running.end())
                continue;
            judge(ended->second, status);
            // judge has to come first, since it copies the progress out of this mapping.
            munmap(ended->second.progress, sizeof(Progress));
            running.erase(ended);
        }
    }

private:
    struct Running {
        Play* play;
        Progress* progress;
        pid_t process;
    };

    Running start(Play& play)
    {
        // A reduction plays one seed many times at once, so pages with items left out get a number
        // as well: 7.txt for the whole page, 7-1.txt and 7-2.txt for reduced ones.
        static int count = 0;
        play.log = options.folder + "/" + std::to_string(play.seed) +
                   (play.leftOut.empty() ? "" : "-" + std::to_string(++count)) + ".txt";
        // Shared memory outlives a crash of the child, so the parent can still read how far it
        // came. Ordinary memory would be a private copy after the fork.
        void* const shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        auto* const progress = new (shared) Progress{-1, -1};
        // Text still buffered at the fork would be written twice, as std::exit flushes the child's
        // copy too.
        std::fflush(nullptr);
        const pid_t process = fork();
        if (process == 0)
            std::exit(playHere(play, *progress));
        return {&play, progress, process};
    }

    int playHere(const Play& play, Progress& progress) const
    {
        // The soft limit ends the process with SIGXCPU, and the alarm below, which counts real
        // time, ends it with SIGALRM. judge tells a hang by these two signals.
        const rlimit processor_time = {HANG_SECONDS, RLIM_INFINITY};
        setrlimit(RLIMIT_CPU, &processor_time);
        alarm(STANDSTILL_SECONDS);
        const int log = open(play.log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
        dup2(log, STDOUT_FILENO);
        dup2(log, STDERR_FILENO);
        const std::string files = options.folder + "/" + std::to_string(getpid());
        std::filesystem::create_directories(files);
        const auto player = options.scripted ? makeScriptedPlayer(files) : makePlainPlayer();
        const std::string left = player->play(makePage(play.seed, play.leftOut), progress);
        std::fprintf(stderr, "%s\n", left.c_str());
        std::filesystem::remove_all(files);
        return left.empty() ? 0 : 1;
    }

    static void judge(const Running& ended, int status)
    {
        Play& play = *ended.play;
        if (WIFEXITED(status) && WEXITSTATUS(status) == 0) {
            std::filesystem::remove(play.log);
            return;
        }
        const int signal = WIFSIGNALED(status) ? WTERMSIG(status) : 0;
        play.failure = signal == SIGXCPU || signal == SIGALRM ? "it hangs" : findCause(play.log);
        // This is the raw status of wait: on Linux an exit with 1 reads 256, and signal 11 without
        // a core dump reads 11.
        if (play.failure.empty())
            play.failure = "status " + std::to_string(status);
        play.end = *ended.progress;
    }

    const Options& options;
};

/// Numbers may become smaller with the page.
bool isAlike(std::string one, std::string other)
{
    // "12 are left" and "3 are left" both become " are left" and count as the same failure, and so
    // do two different status numbers.
    for (std::string* text : {&one, &other})
        text->erase(
            std::remove_if(text->begin(), text->end(), [](unsigned char letter) { return std::isdigit(letter); }),
            text->end());
    return one == other;
}

/// Leaves out ever smaller parts, as long as the page fails in the same way.
void reduce(const Options& options, const Play& failed)
{
    const int items = makePage(options.seed).items;
    std::set<int> leftOut;
    // Halves rounding up and ends after size 1: 100 items give 50, 25, 13, 7, 4, 2 and 1.
    for (int size = items / 2; size > 0; size = size > 1 ? (size + 1) / 2 : 0) {
        for (int begin = 0; begin < items;) {
            // The next parts that still have something to lose.
            std::vector<Play> plays;
            std::vector<int> ends;
            for (; begin < items && int(plays.size()) < options.jobs; begin += size) {
                Play play{options.seed, leftOut};
                for (int item = begin; item < std::min(begin + size, items); ++item)
                    play.leftOut.insert(item);
                // Nothing in this range is new, so the play would repeat a page already known to
                // fail.
                if (play.leftOut.size() == leftOut.size())
                    continue;
                plays.push_back(play);
                ends.push_back(begin + size);
            }
            Runner(options).run(plays);
            for (const Play& play : plays)
                std::filesystem::remove(play.log);
            const auto smaller = std::find_if(plays.begin(), plays.end(),
                                              [&](const Play& play) { return isAlike(play.failure, failed.failure); });
            if (smaller == plays.end())
                continue;
            leftOut = smaller->leftOut;
            // The later candidates were built without this cut. The search goes on right behind
            // the accepted range, so theirs are tried again on top of it.
            begin = ends[smaller - plays.begin()];
        }
        std::printf("%d of %d items are needed\n", items - int(leftOut.size()), items);
        std::fflush(stdout);
    }
    const std::string path = options.folder + "/" + std::to_string(options.seed) + ".rml";
    std::ofstream(path) << toMarkup(makePage(options.seed, leftOut));
    std::printf("The page is now %s\n", path.c_str());
}

/// Numbers and addresses are the same in every run then.
void fixAddresses(char** arguments)
{
    const int present = personality(0xffffffff);
    // The flag survives execv, so the second start finds it set and goes on. If a call fails, the
    // program continues with the addresses it has.
    if (present != -1 && !(present & ADDR_NO_RANDOMIZE) && personality(present | ADDR_NO_RANDOMIZE) != -1)
        execv("/proc/self/exe", arguments);
}

bool read(int count, char** arguments, Options& options)
{
    if (count < 3 || (std::string(arguments[1]) != "plain" && std::string(arguments[1]) != "scripted"))
        return false;
    options.scripted = std::string(arguments[1]) == "scripted";
    options.folder = std::filesystem::absolute(arguments[2]);
    const std::map<std::string, std::function<void(const char*)>> numbers = {
        {"--seed", [&](const char* text) { options.seed = std::strtoull(text, nullptr, 10); }},
        {"--pages", [&](const char* text) { options.pages = std::atoi(text); }},
        {"--seconds", [&](const char* text) { options.seconds = std::atoi(text); }},
        {"--jobs", [&](const char* text) { options.jobs = std::atoi(text); }},
    };
    for (int i = 3; i < count; ++i) {
        const auto number = numbers.find(arguments[i]);
        // A number option at the very end has no value, so it falls through to the last branch and
        // is refused.
        if (number != numbers.end() && i + 1 < count)
            number->second(arguments[++i]);
        else if (std::string(arguments[i]) == "--reduce")
            options.reduces = true;
        else
            return false;
    }
    return true;
}

} // namespace

int main(int count, char** arguments)
{
    fixAddresses(arguments);
    Options options;
    if (!read(count, arguments, options)) {
        std::fputs(HELP, stderr);
        return 2;
    }
    std::filesystem::create_directories(options.folder);
    std::printf("The first seed is %llu\n", (unsigned long long)(options.seed));

    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(options.seconds);
    // The time is checked between batches, so a batch begun before the end is played out.
    const auto goesOn = [&](int played) {
        return options.seconds ? std::chrono::steady_clock::now() < end : played < std::max(options.pages, 1);
    };
    int played = 0, failures = 0;
    while (goesOn(played)) {
        std::vector<Play> plays;
        // A batch holds up to four pages per job: 8 jobs and 40 pages make batches of 32 and 8.
        for (int i = 0; i < options.jobs * 4 && (options.seconds || played < std::max(options.pages, 1)); ++i)
            plays.push_back({options.seed + played++});
        Runner(options).run(plays);
        for (const Play& play : plays) {
            if (play.failure.empty())
                continue;
            ++failures;
            // The command names no --pages, so it plays just the failed seed.
            std::printf("\nSeed %llu failed at step %d, item %d: %s\nAgain: %s %s %s --seed %llu\n",
                        (unsigned long long)(play.seed), play.end.step, play.end.item, play.failure.c_str(),
                        arguments[0], arguments[1], arguments[2], (unsigned long long)(play.seed));
            if (options.reduces)
                reduce(options, play);
        }
        std::fflush(stdout);
        if (options.reduces)
            break;
    }
    std::printf("\nPages: %d, failed: %d\n", played, failures);
    return failures > 0;
}
