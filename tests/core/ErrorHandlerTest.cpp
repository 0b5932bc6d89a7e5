/*
 * Lets a child process crash on purpose and then reads, in the parent, the trace file that the
 * error handler left in the writable folder. Each death statement registers the handler first and
 * then brings on the signal, by stumble or by raise. The parent checks the exit code, which must
 * be the signal's number, and the lines that trace collects.
 */
#include "core/ErrorHandler.h"
#include "ServicesFixture.h"
#include "platform/java/Java.h"
#include "support/CommandOutput.h"

#include <csignal>
#include <regex>

// The pointer itself is volatile, so the compiler must load it and can't conclude that the write
// goes to null and drop it.
static int* volatile nowhere = nullptr;

#ifdef __clang__
// Keeps every level of stumble as a frame of its own; inlined or merged calls would be missing
// from the trace.
#define KEEP_AS_WRITTEN noinline, optnone
#else
#define KEEP_AS_WRITTEN noipa
#endif

/// Shown to the loader, so that the trace can name it.
__attribute__((KEEP_AS_WRITTEN, no_sanitize("address", "undefined"))) void stumble(int depth)
{
    if (depth > 0)
        stumble(depth - 1);
    else
        *nowhere = 1;
    asm volatile(""); // Keeps the call from becoming a loop.
}

namespace zu {
namespace {

struct Crash : ServicesFixture {
    Crash()
    {
        // The child runs the test program afresh up to the death statement instead of going on
        // from a fork, so the fixture is built there too.
        GTEST_FLAG_SET(death_test_style, "threadsafe");
        pelio2d::setLogSink({});
    }

    /// Its lines; the file's name is a date.
    std::vector<std::string> trace() const
    {
        std::vector<std::string> lines;
        // Whatever lies in the folder must be a trace, or the name check fails. A test that puts
        // something else there removes it first.
        for (const auto& entry : std::filesystem::directory_iterator(writable)) {
            EXPECT_THAT(entry.path().filename(), testing::ContainsRegex("^20[0-9]+(-[0-9]+){5}$"));
            std::ifstream file(entry.path());
            for (std::string line; std::getline(file, line);)
                lines.push_back(line);
        }
        return lines;
    }
};

// stumble(20) makes 21 frames, more than a trace holds. The 17 lines are the heading, frames 0 to
// 14, and the library they come from.
TEST_F(Crash, LeavesAReadableTrace)
{
    EXPECT_EXIT((registerErrorHandler(), stumble(20)), testing::ExitedWithCode(SIGSEGV), "signum: 11");
    const auto lines = trace();
    ASSERT_EQ(lines.size(), 17u);
    EXPECT_EQ(lines[0], "stack trace:");
    EXPECT_THAT(lines[1], testing::ContainsRegex("^#0: 0x[0-9a-f]+  stumble\\(int\\)$"));
    EXPECT_THAT(lines[15], testing::ContainsRegex("^#14: 0x[0-9a-f]+  stumble\\(int\\)$"));

    std::smatch library;
    const std::regex form("(.*): loaded at (0x[0-9a-f]+), build id ([0-9a-f]+)");
    ASSERT_TRUE(std::regex_match(lines[16], library, form)) << lines[16];
    const std::string file = "'" + library.str(1) + "'";
    EXPECT_THAT(support::outputOf("readelf --notes " + file), testing::HasSubstr("Build ID: " + library.str(3) + "\n"));
    // Skips "#0: " and stops at the two spaces before the name. The shell then subtracts the load
    // address, which gives the place within the file that addr2line expects.
    const std::string address = lines[1].substr(4, lines[1].rfind("  ") - 4) + " - " + library.str(2);
    EXPECT_THAT(support::outputOf("addr2line -Cfpe " + file + " $(printf %x $((" + address + ")))"),
                testing::ContainsRegex("^stumble\\(int\\) at .*ErrorHandlerTest.cpp:[0-9]"));
}

TEST_F(Crash, WithinAStoreCallDoesNotHang)
{
    const auto crash = [&] {
        registerErrorHandler();
        // The failed write is logged while the store is locked.
        std::filesystem::create_directories(writable + "defaults.plist");
        // Crashes inside the store's own call, so the handler must write its trace without waiting
        // for that lock.
        pelio2d::setLogSink([](auto, auto&, auto&) { stumble(0); });
        PersistentData["key"] = 1;
    };
    EXPECT_EXIT(crash(), testing::ExitedWithCode(SIGSEGV), "");
    // A folder stands under this name to make the write fail; trace would reject it.
    std::filesystem::remove(writable + "defaults.plist");
    EXPECT_THAT(trace(), testing::Contains(testing::HasSubstr("DataStorage::set")));
}

TEST_F(Crash, OfTheStackItselfIsTraced)
{
    // Deep enough to use up the stack, after which a handler can run only on a stack of its own.
    EXPECT_EXIT((registerErrorHandler(), stumble(1 << 30)), testing::ExitedWithCode(SIGSEGV), "");
    EXPECT_EQ(trace().size(), 17u);
}

// A request to end leaves a trace as a crash does, and the exit code is still that of the signal.
TEST_F(Crash, EndingSignalsCountToo)
{
    EXPECT_EXIT((registerErrorHandler(), raise(SIGTERM)), testing::ExitedWithCode(SIGTERM), "");
    EXPECT_THAT(trace(), testing::Contains("stack trace:"));
}

// The sanitizer's handler is older than the machine's, which hands our crash to it.
#if defined(BOOK_DEVICE_JAR) && !defined(__SANITIZE_ADDRESS__)
TEST_F(Crash, LivesBesideJava)
{
    const auto crash = [] {
        if (!pelio2d::Java::start(BOOK_DEVICE_JAR, {{"java.awt.headless", "true"}}))
            std::_Exit(SIGSEGV);
        // Comes after Java has started and set up its own signal handling. A null reference in
        // Java must still end as an exception there, and the crash that follows must still be
        // traced.
        registerErrorHandler();
        const auto compare = pelio2d::Java::findMethod("java/lang/String", "compareTo", "(Ljava/lang/String;)I");
        compare->env->CallIntMethod(pelio2d::Java::toJava("a"), compare->methodId, nullptr);
        if (pelio2d::Java::clearException("a null reference"))
            stumble(0);
    };
    EXPECT_EXIT(crash(), testing::ExitedWithCode(SIGSEGV), "NullPointerException");
    EXPECT_THAT(trace(), testing::Contains(testing::HasSubstr("stumble(int)")));
}
#endif

} // namespace
} // namespace zu
