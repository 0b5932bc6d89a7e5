/*
 * Plays input files against a headless host or against replaced surroundings and checks what
 * arrives and when. The tests pass the time to play() themselves, so waiting costs no real time
 * and the results do not depend on the machine. The first test follows touches through the
 * director to a layer; the others replace the log, the pictures and the search for nodes with
 * lambdas to watch the input's clock and its decision to give up.
 */
#include "desktop/InputFile.h"
#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/Layer.h"
#include "platform/engine/scene/Scene.h"
#include "support/TempPackage.h"

#include <fstream>
#include <gmock/gmock.h>
#include <optional>

using namespace pelio2d;

namespace {

// Writes down the touches it hears as one line per event, such as "began 0@300,200 1@500,400".
// Rounding hides the small errors that scaling to the frame size brings.
struct Listening : Layer {
    std::vector<std::string> heard;

    void note(const char* what, const Touches& touches)
    {
        std::string line = what;
        for (auto& touch : touches)
            line += " " + std::to_string(touch->id()) + "@" + std::to_string(std::lround(touch->location().x)) + "," +
                    std::to_string(std::lround(touch->location().y));
        heard.push_back(line);
    }
    void onTouchesBegan(const Touches& touches, Event&) override { note("began", touches); }
    void onTouchesMoved(const Touches& touches, Event&) override { note("moved", touches); }
    void onTouchesEnded(const Touches& touches, Event&) override { note("ended", touches); }
};

} // namespace

TEST(InputFile, fingersLandWhereTheFileSaysOnEveryFrameSize)
{
    const std::string path = BOOK_TEST_OUTPUT "/fingers.txt";
    // The lines are out of order on purpose: the input must sort them by time. Fingers 5 and 9
    // arrive as the touch ids 0 and 1.
    std::ofstream(path) << "0.2 up 5 310 220\n0.2 up 9 500 400\n0 down 5 300 200\n0 down 9 500 400\n"
                           "0.1 move 5 310 220\n";
    for (auto [width, height] : {std::pair(1366, 768), std::pair(800, 600), std::pair(2400, 1080)}) {
        desktop::HostOptions options;
        options.width = width;
        options.height = height;
        desktop::HeadlessHost host(options);
        Director& director = Director::shared();
        director.setView(View::create("test"));
        Ref<Scene> scene = Scene::create();
        Ref<Listening> layer = Ref<Listening>::adopt(new Listening);
        layer->init();
        layer->setTouchEnabled(true);
        scene->addChild(layer);
        director.replaceScene(scene);
        // One frame lets the replaced scene take its place before touches are sent to it.
        host.frames(1);

        auto input = desktop::InputFile::read(path);
        ASSERT_TRUE(input);
        // Nothing is due at 0.05. At 0.3 both lifts from 0.2 are overdue and arrive together in
        // one event.
        for (double now : {0.0, 0.05, 0.1, 0.3})
            input->play(now);
        EXPECT_THAT(layer->heard,
                    testing::ElementsAre("began 0@300,200 1@500,400", "moved 0@310,220", "ended 0@310,220 1@500,400"))
            << width << " x " << height;
        director.replaceScene(Scene::create());
        host.frames(1);
    }
}

TEST(InputFile, itsClockStandsStillWhileItWaits)
{
    auto input = desktop::InputFile::read(
        support::writeFile(BOOK_TEST_OUTPUT "/waiting.txt", "1 await log ready\n+2 picture late\n"));
    ASSERT_TRUE(input);
    double now = 0, taken = 0;
    input->surroundings.takeLogLine = [&](auto& text) { return text == "ready" && now >= 5; };
    input->surroundings.keepPicture = [&](auto&) { taken = now; };
    for (; now < 10; ++now)
        input->play(now);
    EXPECT_EQ(taken, 7);
    EXPECT_TRUE(input->hasEnded());
}

TEST(InputFile, givesUpAtOnceWhenOnlyTheSleepingBookCouldHelp)
{
    const struct {
        const char* line;
        // With the book in the background no node can appear, so waiting for one or tapping it is
        // hopeless. A log line or a file may still come from elsewhere.
        bool givesUp;
    } cases[] = {{"await node lamp", true},   {"tap-on lamp", true},       {"await log ready", false},
                 {"await file diary", false}, {"key-until 6 lamp", false}, {"await gone lamp", false}};
    for (const auto& [line, givesUp] : cases) {
        // The later picture line keeps the input from being finished by its first line.
        auto input = desktop::InputFile::read(
            support::writeFile(BOOK_TEST_OUTPUT "/hopeless.txt", "0 " + std::string(line) + "\n9 picture late\n"));
        ASSERT_TRUE(input);
        input->surroundings.locate = [](auto&) { return std::nullopt; };
        input->surroundings.takeLogLine = [](auto&) { return false; };
        input->surroundings.keepPicture = [](auto&) {};
        bool isAway = false;
        input->surroundings.isAway = [&] { return isAway; };
        for (double now : {0.0, 0.1, 0.2})
            input->play(now);
        // As long as the book is awake, a node that is not found is no failure, just a reason to
        // wait.
        EXPECT_FALSE(input->hasFailed()) << line;
        isAway = true;
        input->play(0.3);
        EXPECT_EQ(input->hasFailed(), givesUp) << line;
    }
}
