/*
 * Runs WebView with a real browser process and checks what it shows, which touches and addresses
 * it passes on, and how it ends when the browser fails. A test writes a page into the package,
 * loads it and runs frames until a condition holds, because the browser works on its own and
 * answers later. Scripts answer through `call`, which sends a hidden frame to a `test:` address
 * whose text ends up in `calls`. The process id is read from the log, and `processesOf` then tells
 * whether the browser's group is gone. The browser settings are shared between tests, so a changed
 * one must be reset.
 */
#include "platform/browser/WebView.h"

#include "desktop/HeadlessHost.h"
#include "platform/browser/BrowserProcess.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/Scene.h"
#include "support/CapturedLog.h"
#include "support/Fonts.h"
#include "support/TempPackage.h"
#include "support/Waiting.h"

#include <arpa/inet.h>
#include <csignal>
#include <filesystem>
#include <gmock/gmock.h>
#include <unistd.h>

namespace pelio2d {
namespace {

using browser::BrowserProcess;
using std::string;
using testing::ElementsAre;
using testing::HasSubstr;
using namespace std::chrono_literals;

/// The processes of a group that still run. Dead ones that nobody has reaped do not count.
int processesOf(pid_t group)
{
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator("/proc")) {
        char state = 0;
        int itsGroup = 0;
        // Entries without a readable stat, and processes that vanish during the walk, add nothing
        // to the count.
        if (FILE* file = std::fopen((entry.path() / "stat").c_str(), "r")) {
            // Skipped fields do not count in fscanf's result, so 2 means that both state and group
            // were read. "4711 (worker) S 4000 4700" yields 'S' and 4700 and counts for group
            // 4700.
            count += std::fscanf(file, "%*d (%*[^)]) %c %*d %d", &state, &itsGroup) == 2 && itsGroup == group &&
                     state != 'Z';
            std::fclose(file);
        }
    }
    return count;
}

/// A view of 400 x 200 around (500, 300), without a screen until `openScreen`.
class WebViewTest : public testing::Test {
protected:
    void TearDown() override
    {
        // The test's own reference goes first, then the remaining views, and the settings last.
        // Without the reset, a program, host list or patience set here would carry over into the
        // next test.
        view = nullptr;
        WebView::closeAll();
        BrowserProcess::settings() = {};
    }

    /// Two design units to a pixel.
    void openScreen()
    {
        host.emplace(desktop::HostOptions{683, 384, 80, "en", files.package, files.writable, ""});
        director.setView(View::create("test"));
    }

    /// The page's scripts call back with `call(text)`.
    void load(const string& html)
    {
        // A raw # begins a fragment in a URL, so this page loads only if the view turns the file
        // name into an address correctly.
        files.put("a page#1.html", "<!DOCTYPE html><body style='margin:0'><script>function call(text) {"
                                   "const frame = document.createElement('iframe'); frame.hidden = true;"
                                   "frame.src = 'test:' + text; document.body.append(frame); }</script>" +
                                       html);
        view = WebView::create();
        view->setContentSize({400, 200});
        view->setPosition(500, 300);
        view->setScriptScheme("test");
        // Cuts off the five characters of "test:", so "test:ready" is kept as "ready".
        view->onScriptCall([this](WebView&, const string& address) { calls.push_back(address.substr(5)); });
        Scene* scene = Scene::create();
        scene->addChild(view);
        // Added after the view and green all over, the layer shows whether the page really lies
        // above the scene and where the view ends.
        scene->addChild(ColourLayer::create({0, 255, 0, 255}));
        director.runWithScene(scene);
        view->loadFile("a page#1.html");
        director.runFrame();
    }

    template <class Condition>
    [[nodiscard]] bool runUntil(Condition condition)
    {
        // The frame lets the view take in what the browser has sent, and the pause gives the other
        // process real time to work.
        return support::repeatUntil(condition, [this] {
            director.runFrame();
            std::this_thread::sleep_for(10ms);
        });
    }
    [[nodiscard]] bool awaitCall(const string& text)
    {
        // Earlier calls count too, so a test that waits for the same text again has to clear
        // `calls` first.
        return runUntil([&] { return std::count(calls.begin(), calls.end(), text) > 0; });
    }

    // Design units count up from the bottom, window pixels down from the top, and 768 is the
    // design height. The view's middle (500, 300) becomes (250, 234).
    void touch(TouchPhase phase, float x, float y) { director.events().touches(phase, {{0, x / 2, (768 - y) / 2}}); }
    void tap(float x, float y)
    {
        touch(TouchPhase::Began, x, y);
        touch(TouchPhase::Ended, x, y);
    }

    pid_t latestBrowser() const
    {
        // The last start in the log wins, so the id belongs to the newest browser. A start must
        // have been logged since the log was last cleared.
        const string text = log.text(), words = "runs as process ";
        return std::stoi(text.substr(text.rfind(words) + words.size()));
    }

    support::CapturedLog log;
    support::TempPackage files{BOOK_TEST_OUTPUT};
    Director& director = Director::shared();
    std::optional<desktop::HeadlessHost> host;
    Ref<WebView> view;
    std::vector<string> calls;
};

TEST_F(WebViewTest, showsThePageAboveTheSceneAndHandsItTouches)
{
    constexpr ByteColour red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};
    openScreen();
    load("<div style='height:100px; background:red' onclick='call(event.clientX + `,` + event.clientY)'></div>"
         "<div style='height:2000px; background:blue'></div>");
    // The view spans x 300 to 700 and y 200 to 400. This point lies 10 below its top, in the red
    // strip of 100; (690, 210) is in the blue below it, and x 710 is past the right edge.
    ASSERT_TRUE(runUntil([&] { return host->colourAt(310, 390) == red; }));
    EXPECT_EQ(host->colourAt(690, 210), blue);
    EXPECT_EQ(host->colourAt(710, 210), green);
    // The graphics context takes its textures with it, and a single frame has to bring the page
    // back.
    host->loseContext();
    host->frames(1);
    EXPECT_EQ(host->colourAt(310, 390), red);

    // The hidden view must not pass on the first tap, which would arrive as "20,20". The second
    // lies 300 from the left edge and 40 below the top, hence "300,40".
    view->getParent()->setVisible(false);
    tap(320, 380);
    view->getParent()->setVisible(true);
    tap(600, 360);
    ASSERT_TRUE(runUntil([&] { return !calls.empty(); }));
    EXPECT_THAT(calls, ElementsAre("300,40"));

    // A busy browser merges moves and loses a part of the distance, so the finger drags until the page has scrolled.
    int step = 0;
    EXPECT_TRUE(runUntil([&] {
        // Eight steps make one drag: down at y 210, six moves, up at y 490. The upward drag
        // scrolls the page until blue reaches the top, and the next round starts a new drag.
        const int place = step++ % 8;
        touch(place == 0   ? TouchPhase::Began
              : place == 7 ? TouchPhase::Ended
                           : TouchPhase::Moved,
              500, 210 + 40.f * place);
        return host->colourAt(310, 390) == blue;
    }));
    EXPECT_TRUE(runUntil([&] {
        // The wheel takes window pixels, and (250, 234) is the middle of the view.
        director.events().wheel(250, 234, -3);
        return host->colourAt(310, 390) == red;
    })) << "the mouse wheel does not scroll back";
    EXPECT_THAT(log.failures(), testing::IsEmpty());
}

TEST_F(WebViewTest, reachesOnlyTheHostsOfTheSettings)
{
    // Port 0 in the address lets the system choose a free port, which getsockname reports for the
    // page's script. The socket does not block, so asking for a connection returns at once.
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof address;
    auto* general = reinterpret_cast<sockaddr*>(&address);
    ASSERT_EQ(bind(listener, general, size) | listen(listener, 8) | getsockname(listener, general, &size), 0);
    // Without a waiting connection accept returns -1, closing that fails, and the result is false.
    const auto wasReached = [&] { return close(accept(listener, nullptr, nullptr)) == 0; };
    const string page = "<script>const site = '://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) +
                        "/'; fetch('http' + site).catch(() => call('fetch'));"
                        "new WebSocket('ws' + site).onerror = () => call('socket');"
                        "Object.assign(new Image, {src: 'http' + site, onerror: () => call('picture')});</script>";

    load(page);
    // Each of the three attempts reports its own failure, so all of them are over before the
    // listener is asked.
    ASSERT_TRUE(runUntil([&] { return calls.size() == 3; }));
    EXPECT_FALSE(wasReached());

    // The same page with its host allowed proves that the listener can be reached, so the refusal
    // above came from the settings.
    BrowserProcess::settings().hosts = {"127.0.0.1"};
    load(page);
    EXPECT_TRUE(runUntil(wasReached));
    close(listener);
}

TEST_F(WebViewTest, survivesHostileNavigations)
{
    // The oversized call must be dropped and logged as one failure, while the short one after it
    // still arrives.
    load("<script>call('x'.repeat(200000)); call('started');</script>");
    std::vector<string> asked;
    view->onShouldLoad([&](WebView&, const string& address) {
        asked.push_back(address);
        return address.rfind("file://", 0) == 0;
    });
    ASSERT_TRUE(awaitCall("started"));
    EXPECT_EQ(calls.size(), 1u);
    EXPECT_THAT(log.failures(), ElementsAre(HasSubstr("too long")));

    view->evaluate("location.href = 'data:text/html,foreign'");
    ASSERT_TRUE(runUntil([&] { return asked.back() == "data:text/html,foreign"; }));
    // The foreign page has no `call` function, so this answer shows that the first page is still
    // in place.
    view->evaluate("call('still-here')");
    ASSERT_TRUE(awaitCall("still-here"));

    // The first call of an endless stream destroys the view.
    int heard = 0;
    // Scene and test both give up the view inside its own callback, while the page goes on sending
    // 50 calls per tick. None of these may arrive any more, and the browser has to end.
    view->onScriptCall([&](WebView& caller, const string&) {
        ++heard;
        caller.removeFromParent();
        view = nullptr;
    });
    view->evaluate("setInterval(() => { for (let i = 0; i < 50; ++i) call(i); })");
    EXPECT_TRUE(runUntil([&] { return processesOf(latestBrowser()) == 0; }));
    EXPECT_EQ(heard, 1);
}

TEST_F(WebViewTest, aFailedBrowserIsLoggedAndItsViewCanBeClosed)
{
    const string incomplete =
        support::writeFile(files.writable + "incomplete", "#!/bin/sh\necho 'libwpe.so is missing' >&2\nexit 127\n");
    std::filesystem::permissions(incomplete, std::filesystem::perms::owner_all);
    // Cases without a sabotage name a program that fails by itself. The others wait until the page
    // has reported "ready" and break the browser then.
    const struct {
        string program, reason;
        std::function<void()> sabotage;
    } cases[] = {
        {"/no/such/browser", "cannot be started", {}},
        {"/bin/false", "connection to it is lost", {}},
        {incomplete, "libwpe.so is missing", {}},
        {"", "connection to it is lost", [&] { kill(latestBrowser(), SIGKILL); }},
        {"", "does not answer",
         [&] {
             // The shorter patience is set before the endless loop, so the missing answer is
             // noticed after half a second.
             BrowserProcess::settings().patience = 500ms;
             view->evaluate("for (;;);");
         }},
    };
    openScreen();
    for (const auto& [program, reason, sabotage] : cases) {
        SCOPED_TRACE(reason);
        log.clear();
        calls.clear();
        BrowserProcess::settings().program = program;
        load("<script>call('ready')</script>");
        if (sabotage) {
            ASSERT_TRUE(awaitCall("ready"));
            sabotage();
        }
        ASSERT_TRUE(runUntil([&] { return view->hasFailed(); }));
        EXPECT_THAT(log.failures(), ElementsAre(HasSubstr(reason)));

        bool wasAsked = false;
        view->onCloseRequest([&] { wasAsked = true; });
        tap(500, 300);
        EXPECT_TRUE(wasAsked);
        // The log is cleared for each case, and only a page that has called "ready" is sure to
        // have a browser process in it.
        EXPECT_TRUE(!sabotage || support::waitUntil([&] { return processesOf(latestBrowser()) == 0; }));
    }
}

TEST_F(WebViewTest, showsTextWithTheBooksFontsWhereTheSystemHasNone)
{
    const string none = support::writeFile(files.writable + "none.conf", "<fontconfig></fontconfig>");
    files.put("zufonts/body.ttf", support::readFile(support::fonts::sans));
    // A process receives its environment when it starts, so this must be set before the page is
    // loaded.
    setenv("FONTCONFIG_FILE", none.c_str(), true);
    openScreen();
    // The full blocks are 200px high like the view, so its middle turns red only if a font
    // supplies them.
    load("<div style='font-size:200px; line-height:200px; color:red'>&#9608;&#9608;&#9608;</div>");
    EXPECT_TRUE(runUntil([&] { return host->colourAt(500, 300) == ByteColour(255, 0, 0, 255); }));
    unsetenv("FONTCONFIG_FILE");
}

TEST_F(WebViewTest, noProcessOutlivesAKilledBook)
{
    const string note = files.writable + "browser";
    // Runs in the child of the death test, whose memory is lost with it, so the browser's id goes
    // into a file. The page blocks its browser 200 ms after "ready". Without a call and at least
    // two processes, no id is noted.
    const auto beKilled = [&] {
        load("<script>call('ready'); setTimeout(() => { for (;;); }, 200)</script>");
        if (awaitCall("ready") && processesOf(latestBrowser()) > 1)
            support::writeFile(note, std::to_string(latestBrowser()));
        // SIGKILL cannot be caught, so neither TearDown nor a destructor gets to end the browser.
        raise(SIGKILL);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(beKilled(), testing::KilledBySignal(SIGKILL), "");
    EXPECT_TRUE(support::waitUntil([&] { return processesOf(std::stoi(support::readFile(note))) == 0; }));
}

} // namespace
} // namespace pelio2d
