/*
 * Makes and measures textures for widgets. A plain colour texture starts from a size in points,
 * which the director's content scale turns into pixels; the sides are then checked against the
 * GPU's limit and, if necessary, padded. The other functions stand alone and keep no state.
 */
#include "ui/widgets/TextureFunctions.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"

#include <algorithm>
#include <cmath>

namespace Function {

using namespace pelio2d;

namespace {

// Rounds up: 5 gives 8, 8 stays 8, and anything below 2 gives 1.
int nextPowerOfTwo(int value)
{
    int power = 1;
    while (power < value)
        power *= 2;
    return power;
}

} // namespace

void setTexAndUseTheRect(Sprite* sprite, Texture* texture)
{
    sprite->setTexture(texture);
    sprite->setTextureRect({{}, texture->contentSize()});
}

Ref<Texture> createPLTexture2DWithSize(const Size& size, PixelFormat format, float red, float green, float blue,
                                       float alpha)
{
    const Director& director = Director::shared();
    const Size scaled = size * director.contentScale();
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    // A NaN side fails both comparisons, so it ends in null before any conversion to int.
    const auto fits = [&](float side) { return side >= 1 && side <= float(largest); };
    if (!fits(scaled.width) || !fits(scaled.height))
        return nullptr;

    const bool anySize = director.view()->hasAnyTextureSize();
    const auto pixels = [&](float side) { return anySize ? int(side) : nextPowerOfTwo(int(side)); };
    const int width = pixels(scaled.width), height = pixels(scaled.height);
    const auto byte = [](float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255); };
    const std::vector<ByteColour> buffer(size_t(width) * height, {byte(red), byte(green), byte(blue), byte(alpha)});

    auto texture = Ref<Texture>::adopt(new Texture);
    // The content size leaves out the padding: 100.5 by 60 pixels may fill a 128 by 64 texture,
    // yet counts as 100 by 60.
    const Size contentSize(std::trunc(scaled.width), std::trunc(scaled.height));
    return texture->initWithData(buffer.data(), format, width, height, contentSize) ? texture : nullptr;
}

float calAngleFromCosAndSin(float cosine, float sine)
{
    const double degrees = std::acos(cosine) / M_PI * 180;
    // The arc cosine covers only 0 to 180, so the sine picks the half: cosine 0 gives 90 with sine
    // 1 and 270 with sine -1. Cosine 1 with sine 0 gives 360, not 0.
    return float(sine > 0 ? degrees : 360 - degrees);
}

} // namespace Function
