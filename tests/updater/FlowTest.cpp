/*
 * Drives the updater in a running book against the local server: the flow with its dialogs, the
 * background updater, and the choice of the file that the book reads afterwards. A test prepares
 * packs or rules, starts the book, runs frames until a result shows, and checks callbacks,
 * requests, log or files. Downloads on the screen take the list of the game's own name, those in
 * the background the one with "auto." before it. Both fill separate mirrors in the writable
 * folder, which is why many tests run the two in turn.
 */
#include "Packs.h"
#include "core/KeyController.h"
#include "document/elements/ElementDocument.h"
#include "pages/RML.h"
#include "platform/engine/base/ScopedValue.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/render/Image.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/package/Files.h"
#include "platform/package/UserDefaults.h"
#include "services/updater/AutoUpdateManager.h"
#include "services/updater/ReleaseNotesDialog.h"
#include "services/updater/UpdaterDialog.h"
#include "services/updater/UpdaterManager.h"
#include "services/updater/UpdaterWrapper.h"
#include "support/BookFixture.h"
#include "support/LocalServer.h"

#include <mutex>

namespace {

using namespace testing;
using namespace zu;
using pelio2d::UserDefaults;

class FlowTest : public support::BookFixture {
protected:
    FlowTest()
    {
        // The news make up nearly the whole download, which gives the progress display a
        // predictable value when the reply is held back midway.
        const Tree pack{{"all/news.txt", std::string(200'000, 'n')},
                        {"en/lang/en.json", R"({"MAINPAGE_TITLE": "New"})"},
                        {"build.txt", "28"}};
        for (const char* list : {"game", "auto.game"})
            writeTree(files.folder + "/packs/" + list + "/1", pack);
        server.usePacks(files.folder + "/packs");
    }

    // Starts a flow whose three callbacks note their name in endings, where the tests count them.
    void startFlow(const std::string& game = "game", bool notify = false, bool automatic = false)
    {
        endings.clear();
        auto* flow = UpdaterManager::create(game, scene, notify, automatic, false, "");
        const auto record = [this, flow](const char* ending) {
            return [this, flow, ending] {
                // Noted before the removal, which may release the flow and with it this callback
                // and its captures.
                endings.push_back(ending);
                flow->removeFromParent();
            };
        };
        flow->setCallback(record("ended"));
        flow->setOnCancelCallback(record("cancel"));
        flow->setDownloadedCallback(record("downloaded"));
        scene->addChild(flow);
        // An ending can come within this call, before any frame, so the callbacks are set and the
        // flow is in the scene by now.
        flow->update();
    }

    // Downloads without the question and returns when success is reported. The callback writes to
    // a local variable, so the wait has to come before the return.
    void updateOnScreen(const std::string& game)
    {
        bool isDone = false;
        auto* flow = UpdaterManager::create(game, scene, false, true, false, "");
        flow->setOnSuccessCallback([&] { isDone = true; });
        scene->addChild(flow);
        flow->downloadDirectly();
        EXPECT_TRUE(runUntil([&] { return isDone; }));
    }

    /// One run.
    void updateInBackground(const std::string& game)
    {
        // The closing line of an earlier run would otherwise end the wait below at once.
        log.clear();
        AutoUpdateManager::shared()->run(game);
        EXPECT_TRUE(runUntil([&] { return log.contains("[AUTOUPDATER] finished"); }));
        // Keeps the updater from going on to another run while the test looks at the result.
        AutoUpdateManager::shared()->stop();
    }

    // Takes a text key and looks for its translation, so the same steps serve the English and the
    // Arabic cases.
    [[nodiscard]] bool shows(const char* textKey)
    {
        return runUntil([&] { return desktop::findNode(tr[textKey].getText()); });
    }

    // Built after the base class, which has pointed the addresses at a closed port. The server now
    // writes its own over them.
    support::LocalServer server{files.package};
    std::vector<std::string> endings;
};

TEST_F(FlowTest, AsksShowsProgressAndSwitchesTheContentIn)
{
    start("en", support::smallTablet);
    // Stops the reply after 110,000 of a little more than 200,000 bytes, so the progress rests
    // near 55 %. The pattern below accepts 10 to 69 %, and release follows once it has matched.
    server.addRule(R"({"path": "multiget", "holdAfter": 110000})");
    startFlow();
    ASSERT_TRUE(shows("UPDATER_ASK_DOWNLOAD"));
    // Nothing may be fetched before the reader agrees.
    EXPECT_THAT(server.requests("multiget"), IsEmpty());
    tap("Download");
    ASSERT_TRUE(runUntil([] {
        return desktop::findNode([](pelio2d::Node& node) {
            const auto* label = dynamic_cast<Label*>(&node);
            return label && Value(label->getString(), MatchesRegex("[1-6][0-9]% done"));
        });
    }));
    server.release();
    ASSERT_TRUE(shows("UPDATER_DOWNLOADED"));
    // The downloaded text is in use without a restart.
    EXPECT_EQ(tr["MAINPAGE_TITLE"].getText(), "New");
    tap("close");
    EXPECT_THAT(endings, ElementsAre("downloaded"));
    EXPECT_TRUE(server.requests().back().secure);

    // A new build is announced a single time: the first round finds the notes and closes them with
    // Back, the second finds none.
    for (const bool announces : {true, false}) {
        ReleaseNotesDialog::checkUpdate();
        EXPECT_EQ(find<ReleaseNotesDialog>() != nullptr, announces);
        key(pelio2d::KeyCode::Back);
    }
    EXPECT_THAT(log.failures(), IsEmpty());
}

TEST_F(FlowTest, EveryEndingReachesTheCallerOnce)
{
    // Each step is a text to wait for, or what to press.
    const struct {
        // No pack was written for the game "none", so the server has nothing to offer for it.
        const char *language, *game, *rule;
        // When "game" is installed already, a failure or a refusal ends in "downloaded"; when it
        // is not, the same ends in "cancel".
        bool isInstalled, notify, automatic;
        std::vector<std::string> steps;
        const char* ending;
    } cases[] = {
        {"en", "game", R"({"status": 500})", false, false, false, {}, "cancel"},
        {"en", "game", R"({"status": 500})", true, false, false, {}, "downloaded"},
        {"en", "game", R"({"drop": true})", false, false, false, {}, "cancel"},
        {"en", "none", "{}", false, false, false, {}, "cancel"},
        {"en", "none", "{}", true, true, false, {"UPDATER_INPREPARATION", "close"}, "cancel"},
        {"en", "game", "{}", false, false, false, {"UPDATER_ASK_DOWNLOAD", "close"}, "cancel"},
        {"en", "game", "{}", false, false, false, {"UPDATER_ASK_DOWNLOAD", "back"}, "cancel"},
        {"en", "game", "{}", true, false, false, {"UPDATER_ASK_UPDATE", "close"}, "downloaded"},
        {"en",
         "game",
         R"({"path": "multiget", "status": 500})",
         false,
         false,
         false,
         {"UPDATER_ASK_DOWNLOAD", "yes", "UPDATER_ERROR_SERVER", "close"},
         "cancel"},
        {"en",
         "game",
         R"({"wrongDigest": true})",
         false,
         false,
         false,
         {"UPDATER_ASK_DOWNLOAD", "yes", "UPDATER_ERROR_CONNECTION", "back"},
         "cancel"},
        {"en", "game", "{}", false, false, true, {}, "cancel"},
        {"en", "game", R"({"drop": true})", false, false, true, {"UPDATER_ERROR_CONNECTION"}, "cancel"},
        {"ar", "game", R"({"drop": true})", true, false, false, {"UPDATER_ERROR_CONNECTION", "back"}, "downloaded"},
        {"ar",
         "game",
         R"({"path": "multiget", "hold": true})",
         false,
         false,
         false,
         {"UPDATER_ASK_DOWNLOAD", "yes", "UPDATER_DOWNLOADING", "back"},
         "cancel"},
    };
    // One start serves all cases, on a screen with about a quarter of smallTablet's pixels. In
    // return, each case has to set language, folder and rules anew.
    start("en", {"tablet", 342, 192, 40});
    for (const auto& [language, game, rule, isInstalled, notify, automatic, steps, ending] : cases) {
        SCOPED_TRACE(std::string(rule) + PrintToString(steps));
        Shared::setLang_(language);
        // What an earlier case downloaded would otherwise count as installed.
        std::filesystem::remove_all(files.writable + "assets");
        // These marks alone make the content count as installed, for the common part and for the
        // language.
        if (isInstalled)
            writeTree(files.writable + "assets", {{"all/.ready", ""}, {language + std::string("/.ready"), ""}});
        server.clearRules();
        server.addRule(rule);
        startFlow(game, notify, automatic);
        for (const std::string& step : steps) {
            // Checked before every step, so an ending that comes while a dialog still waits is
            // caught.
            EXPECT_THAT(endings, IsEmpty());
            // "yes" stands for the button with the translated download text, while "close" is the
            // name of a node.
            if (step == "back")
                key(pelio2d::KeyCode::Back);
            else if (step == "yes" || step == "close")
                tap(step == "yes" ? tr["UPDATER_DOWNLOAD"].getText() : step);
            else
                ASSERT_TRUE(shows(step.c_str()));
        }
        ASSERT_TRUE(runUntil([&] { return !endings.empty(); }));
        // Leaves time for a second, unwanted ending: int(0.2 * 10) + 1 makes three frames of about
        // 67 ms. Two entries in endings would fail the next check.
        seconds(0.2);
        EXPECT_THAT(endings, ElementsAre(ending));
        EXPECT_FALSE(find<UpdaterDialog>());
    }
}

TEST_F(FlowTest, AMirrorThatCannotBeCreatedEndsTheFlow)
{
    start("en", support::smallTablet);
    // A file in the place of the folder makes creating the mirror fail. The ending is then there
    // without a single frame.
    support::writeFile(files.writable + "assets", "no folder");
    startFlow();
    EXPECT_THAT(endings, ElementsAre("cancel"));
}

TEST_F(FlowTest, TheDebugModeFetchesEveryLanguageWithoutAsking)
{
    start("en", support::smallTablet);
    Shared::downloadAllLanguages = true;
    startFlow();
    ASSERT_TRUE(runUntil([&] { return !endings.empty(); }));
    // The pack has files for "all" and "en" alone, yet these languages must count as ready too.
    for (const char* language : {"en_GB", "zh", "ar"})
        EXPECT_TRUE(UpdaterWrapper::ready(language)) << language;
    EXPECT_FALSE(director.isPaused());
}

TEST_F(FlowTest, TheBackgroundUpdaterPausesByTheOutcome)
{
    std::mutex mutex;
    std::vector<int> pauses;
    start("en", support::smallTablet);
    // The replacement notes the pause asked for and returns at once, so hours of waiting pass in
    // moments. It may be called on another thread, hence the mutex.
    const pelio2d::ScopedValue<std::function<void(std::chrono::seconds)>> sleep(
        AutoUpdateManager::shared()->sleep, [&](std::chrono::seconds pause) {
            const std::lock_guard lock(mutex);
            pauses.push_back(int(pause.count()));
        });
    // The first matching rule applies until its times are used up: one request is dropped, the
    // next twelve get status 500, and from then on the server answers normally. That makes 1 + 12
    // + 1 = 14 pauses.
    server.addRule(R"({"drop": true, "times": 1})");
    server.addRule(R"({"status": 500, "times": 12})");
    AutoUpdateManager::shared()->run("game");
    // The temporary lock lives to the end of the whole expression, so the size is read under it.
    ASSERT_TRUE(runUntil([&] { return std::lock_guard(mutex), pauses.size() >= 14; }));
    AutoUpdateManager::shared()->stop();
    // The updater may have gone on until it was stopped, so further pauses are cut off.
    pauses.resize(14);
    // 60 s follow the dropped connection. The server errors begin again at 10 s and add 10 s each
    // time up to 110 s, where the twelfth stays. After the success comes an hour.
    EXPECT_THAT(pauses, ElementsAre(60, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100, 110, 110, 3600));
    // The background fills its own mirror, and the one for downloads on the screen stays without
    // content.
    EXPECT_TRUE(Updater::ready("en", files.writable + "tmp/assets"));
    EXPECT_FALSE(UpdaterWrapper::ready("en"));
}

/// The files of a page that tell their version.
void writeVersion(const std::string& folder, int version)
{
    const std::string number = std::to_string(version);
    writeTree(folder, {{"frame.rml", "<template name=\"frame\" content=\"stage\"><head><link type=\"text/rcss\" "
                                     "href=\"look.rcss\"/></head><body><p id=\"version\">" +
                                         number + "</p><div id=\"stage\"/></body></template>"},
                       {"look.rcss", "#version { width: " + number + "px; }"},
                       {"lang/en.res", "version " + number}});
    pelio2d::Image picture;
    // Version 0 needs a picture too, so it is one pixel wider than the version: 4 gives 5 pixels,
    // and openPage subtracts the one again.
    const std::vector<int> pixels(size_t(version + 1));
    picture.setPixels(pixels.data(), version + 1, 1, false);
    picture.save(folder + "/dot.png");
}

/// The versions of template, style sheet, picture and text.
std::vector<int> openPage()
{
    // The four numbers come by different ways, so a template, style sheet, picture or text that is
    // still cached from an earlier version shows as a number that differs from the rest.
    const pelio2d::Ref<RML> page = RML::create("page.rml", {100, 100});
    const auto* element = page->getDocument()->GetElementById("version");
    return {std::atoi(element->GetInnerRML().CString()), int(element->GetProperty<float>("width")),
            int(pelio2d::TextureCache::add("dot.png")->contentSize().width) - 1, std::atoi(tr["version"])};
}

TEST_F(FlowTest, TheBookReadsWhatWasDownloadedLast)
{
    // The on-screen list of version 3 no longer has the page, and the background's has no version 2 or 3.
    const std::string packs = files.folder + "/packs/";
    writeVersion(packs + "auto.book/1/all", 1);
    writeVersion(packs + "book/2/all", 2);
    writeTree(packs + "book/3/all", {{"other.txt", ""}});
    writeVersion(packs + "auto.book/4/all", 4);
    // These are links into the sample, and writing through them would change its files.
    for (const char* linked : {"lang/en.res", "dot.png"})
        files.remove(linked);
    writeVersion(files.package, 0);
    files.put("page.rml", "<rml><head><link type=\"text/template\" href=\"frame.rml\"/></head>"
                          "<body template=\"frame\"/></rml>");
    // Version 2 on the screen replaces the background's 1, and version 3 takes the page away
    // again, so the 1 comes back and not the package's 0. The background runs for 2 and 3 find
    // nothing newer and change nothing. Its version 4 is then the latest.
    const struct {
        int version;
        bool inBackground;
        int read;
    } downloads[] = {{1, true, 1}, {2, false, 2}, {2, true, 2}, {3, false, 1}, {3, true, 1}, {4, true, 4}};
    start("en", support::smallTablet);
    // Fills the caches with the package's version 0, which the first download then has to
    // displace.
    openPage();
    for (const auto& [version, inBackground, read] : downloads) {
        SCOPED_TRACE(std::to_string(version) + (inBackground ? " in the background" : " on the screen"));
        server.offerVersion(version);
        inBackground ? updateInBackground("book") : updateOnScreen("book");
        frames(1);
        EXPECT_THAT(openPage(), Each(read));
        // After a restart the book must choose the same files as it did while running.
        start("en", support::smallTablet);
        EXPECT_THAT(openPage(), Each(read));
    }
}

TEST_F(FlowTest, WhereADownloadGoesThePackagesFileShowsAtOnce)
{
    const std::string packs = files.folder + "/packs/";
    writeVersion(packs + "book/1/all", 1);
    for (const char* version : {"1", "2"})
        writeTree(packs + "book/" + version + "/all", {{"other.txt", ""}});
    for (const char* linked : {"lang/en.res", "dot.png"})
        files.remove(linked);
    writeVersion(files.package, 0);
    files.put("page.rml", "<rml><head><link type=\"text/template\" href=\"frame.rml\"/></head>"
                          "<body template=\"frame\"/></rml>");
    // The last one's lists are empty.
    writeTree(packs + "book/3", {{"build.txt", "28"}});
    // Both versions lack the page: 2 still lists another file, 3 lists none at all.
    for (const int version : {2, 3}) {
        SCOPED_TRACE(version);
        // Each round installs version 1 under build 27 and goes on as build 28, which must still
        // read that download.
        files.put("zuother/versions.txt", "build: 27");
        server.offerVersion(1);
        start("en", support::smallTablet);
        updateOnScreen("book");
        files.put("zuother/versions.txt", "build: 28");
        start("en", support::smallTablet);
        EXPECT_THAT(openPage(), Each(1));
        server.offerVersion(version);
        startFlow("book");
        // Nobody taps here: there are files to drop but none to fetch, so the flow has to end by
        // itself.
        ASSERT_TRUE(runUntil([&] { return !endings.empty(); }));
        // The package's page shows without a restart, so the caches too must have let go of
        // version 1.
        EXPECT_THAT(openPage(), Each(0));
    }
}

TEST_F(FlowTest, TheServiceDecidesWhichDownloadsANewBuildKeeps)
{
    const std::string packs = files.folder + "/packs/";
    // The two lists differ in page.txt alone, which tells whose copy is read. Version 2 no longer
    // has dropped.txt.
    for (const std::string list : {"auto.book", "book"}) {
        writeTree(packs + list + "/1/all", {{"page.txt", "of " + list}, {"same.txt", "same"}, {"dropped.txt", "old"}});
        writeTree(packs + list + "/2/all", {{"page.txt", "of " + list}, {"same.txt", "same"}});
    }
    // Plays the installation of a build. The package's files hold its number, so reading "28"
    // means that no download covers the file.
    const auto install = [&](const std::string& build) {
        files.put("zuother/versions.txt", "build: " + build);
        for (const char* name : {"page.txt", "same.txt", "dropped.txt"})
            files.put(name, build);
        start("en", support::smallTablet);
    };
    const auto read = [] {
        return std::vector{pelio2d::Files::text("page.txt"), pelio2d::Files::text("same.txt"),
                           pelio2d::Files::text("dropped.txt")};
    };
    const auto updateBoth = [&] {
        // The later check for fetched files must see the requests of this round alone.
        server.clearRequests();
        updateInBackground("book");
        // Comes second, so that its "of book" is the latest download.
        updateOnScreen("book");
    };
    server.offerVersion(1);
    install("27");
    updateBoth();
    // Earlier versions of the book kept a file only in the mirror that had received it last.
    const std::string missing = files.writable + "tmp/assets/all/same.txt";
    std::filesystem::remove(missing);

    install("28");
    // The new build has fetched nothing yet and still reads what the old one downloaded.
    EXPECT_THAT(read(), ElementsAre("of book", "same", "old"));
    updateBoth();
    EXPECT_THAT(read(), ElementsAre("of book", "same", "old"));
    // The file removed above is back although nothing was fetched, so it came from the copy in the
    // other mirror.
    EXPECT_THAT(server.requests("multiget"), IsEmpty());
    EXPECT_EQ(support::readFile(missing), "same");

    server.offerVersion(2);
    updateBoth();
    // With dropped.txt gone from both lists its downloads go too, and the package's own file
    // shows.
    EXPECT_THAT(read(), ElementsAre("of book", "same", "28"));
}

TEST_F(FlowTest, OnlyBuildsNewerThanTheInstalledOneAreAnnounced)
{
    files.put("zuother/versions.txt", "build: 27");
    start("en", support::smallTablet);
    const struct {
        int notified, offered;
        // The offered build must be newer than both the installed 27 and the last one announced:
        // after 12, build 28 is due and 27 is not, and after 28 the same 28 is not due again.
        bool isDue;
    } cases[] = {{0, 27, false}, {0, 28, true}, {12, 27, false}, {12, 28, true}, {28, 28, false}};
    for (const auto& [notified, offered, isDue] : cases) {
        UserDefaults::setInt("lastNotificatedBuildNumber", notified);
        UserDefaults::setInt("currentBuildNumber", offered);
        EXPECT_EQ(ReleaseNotesDialog::isDue(), isDue) << notified << " " << offered;
    }
}

TEST_F(FlowTest, NoKeyReachesWhatLiesBehindItsDialogs)
{
    struct : KeyDelegate {
        // Counts the key and answers true, as the count is never 0 after the increment.
        bool keyPressed(int) override { return ++keys; }
        int keys = 0;
    } below;
    start("en", support::smallTablet);
    // Registered before the flow, it lies behind the dialogs that open later.
    KeyController::shared().addDelegate(&below, 0);
    startFlow();
    ASSERT_TRUE(shows("UPDATER_ASK_DOWNLOAD"));
    for (const int code : {pelio2d::KeyCode::Right, pelio2d::KeyCode::Centre, pelio2d::KeyCode::Enter})
        key(code);
    EXPECT_EQ(below.keys, 0);
    // The delegate is a local variable, so the controller must forget it before the function
    // returns.
    KeyController::shared().removeDelegate(&below);
}

TEST_F(FlowTest, ShutdownDoesNotWaitForRunningDownloads)
{
    start("en", support::smallTablet);
    // Nobody releases these replies, so a shutdown that waited for them would go well beyond the
    // second allowed below.
    server.addRule(R"({"path": "multiget", "holdAfter": 5000})");
    AutoUpdateManager::shared()->run("game");
    startFlow("game", false, true);
    // One request comes from the background updater and one from the automatic flow, so both are
    // in the middle of a download when the book shuts down.
    ASSERT_TRUE(runUntil([&] { return server.requests("multiget").size() >= 2; }));
    const auto begin = std::chrono::steady_clock::now();
    shutDown();
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(1));
    EXPECT_THAT(log.lines(pelio2d::LogPriority::Error), IsEmpty());
}

} // namespace
