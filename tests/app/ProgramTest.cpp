#include "desktop/Program.h"
#include "SmallBookFixture.h"
#include "audio/Sounds.h"
#include "support/Waiting.h"

#include <chrono>
#include <csignal>
#include <regex>
#include <thread>

using namespace desktop;
using testing::HasSubstr;

namespace {

/// The signal arrives anywhere, also deep in a library without symbols, so no function's name can be expected.
const auto isATrace = testing::AllOf(HasSubstr("stack trace:\n#0: 0x"), HasSubstr("\n#1: 0x"));

/// The whole program with the book's library.
struct Program : SmallBookFixture {
    pid_t start(std::vector<std::string> more = {"--no-java"}) const
    {
        more.insert(more.end(), {"--package", folder + "/package", "--writable", writable});
        return startProgram(more, errors);
    }

    /// Once its first picture is there.
    int endBySignal(int signal, std::vector<std::string> more) const
    {
        const std::string pictures = folder + "/pictures";
        more.insert(more.end(), {"--pictures", "1,1000000", "--to", pictures});
        const pid_t child = start(more);
        EXPECT_TRUE(support::waitUntil([&] { return std::filesystem::exists(pictures + "/frame-1.png"); }));
        kill(child, signal);
        return end(child);
    }

    /// The crash trace, whose name is a date; empty without one.
    std::string trace() const
    {
        const std::regex date("20[0-9]+(-[0-9]+){5}");
        for (const auto& entry : std::filesystem::directory_iterator(writable))
            if (std::regex_match(entry.path().filename().string(), date))
                return contentOf(entry.path());
        return {};
    }

    const std::string errors = folder + "/errors";
};

TEST_F(Program, endsWithAReasonWhenThePackageHoldsNoBook)
{
    put("package/KavoInfo.plist", properties({"GameName", "GameId"}));
    // The interpreter and the threads that have started by then must be stopped, or some of these ends are crashes.
    for (int run = 0; run < 5; ++run) {
        EXPECT_EQ(end(start({"--no-java", "--verbose"})), 1);
        EXPECT_THAT(contentOf(errors), testing::ContainsRegex("KavoInfo.plist has no LevelsCount(.|\n)*"
                                                              "Shutting down Python interpreter"));
    }
}

TEST_F(Program, endsWithAReasonWhenTheFirstDocumentIsEmptyOrMissing)
{
    put("package/rml/main_scene.rml", "\n");
    EXPECT_EQ(end(start()), 1);
    EXPECT_THAT(contentOf(errors), HasSubstr("error: The book cannot be shown: rml/main_scene.rml is empty"));

    put("package/rml/main_scene.rml", "<rml><head><script>document.AddEventListener('update', lambda: "
                                      "node.getScene().onOpenBook())</script></head><body/></rml>");
    EXPECT_EQ(end(start()), 1);
    EXPECT_THAT(contentOf(errors), HasSubstr("Can't open file rml/page1.rml"));
}

TEST_F(Program, leavesATraceOfACrash)
{
    EXPECT_EQ(endBySignal(SIGSEGV, {"--no-java"}), SIGSEGV);
    EXPECT_THAT(trace(), isATrace);
}

// The sanitizer's handler is older than the machine's, which hands our crash to it.
#if defined(BOOK_DEVICE_JAR) && !defined(__SANITIZE_ADDRESS__)
TEST_F(Program, leavesATraceOfACrashBesideJava)
{
    EXPECT_EQ(endBySignal(SIGSEGV, {}), SIGSEGV);
    EXPECT_THAT(trace(), isATrace);
}
#endif

TEST_F(Program, endsCleanlyWhenAskedTo)
{
    EXPECT_EQ(endBySignal(SIGTERM, {"--no-java"}), 0);
    EXPECT_EQ(trace(), "");
}

TEST_F(Program, endsItsScriptsLastOfAllAlsoInTheMiddleOfASound)
{
    sounds::write(folder + "/package/owl.wav", sounds::noise(5));
    put("package/rml/main_scene.rml", R"(<rml><head><script>
import __main__, kavo, pelio2d

class Last(object):
    def __del__(self, log=kavo.log, create=pelio2d.Layer.create):
        log('A late node: %s', create().getPosition())

def start():
    box = document.GetElementById('box')
    kavo.audio.playEffect('owl.wav', lambda: box)

document.AddEventListener('load', start)
__main__.last = Last()
</script></head><body><div id="box"/></body></rml>)");
    EXPECT_EQ(end(start({"--no-java", "--verbose", "--frames", "30"})), 0);
    EXPECT_THAT(contentOf(errors), testing::ContainsRegex("Shutting down Python interpreter\n.*A late node: "));
    EXPECT_EQ(trace(), "");
}

} // namespace
