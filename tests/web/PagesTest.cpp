#include "core/Services.h"
#include "device/JavaClass.h"
#include "platform/browser/BrowserProcess.h"
#include "platform/browser/WebView.h"
#include "platform/engine/base/Application.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/java/Java.h"
#include "platform/package/UserDefaults.h"
#include "services/web/ForParents.h"
#include "services/web/WebPageScenes.h"
#include "services/web/WebViewDialog.h"
#include "services/web/WebViewReact.h"
#include "services/web/WebViewVideoPlayer.h"
#include "sound/SoundsController.h"
#include "sound/WinEngine.h"
#include "support/BookFixture.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/KeyLayer.h"

#include <regex>

namespace zu {
namespace {

using namespace pelio2d;
using std::string;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

/// The same text in C++, and as a literal of JSON and JavaScript.
const string awkwardText = "\"a\" 'b' \\n\n</script>\u2028灯";
const string awkwardLiteral = R"("\"a\" 'b' \\n\n<\/script>\u2028\u706f")";

class PagesTest : public support::BookFixture {
protected:
    ~PagesTest() override { browser::BrowserProcess::settings() = {}; }

    /// For tests that play the page themselves, with `navigate`.
    void startWithoutBrowser()
    {
        start("en", support::smallTablet);
        browser::BrowserProcess::settings().program = "/no/browser";
    }

    WebViewReact& open(const string& name)
    {
        WebViewReact& view = *WebViewReact::getInstance();
        view.setParent(scene);
        view.setView(name);
        view.setOnHideCallback([this] { ++hidden; });
        view.show();
        return view;
    }

    /// The bridge's script, and then this one.
    void putPage(const string& name, const string& script)
    {
        files.put("zuHTML/" + name, "<script>" + support::readFile(files.package + "zuHTML/bridge.js") +
                                        "const awkward = " + awkwardLiteral + ";" + script + "</script>");
    }

    [[nodiscard]] bool awaitLog(const string& text)
    {
        return support::repeatUntil([&] { return log.contains(text); },
                                    [&] {
                                        frames(1);
                                        std::this_thread::sleep_for(std::chrono::milliseconds(10));
                                    });
    }

    int hidden = 0;
};

/// With the Java side: an Amazon device on which "snow" is installed.
class JavaPagesTest : public PagesTest {
protected:
    void SetUp() override
    {
#ifdef BOOK_DEVICE_JAR
        support::writeFile(files.writable + "device.properties", "manufacturer=Amazon\nschemes=snow,http\n");
        if (Java::start(BOOK_DEVICE_JAR, {{"book.folder", files.writable}, {"java.awt.headless", "true"}}))
            return;
#endif
        GTEST_SKIP() << "no JVM";
    }

    static string takeCalls()
    {
        return JavaClass{"com/brightmoss/util/Device"}.call<string>("takeCalls");
    }
    static std::vector<string> takeOpenedUrls()
    {
        const string calls = takeCalls();
        const std::regex opening(R"(\.openUrl\((.*)\))");
        return {std::sregex_token_iterator(calls.begin(), calls.end(), opening, 1), {}};
    }
};

TEST_F(JavaPagesTest, theFullScreenViewSendsItsDataInOrder)
{
    startWithoutBrowser();
    WebViewReact& view = open("more-games");
    view.setSelectedGame("kites");
    log.clear();
    for (const char* address : {"kavo://isReady", "kavo://getViewId", "kavo://isReady/", "kavo:", "kavo://?&&=%"})
        view.getWebView()->navigate(address);

    const string text = log.text();
    const std::regex data(R"(SEND DATA =+ \n \{ "app" : \{ ("texts"|.*(?= \} \} \n)))");
    const std::vector<string> sent(std::sregex_token_iterator(text.begin(), text.end(), data, 1), {});
    EXPECT_THAT(sent, ElementsAre(R"("currentGame" : "lanterns")", R"("texts")", R"("platform" : "android")",
                                  R"("language" : "en")", R"("disableLinks" : "true")", R"("disableBadges" : "true")",
                                  R"("buildfor" : "china")",
                                  testing::AllOf(HasSubstr("/kites?from=lanterns\""), Not(HasSubstr("snow"))),
                                  R"("installedGames" : [ "snow" ])", R"("currentView" : "more-games")",
                                  R"("moreGames" : { "selectedGame" : "kites" })"));

    view.getWebView()->navigate("kavo://sendAnalytics?section=for-parents&action=a%20b");
    view.getWebView()->navigate("kavo://close");
    EXPECT_THAT(takeCalls(), testing::AllOf(HasSubstr("About Game, {action=a b}"), HasSubstr("How=More Games"),
                                            HasSubstr("Open=kites")));
}

TEST_F(JavaPagesTest, linksOpenOnlyWhenEnabledAndFromMoreBooksBehindTheGate)
{
    startWithoutBrowser();
    WebViewReact& view = open("for-parents");
    const auto follow = [&](const string& query, double pause = 1.2) {
        view.getWebView()->navigate("kavo://openUrl" + query);
        seconds(pause);
    };
    follow("?url=http://disabled");
    view.setLinksDisabled(false);
    follow("?url=http://first", 0.5);
    follow("?url=http://too-soon");
    EXPECT_THAT(takeOpenedUrls(), ElementsAre("http://first"));

    view.setView("more-games");
    for (const auto& [query, passes] :
         {std::pair("?url=http://refused", false), {"", true}, {"?url=http://ok", true}}) {
        follow(query);
        follow("?url=http://swapped");
        ASSERT_TRUE(find<ParentalLock>());
        EXPECT_FALSE(find<WebView>());
        if (passes)
            find<ParentalLock>()->callbackFunc(true);
        else
            key(KeyCode::Back);
        EXPECT_TRUE(find<WebView>());
    }
    EXPECT_THAT(takeOpenedUrls(), ElementsAre("http://ok"));

    const string toTheStore = tr["PARENTALLOCK_SECTION_GOOGLEPLAY"].getText();
    for (const char* type : {"store", "website", "game", "unknown"}) {
        follow(string("?url=http://refused&type=") + type);
        const auto* instruction = dynamic_cast<Label*>(desktop::findNode("gate-instruction"));
        ASSERT_TRUE(instruction) << type;
        EXPECT_EQ(instruction->getString().find(toTheStore) != string::npos, type == string("store")) << type;
        key(KeyCode::Back);
    }
}

TEST_F(PagesTest, theFullScreenViewHidesOncePerShowAlsoWithoutABrowser)
{
    startWithoutBrowser();
    struct : BackKeyDelegate {
        bool backPressed() override { return true; }
    } menu;
    takeKeys(&menu, KeyLayer::Scene);
    const std::function<void()> ways[] = {[&] { key(KeyCode::Back); }, [&] { tap(Vec2(683, 200)); }};
    for (const auto& close : ways) {
        hidden = 0;
        ForParents::create([this] { ++hidden; })->show();
        seconds(1.2);
        close();
        key(KeyCode::Back);
        seconds(1.2);
        EXPECT_EQ(hidden, 1);
        EXPECT_FALSE(find<WebView>());
    }
}

TEST_F(PagesTest, aPageComesAndGoesAboveADialogThatHasPausedTheGame)
{
    startWithoutBrowser();
    const WebViewReact& view = open("more-games");
    director.pauseMainScheduler();
    seconds(1);
    EXPECT_NEAR(desktop::centreOf(*view.getWebView()).y, director.visibleArea().getMidY(), 1);
    key(KeyCode::Back);
    seconds(1);
    EXPECT_EQ(hidden, 1);
    director.resumeMainScheduler();
}

TEST_F(PagesTest, keysReachTheSceneOnlyWhileNoPageCoversIt)
{
    startWithoutBrowser();
    struct : BackKeyDelegate, KeyDelegate {
        bool keyPressed(int) override { return ++presses; }
        bool backPressed() override { return ++presses; }
        int presses = 0;
    } menu;
    takeKeys(&menu, KeyLayer::Scene);
    const auto pressBoth = [&] { key(KeyCode::Back), key(KeyCode::Centre); };
    ForParents::create({})->show();
    pressBoth();
    seconds(1.2);
    EXPECT_TRUE(find<WebView>()) << "before the page slides in, the back key closes nothing";
    pressBoth();
    seconds(0.3);
    pressBoth();
    EXPECT_EQ(menu.presses, 0);
    seconds(0.3);
    pressBoth();
    EXPECT_EQ(menu.presses, 2);
    releaseKeys(&menu);
}

TEST_F(PagesTest, theFullScreenViewLeavesNothingBehind)
{
    startWithoutBrowser();
    open("contact").setOnHideCallback([] { WebViewReact::getInstance()->removeWebView(); });
    key(KeyCode::Back);
    seconds(0.7);
    EXPECT_FALSE(WebViewReact::isInitiated());
    EXPECT_THAT(scene->getChildren(), IsEmpty());

    const Ref<WebView> page = open("contact").getWebView();
    scene = nullptr;
    director.replaceScene(Scene::create());
    frames(2);
    EXPECT_FALSE(WebViewReact::isInitiated());
    page->navigate("kavo://close");
    key(KeyCode::Back);
    seconds(0.7);
    EXPECT_EQ(hidden, 0);
}

TEST_F(PagesTest, whatAPageHasSilencedSoundsAgainHoweverThePageIsLeft)
{
    struct : SoundEngine::WinEngine {
        void pauseBackgroundMusic() override { musicPlays = false; }
        void resumeBackgroundMusic() override { musicPlays = true; }
        void doSetEffectsVolume(float volume) override { effectsVolume = volume; }
        bool musicPlays = true;
        float effectsVolume = 1;
    } engine;
    startWithoutBrowser();
    SoundsController::shared()->setAudioEngine(&engine);
    const std::pair<const char*, std::function<void(WebViewReact&)>> ways[] = {
        {"the page's own command", [](auto& view) { view.getWebView()->navigate("kavo://resumeMusic"); }},
        {"its close button", [](auto& view) { view.getWebView()->navigate("kavo://close"); }},
        {"the back key", [&](auto&) { key(KeyCode::Back); }},
        {"its removal", [](auto& view) { view.removeWebView(); }},
        {"another scene", [&](auto&) { director.replaceScene(scene = Scene::create()); }},
    };
    for (const auto& [name, leave] : ways) {
        SCOPED_TRACE(name);
        WebViewReact& view = open("contact");
        view.getWebView()->navigate("kavo://pauseMusic");
        Application::toBackground();
        Application::toForeground();
        EXPECT_FALSE(engine.musicPlays);
        EXPECT_EQ(engine.effectsVolume, 0);
        leave(view);
        seconds(0.7);
        EXPECT_TRUE(engine.musicPlays);
        EXPECT_EQ(engine.effectsVolume, 1);
    }
    stop();
    Shared::setAudioType(2);
}

TEST_F(PagesTest, aPageThatWasClosedWhileLoadingComesBackAndGetsTextsAsTexts)
{
    files.put("lang/en.json", "{\"AWKWARD\": " + awkwardLiteral + "}");
    putPage("react/index.html", R"(let text; window.device = {sendData({app}) {
        text ??= app.texts?.AWKWARD;
        if (app.currentView) callBook(`same-${text === awkward}-${app.currentView === awkward}`); }};
        callBook("isReady"); callBook("getViewId");)");
    start("en", support::smallTablet);
    open(awkwardText).hide();
    seconds(0.7);
    open(awkwardText);
    ASSERT_TRUE(awaitLog("kavo://same-"));
    EXPECT_TRUE(log.contains("kavo://same-true-true"));
}

TEST_F(PagesTest, theVideoPanelTellsWhoClosedItAndNeverWhileItSlides)
{
    startWithoutBrowser();
    std::vector<bool> told;
    auto* panel = WebViewVideoPlayer::create("id", [&](bool byPerson) { told.push_back(byPerson); });
    scene->addChild(panel);
    const std::function<void()> ways[] = {[&] { panel->menuCallback(nullptr); }, [&] { key(KeyCode::Back); },
                                          [&] { panel->getWebView()->navigate("kavo://close"); }};
    for (const auto& close : ways) {
        panel->show();
        close();
        seconds(0.8);
        panel->getWebView()->navigate("kavo://close?now");
        EXPECT_TRUE(find<WebView>());
        close();
        close();
        seconds(0.7);
        EXPECT_FALSE(find<WebView>());
    }
    EXPECT_THAT(told, ElementsAre(true, true, false));
    panel->getWebView()->navigate("kavo://playVideo");
    EXPECT_TRUE(log.contains("CAN PLAY FALSE"));
    EXPECT_FALSE(panel->onShouldStartLoading(nullptr, "https://other.example/?file://"));
}

TEST_F(PagesTest, theVideoIdReachesThePageAsTextAndTheOwnerMayRemoveThePanel)
{
    putPage("webviewvideoplayer/index.html",
            "var zu = {set di(data) { if (data.videoId === awkward) callBook('close'); }};"
            "setInterval(callBook, 100, 'getData');");
    start("en", support::smallTablet);
    WebViewVideoPlayer* panel = WebViewVideoPlayer::create(awkwardText, [&](bool) { panel->removeFromParent(); });
    scene->addChild(panel);
    panel->show();
    seconds(0.8);
    EXPECT_TRUE(runUntil([&] { return scene->getChildren().empty(); }));
}

struct Accounts : AccountServices {
    Callback goToMenu() override
    {
        return [] { pelio2d::Director::shared().replaceScene(Scene::create()); };
    }
};

TEST_F(PagesTest, aPageSceneCanBeLeftWithoutJava)
{
    start("ar", support::smallTablet);
    static Accounts accounts;
    AccountServices::install(&accounts);
    for (const std::function<void()>& leave :
         {std::function<void()>([&] { tap("close"); }), {[&] { key(KeyCode::Back); }}}) {
        director.replaceScene(ForParentsWebView::scene());
        frames(2);
        EXPECT_LT(desktop::centreOf(*desktop::findNode("close")).x, 100)
            << "where the cross of an Arabic dialog stands";
        leave();
        frames(1);
        EXPECT_FALSE(find<ForParentsWebView>());
    }
}

TEST_F(JavaPagesTest, aPageSceneAnswersItsNamedCallbacks)
{
    files.put("lang/en.json", "{\"AWKWARD\": " + awkwardLiteral + "}");
    files.put("zulists/DiplomaData.plist", R"(<plist><dict>
        <key>kites</key><dict><key>urlscheme</key><string>kites://</string><key>amz_store</key><string>http://k</string>
            <key>release_state</key><dict><key>amazon</key><true/></dict></dict>
        <key>snow</key><dict><key>urlscheme</key><string>snow://</string>
            <key>release_state</key><dict><key>android</key><true/></dict></dict>
        <key>bare</key><dict/></dict></plist>)");
    putPage("mg.html", R"(const got = [];
        function di(data) { got.push(data.gameName, data.platform, data.isTablet); }
        function installedApps(apps) { got.push(Object.keys(apps) == "snow://"); }
        function releasedGames(books) { got.push(...Object.keys(books)); }
        function translations(texts) {
            callBook([...got, texts.AWKWARD === awkward].join("-"));
            for (const id of ["snow://", "kites://", "brightmoss://", "none://", ""]) callBook("openApp/?id=" + id);
            callBook("closeScene");
        }
        callBook("getData");)");
    start("en", support::smallTablet);
    static Accounts accounts;
    AccountServices::install(&accounts);
    UserDefaults::setBool(keys::inHtml, true);
    director.replaceScene(ForParentsWebView::scene());
    frames(1);
    director.replaceScene(MoreGamesWebView::scene());
    frames(1);
    key(KeyCode::Back);

    ASSERT_TRUE(awaitLog("Callback with name closeScene"));
    frames(3);
    EXPECT_TRUE(log.contains("_callCallback:Lanterns-4-true-true-kites-true"));
    EXPECT_THAT(takeOpenedUrls(), ElementsAre("snow://", "http://k", HasSubstr("other-store/gateway")));
    EXPECT_FALSE(find<WebView>());
    EXPECT_FALSE(UserDefaults::getBool(keys::inHtml));

    // The back key cannot leave the scene, so a failed browser needs another way out.
    browser::BrowserProcess::settings().program = "/no/browser";
    director.replaceScene(MoreGamesWebView::scene());
    frames(3);
    tap(Vec2(683, 384));
    frames(3);
    EXPECT_FALSE(find<MoreGamesWebView>());
}

TEST_F(JavaPagesTest, theDialogShowsAViewOnTabletsOnly)
{
    for (const support::Device& device : {support::phone, support::tablet}) {
        start("en", device);
        pooled(WebViewDialog::create())->show();
        frames(1);
        const bool isTablet = device.width == support::tablet.width;
        EXPECT_EQ(takeCalls().find("displayWebview(283, 84, 800, 600)") != string::npos, isTablet);
        EXPECT_EQ(find<WebView>() != nullptr, isTablet);
        key(KeyCode::Back);
        EXPECT_FALSE(find<WebView>());
    }
}

} // namespace
} // namespace zu
