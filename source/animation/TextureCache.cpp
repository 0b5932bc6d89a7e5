/*
 * Makes the GL texture for a picture on the first request and keeps it under its index; the map
 * owns it, and callers get a bare pointer.
 */
#include "animation/TextureCache.h"

#include "animation/Dao.h"

namespace DUD {

Texture* TextureCache::getTextureFromDao(uint16_t index)
{
    auto found = _textures.find(index);
    return found == _textures.end() ? generateTexture(index) : found->second.get();
}

Texture* TextureCache::generateTexture(uint16_t index)
{
    const TextureDef& picture = _dao->getTextureByIndex(index);
    auto made = std::make_unique<Texture>(picture.width, picture.height, picture.pixels.data());
    return (_textures[index] = std::move(made)).get();
}

} // namespace DUD
