/*
 * Builds film files with chosen damage, or spoils bytes of proof.dud, and checks which exception
 * comes and that no GL object stays behind. A Film starts out with the blocks a film needs except
 * its frames; a test adds what it wants, saves, and then opens the same file through path(). Most
 * damage is met on opening, but one film fails only while it plays, and a few odd ones are sound
 * and must open.
 */
#include "AnimationFixture.h"
#include "Film.h"

#include <fstream>
#include <functional>
#include <iterator>
#include <random>

namespace DUD {

namespace {

using Damage = AnimationFixture;
using namespace film;

std::unique_ptr<KBF::Block> nested(int levels)
{
    std::unique_ptr<KBF::Block> block = data(5, redHalf);
    while (levels--)
        block = group(1, std::move(block));
    return block;
}

/// The code of what opening the film throws, or 0.
int refusal(const std::function<std::unique_ptr<Core>()>& open)
{
    try {
        // The returned core is dropped at once, so its GL objects are gone before the caller
        // counts them.
        open();
        return 0;
    } catch (const Exception& error) {
        return error.getCode();
    } catch (const KBF::Exception& error) {
        return error.getCode();
    }
}

TEST_F(Damage, IsRefusedWithItsCodeAndLeavesNothingBehind)
{
    const struct {
        const char* what;
        int code;
        std::function<void(Film&)> make;
    } cases[] = {
        {"sound", 0, [](Film& film) { film.frame(data(5, redHalf)); }},
        {"a mask around nothing and a polygon without points", 0,
         [](Film& film) {
             // frame() takes a single block, so this frame with two is put together by hand.
             // Polygon 1 is Film's second one, whose count of points is 0.
             film.add(group<KBF::BlockMappedGroup>(
                 4, group(0, group(3), data(5, Bytes(u16(5), u8(4), u16(1), u8(4), u16(0), u8(0))))));
         }},
        {"thirty matrices before a polygon", 0,
         [](Film& film) {
             Bytes commands{u16(5)};
             for (int i = 0; i < 30; ++i)
                 commands.add(u8(1)).add(u16(0));
             film.frame(data(5, commands.add(u8(4)).add(u16(0)).add(u8(0))));
         }},
        {"no frames", 0x5003, [](Film&) {}},
        {"fewer frames than it says", 0x5003, [](Film& film) { film.add(group<KBF::BlockMappedGroup>(4)); }},
        {"no frame at all", 0x5003,
         [](Film& film) {
             // Film has already added a block 0 that says one frame. This later one says none and
             // has to win, or the film would open.
             film.add(data(0, Bytes(u16(0), u16(0), u16(10), u16(10), u16(25), u16(0))));
             film.frame(data(5, redHalf));
         }},
        {"frames that are no group", 0x5003, [](Film& film) { film.add(data(4, redHalf)); }},
        {"a block of an unknown type", 0x4000,
         [](Film& film) {
             film.frame(data(5, redHalf));
             std::unique_ptr<KBF::Block> block = data(7, Bytes());
             block->getHead().type = 9;
             film.add(std::move(block));
         }},
        {"a picture larger than its block", 0x5003,
         [](Film& film) {
             // The block holds four bytes, just the two sizes. 32768 x 32768 is 2^30 pixels; at
             // four bytes each that is 2^32, which is 0 in 32 bits, so a length computed that way
             // would seem to fit.
             film.add(group<KBF::BlockMappedGroup>(1, data(0, Bytes(u16(32768), u16(32768)))));
             film.frame(data(5, redHalf));
         }},
        {"a frame set of four billion frames", 0x5003,
         [](Film& film) {
             // With both ends counted, a pair of 0 and 65535 spans 65536 frames; 65535 pairs make
             // 4294901760, out of a block of 262144 bytes.
             Bytes set(u16(0), u16(65535));
             for (int i = 0; i < 65535; ++i)
                 set.add(u16(0)).add(u16(65535));
             film.add(group(6, data(0, set)));
             film.frame(data(5, redHalf));
         }},
        {"a picture of no size", 0x4000,
         [](Film& film) {
             film.add(data(9, Bytes(0.f, 10.f, 0.f, 0.f)));
             film.frame(data(5, redHalf));
         }},
        {"an unknown block in a frame", 0x4100, [](Film& film) { film.frame(data(4, redHalf)); }},
        {"an unknown command", 0x4100, [](Film& film) { film.frame(data(5, Bytes(u16(5), u8(7)))); }},
        {"a matrix that is not there", 0x4100,
         [](Film& film) { film.frame(data(5, Bytes(u16(5), u8(1), u16(1), u8(0)))); }},
        {"a colour that is not there", 0x4100,
         [](Film& film) { film.frame(data(5, Bytes(u16(5), u8(2), u16(1), u8(0)))); }},
        {"a picture that is not there", 0x4100,
         [](Film& film) { film.frame(data(5, Bytes(u16(5), u8(3), u16(0), u8(0)))); }},
        {"a polygon that is not there", 0x4100,
         [](Film& film) { film.frame(data(5, Bytes(u16(5), u8(4), u16(2), u8(0)))); }},
        {"commands without an end, inside an open mask", 0x4100,
         [](Film& film) { film.frame(group(3, data(5, Bytes(u16(5), u8(6), u8(6))))); }},
        {"layers nested without end", 0x4100, [](Film& film) { film.frame(nested(5000)); }},
    };

    // A sound film is opened and dropped first, so that GL objects which outlast a film, if there
    // are any, are already counted.
    open("proof.dud");
    const int before = glObjects();
    GLint framebuffer, after;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &framebuffer);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        Film film;
        one.make(film);
        film.save();
        EXPECT_EQ(refusal([] { return open(path()); }), one.code);
        EXPECT_EQ(glObjects(), before);
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &after);
        EXPECT_EQ(after, framebuffer);
        EXPECT_FALSE(glIsEnabled(GL_STENCIL_TEST));
    }
    EXPECT_EQ(refusal([] { return open("missing.dud"); }), 0x5002);
}

TEST_F(Damage, ThatLeavesFramesWithoutBoundsIsNamed)
{
    Film film;
    // Block 9 holds the size and then a pair for each frame. Film wrote one pair, so the second of
    // these two frames has none.
    film.add(data(0, Bytes(u16(0), u16(2), u16(10), u16(10), u16(25), u16(0))));
    film.add(group<KBF::BlockMappedGroup>(4, group(0), group(0)));
    film.save();
    try {
        open(path());
        FAIL();
    } catch (const Exception& error) {
        EXPECT_NE(std::string(error.what()).find("block 9"), std::string::npos) << error.what();
    }
}

TEST_F(Damage, OfSingleBytesDoesNoHarm)
{
    std::ifstream stream(BOOK_TEST_PACKAGE "/proof.dud", std::ios::binary);
    const std::string whole{std::istreambuf_iterator<char>(stream), {}};
    open("proof.dud");
    const int before = glObjects();
    // The fixed seed gives the same 300 files in each run, so a failure can be repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 300; ++round) {
        std::string damaged = whole;
        if (round % 3 == 0)
            damaged.resize(random() % whole.size());
        else
            damaged[random() % whole.size()] = char(random());
        std::ofstream(path(), std::ios::binary) << damaged;
        // The code is ignored, as a damaged film may open or be refused; an exception that
        // refusal() does not catch still fails the test. A step moves one frame at most, so
        // thirteen take a film as long as proof.dud past its end and round again.
        refusal([] {
            auto core = open(path(), 0.5f);
            core->setEndAction(Core::END_ACTION_REPEAT);
            core->play(0, Core::ANIM_SEEK_END);
            for (int frame = 0; frame < 13; ++frame)
                core->update(1000);
            return core;
        });
    }
    EXPECT_EQ(glObjects(), before);
}

TEST_F(Damage, EndsThePlayingButNotTheAnimation)
{
    Film film;
    film.add(data(0, Bytes(u16(0), u16(2), u16(10), u16(10), u16(25), u16(0))));
    film.add(data(9, Bytes(10.f, 10.f, 0.f, 0.f, 0.f, 0.f)));
    // In a first frame the unknown command 7 is refused on opening. Here it stands in the second,
    // so the film opens and shows frame 0, and the first update throws.
    film.add(group<KBF::BlockMappedGroup>(4, group(0, data(5, redHalf)), group(0, data(5, Bytes(u16(5), u8(7))))));
    film.save();
    auto core = open(path());
    core->play(0, Core::ANIM_SEEK_END);
    EXPECT_THROW(core->update(1), Exception);
    EXPECT_FALSE(core->update(1)) << "one exception is enough";
    core->seek(0);
    EXPECT_EQ(colourAt(*core, 2, 5), pelio2d::ByteColour(255, 0, 0, 255));
}

TEST_F(Damage, DoesNotIncludeOneFrameOrALargeStage)
{
    Film film;
    film.add(data(0, Bytes(u16(0), u16(1), u16(60000), u16(10), u16(25), u16(0))));
    film.frame(data(5, redHalf));
    film.save();
    auto core = open(path());
    GLint most;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    // With a limit of 16384, for instance, the count must be about 0.27.
    EXPECT_FLOAT_EQ(core->getMultisamplesCount(), most / 60000.f) << "a stage too large for GL is drawn smaller";

    int ends = 0;
    core->addCallback(*new Callback(Callback::CALLBACK_TYPE_ENDFRAME, [&](Callback*) { ++ends; }));
    core->play(0, Core::ANIM_SEEK_END);
    core->update(1);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(core->isPlaying());
}

} // namespace

} // namespace DUD
