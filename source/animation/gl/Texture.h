#pragma once

#include "animation/gl/ContextMark.h"

#include <cstdint>

namespace DUD {

/// A GL texture of the player's own. Sizes are cut to whole pixels.
class Texture {
public:
    /// 4 bytes a pixel, uploaded as they are; null leaves the content open.
    Texture(float width, float height, const unsigned char* pixels);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    void bind(unsigned unit) const;
    /// Hosts read name and size here.
    Texture* getTexture() { return this; }
    /// -1 while there is none.
    int32_t getName() const { return _name; }
    float getWidth() const { return _width; }
    float getHeight() const { return _height; }

protected:
    bool isInContext() const { return _context.isCurrent(); }

private:
    int32_t _name = -1;
    float _width, _height;
    ContextMark _context;
};

} // namespace DUD
