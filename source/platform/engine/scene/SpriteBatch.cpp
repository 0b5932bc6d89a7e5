/*
 * Makes batches bound to one texture and admits only sprites that show it.
 */
#include "platform/engine/scene/SpriteBatch.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/engine/scene/Sprite.h"

namespace pelio2d {

SpriteBatch* SpriteBatch::create(const std::string& file, size_t capacity)
{
    return create(TextureCache::add(file), capacity);
}

SpriteBatch* SpriteBatch::create(Texture* texture, size_t)
{
    // The capacity is ignored.
    return texture ? pooled(new SpriteBatch(*texture)) : nullptr;
}

void SpriteBatch::addChild(Node* child, int z)
{
    // The cast gives null for a null child as well as for another kind of node, so one condition
    // covers both.
    const auto* sprite = dynamic_cast<Sprite*>(child);
    if (PELIO_CHECK(sprite && sprite->getTexture() == texture()))
        Node::addChild(child, z);
}

} // namespace pelio2d
