/*
 * Writes mesh files byte by byte, loads them as TriSprites and checks their pixels, their geometry
 * and the refusal of damaged data. MeshFile holds each section as finished bytes, so a test can
 * replace one section and leave the rest valid. Meshes writes the result to one file name in the
 * test's package, and load or show reads it from there. A change of the file format has to be
 * followed in MeshFile::bytes and in its helpers.
 */
#include "EffectFixture.h"
#include "ui/effects/TriSprite.h"

namespace {

using namespace pelio2d;

template <class Value>
std::string bytesOf(const std::vector<Value>& values)
{
    return {reinterpret_cast<const char*>(values.data()), values.size() * sizeof(Value)};
}

// A block is its length in bytes as a 32-bit number, followed by the bytes. An empty one is
// therefore four zero bytes.
std::string block(const std::string& bytes)
{
    return bytesOf<int32_t>({int32_t(bytes.size())}) + bytes;
}

// A paint is four colour numbers, then the width, height and bytes per pixel of its texture, then
// the pixels. Three zeros and an empty block mean a plain colour.
std::string paint(const std::vector<float>& colour, const std::vector<int32_t>& format = {0, 0, 0},
                  const std::string& pixels = "")
{
    return bytesOf(colour) + bytesOf(format) + block(pixels);
}

/// A red diamond with its corners at (100, 0), (0, 100), (100, 200) and (200, 100) of the node.
struct MeshFile {
    // The outline repeats its first point to close itself. Heights are negative in the file and
    // positive in the node.
    std::string outline = block(bytesOf<float>({100, 0, 0, -100, 100, -200, 200, -100, 100, 0}));
    std::string positions = block(bytesOf<float>({100, 0, 0, -100, 200, -100, 100, -200, 0, -100, 200, -100}));
    // Four numbers for each of the six triangle corners. The first two are the place in the
    // texture, x / 200 and -y / 200. With a quarter turn the third is the share of the second
    // paint.
    std::string styles =
        block(bytesOf<float>({.5, 0, 1, 0, 0, .5, .5, 0, 1, .5, .5, 0, .5, 1, 0, 0, 0, .5, .5, 0, 1, .5, .5, 0}));
    float angle = 0;
    std::string first = paint({0, 0, 1, 1}), second = paint({1, 0, 0, 1});

    std::string bytes() const
    {
        return outline + positions + styles + bytesOf<float>({angle, 200, 200, 0, 0, 200, 200}) + first + second;
    }
};

struct Meshes : EffectFixture {
    TriSprite* load(const std::string& bytes, float scale = 1)
    {
        // The same file is overwritten at each call. The sprite is null if the bytes are refused.
        files.put("mesh.tri", bytes);
        return TriSprite::create("mesh.tri", scale);
    }

    TriSprite* show(const MeshFile& file, float scale = 1)
    {
        TriSprite* mesh = load(file.bytes(), scale);
        scene->removeAllChildren();
        scene->addChild(mesh);
        host.frames(1);
        return mesh;
    }
};

TEST_F(Meshes, ShowAColourAGradientOrTextures)
{
    MeshFile file;
    TriSprite* mesh = show(file, 3);
    EXPECT_EQ(colours({{300, 550}, {300, 50}, {50, 50}}), "rrk");
    // The fringe is two units wide whatever the scale: these pixels lie 0.7 and 2.8 outside.
    expectColour({149, 149}, {165, 0, 0});
    // A fringe that fades evenly over two units leaves 255 * (1 - 0.7 / 2) = 165 at the first
    // pixel and nothing at this one.
    expectColour({148, 147}, {0, 0, 0});
    mesh->setOpacity(128);
    host.frames(1);
    expectColour({300, 300}, {128, 0, 0});

    // Three quarters of the way up, the red second paint has a share of 0.25, so red is 64 and the
    // blue of the first paint 191.
    file.angle = float(M_PI_2);
    show(file);
    expectColour({100, 150}, {64, 0, 191});

    // The lengths are given because a string made from a literal alone would end at its first zero
    // byte.
    file.first = paint({0, 0, 0, 1}, {1, 1, 4}, std::string("\0\xff\0\xff", 4));
    file.second = paint({0, 0, 0, 1}, {1, 2, 3}, std::string("\xff\0\0\0\0\xff", 6));
    show(file);
    expectColour({100, 50}, {191, 64, 0});
    expectColour({100, 150}, {0, 191, 64});

    // Without the turn only the second paint shows. Its two pixels, red and blue, meet at height
    // 100 without a blend.
    file.angle = 0;
    show(file);
    EXPECT_EQ(colours({{100, 98}, {100, 101}}), "rb");
}

TEST_F(Meshes, KnowWhatIsInsideAndWhereALineCrosses)
{
    // The points for isInside are in the file's own size, in spite of the scale of 2: (100, 60) is
    // inside the diamond as written but outside the doubled one.
    TriSprite* mesh = load(MeshFile().bytes(), 2);
    // Also at the height of a corner, and on an edge.
    for (const Vec2 point : {Vec2(100, 60), {100, 100}, {20, 100}, {50, 50}, {100, 200}})
        EXPECT_TRUE(mesh->isInside(point)) << point.x << ", " << point.y;
    for (const Vec2 point : {Vec2(100, -60), {40, 40}, {20, 200}, {20, 0}, {170, 170}})
        EXPECT_FALSE(mesh->isInside(point)) << point.x << ", " << point.y;

    mesh->setPosition(1000, 10);
    std::vector<MathOperations::Collision> crossings;
    // A line that enters and leaves again adds nothing. The next one starts inside, and its one
    // crossing at (300, 300) of the doubled outline is reported with the node's position added.
    mesh->updateCollisionPoints(crossings, {-50, 300}, {450, 300});
    EXPECT_TRUE(crossings.empty());
    mesh->updateCollisionPoints(crossings, {200, 300}, {450, 300});
    ASSERT_EQ(crossings.size(), 1u);
    EXPECT_LT(crossings[0].point.distance({1300, 310}), 0.01f);
    EXPECT_EQ(std::tuple(crossings[0].firstIndex, crossings[0].secondIndex, crossings[0].sprite),
              std::tuple(2, 3, mesh));
    // Index 7 wraps around the five outline points to point 2, (100, 200), which is moved with the
    // node but not scaled.
    EXPECT_EQ(mesh->getPointWithIndexGlobal(7).distance({1100, 210}), 0);
}

TEST_F(Meshes, RefuseFilesThatAreCutShortOrLie)
{
    MeshFile whole;
    // The file ends with pixels, so cutting it short also tests the last block.
    whole.second = paint({1, 1, 1, 1}, {1, 1, 3}, "rgb");
    std::vector<std::string> damaged;
    for (size_t size = 0; size < whole.bytes().size(); ++size)
        damaged.push_back(whole.bytes().substr(0, size));
    // Some lies are sizes that only look right after arithmetic: 65536 * 65536 * 4 is 0 in 32
    // bits, and -1 * -1 * 4 is exactly the 4 bytes present. Others give too few or too many styles
    // for the six corners, or 15 bytes for a texture of 16.
    const std::pair<std::string MeshFile::*, std::string> lies[] = {
        {&MeshFile::outline, block("")},
        {&MeshFile::outline, bytesOf<int32_t>({-8})},
        {&MeshFile::positions, bytesOf<int32_t>({INT32_MAX})},
        {&MeshFile::styles, block(std::string(4096, 0))},
        {&MeshFile::styles, block(std::string(16, 0))},
        {&MeshFile::first, paint({1, 1, 1, 1}, {2, 2, 4}, std::string(15, 0))},
        {&MeshFile::first, paint({1, 1, 1, 1}, {65536, 65536, 4}, "rgba")},
        {&MeshFile::first, paint({1, 1, 1, 1}, {-1, -1, 4}, "rgba")}};
    for (const auto& [field, bytes] : lies) {
        MeshFile file;
        file.*field = bytes;
        damaged.push_back(file.bytes());
    }

    // The whole file has to load first, or the refusals below would prove nothing about the
    // damage.
    ASSERT_TRUE(load(whole.bytes()));
    for (size_t index = 0; index < damaged.size(); ++index) {
        log.clear();
        EXPECT_FALSE(load(damaged[index])) << index;
        EXPECT_TRUE(log.contains("The mesh mesh.tri is damaged")) << index;
    }
    EXPECT_FALSE(TriSprite::create("none.tri", 1));
    EXPECT_TRUE(log.contains("cannot open file none.tri!"));
}

TEST_F(Meshes, LoadFromOutsideThePackage)
{
    EXPECT_TRUE(TriSprite::create(support::writeFile(files.writable + "mesh.tri", MeshFile().bytes()), 1));
}

} // namespace
