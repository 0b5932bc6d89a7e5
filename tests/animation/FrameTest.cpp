/*
 * Draws proof.dud and compares single pixels with the colours they must have, then checks that
 * drawing leaves the GL state as the engine knows it. A test opens the film, changes the frame,
 * layer set or palette, and reads the pixels through colourAt; expectColours() does the comparing.
 * Colours are premultiplied with their alpha.
 */
#include "AnimationFixture.h"

#include <vector>

namespace DUD {

namespace {

using pelio2d::ByteColour;
using Frames = AnimationFixture;

struct Sample {
    const char* what;
    float x, y;
    ByteColour colour;
};

// Judges a sample by its worst channel, so 125 passes for 128 and 124 does not. The bytes become
// int before the subtraction, as the difference may be negative.
void expectColours(const std::vector<Sample>& samples, const std::function<ByteColour(float, float)>& colourAt)
{
    for (const Sample& sample : samples) {
        ByteColour found = colourAt(sample.x, sample.y);
        int worst = 0;
        for (auto [a, b] : {std::pair(found.r, sample.colour.r), std::pair(found.g, sample.colour.g),
                            std::pair(found.b, sample.colour.b), std::pair(found.a, sample.colour.a)})
            worst = std::max(worst, std::abs(int(a) - int(b)));
        EXPECT_LE(worst, 3) << sample.what << ": " << found << " instead of " << sample.colour;
    }
}

constexpr ByteColour nothing{0, 0, 0, 0}, green{0, 255, 0, 255}, yellow{255, 255, 0, 255};

TEST_F(Frames, ShowShapesPicturesAndMasksWhereTheyBelong)
{
    auto core = open("proof.dud");
    auto at = [&](float x, float y) { return colourAt(*core, x, y); };
    // The samples with alpha 128 are half covered. Over yellow, the see-through shape {0, 0, 128,
    // 128} leaves 255 * (255 - 128) / 255 = 127 of red and green and adds its own blue: {127, 127,
    // 128, 255}.
    expectColours(
        {
            {"the shape at its start", 10, 10, {255, 0, 0, 255}},
            {"where it will come", 35, 10, nothing},
            {"the upper one of two opaque shapes", 35, 35, {128, 128, 128, 255}},
            {"the lower one beside it", 25, 35, {255, 255, 255, 255}},
            {"a picture's left", 1, 70, {247, 8, 0, 255}},
            {"a picture's right", 39, 70, {5, 250, 0, 255}},
            {"the same picture, smaller: its left", 10.5f, 90, {245, 10, 0, 255}},
            {"the same picture, smaller: its right", 29.5f, 90, {3, 252, 0, 255}},
            {"a see-through picture's middle", 5, 45, {64, 64, 0, 128}},
            {"inside both masks", 65, 60, green},
            {"only inside the outer mask", 65, 90, nothing},
            {"only inside the inner mask", 90, 60, nothing},
            {"a named layer", 82, 25, yellow},
            {"a see-through shape over it", 87, 25, {127, 127, 128, 255}},
            {"a see-through shape alone", 95, 25, {0, 0, 128, 128}},
        },
        at);

    core->seek(5);
    expectColours({{"where it was", 10, 10, nothing}, {"half way, in half the colour", 35, 10, {128, 0, 128, 255}}},
                  at);
}

TEST_F(Frames, FollowLayerSetsAndPalettes)
{
    auto core = open("proof.dud");
    auto at = [&](float x, float y) { return colourAt(*core, x, y); };
    core->setVisibilitySet("bare");
    expectColours({{"hidden", 82, 25, nothing}, {"still there", 65, 60, green}}, at);
    // An unknown name brings the hidden layer back. This must come before the palette is checked,
    // since the recoloured sample at 82, 25 lies in that layer.
    core->setVisibilitySet("no such set");
    core->setColorPalette("night");
    expectColours({{"recoloured", 82, 25, {64, 64, 128, 255}}, {"not in the palette", 65, 60, green}}, at);
}

TEST_F(Frames, LeaveTheEngineItsState)
{
    auto core = open("proof.dud");
    const pelio2d::GlRecord& record = pelio2d::GlRecord::shared();
    GLint before, after;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    core->seek(3);
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &after);
    EXPECT_EQ(after, before);

    // From here on GL's own answers are compared with the engine's record of them. Whoever changes
    // a binding while drawing must put it back or enter it there, or the two drift apart.
    GLint program, unit, buffer;
    glGetIntegerv(GL_CURRENT_PROGRAM, &program);
    glGetIntegerv(GL_ACTIVE_TEXTURE, &unit);
    glGetIntegerv(GL_ARRAY_BUFFER_BINDING, &buffer);
    EXPECT_EQ(GLuint(program), record.program);
    EXPECT_EQ(GLenum(unit), record.activeUnit);
    EXPECT_EQ(buffer, 0);
    EXPECT_EQ(glIsEnabled(GL_BLEND), record.blend != pelio2d::BlendFactors());
    EXPECT_FALSE(glIsEnabled(GL_STENCIL_TEST) || glIsEnabled(GL_DEPTH_TEST));
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

} // namespace

} // namespace DUD
