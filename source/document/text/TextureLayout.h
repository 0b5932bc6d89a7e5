#pragma once

#include "document/values/Vector2.h"

#include <cstddef>
#include <vector>

namespace Folio::Core {

/// A picture's place in one of the textures.
struct TextureLayoutRectangle {
    int id = 0;
    Vector2i dimensions{0, 0};
    int texture_index = -1;
    Vector2i position{0, 0};
};

/// Packs many small pictures into few textures: tallest first, in rows, with a free pixel around each.
///
/// Sides are powers of two. The first guess comes from the area of all pictures and grows until they fit.
class TextureLayout {
public:
    void AddRectangle(int id, const Vector2i& dimensions) { rectangles.push_back({id, dimensions}); }
    /// False when a picture doesn't fit a texture of its own. Puts the rectangles into another order.
    bool GenerateLayout(int maximum_texture_dimension);

    const std::vector<TextureLayoutRectangle>& GetRectangles() const { return rectangles; }
    int GetNumTextures() const { return static_cast<int>(textures.size()); }
    const Vector2i& GetTextureDimensions(int texture_index) const { return textures[texture_index]; }

private:
    Vector2i GuessDimensions(int maximum) const;
    bool FillTexture(const Vector2i& dimensions);
    std::size_t FillRow(int width, int y);
    void Unplace(std::size_t first);

    std::vector<TextureLayoutRectangle> rectangles;
    std::vector<TextureLayoutRectangle*> placed; // in the texture that is being filled
    std::size_t first_unplaced = 0;              // when that texture was begun
    std::vector<Vector2i> textures;
};

} // namespace Folio::Core
