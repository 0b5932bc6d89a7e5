/*
 * Checks the picture helpers by the pixels they produce and the rolling counter by its labels.
 * Pictures::square() writes a source file into the test's writable folder, the helpers load it by
 * path, and the results are read from the drawn frame or straight from the pixel buffer.
 */
#include "core/Textures.h"
#include "platform/engine/scene/Sprite.h"
#include "support/BookFixture.h"
#include "ui/widgets/Incrementator.h"
#include "ui/widgets/Theme.h"

namespace zu {
namespace {

using namespace pelio2d;

struct Pictures : support::BookFixture {
    void SetUp() override { start(); }

    /// A red square without an alpha channel.
    std::string square(int side)
    {
        const std::vector<ByteColour> pixels(side * side, {255, 0, 0, 255});
        Image image;
        image.setPixels(pixels.data(), side, side, false);
        image.save(files.writable + "square.png", true);
        return files.writable + "square.png";
    }
};

TEST_F(Pictures, aRoundTextureBlendsIntoItsRingAndFadesOut)
{
    const auto texture = Ref<Texture>::adopt(getRoundTexture(square(100).c_str(), 5, {0, 0, 255}));
    place(*scene, Sprite::create(texture.get()), {200, 200});
    frames(1);
    // Distance from the centre, red and blue over black.
    const int cases[][3] = {{0, 255, 0}, {43, 255, 0}, {44, 141, 113}, {47, 0, 255}, {49, 0, 127}};
    for (const auto& [distance, red, blue] : cases) {
        const ByteColour colour = host->colourAt(200.5f + distance, 200.5f);
        EXPECT_NEAR(colour.r, red, 2) << distance;
        EXPECT_NEAR(colour.b, blue, 2) << distance;
    }
    // The corner lies 45 off on both axes, about 64 from the centre: inside the 100 wide square
    // but outside the radius of 50, so it must stay black.
    EXPECT_EQ(host->colourAt(245, 245).b, 0);
    EXPECT_THROW(getRoundTexture("missing.png", 0, {}), std::bad_alloc);
}

TEST_F(Pictures, aMaskClearsWhatLiesBeyondItAndATintGoesHalfTheWay)
{
    std::vector<unsigned char> pixels{255, 255, 255, 200, 255, 255, 255, 200};
    getIntersectedImageData(pixels.data(), 2, 1, square(1));
    getColoredTexture(pixels.data(), 2, 1, {255, 0, 0})->release();
    // The mask is one pixel wide, so the second pixel loses its alpha. The tint changes the buffer
    // in place: green goes from 255 halfway to 0, which is 127, and alpha is kept.
    EXPECT_THAT(pixels, testing::ElementsAre(255, 127, 127, 200, 255, 127, 127, 0));
}

TEST_F(Pictures, theCounterCarriesIntoANewDigitAndEndsWithinASecond)
{
    Incrementator* counter = place(*scene, Incrementator::create(95, colours::white, 40, fonts::body), {200, 200});
    int growths = 0;
    counter->setSizeCHangedCallback([&] { ++growths; });
    counter->incrementValue(107, -1);
    seconds(1.3);
    std::string shown;
    // Digits are numbered from the units upwards, so counting down reads them as written. 95 + 107
    // = 202 needs one digit more, hence a single growth; a label left over from rolling would
    // lengthen the text.
    for (int index = 2; index >= 0; --index)
        for (const auto& label : counter->getById(index)->getChildren())
            shown += dynamic_cast<TextLabel&>(*label).getString();
    EXPECT_EQ(shown, "202");
    EXPECT_EQ(growths, 1);
    EXPECT_EQ(counter->getContentSize().width, 60);
}

} // namespace
} // namespace zu
