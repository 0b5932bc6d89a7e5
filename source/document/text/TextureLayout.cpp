/*
 * Fills textures one after another with rows of rectangles until none is left. GenerateLayout
 * sorts the rectangles, guesses a size and has FillTexture stack rows from FillRow, trying a
 * larger size after each failure. A negative texture_index marks a rectangle as unplaced, and
 * placed lists those in the texture at hand, so that Unplace can take them back.
 */
#include "document/text/TextureLayout.h"

#include "document/values/Math.h"

#include <algorithm>
#include <cmath>

namespace Folio::Core {

bool TextureLayout::GenerateLayout(int maximum)
{
    // placed holds pointers into this vector, so its order may change only here, before a row is
    // built.
    std::sort(rectangles.begin(), rectangles.end(),
              [](const auto& a, const auto& b) { return a.dimensions.y > b.dimensions.y; });

    const auto is_placed = [](const TextureLayoutRectangle& rectangle) { return rectangle.texture_index >= 0; };
    while (true) {
        while (first_unplaced < rectangles.size() && is_placed(rectangles[first_unplaced]))
            ++first_unplaced;
        if (first_unplaced == rectangles.size())
            return true;

        Vector2i dimensions = GuessDimensions(maximum);
        // From 64 by 128 the size grows to 128 by 128, then to 128 by 256. Once the height can't
        // double, what the last attempt placed makes up this texture.
        while (!FillTexture(dimensions)) {
            if (dimensions.x < dimensions.y)
                dimensions.x = dimensions.y;
            else if (2 * dimensions.y > maximum)
                break;
            else
                dimensions.y *= 2;
        }
        if (placed.empty())
            return false;
        textures.push_back(dimensions);
        // Without this, the Unplace(0) that begins the next FillTexture would take back the
        // finished texture too.
        placed.clear();
    }
}

Vector2i TextureLayout::GuessDimensions(int maximum) const
{
    float area = 0;
    for (const TextureLayoutRectangle& rectangle : rectangles) {
        if (rectangle.texture_index < 0)
            area += static_cast<float>((rectangle.dimensions.x + 1) * (rectangle.dimensions.y + 1));
    }
    const int side = Math::ToPowerOfTwo(static_cast<int>(std::sqrt(area)));
    return Vector2i(std::min(side / 2, maximum), std::min(side, maximum));
}

/// Whether all that was left has found its place. What fits stays there.
bool TextureLayout::FillTexture(const Vector2i& dimensions)
{
    Unplace(0);
    const auto unplaced = std::count_if(rectangles.begin() + first_unplaced, rectangles.end(),
                                        [](const auto& rectangle) { return rectangle.texture_index < 0; });
    int y = 1;
    while (static_cast<std::ptrdiff_t>(placed.size()) < unplaced) {
        const size_t row = placed.size();
        if (!FillRow(dimensions.x, y))
            return false;
        // The tallest of a row is its first.
        y += placed[row]->dimensions.y + 1;
        // A row at 1 that is 30 high moves y to 32, free pixel included, and just fits a height of
        // 32.
        if (y > dimensions.y) {
            Unplace(row);
            return false;
        }
    }
    return true;
}

/// The number of pictures in the row.
size_t TextureLayout::FillRow(int width, int y)
{
    const size_t before = placed.size();
    int x = 1;
    for (size_t i = first_unplaced; i < rectangles.size() && x < width; ++i) {
        TextureLayoutRectangle& rectangle = rectangles[i];
        if (rectangle.texture_index >= 0 || x + rectangle.dimensions.x + 1 > width)
            continue;
        // The index that this texture gets once GenerateLayout appends it.
        rectangle.texture_index = GetNumTextures();
        rectangle.position = Vector2i(x, y);
        placed.push_back(&rectangle);
        if (rectangle.dimensions.x > 0)
            x += rectangle.dimensions.x + 1;
    }
    return placed.size() - before;
}

void TextureLayout::Unplace(size_t first)
{
    for (size_t i = first; i < placed.size(); ++i)
        placed[i]->texture_index = -1;
    placed.resize(first);
}

} // namespace Folio::Core
