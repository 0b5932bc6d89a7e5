/*
 * Draws a sprite once for each blend mode and compares a pixel with a colour worked out by hand.
 * Each row goes from a single texel through the mode's shader to the screen, where host reads the
 * result back. A second test asks for a sprite frame that doesn't exist and expects null and a
 * message.
 */
#include "engine/GlFixture.h"
#include "support/Assertions.h"
#include "ui/effects/SpriteWithBlend.h"

namespace zu {
namespace {

using namespace pelio2d;
using Blend = GlFixture;

TEST_F(Blend, EveryModeGivesItsColour)
{
    constexpr ByteColour dark{102, 51, 0, 255}, light{255, 204, 102, 255}, white{255, 255, 255, 255};
    constexpr FloatColour tint{0.2f, 0.4f, 1, 1}, black{0, 0, 0, 1};
    // The power is changed after construction, so the row "intensity" also shows that a later
    // setting reaches the shader. Half power gives the mean of the texel and the full effect: red
    // is (102 + 20) / 2 = 61.
    BlendColorWithIntensity changed(tint, 0);
    changed.setPower(0.5f);
    // Screen gives red 255 - 153 * 0.8 = 133. Overlay picks its formula for the whole texel and
    // not per channel: the light texel's blue is only 102, yet it takes the bright formula and
    // becomes 255. A translucent texel passes through overlay unchanged.
    const struct {
        const char* name;
        BlendMode mode;
        ByteColour texel;
        RgbColour expected;
        // Gradients are read at 75, three quarters across the sprite. The linear one has 0.75 of
        // the tint there, the turned one 0.25, and the radial one 0.5, as 75 is halfway from the
        // centre to the edge.
        float x = 50;
    } rows[] = {
        {"screen", BlendScreen(tint), dark, {133, 133, 255}},
        {"multiply", BlendMultiply(tint), light, {51, 82, 102}},
        {"overlay, dark", BlendOverlay(tint), dark, {41, 41, 0}},
        {"overlay, light", BlendOverlay(tint), light, {255, 194, 255}},
        {"overlay, translucent", BlendOverlay(tint), {102, 51, 0, 200}, {102, 51, 0}},
        {"colour", BlendColor(tint), dark, {20, 41, 102}},
        {"intensity", changed, dark, {61, 46, 51}},
        {"negative", BlendNegativ(), dark, {153, 204, 255}},
        {"grey", BlendDesaturate(1), dark, {51, 51, 51}},
        {"half grey", BlendDesaturate(0.5f), dark, {102, 77, 51}},
        {"grey overlay", BlendDesaturateOverlay(1, tint), dark, {20, 41, 102}},
        {"linear", BlendMultiply(Gradient{black, tint}), white, {38, 77, 191}, 75},
        {"turned", BlendMultiply(Gradient{black, tint, Gradient::linear, 180}), white, {13, 26, 64}, 75},
        {"radial", BlendMultiply(Gradient{tint, black, Gradient::radial}), white, {26, 51, 128}, 75},
        {"no program", BlendMode(tint), dark, {102, 51, 0}},
    };
    for (const auto& row : rows) {
        auto* texture = pooled(new Texture);
        // One texel is stretched over 100 by 100 units, so differences across the sprite can come
        // only from the gradient.
        texture->initWithData(&row.texel, PixelFormat::Rgba8888, 1, 1, {100, 100});
        SpriteWithBlend* sprite = SpriteWithBlend::createWithTexture(texture);
        sprite->setBlendMode(row.mode);
        scene->removeAllChildren();
        add(sprite, 50, 50);
        host.frames(1);
        const ByteColour seen = host.colourAt(row.x, 50);
        EXPECT_NEAR(seen.r, row.expected.r, 4) << row.name;
        EXPECT_NEAR(seen.g, row.expected.g, 4) << row.name;
        EXPECT_NEAR(seen.b, row.expected.b, 4) << row.name;
    }
}

TEST_F(Blend, AnUnknownFrameGivesNull)
{
    const support::ExpectedAssertions expected;
    EXPECT_EQ(SpriteWithBlend::createWithSpriteFrameName("nowhere.png"), nullptr);
    EXPECT_TRUE(log.contains("Invalid spriteFrameName: nowhere.png"));
}

} // namespace
} // namespace zu
