/*
 * Drives the sample book's main scene and checks which line of a page is being read and when the
 * book moves to another page. Two things show the progress: messages in the captured log, and the
 * "spoken" pseudo class on the children of the element "text". A test opens a page, waits for a
 * state, then acts by key, tap or a call on the scene. Waiting moves time in long steps, so tests
 * about frame counts step the frames themselves.
 */
#include "controls/forms/ElementFormControl.h"
#include "document/elements/ElementDocument.h"
#include "pages/RML.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/package/UserDefaults.h"
#include "screens/book/MainScene.h"
#include "support/BookFixture.h"

#include <algorithm>

namespace {

using namespace pelio2d;
using testing::HasSubstr;

/// The sample book as a child reads it: the pages speak their lines, and lanterns.txt knows what has happened before.
class Story : public support::BookFixture {
protected:
    void openPage(int number, const std::string& before = "")
    {
        // The book's memory is written before the start, so that it is in place whenever the book
        // reads it. The scene begins with page 1, and other pages replace it once that start is
        // logged.
        support::writeFile(files.writable + "lanterns.txt", before);
        start("en", support::smallTablet);
        director.replaceScene(MainScene::scene());
        await(started(1));
        book = find<MainScene>();
        if (number > 1) {
            constexpr int withoutAnimation = 7;
            book->replaceScene("rml/page" + std::to_string(number) + ".rml", withoutAnimation);
            await(started(number));
        }
    }
    static std::string started(int page) { return "Page " + std::to_string(page) + " has started"; }
    /// In long frames: a line takes seconds.
    template <class Condition>
    [[nodiscard]] bool happens(Condition condition)
    {
        // The condition is tested before each step, so one that already holds takes no time. A
        // thousand steps of 0.09 give up after about 90 seconds.
        for (int frame = 0; frame < 1000 && !condition(); ++frame)
            seconds(0.09);
        return condition();
    }
    void await(const std::string& logged)
    {
        ASSERT_TRUE(happens([&] { return log.contains(logged); })) << logged;
    }

    static Folio::Core::Element* element(const char* id) { return find<RML>()->getDocument()->GetElementById(id); }
    static Folio::Core::Element* line(int number) { return element("text")->GetChild(number - 1); }
    static void tapLine(int number)
    {
        // The offset counts down from the top and the click up from the bottom. In a view 700
        // high, a line at (40, 100) is clicked at (45, 595), 5 units inside its corner.
        const auto place = line(number)->GetAbsoluteOffset();
        find<RML>()->simulateClick(int(place.x) + 5, int(find<RML>()->getContentSize().height - place.y) - 5);
    }
    /// The number of the line that is being read; 0 is none.
    static int spokenLine()
    {
        for (int number = element("text")->GetNumChildren(); number > 0; --number)
            if (line(number)->IsPseudoClassSet("spoken"))
                return number;
        return 0;
    }

    MainScene* book = nullptr;
};

TEST_F(Story, ReadsTheLineAgainThatTheContentsHaveCutOff)
{
    openPage(1);
    ASSERT_TRUE(happens([] { return spokenLine() == 2; }));
    book->showContentView();
    await("The contents are open");
    book->hideContentView();
    seconds(0.6);
    ASSERT_TRUE(happens([] { return spokenLine() != 0; }));
    EXPECT_EQ(spokenLine(), 2);
    EXPECT_TRUE(happens([] { return spokenLine() == 3; })) << "the story goes on";
}

TEST_F(Story, ReadsOnWhenNobodyWaitsForTheDownloadOfTheNextPage)
{
    openPage(9);
    ASSERT_TRUE(happens([] { return spokenLine() == 2; }));
    book->onNextButton();
    // No frame runs in between, so the voice must have stopped by the time onNextButton returns.
    EXPECT_EQ(spokenLine(), 0);
    key(KeyCode::Back);
    ASSERT_TRUE(happens([] { return spokenLine() != 0; }));
    EXPECT_EQ(spokenLine(), 2);
}

TEST_F(Story, ReadsNothingBehindTheDialogsOfTheDownload)
{
    openPage(9);
    ASSERT_TRUE(happens([] { return spokenLine() == 2; }));
    book->onNextButton();
    await("Connection refused");
    // The page counts frames, and the notice seconds.
    frames(60);
    EXPECT_FALSE(log.contains(started(10)));
    EXPECT_EQ(spokenLine(), 0);
}

TEST_F(Story, AutoplayWaitsForALineThatTheChildHasTapped)
{
    openPage(1, "mode 2\n");
    await("Page 1 is done");
    tapLine(1);
    ASSERT_EQ(spokenLine(), 1);
    // Autoplay counts frames, and no voice goes on in these.
    director.setFixedStep(0.0001);
    frames(250);
    EXPECT_EQ(spokenLine(), 1);
    EXPECT_FALSE(log.contains(started(2)));
    await(started(2));
}

TEST_F(Story, AutoplayLeavesAHalfWrittenWishToTheChild)
{
    openPage(7, "mode 2\n");
    dynamic_cast<Folio::Controls::ElementFormControl&>(*element("wish")).SetValue("A sledge and");
    ASSERT_TRUE(happens([] { return spokenLine() == 2; }));
    ASSERT_TRUE(happens([] { return spokenLine() == 0; }));
    frames(150);
    EXPECT_FALSE(log.contains("lantern hangs"));
}

TEST_F(Story, ASolvedDoorLeadsOnAtOnce)
{
    // There is no further wait: the page must be done by the step in which its start is logged.
    openPage(2, "lantern2 lit\nlantern3 lit\n");
    EXPECT_TRUE(log.contains("Page 2 is done"));
}

TEST_F(Story, ADoubleTapInTheContentsStartsAPageOnce)
{
    openPage(1);
    book->showContentView();
    await("The contents are open");
    seconds(0.6);
    // Drops the start that openPage caused, so that only those after the double tap are counted.
    log.clear();
    const Vec2 middle = director.visibleArea().centre();
    tap(middle);
    tap(middle);
    seconds(2);
    const std::vector<std::string> lines = log.lines();
    EXPECT_EQ(std::count(lines.begin(), lines.end(), started(1)), 1);
}

} // namespace
