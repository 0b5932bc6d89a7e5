/*
 * Steps through films by hand and checks which frame is shown, when callbacks run and when playing
 * ends. proof.dud has the frames 0 to 12, and 0.1 of time is enough for one step, so no clock is
 * needed. Two tests go below Core: one measures the memory that a Dao keeps for long films, the
 * other checks how an AnimSet strings its parts together into one timeline.
 */
#include "AnimationFixture.h"
#include "Film.h"

#include "animation/CallbackPool.h"

#include <malloc.h>
#include <vector>

namespace DUD {

namespace {

using Playing = AnimationFixture;

constexpr float step = 0.1f;
constexpr uint32_t end = Core::ANIM_SEEK_END;

// Core's number is one higher than the frame's index. Before a frame has been drawn it must not be
// used: 0 - 1 would wrap to 4294967295.
uint32_t shown(Core& core)
{
    return core.getRealLastRenderedFrame() - 1;
}

// The first entry of frames is what play() itself shows, so a list of n frames takes n - 1
// updates. With a range of 2 to 4, looping shows 4 and goes back to 2, while pausing rests one
// frame behind, on 5. Without an end, looping turns back after 11 and pausing rests on 12.
TEST_F(Playing, RunsThroughItsRangeAndEndsAsTold)
{
    const struct {
        const char* what;
        const char* set;
        unsigned char endAction;
        uint32_t a, b;
        std::vector<uint32_t> frames;
        int ends;
        bool plays;
    } cases[] = {
        {"a loop leaves out the last frame", "", 2, 9, end, {9, 10, 11, 9, 10}, 1, true},
        {"a pause shows it", "", 1, 9, end, {9, 10, 11, 12, 12, 12}, 1, false},
        {"a range loops with its end", "", 2, 2, 4, {2, 3, 4, 2, 3, 4, 2}, 2, true},
        {"a range pauses behind its end", "", 1, 2, 4, {2, 3, 4, 5, 5}, 1, false},
        {"stop returns to where the range began when it was asked for", "", 0, 10, end, {10, 11, 0, 0}, 1, false},
        {"a named range plays its own frames", "middle", 2, 0, end, {3, 4, 5, 3}, 1, true},
        {"forwards and backwards", "there and back", 1, 0, end, {0, 1, 2, 2, 1, 0, 0}, 1, false},
        {"one frame inside a longer film ends at once", "one", 1, 0, end, {4, 4, 4}, 1, false},
        {"one frame loops", "one", 2, 0, end, {4, 4, 4}, 2, true},
        {"an unknown set is the whole film", "none", 2, 0, 1, {0, 1, 0}, 1, true},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        auto core = open("proof.dud");
        int ends = 0;
        core->addCallback(*new Callback(Callback::CALLBACK_TYPE_ENDFRAME, [&](Callback*) { ++ends; }));
        core->setAnimSet(one.set);
        core->setEndAction(one.endAction);
        core->play(one.a, one.b);
        std::vector<uint32_t> frames{shown(*core)};
        while (frames.size() < one.frames.size()) {
            core->update(step);
            frames.push_back(shown(*core));
        }
        EXPECT_EQ(frames, one.frames);
        EXPECT_EQ(ends, one.ends);
        EXPECT_EQ(core->isPlaying(), one.plays);
    }
}

TEST_F(Playing, ResumedBehindTheEndOfARangeStaysInIt)
{
    auto core = open("proof.dud");
    core->setAnimSet("middle");
    // The 2 counts within the set: "middle" plays 3, 4 and 5, so this begins at 5, and the first
    // update moves on to 6, the frame behind the set.
    core->play(2, end);
    for (int i = 0; i < 5; ++i) {
        core->update(step);
        core->resume();
        EXPECT_EQ(shown(*core), 6u);
    }
    core->seek(end);
    EXPECT_EQ(shown(*core), 6u);
    core->resume();
    core->update(step);
    EXPECT_EQ(shown(*core), 3u) << "behind the end marker the set begins again";
}

TEST_F(Playing, StepsOneFrameAtMostAndCollectsShortTimes)
{
    auto core = open("proof.dud");
    EXPECT_FALSE(core->update(1)) << "it begins paused";
    core->play(0, end);
    // A time of 5 would be enough for fifty frames, yet one step is made and the rest is
    // forgotten. Otherwise the 0.04 below would already bring the next frame.
    EXPECT_TRUE(core->update(5));
    EXPECT_EQ(shown(*core), 1u);
    EXPECT_FALSE(core->update(0.04f));
    EXPECT_FALSE(core->update(0.04f));
    EXPECT_TRUE(core->update(0.04f));
    // The three times 0.04 left 0.02 over. Had it been kept, 0.08 more would make 0.1 and bring a
    // frame.
    EXPECT_FALSE(core->update(0.08f)) << "what was left over is dropped";
}

TEST_F(Playing, CallsBackAfterTheFrameIsThere)
{
    auto core = open("proof.dud");
    std::vector<std::string> calls;
    auto listen = [&](const std::string& type) {
        // type is captured by value, since the string that listen() refers to is gone when the
        // callback runs.
        auto* callback = new Callback(type, [&calls, type](Callback* self) {
            calls.push_back(type + " " + std::to_string(shown(*self->getParent())) +
                            (self->getParent()->isPlaying() ? "" : " paused"));
        });
        core->addCallback(*callback);
        return callback;
    };
    Callback* normal = listen(Callback::CALLBACK_TYPE_NORMAL);
    normal->reset(11, [&calls](Callback* self) {
        calls.push_back("eleven");
        // It dies with this call, and the others still run.
        self->getParent()->removeCallback(*self);
    });
    listen(Callback::CALLBACK_TYPE_ENDFRAME);
    listen(Callback::CALLBACK_TYPE_EVERYFRAME);
    core->play(10, end);
    core->update(step);
    core->update(step);
    // play() itself calls nobody, so frame 10 is missing. At the end the core is already paused
    // when the callbacks run, and "everyframe" comes before "endframe" although it was added
    // later.
    EXPECT_EQ(calls,
              (std::vector<std::string>{"eleven", "everyframe 11", "everyframe 12 paused", "endframe 12 paused"}));
}

TEST_F(Playing, AnotherAnimationMayStepInsideACallback)
{
    auto core = open("proof.dud"), other = open("proof.dud");
    int calls = 0;
    other->play(0, end);
    // While core is still calling its callbacks, other makes a whole step of its own. If the two
    // shared their place in the list or their parent, the second callback could be missed,
    // repeated or given the wrong core.
    core->addCallback(*new Callback(Callback::CALLBACK_TYPE_EVERYFRAME, [&](Callback*) { other->update(step); }));
    core->addCallback(*new Callback(Callback::CALLBACK_TYPE_EVERYFRAME, [&](Callback* self) {
        ++calls;
        EXPECT_EQ(self->getParent(), core.get());
    }));
    core->play(0, end);
    core->update(step);
    EXPECT_EQ(calls, 1);
}

TEST_F(Playing, ComesBackAfterItsGlResourcesWereDropped)
{
    auto core = open("proof.dud"), bystander = open("proof.dud");
    bystander->play(0, end);
    core->seek(5);
    core->clearGLResources();
    // The bystander draws while the first core has no GL resources, so clearing them must not take
    // away anything that both use.
    bystander->update(step);
    core->initializeGLResources();
    EXPECT_EQ(shown(*core), 5u);
    EXPECT_EQ(colourAt(*core, 65, 60), pelio2d::ByteColour(0, 255, 0, 255));
    EXPECT_EQ(colourAt(*bystander, 65, 60), pelio2d::ByteColour(0, 255, 0, 255));
}

TEST(LongFilms, TakeNoMoreMemoryThanShortOnes)
{
    using namespace film;
    auto memoryOf = [](u16 frames) {
        Film film;
        auto group = std::make_unique<KBF::BlockMappedGroup>();
        group->getHead().id = 4;
        Bytes offsets(10.f, 10.f);
        for (u16 i = 0; i < frames; ++i) {
            // A frame has 5003 bytes of commands, so 1000 frames hold about 5 MB. The test allows
            // 32 bytes for each, which fails if commands stay in memory after a seek.
            Bytes commands(u16(5));
            commands.text += std::string(5000, '\6') + '\0';
            group->addBlock(film::group(0, data(5, commands)));
            offsets.add(0.f).add(0.f);
        }
        film.add(data(0, Bytes(u16(0), frames, u16(10), u16(10), u16(25), u16(0))));
        film.add(data(9, offsets));
        film.add(std::move(group));
        film.save();

        size_t before = mallinfo2().uordblks;
        Dao dao(path());
        dao.open();
        for (u16 i = 0; i < frames; i += 7)
            dao.seekToFrame(i);
        // dao is still alive when this is computed, so what it holds counts.
        return mallinfo2().uordblks - before;
    };
    // A place in the file and one on the stage is all that a frame leaves behind.
    EXPECT_LT(memoryOf(1000), memoryOf(10) + 1000 * 32);
}

TEST(AnimSets, AskForASeekWhereTheTimelineJumps)
{
    AnimSet set(AnimRange(0, 2));
    set.addPart({10, 11});
    set.addPart({1, 0});
    // The last part ends at the largest 32-bit number, where a loop that runs while frame <= end
    // would never stop.
    set.addPart({0xFFFFFFFE, 0xFFFFFFFF});
    EXPECT_EQ(set.getTimeline(), (std::vector<uint32_t>{0, 1, 2, 10, 11, 1, 0, 0xFFFFFFFE, 0xFFFFFFFF}));
    std::string seeks;
    for (uint32_t position = 0; position <= set.getFramesCount(); ++position) {
        set.setPosition(position);
        seeks += set.needToSeek() ? 'x' : '-';
    }
    // A seek is needed at the start, wherever the next frame is not the one before plus 1, which
    // includes the backward step from 1 to 0, and behind the end.
    EXPECT_EQ(seeks, "x--x-xxx-x");
    EXPECT_EQ(set.seekTo(9), AnimSet::noFrame);
    EXPECT_EQ(set.getPosition(), 9u);
    EXPECT_THROW(set.addPart({0, 0xFFFFFFFF}), Exception) << "four billion frames do not fit into memory";
}

} // namespace

} // namespace DUD
