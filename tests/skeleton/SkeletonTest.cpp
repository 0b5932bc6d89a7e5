/*
 * Plays the small puppet skeleton and checks its motion through one number pair, the rounded
 * centre of the red square. The fixture writes the puppet's files and builds a figure, and each
 * test then plays animations on tracks and advances time, which adds up from call to call. Further
 * tests cover completion listeners and files that must be refused.
 */
#include "platform/skeleton/Skeleton.h"

#include "Puppet.h"
#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "support/CapturedLog.h"

#include <gtest/gtest.h>

namespace {

using pelio2d::Ref;
using skeleton::Entry;
using skeleton::Skeleton;

class Skeletons : public testing::Test {
protected:
    Skeletons()
    {
        pelio2d::Director::shared().setView(pelio2d::View::create("skeleton"));
        puppet::write(files.package);
        figure = create();
    }
    static Skeleton* create(float scale = 1) { return Skeleton::create("puppet.json", "puppet_full.atlas", scale); }

    /// The centre of the square after a step, as "x y".
    std::string after(float seconds)
    {
        // Corners 0 and 2 lie opposite each other, so their mean is the centre however the square
        // is turned or scaled.
        figure->advance(seconds);
        const auto corners = figure->outline(0);
        const pelio2d::Vec2 centre = (corners.at(0) + corners.at(2)) * 0.5f;
        return std::to_string(std::lround(centre.x)) + " " + std::to_string(std::lround(centre.y));
    }

    // Members are destroyed in reverse order, so the figure goes first and the host last.
    desktop::HeadlessHost host;
    support::TempPackage files{BOOK_TEST_OUTPUT};
    Ref<Skeleton> figure;
};

// The steps add up to the times 0.25, 0.75, 1.25 and 2.75.
TEST_F(Skeletons, FollowTheCurvesOfTheirKeys)
{
    figure->play(0, "curves", false, false);
    EXPECT_EQ(after(0.25), "10 0") << "before the first key";
    EXPECT_EQ(after(0.5), "10 0") << "step";
    EXPECT_EQ(after(0.5), "30 0") << "smooth";
    EXPECT_EQ(after(1.5), "84 0") << "after the last key";
}

// At 0.25 "right" on track 2 wins over "up" with (25, 0). The figure's scale makes that 50, the
// root's x scale 100, and its turn by 90 degrees gives "0 100".
TEST_F(Skeletons, ApplyTracksUpwardsAndKeepTheLastPose)
{
    figure = create(2);
    figure->play(2, "right", false, false);
    figure->play(1, "up", false, false);
    figure->play(0, "turn", false, false);
    EXPECT_EQ(after(0.25), "0 100");
    EXPECT_FALSE(figure->play(2, "unknown", false, false));
    figure->clear(1);
    // A paused entry holds its pose at 0.25; once resumed it reaches 0.5 and so twice the
    // distance.
    figure->current(2)->setPaused(true);
    EXPECT_EQ(after(0.25), "0 100");
    figure->current(2)->setPaused(false);
    EXPECT_EQ(after(0.25), "0 200");
}

TEST_F(Skeletons, BlendEvenlyAndRunBackwardsOnlyAtFullStrength)
{
    figure->setMix("up", "right", 0.4f);
    figure->play(0, "up", true, false);
    const Ref<Entry> entry = figure->play(0, "right", false, true);
    // A quarter of the mix has passed: y is 40 * 0.75 = 30 and x is 10 * 0.25 = 2.5, rounded to 3.
    // The new animation still runs forwards here; after the mix, at 0.8, it is read from its end,
    // which gives 20.
    EXPECT_EQ(after(0.1f), "3 30");
    EXPECT_EQ(after(0.1f), "10 20");
    EXPECT_TRUE(entry->isMixing());
    EXPECT_EQ(after(0.6f), "20 0");
    EXPECT_FALSE(entry->isMixing());
}

TEST_F(Skeletons, ReportEachCompletionToListenersThatMayChangeAnything)
{
    int rounds = 0, ends = 0;
    figure->play(0, "right", true, false)->onComplete([&](Entry&) { ++rounds; });
    figure->play(1, "up", false, false)->onComplete([&](Entry&) { ++ends; });
    // The looping track completes at 1 and 2, then at 3 in the next step; the other completes
    // once.
    figure->advance(2.5);
    figure->advance(1);
    EXPECT_EQ(rounds, 3);
    EXPECT_EQ(ends, 1);

    figure->play(1, "up", false, false)->onComplete([&](Entry&) { ADD_FAILURE() << "it was cleared"; });
    figure->current(0)->onComplete([&](Entry& entry) {
        // The step of 2 crosses two more round ends. A second call would use figure after it was
        // set to null, so the listener removes itself first.
        entry.onComplete(nullptr);
        figure->clear(1);
        figure = nullptr;
    });
    // The pool lets go of its references first, so that setting figure to null inside the listener
    // can destroy the skeleton while advance is still running.
    pelio2d::Object::emptyPool();
    figure->advance(2);
    EXPECT_FALSE(figure);
}

TEST_F(Skeletons, RefuseDamagedFilesWithOneLine)
{
    const struct {
        const char *sound, *damaged;
    } cases[] = {
        {"{", "["},
        {"\"bones\"", "\"other\""},
        {"\"parent\": \"root\"", "\"parent\": \"Arm\""},
        {"\"show\": \"Square\"", "\"show\": \"none\""},
        {"\"region\": \"red\"", "\"region\": \"blue\""},
        {"[20, 20]", "[20, 1e300]"},
        {"\"hull\": 3", "\"hull\": 5"},
        {"0, 3, 1]", "0, 4, 1]"},
        {"0, 3, 1]", "0, 3]"},
        {"[[0.5, 0.5], ", "["},
        {"[1, 100, 0]", "[2, 100, 0]"},
        {"[1, 20, 0,", "[0.1, 20, 0,"},
        {"[[0, 90]]", "[[0]]"},
        {"ffffff00", "white"},
        {"[0, 0, 1, 1]", "[0, 0]"},
        {"puppet.png", "missing.png"},
    };
    // Each round damages fresh copies in one place. Among the cases are a bone that is its own
    // parent, a key past the animation's length, keys out of order, and a triangle index of 4 with
    // only four points.
    for (const auto& [sound, damaged] : cases) {
        std::string data = puppet::data, atlas = puppet::atlas;
        // A piece that is not in the skeleton text is taken to be in the atlas.
        std::string& text = data.find(sound) != data.npos ? data : atlas;
        text.replace(text.find(sound), std::string(sound).size(), damaged);
        files.put("puppet.json", data);
        files.put("puppet_full.atlas", atlas);
        // A new log for each case keeps the count of failures to this one file.
        support::CapturedLog log;
        EXPECT_FALSE(create()) << damaged;
        EXPECT_EQ(log.failures().size(), 1u) << damaged;
        EXPECT_TRUE(log.contains("puppet")) << damaged;
    }
}

} // namespace
