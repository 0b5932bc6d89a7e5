#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Object.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/Texture.h"

namespace pelio2d {

/// A rectangle of a texture, in pixels from its top left.
///
/// A rotated one lies there turned a quarter clockwise, so it takes height x width of the picture while the
/// rectangle keeps its upright size.
class SpriteFrame : public Object {
public:
    static SpriteFrame* create(Texture* texture, const Rect& rect, bool rotated = false);

    Texture* texture() const { return _texture.get(); }
    const Rect& rect() const { return _rect; }
    bool isRotated() const { return _rotated; }

private:
    SpriteFrame(Texture* texture, const Rect& rect, bool rotated);
    ~SpriteFrame() override = default;

    Ref<Texture> _texture;
    Rect _rect;
    bool _rotated;
};

} // namespace pelio2d
