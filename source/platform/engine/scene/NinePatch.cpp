/*
 * Cuts a region of a texture into nine fields by four cuts along each axis, once in the node's
 * size and once in the texture, and joins matching cuts into quads. They are rebuilt at each draw,
 * so a new size or colour takes effect without further calls.
 */
#include "platform/engine/scene/NinePatch.h"

#include "platform/engine/render/TextureCache.h"

#include <array>

namespace pelio2d {

namespace {

// The origin is ignored: a rect without a size counts as zero wherever it lies.
bool isZero(const Rect& rect)
{
    return rect.size.width == 0 && rect.size.height == 0;
}

/// The four cuts along one axis. Borders that don't fit shrink in proportion.
std::array<float, 4> cuts(float first, float last, float length)
{
    // Borders of 30 and 10 on a length of 20 are halved, which gives the cuts 0, 15, 15, 20 and an
    // empty middle. The sum is above 0 whenever it divides.
    const float scale = first + last > length && length >= 0 ? length / (first + last) : 1;
    return {0, first * scale, length - last * scale, length};
}

} // namespace

NinePatch* NinePatch::create(const std::string& file, const Rect& region, const Rect& capInsets)
{
    Texture* texture = TextureCache::add(file);
    return texture ? pooled(new NinePatch(*texture, region, capInsets)) : nullptr;
}

NinePatch::NinePatch(Texture& texture, const Rect& region, const Rect& capInsets)
    : _texture(&texture), _region(isZero(region) ? Rect({}, texture.contentSize()) : region), _centre(capInsets)
{
    // A region of 90 by 60 gets a centre of 30 by 20 that starts at 30, 20.
    const Size third = _region.size / 3;
    if (isZero(capInsets))
        _centre = {{third.width, third.height}, third};
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(_region.size);
}

void NinePatch::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    const Size& size = getContentSize();
    const float right = _region.size.width - _centre.getMaxX(), bottom = _region.size.height - _centre.getMaxY();
    const auto x = cuts(_centre.origin.x, right, size.width), u = cuts(_centre.origin.x, right, _region.size.width);
    const auto y = cuts(_centre.origin.y, bottom, size.height), v = cuts(_centre.origin.y, bottom, _region.size.height);
    const Size& whole = _texture->contentSize();
    const ByteColour colour = tint(*_texture);
    // Rows count from the top, as in the picture.
    const auto corner = [&](int column, int row) {
        // Node space counts y upwards, so the cut is taken off the height: row 0 lies at the full
        // height, row 3 at 0.
        return Vertex{{x[column], size.height - y[row], 0},
                      colour,
                      {(_region.origin.x + u[column]) / whole.width, (_region.origin.y + v[row]) / whole.height}};
    };
    _quads.clear();
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            _quads.push_back(
                {corner(column, row), corner(column, row + 1), corner(column + 1, row), corner(column + 1, row + 1)});
    drawQuads(renderer, _quads, *_texture, transform, flags);
}

} // namespace pelio2d
