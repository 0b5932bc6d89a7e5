#pragma once

#include "platform/engine/render/Texture.h"
#include "platform/engine/scene/Node.h"

namespace pelio2d {

/// Holds one texture, and sprites of that texture as its children.
///
/// The renderer joins neighbouring quads of one texture by itself, so the children take one draw call, however many
/// they are. The capacity is no limit.
class SpriteBatch : public Node {
public:
    /// Null without the picture.
    static SpriteBatch* create(const std::string& file, size_t capacity);
    static SpriteBatch* create(Texture* texture, size_t capacity);

    Texture* texture() const { return _texture; }

    /// Anything but a sprite of this texture is refused with an assertion.
    void addChild(Node* child, int z) override;
    using Node::addChild;

private:
    explicit SpriteBatch(Texture& texture) : _texture(&texture) {}

    Ref<Texture> _texture;
};

} // namespace pelio2d
