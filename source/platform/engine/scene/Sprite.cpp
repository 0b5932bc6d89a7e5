/*
 * Turns a texture, or a rectangle of one, into a coloured quad that goes to the renderer as one
 * command. Every way of making a sprite from a picture ends in `initWithTexture`, which picks the
 * blending and then builds the quad through `setTextureRect`. Corner positions, texture
 * coordinates and colours are computed when a setter changes them, not in `draw`. Rectangles here
 * are in content units, while those of a `SpriteFrame` are in pixels, so they are scaled on the
 * way in and out.
 */
#include "platform/engine/scene/Sprite.h"

#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/engine/scene/SpriteSheets.h"

#include <utility>

namespace pelio2d {

namespace {

Rect wholeOf(const Texture* texture)
{
    return {{}, texture ? texture->contentSize() : Size()};
}

/// Frames count in pixels, sprites in content units.
float unitsPerPixel(const Texture& texture)
{
    // A texture 200 pixels wide that counts as 100 units gives 0.5, so a frame at pixel 40 starts
    // at unit 20.
    return texture.contentSize().width / texture.pixelWidth();
}

Rect scaled(const Rect& rect, float factor)
{
    return {rect.origin * factor, rect.size * factor};
}

} // namespace

Sprite* Sprite::create()
{
    auto* sprite = pooled(new Sprite);
    return sprite->init() ? sprite : nullptr;
}

Sprite* Sprite::create(const std::string& file)
{
    auto* sprite = pooled(new Sprite);
    return sprite->initWithFile(file) ? sprite : nullptr;
}

Sprite* Sprite::create(const std::string& file, const Rect& rect)
{
    auto* sprite = pooled(new Sprite);
    return sprite->initWithFile(file, rect) ? sprite : nullptr;
}

Sprite* Sprite::create(Texture* texture)
{
    auto* sprite = pooled(new Sprite);
    return sprite->initWithTexture(texture) ? sprite : nullptr;
}

Sprite* Sprite::create(Texture* texture, const Rect& rect, bool rotated)
{
    auto* sprite = pooled(new Sprite);
    return sprite->initWithTexture(texture, rect, rotated) ? sprite : nullptr;
}

Sprite* Sprite::create(SpriteFrame* frame)
{
    auto* sprite = pooled(new Sprite);
    return sprite->initWithSpriteFrame(frame) ? sprite : nullptr;
}

Sprite* Sprite::createWithFrameName(const std::string& name)
{
    return create(SpriteSheets::frame(name));
}

bool Sprite::init()
{
    if (!Node::init())
        return false;
    // The defaults come before any texture is known. The empty rectangle gives content size zero
    // and leaves the texture coordinates alone.
    setAnchorPoint({0.5f, 0.5f});
    setProgramState(ProgramState::standard(ShaderProgram::Standard::Quad));
    setTextureRect({});
    return true;
}

bool Sprite::initWithFile(const std::string& file)
{
    return initWithTexture(TextureCache::add(file));
}

bool Sprite::initWithFile(const std::string& file, const Rect& rect)
{
    return initWithTexture(TextureCache::add(file), rect);
}

bool Sprite::initWithTexture(Texture* texture)
{
    return initWithTexture(texture, wholeOf(texture));
}

bool Sprite::initWithTexture(Texture* texture, const Rect& rect, bool rotated)
{
    // `Sprite::init` is named in full, so an override of `init` in a derived class isn't run from
    // here. The texture is tested first: without one nothing has been set up when this fails.
    if (!texture || !Sprite::init())
        return false;
    _texture = texture;
    followColoursOf(*texture);
    setTextureRect(rect, rotated, rect.size);
    return true;
}

bool Sprite::initWithSpriteFrame(SpriteFrame* frame)
{
    // The whole texture is shown first, which sets program, blending and opacity rule. The frame
    // then only narrows the rectangle.
    if (!frame || !initWithTexture(frame->texture()))
        return false;
    setSpriteFrame(frame);
    return true;
}

bool Sprite::initWithSpriteFrameName(const std::string& name)
{
    return initWithSpriteFrame(SpriteSheets::frame(name));
}

// No texture counts as premultiplied, which matches the initial value of `_blend`. The frame is
// forgotten because it belongs to the old texture. A null texture is allowed and stops the
// drawing.
void Sprite::setTexture(Texture* texture)
{
    // Only other colours need another rule: what a caller has set stays otherwise.
    if (texture && texture->isPremultiplied() != (!_texture || _texture->isPremultiplied()))
        followColoursOf(*texture);
    _texture = texture;
    _frame = nullptr;
}

Texture* Sprite::getTexture() const
{
    return _texture;
}

void Sprite::setSpriteFrame(SpriteFrame* frame)
{
    if (!frame)
        return;
    // The caller may pass the very frame that `_frame` holds. `setTexture` and `setTextureRect`
    // both clear that member, which could drop the last reference while the frame is still being
    // read.
    Ref<SpriteFrame> keep(frame);
    setTexture(frame->texture());
    Rect rect = scaled(frame->rect(), unitsPerPixel(*frame->texture()));
    setTextureRect(rect, frame->isRotated(), rect.size);
    // Must come last, since both setters above reset it.
    _frame = frame;
}

SpriteFrame* Sprite::spriteFrame() const
{
    // Made on first request and kept until the texture or rectangle changes. The rectangle is
    // scaled back to pixels, the reverse of `setSpriteFrame`.
    if (!_frame && _texture)
        _frame = SpriteFrame::create(_texture, scaled(_rect, 1 / unitsPerPixel(*_texture)), _rotated);
    return _frame;
}

void Sprite::setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize)
{
    _rect = rect;
    _rotated = rotated;
    _frame = nullptr;
    setContentSize(untrimmedSize);

    // The rectangle sits in the middle of the untrimmed size. With widths 100 and 60, left is 20
    // and right is 80, so 20 units stay empty on each side.
    float left = (untrimmedSize.width - rect.size.width) / 2, right = left + rect.size.width;
    float bottom = (untrimmedSize.height - rect.size.height) / 2, top = bottom + rect.size.height;
    quad.topLeft.position = {left, top, 0};
    quad.bottomLeft.position = {left, bottom, 0};
    quad.topRight.position = {right, top, 0};
    quad.bottomRight.position = {right, bottom, 0};
    colourQuad();
    setTextureCoords(rect);
}

void Sprite::setTextureRect(const Rect& rect)
{
    setTextureRect(rect, false, rect.size);
}

void Sprite::setTextureCoords(const Rect& rect)
{
    if (!_texture)
        return;

    // `rect` keeps its upright size, so width and height change places for a picture that lies
    // turned. Upright 30 x 50 at (10, 20) in a texture of 100 x 200 covers 50 x 30 there: left
    // 0.1, right 0.6, top 0.1, bottom 0.25.
    const Size& whole = _texture->contentSize();
    Size lying = _rotated ? Size(rect.size.height, rect.size.width) : rect.size;
    float left = rect.origin.x / whole.width, right = (rect.origin.x + lying.width) / whole.width;
    float top = rect.origin.y / whole.height, bottom = (rect.origin.y + lying.height) / whole.height;
    // A picture turned clockwise has its upper left corner at the upper right.
    quad.topLeft.texCoord = _rotated ? Vec2(right, top) : Vec2(left, top);
    quad.topRight.texCoord = _rotated ? Vec2(right, bottom) : Vec2(right, top);
    quad.bottomRight.texCoord = _rotated ? Vec2(left, bottom) : Vec2(right, bottom);
    quad.bottomLeft.texCoord = _rotated ? Vec2(left, top) : Vec2(left, bottom);

    // The swaps come after the rotation is resolved and act on the corners as shown, so X mirrors
    // left and right of the upright picture even when it lies turned.
    if (_flippedX) {
        std::swap(quad.topLeft.texCoord, quad.topRight.texCoord);
        std::swap(quad.bottomLeft.texCoord, quad.bottomRight.texCoord);
    }
    if (_flippedY) {
        std::swap(quad.topLeft.texCoord, quad.bottomLeft.texCoord);
        std::swap(quad.topRight.texCoord, quad.bottomRight.texCoord);
    }
}

void Sprite::setFlippedX(bool flipped)
{
    _flippedX = flipped;
    // Worked out afresh from the rectangle instead of swapping what is there, so setting the same
    // value twice changes nothing.
    setTextureCoords(_rect);
}

void Sprite::setFlippedY(bool flipped)
{
    _flippedY = flipped;
    setTextureCoords(_rect);
}

void Sprite::setBlend(const BlendFactors& factors)
{
    _blend = factors;
}

void Sprite::setOpacityModifiesColor(bool on)
{
    _opacityModifiesColour = on;
    colourQuad();
}

void Sprite::updateDisplayedOpacity(uint8_t parentOpacity)
{
    // The base class goes first: `colourQuad` reads the displayed opacity that it works out.
    Node::updateDisplayedOpacity(parentOpacity);
    colourQuad();
}

void Sprite::updateDisplayedColor(const RgbColour& parentColour)
{
    Node::updateDisplayedColor(parentColour);
    colourQuad();
}

void Sprite::followColoursOf(const Texture& texture)
{
    // Blending and opacity rule must change together. Premultiplied blending expects colours
    // already multiplied by their opacity, and straight blending does that multiplication itself.
    setBlend(texture.isPremultiplied() ? BlendFactors::premultiplied : BlendFactors::straight);
    setOpacityModifiesColor(texture.isPremultiplied());
}

void Sprite::colourQuad()
{
    // Starts from the displayed colour and opacity each time, not from the corners, so repeated
    // calls don't multiply the opacity in twice.
    ByteColour colour(displayedColor(), displayedOpacity());
    if (_opacityModifiesColour)
        colour = premultiplied(colour);
    for (Vertex* corner : {&quad.topLeft, &quad.bottomLeft, &quad.topRight, &quad.bottomRight})
        corner->colour = colour;
}

void Sprite::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    if (!_texture)
        return;
    _command.init(getGlobalZ(), _texture->glName(), programState(), _blend, &quad, 1, transform, flags);
    renderer.add(&_command);
}

} // namespace pelio2d
