/*
 * Builds sprites that can take their program state from a blend mode. Every factory goes through
 * make, which differs only in the initialiser it is handed and yields null when that fails.
 * setBlendMode can be called later and again; it stores a copy of the mode and then applies it to
 * the sprite.
 */
#include "ui/effects/SpriteWithBlend.h"

#include "core/Report.h"
#include "platform/engine/scene/SpriteSheets.h"

namespace zu {

using namespace pelio2d;

// The initialiser gets the sprite as its base class Sprite and reports success as a bool.
template <class Initialise>
SpriteWithBlend* SpriteWithBlend::make(Initialise initialise)
{
    auto* sprite = pooled(new SpriteWithBlend);
    return initialise(*sprite) ? sprite : nullptr;
}

SpriteWithBlend* SpriteWithBlend::create()
{
    return make([](Sprite& sprite) { return sprite.init(); });
}

SpriteWithBlend* SpriteWithBlend::create(const std::string& file)
{
    return make([&](Sprite& sprite) { return sprite.initWithFile(file); });
}

SpriteWithBlend* SpriteWithBlend::create(const std::string& file, const Rect& rect)
{
    return make([&](Sprite& sprite) { return sprite.initWithFile(file, rect); });
}

SpriteWithBlend* SpriteWithBlend::createWithTexture(Texture* texture)
{
    // The null test comes first, so initWithTexture is never called without a texture.
    return make([&](Sprite& sprite) { return texture && sprite.initWithTexture(texture); });
}

SpriteWithBlend* SpriteWithBlend::createWithTexture(Texture* texture, const Rect& rect, bool rotated)
{
    return make([&](Sprite& sprite) { return texture && sprite.initWithTexture(texture, rect, rotated); });
}

SpriteWithBlend* SpriteWithBlend::createWithSpriteFrame(SpriteFrame* frame)
{
    return make([&](Sprite& sprite) { return frame && sprite.initWithSpriteFrame(frame); });
}

SpriteWithBlend* SpriteWithBlend::createWithSpriteFrameName(const std::string& name)
{
    SpriteFrame* frame = SpriteSheets::frame(name);
    // The report does not end the call: the null frame goes on to createWithSpriteFrame, which
    // returns null for it.
    if (!frame)
        ZU_REPORT(("Invalid spriteFrameName: " + name).c_str());
    return createWithSpriteFrame(frame);
}

void SpriteWithBlend::setBlendMode(const BlendMode& mode)
{
    // Smoothing is set on the texture object itself, so it holds for whatever else draws with that
    // object. A sprite without a texture skips it.
    if (Texture* texture = getTexture())
        texture->setSmooth(true);
    blendMode = mode;
    setBlend(BlendFactors::premultiplied);
    // A mode without a program state leaves the sprite's present program in place, though the
    // blend factors above have changed by then.
    if (ProgramState* state = blendMode.getGLProgramState())
        setProgramState(state);
}

} // namespace zu
