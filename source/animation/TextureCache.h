#pragma once

#include "animation/gl/Texture.h"

#include <cstdint>
#include <map>
#include <memory>

namespace DUD {

class Dao;

/// The pictures of one animation, uploaded when a frame first shows them.
class TextureCache {
public:
    explicit TextureCache(Dao* dao) : _dao(dao) {}

    Texture* getTextureFromDao(uint16_t index);
    Texture* generateTexture(uint16_t index);
    void clear() { _textures.clear(); }

private:
    std::map<uint16_t, std::unique_ptr<Texture>> _textures;
    Dao* _dao;
};

} // namespace DUD
