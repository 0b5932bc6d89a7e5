/*
 * Makes frames that share ownership of their texture, and gives null when there is no texture to
 * cut from.
 */
#include "platform/engine/scene/SpriteFrame.h"

namespace pelio2d {

SpriteFrame* SpriteFrame::create(Texture* texture, const Rect& rect, bool rotated)
{
    return texture ? pooled(new SpriteFrame(texture, rect, rotated)) : nullptr;
}

SpriteFrame::SpriteFrame(Texture* texture, const Rect& rect, bool rotated)
    : _texture(texture), _rect(rect), _rotated(rotated)
{
}

} // namespace pelio2d
