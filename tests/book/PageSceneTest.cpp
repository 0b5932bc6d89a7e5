/*
 * Drives the book with tiny pages that fill the screen with one colour and log the events they
 * receive. Tests change pages, open the contents, press keys or tap, and then judge two things:
 * events() gives the order of what the pages were told, and edges() gives the colours that are on
 * the screen. Since events() also empties the log, each call covers only the time since the
 * previous one, and a call whose result is dropped is there to discard what came before.
 */
#include "platform/engine/base/Application.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/package/UserDefaults.h"
#include "screens/book/MainScene.h"
#include "screens/book/MenuScene.h"
#include "screens/book/PageTurn.h"
#include "screens/book/Transitions.h"
#include "services/updater/ReleaseNotesDialog.h"
#include "support/BookFixture.h"
#include "ui/dialogs/AlertDialog2.h"

#include <boost/algorithm/string/join.hpp>
#include <boost/algorithm/string/replace.hpp>

#include <malloc.h>

namespace {

using namespace pelio2d;
using testing::HasSubstr;
using testing::IsEmpty;

/// A page of one colour that logs its events. The script runs at "startPage".
std::string plainPage(const std::string& name, const std::string& colour, const std::string& script = "pass")
{
    // The lambda takes event=event because a plain closure would log the last name of the loop for
    // every event. The logging listeners are added before the one for SCRIPT, so an event is
    // logged before the script reacts to it.
    std::string page = R"(<rml><head><style>body { width: 100%; height: 100%; background-color: COLOUR; }</style>
<script>
import kavo
for event in '''startPage pause resume nextpage prevpage localyticsOnNext localyticsOnPrev changePageFromContentView
        onExitPageByHomeBtn backkey contentview changeModeToAutoplay simulateHomeBtnPressed click
        applicationDidEnterBackground'''.split():
    document.AddEventListener(event, lambda event=event: kavo.log('event NAME.' + event))
def start():
    SCRIPT
document.AddEventListener('startPage', start)
</script></head><body/></rml>)";
    // SCRIPT is filled in last, so a script that contains NAME or COLOUR stays as it was given. It
    // becomes the body of a Python function and has to fit on its one indented line.
    boost::replace_all(page, "NAME", name);
    boost::replace_all(page, "COLOUR", colour);
    boost::replace_all(page, "SCRIPT", script);
    return page;
}

/// A red first page, a green one to turn to, and blue contents.
class PageScene : public support::BookFixture {
protected:
    // Written before any start, so a test can still replace a page as long as it does so before
    // the page is loaded.
    PageScene()
    {
        files.put("rml/page1.rml", plainPage("red", "#f00"));
        files.put("rml/green.rml", plainPage("green", "#0f0"));
        files.put("rml/contentview.rml", plainPage("contents", "#00f"));
    }

    // Can be called repeatedly in a test. Each call looks up the new scene for book and drops the
    // events of its start, so tests begin with an empty log.
    void open(const std::string& language = "en", const support::Device& device = {"tablet", 342, 192, 40})
    {
        start(language, device);
        director.replaceScene(MainScene::scene());
        frames(2);
        book = find<MainScene>();
        events();
    }

    /// Since the last call.
    std::string events()
    {
        // Keeps what follows "event " in a line, which is 6 characters long: "event red.pause"
        // becomes "red.pause". Other lines are dropped.
        std::vector<std::string> heard;
        for (const std::string& line : log.lines())
            if (const size_t at = line.find("event "); at != std::string::npos)
                heard.push_back(line.substr(at + 6));
        log.clear();
        return boost::join(heard, " ");
    }

    /// The initials of the colours near the left, right, top and bottom edge; "w" is the paper's back.
    std::string edges()
    {
        const Image picture = host->picture();
        std::string initials;
        for (const Vec2 at : {Vec2(0.03f, 0.5f), Vec2(0.97f, 0.5f), Vec2(0.5f, 0.03f), Vec2(0.5f, 0.97f)}) {
            // A pixel has 4 bytes, and the rows follow each other without gaps.
            const uint8_t* pixel =
                picture.pixels() + 4 * (int(at.y * picture.height()) * picture.width() + int(at.x * picture.width()));
            // Red counts 1, green 2 and blue 4, and the sum picks the letter: pure green is 2,
            // "g", and white is 7, "w". A channel counts as lit above 100, so shading does not
            // change the letter.
            initials += "-rgybmcw"[(pixel[0] > 100) + 2 * (pixel[1] > 100) + 4 * (pixel[2] > 100)];
        }
        return initials;
    }

    MainScene* book = nullptr;
};

TEST_F(PageScene, AFullDownloadLeadsToThePageThatTheProductNames)
{
    files.put("rml/page10.rml", plainPage("tenth", "#0f0"));
    const std::string properties = support::readFile(files.package + "KavoInfo.plist");
    // The page named in the properties wins. Without that key "book.lanterns" still goes to page
    // 10, while "book.kites" stays where it is and sends nothing.
    const struct {
        const char *book, *key, *page, *heard;
    } cases[] = {{"book.kites", "PageAfterDownload", "rml/green.rml",
                  "red.pause red.localyticsOnNext green.resume green.startPage"},
                 {"book.lanterns", "Unused", "", "red.pause red.localyticsOnNext tenth.resume tenth.startPage"},
                 {"book.kites", "Unused", "", ""}};
    for (const auto& each : cases) {
        // An empty page also takes the path out of the properties, so page 10 cannot be found
        // through them in the second case.
        files.put("KavoInfo.plist",
                  boost::replace_first_copy(boost::replace_first_copy(properties, "PageAfterDownload", each.key),
                                            "rml/page10.rml", each.page));
        open();
        zu::Shared::autoUpdaterKey = each.book;
        // Called directly in place of a real download.
        book->updaterOnSuccessCallback();
        seconds(2);
        EXPECT_EQ(events(), each.heard);
    }
}

TEST_F(PageScene, EachTransitionMovesItsWayAndSendsItsEvents)
{
    // "seconds" is a moment inside the transition and "edges" what shows then, in the order left,
    // right, top, bottom. Two letters leave top and bottom unchecked. Page turns mirror in Arabic:
    // "rg" in English becomes "gr".
    const struct {
        const char* language;
        int code;
        double seconds;
        const char* edges;
        const char* before;
    } cases[] = {
        {"en", MainScene::Fade, 0.4, "gggg", "red.changePageFromContentView red.pause"},
        {"en", MainScene::Right, 0.5, "rgrr", "red.pause"},
        {"en", MainScene::Left, 0.5, "grrr", "red.pause"},
        {"en", MainScene::Up, 0.5, "rrgr", "red.pause"},
        {"en", MainScene::Down, 0.5, "rrrg", "red.pause"},
        {"en", MainScene::NextPage, 0.6, "rg", "red.pause red.localyticsOnNext"},
        {"ar", MainScene::NextPage, 0.6, "gr", "red.pause red.localyticsOnNext"},
        {"en", MainScene::PreviousPage, 1.1, "gr", "red.pause red.localyticsOnPrev"},
        {"ar", MainScene::PreviousPage, 1.1, "rg", "red.pause red.localyticsOnPrev"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.language + std::to_string(each.code));
        open(each.language);
        book->replaceScene("rml/green.rml", each.code);
        seconds(each.seconds);
        EXPECT_THAT(edges(), testing::StartsWith(each.edges));
        // A tap during the transition reaches neither page: the events hold only what the red page
        // was told on leaving. The same tap after the end arrives as green.nextpage.
        tap("next");
        EXPECT_EQ(events(), each.before);
        seconds(1.5);
        EXPECT_EQ(edges(), "gggg");
        tap("next");
        EXPECT_EQ(events(), "green.resume green.startPage green.nextpage");
    }
}

TEST_F(PageScene, IsLeftBeforeTheNextPageIsLoaded)
{
    // This script runs while the page is being loaded, earlier than anything tied to "startPage",
    // and so marks the moment of loading.
    const std::string loaded = "<script>import kavo; kavo.log('event green.loaded')</script>";
    files.put("rml/green.rml", boost::replace_first_copy(plainPage("green", "#0f0"), "</head>", loaded + "</head>"));
    open();
    book->replaceScene("rml/none.rml", MainScene::NextPage);
    // The old page is paused before the new one is looked for. When there is none, it is resumed
    // and goes on taking taps.
    EXPECT_EQ(events(), "red.pause red.localyticsOnNext red.resume");
    tap("next");
    EXPECT_EQ(events(), "red.nextpage");
    book->replaceScene("rml/green.rml", MainScene::NextPage);
    // No frame has run since the call, so these events were all sent inside replaceScene.
    EXPECT_EQ(events(), "red.pause red.localyticsOnNext green.loaded");
}

TEST_F(PageScene, StaysOnceWhenItsResumeAsksForTheMissingPageAgain)
{
    // The failed change resumes the page, and the resume asks for the same missing page. Only one
    // pause and one resume may follow, or the two would call each other without end.
    const std::string again = "document.AddEventListener('resume', lambda: node.replaceScene('rml/none.rml', 7))";
    files.put("rml/page1.rml", plainPage("red", "#f00", again));
    open();
    events();
    book->replaceScene("rml/none.rml", MainScene::NextPage);
    EXPECT_EQ(events(), "red.pause red.localyticsOnNext red.resume");
}

TEST_F(PageScene, UpdatesThePageThatAnswersTheContents)
{
    // Opening the contents pauses the red page, which answers by changing to the green one. The
    // change happens while the contents are being shown.
    const std::string answer = "document.AddEventListener('pause', lambda: node.replaceScene('rml/green.rml', 7))";
    files.put("rml/page1.rml", plainPage("red", "#f00", answer));
    files.put("rml/green.rml",
              plainPage("green", "#0f0", "document.AddEventListener('update', lambda: kavo.log('event updated'))"));
    open();
    book->showContentView();
    seconds(1);
    events();
    // Two frames have to bring exactly two updates, neither none nor twice as many.
    frames(2);
    EXPECT_EQ(events(), "updated updated");
}

TEST_F(PageScene, GoesOnWhateverHappensAroundATurn)
{
    // The page is called "green" whatever its script does, so all cases can share the checks at
    // the end. Half a second stops inside the turn, which is still under way at 0.6 seconds in the
    // transition test.
    const auto turnTo = [this](const std::string& script) {
        files.put("rml/odd.rml", plainPage("green", "#0f0", script));
        book->replaceScene("rml/odd.rml", MainScene::NextPage);
        seconds(0.5);
    };
    // Each case disturbs the turn in its own way, and all have to end on a green page that still
    // answers.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"a missing page", [&] { turnTo("pass"), book->replaceScene("rml/none.rml", MainScene::NextPage); }},
        {"a missing page, chosen from the contents",
         [&] {
             turnTo("pass");
             book->showContentView();
             book->deleteContentView();
             book->replaceScene("rml/none.rml", MainScene::NextPage);
         }},
        {"a second change", [&] { book->replaceScene("rml/page1.rml", MainScene::Up), seconds(0.5), turnTo("pass"); }},
        {"a script error", [&] { turnTo("1 / 0"); }},
        {"a page that removes itself", [&] { turnTo("node.removeFromParentAndCleanup(True)"); }},
        {"a page that empties the scene", [&] { turnTo("node.getScene().removeAllChildrenWithCleanup(True)"); }},
        {"a lost context", [&] { turnTo("pass"), host->loseContext(); }},
        {"the background",
         [&] { turnTo("pass"), Application::toBackground(), frames(1), Application::toForeground(); }},
    };
    for (const auto& [name, happen] : cases) {
        SCOPED_TRACE(name);
        open();
        happen();
        seconds(2);
        EXPECT_FALSE(log.contains("AttributeError")) << log.text();
        EXPECT_EQ(edges(), "gggg");
        // Drops the events of the disturbance, which differ between the cases, so that only the
        // tap remains.
        events();
        tap("next");
        EXPECT_EQ(events(), "green.nextpage");
    }
}

TEST_F(PageScene, ContentsCoverThePausedPageAndTellTheChosenMode)
{
    open();
    book->showContentView();
    seconds(0.6);
    EXPECT_EQ(edges(), "bbbb");
    // The mode is already chosen when its button is tapped, so that tap sends no change. The
    // autoplay button does send one.
    book->setPlayingMode(MainScene::ListenAndPlay);
    tap(zu::tr["LISTEN_AND_PLAY_LABEL"]);
    tap(zu::tr["AUTOPLAY_LABEL"]);
    key(KeyCode::Back);
    // The first tap may or may not reach the contents page as a click, so both are accepted. The
    // back key goes to the contents, not to the page below.
    EXPECT_THAT(events(),
                testing::MatchesRegex("red.pause (contents.click )?contents.changeModeToAutoplay contents.backkey"));

    book->hideContentView();
    seconds(0.6);
    EXPECT_EQ(edges(), "rrrr");
    // The page goes on where it was: it is resumed, without a second startPage.
    EXPECT_EQ(events(), "red.resume");

    // With a first run the menu would open the book again, and there would be no menu to find at
    // the end.
    UserDefaults::setBool("isFirstRun", false);
    IMenuScene::setFactory(MenuScene::scene);
    book->showContentView();
    // Asking for the contents a second time leaves the book for the menu.
    book->showContentView();
    EXPECT_THAT(events(), HasSubstr("red.onExitPageByHomeBtn"));
    seconds(2);
    EXPECT_TRUE(find<MenuScene>());
}

TEST_F(PageScene, ContentsEndTheEditingOfThePage)
{
    files.put(
        "rml/page1.rml",
        R"(<rml><head><style>body { width: 100%; height: 100%; } input { display: block; width: 400px; height: 60px; }</style>
<script>
import kavo
def tell(event): kavo.log('event ' + event.parameters['value'])
</script></head><body><input id='name' onchange='tell(event)'/></body></rml>)");
    open();
    tap(Vec2(20, 766));
    Keyboard::type("a");
    frames(1);
    // The field reports its value on each change, so "a" shows that the tap put it into editing.
    EXPECT_EQ(events(), "a");
    book->showContentView();
    Keyboard::type("b");
    seconds(0.6);
    book->hideContentView();
    seconds(0.6);
    Keyboard::type("c");
    frames(1);
    // Neither "b", typed over the contents, nor "c", typed after they closed, reaches the field:
    // editing has ended and does not come back by itself. This page has no listeners for pause and
    // resume, so they do not show up here.
    EXPECT_EQ(events(), "");
}

TEST_F(PageScene, TheButtonsOfTheReadingModesCoverNoOther)
{
    open("en", {"narrow tablet", 512, 384, 80});
    book->showContentView();
    seconds(0.6);
    std::vector<Rect> areas;
    for (const char* label : {"AUTOPLAY_LABEL", "LISTEN_AND_PLAY_LABEL", "READ_AND_PLAY_LABEL"}) {
        const Node* text = desktop::findNode(zu::tr[label].getText());
        ASSERT_TRUE(text) << label;
        // Measures the node that holds the text, not the text alone.
        areas.push_back(text->getParent()->getBoundingBox());
    }
    EXPECT_LT(areas[0].getMaxX(), areas[1].getMinX());
    EXPECT_LT(areas[1].getMaxX(), areas[2].getMinX());
}

TEST_F(PageScene, ContentsFinishTheirSlidesInASceneThatIsEmptied)
{
    open();
    // 0.2 seconds is inside the slide. Removing the children of the scene must not stop it, so the
    // next 0.6 seconds have to bring it to its end, with the page still open to a tap.
    const auto emptyTheScene = [this] {
        seconds(0.2);
        book->removeAllChildrenWithCleanup(true);
        seconds(0.6);
        events();
        tap(Vec2(683, 600));
    };
    book->showContentView();
    emptyTheScene();
    EXPECT_EQ(edges(), "bbbb");
    EXPECT_EQ(events(), "contents.click");

    book->hideContentView();
    emptyTheScene();
    EXPECT_EQ(edges(), "rrrr");
    EXPECT_EQ(events(), "red.click");
}

TEST_F(PageScene, KeysReachPointsArrowsAndCorners)
{
    open();
    // Adds a point that keys can reach once.
    book->sendAnimsPos(400, 300, 1);
    // Moves the focus with the given keys and then presses the centre. Each line below builds on
    // what the earlier ones left behind, so their order matters.
    const auto press = [this](std::initializer_list<int> codes) {
        for (const int code : codes)
            key(code);
        key(KeyCode::Centre);
        return events();
    };
    // Nothing has the focus yet, so the centre key alone does nothing.
    EXPECT_EQ(press({}), "");
    EXPECT_EQ(press({KeyCode::Right}), "red.click");
    // The one-shot point is gone, so the focus starts on the contents button.
    EXPECT_EQ(press({KeyCode::Right}), "red.contentview");
    EXPECT_EQ(press({KeyCode::Right, KeyCode::Down}), "red.nextpage");
    EXPECT_EQ(press({KeyCode::Left}), "red.prevpage");
    book->hideArrowPrev();
    // The hidden arrow is passed over and the focus ends up on the arrow for the next page.
    EXPECT_EQ(press({KeyCode::Left, KeyCode::Left}), "red.nextpage");

    book->showContentView();
    seconds(0.6);
    events();
    // With the contents open, the same keys reach their buttons and none on the page below.
    EXPECT_EQ(press({KeyCode::Left}), "contents.changeModeToAutoplay");
    EXPECT_EQ(press({KeyCode::Down}), "contents.simulateHomeBtnPressed");
}

TEST_F(PageScene, AOneShotPointStaysUntilItWasClicked)
{
    open();
    book->sendAnimsPos(400, 300, 1);
    key(KeyCode::Right);
    // While a finger is down the centre key does not click, and the point must not count as used.
    // After the touch is cancelled the same key clicks it.
    touch(TouchPhase::Began, Vec2(100, 100));
    key(KeyCode::Centre);
    touch(TouchPhase::Cancelled, Vec2(100, 100));
    EXPECT_EQ(events(), "");
    key(KeyCode::Centre);
    EXPECT_EQ(events(), "red.click");
}

TEST_F(PageScene, FiveHundredChangesUseTheMemoryOfTwenty)
{
    open();
    // The code runs through 0 to 6 and the pages alternate, so 14 changes bring every code with
    // both pages. One frame per change means that each interrupts the one before.
    const auto memoryAfter = [this](int changes) {
        for (int i = 0; i < changes; ++i) {
            book->replaceScene(i % 2 ? "rml/page1.rml" : "rml/green.rml", i % 7);
            frames(1);
            // Otherwise the growing log would count as memory of the pages.
            log.clear();
        }
        seconds(2);
        // Heap blocks in use plus those mapped separately.
        return double(mallinfo2().uordblks + mallinfo2().hblkhd);
    };
    // The first 20 changes fill whatever is kept for good. The other 480 may add 1.5 million bytes
    // together, about 3 kB each.
    const double early = memoryAfter(20);
    EXPECT_LT(memoryAfter(480), early + 1.5e6);
}

TEST_F(PageScene, SceneTransitionsCoverAWideScreenAndEnd)
{
    const std::pair<std::function<Scene*(Scene*)>, const char*> cases[] = {
        {[](Scene* next) { return TransitionPageTurn::create(1.1f, next, false); }, "rg"},
        {[](Scene* next) { return TransitionPageTurn::create(0.6f, next, true); }, "gr"},
        {[](Scene* next) { return TransitionSlideInL::create(1, next); }, "gr"},
        {[](Scene* next) { return TransitionSlideInR::create(1, next); }, "rg"},
    };
    for (const auto& [make, halfway] : cases) {
        // The previous case left a green first page behind. Red is loaded by open(), then the file
        // turns green for the scene that comes in.
        files.put("rml/page1.rml", plainPage("red", "#f00"));
        open("en", {"phone", 400, 180, 70});
        files.put("rml/page1.rml", plainPage("green", "#0f0"));
        director.replaceScene(make(MainScene::scene()));
        seconds(0.55);
        EXPECT_THAT(edges(), testing::StartsWith(halfway));
        // Together 1.55 seconds, longer than the longest transition of 1.1.
        seconds(1);
        EXPECT_EQ(edges(), "gggg");
    }
}

TEST_F(PageScene, SaysThatAPhotoWasNotSaved)
{
    open();
    book->saveScreenshot();
    frames(2);
    EXPECT_TRUE(find<zu::AlertDialog2>());
}

TEST_F(PageScene, GridRefusesWhatItCannotDo)
{
    open();
    // One point along a side is too few, two are enough. Their indices are 0 and 1, so 2 is
    // refused below.
    EXPECT_THROW(GridNode::create({10, 10}, {1, 2}, {}), std::runtime_error);
    GridNode* grid = GridNode::create({10, 10}, {2, 2}, {});
    EXPECT_THROW(grid->setVertex({2, 0}, {}), std::runtime_error);
    // A page turn bends a grid, and the book scene is none.
    EXPECT_THROW(PageTurn::create(1)->startWithTarget(book), std::runtime_error);
}

TEST_F(PageScene, MenuOpensTheBookByItselfOnlyOnce)
{
    UserDefaults::setInt("currentBuildNumber", 99);
    // The flag is only what each pass expects; nothing here sets it. The first start has to find
    // the setting untouched, and the second finds what the first one left.
    for (const bool isFirstRun : {true, false}) {
        start("en", {"tablet", 342, 192, 40});
        director.replaceScene(MenuScene::scene());
        seconds(4);
        EXPECT_EQ(find<MainScene>() != nullptr, isFirstRun);
        // The release notes stay away when the book opens by itself and come with the second
        // start.
        EXPECT_EQ(find<zu::ReleaseNotesDialog>() == nullptr, isFirstRun);
    }
    EXPECT_THAT(log.failures(), IsEmpty());
}

} // namespace
