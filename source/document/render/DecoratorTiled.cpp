#include "document/render/DecoratorTiled.h"

#include "document/elements/Element.h"
#include "document/render/GeometryUtilities.h"
#include "document/values/Log.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

namespace Folio::Core {
namespace {

using Tile = DecoratorTiled::Tile;

// Indices have 16 bits, and a quad takes four vertices.
constexpr size_t MAX_QUADS = 65536 / 4;

/// One tile on one axis: where it goes, and what it shows of the texture.
struct Span {
    float position;
    float length;
    float tex_begin;
    float tex_end;
};

std::vector<Span> CutSurface(Tile::RepeatMode mode, float surface, float tile, float tex_begin, float tex_end,
                             float texels)
{
    const Span stretched{0, surface, tex_begin, tex_end};
    const auto truncated_end = [&](float length) { return tex_begin + (tex_end - tex_begin) * length / tile; };

    switch (mode) {
    case Tile::STRETCH:
        return {stretched};
    case Tile::CLAMP_STRETCH:
    case Tile::CLAMP_TRUNCATE:
        if (surface > tile) {
            // The middle of the last texel: its edge would show half of what lies beside the tile in the texture.
            const float last_texel = tex_end - (tex_end - tex_begin) / texels / 2;
            return {{0, tile, tex_begin, tex_end}, {tile, surface - tile, last_texel, last_texel}};
        }
        return {mode == Tile::CLAMP_STRETCH ? stretched : Span{0, surface, tex_begin, truncated_end(surface)}};
    case Tile::REPEAT_STRETCH:
    case Tile::REPEAT_TRUNCATE:
        break;
    }

    // A rest of less than a pixel goes to the tile before it.
    std::vector<Span> spans(static_cast<size_t>(std::max((surface + tile - 1) / tile, 0.0f)));
    for (size_t i = 0; i < spans.size(); ++i)
        spans[i] = {tile * static_cast<float>(i), tile, tex_begin, tex_end};
    if (!spans.empty() && surface > spans.back().position) {
        Span& last = spans.back();
        last.length = surface - last.position;
        if (mode == Tile::REPEAT_TRUNCATE)
            last.tex_end = truncated_end(last.length);
    }
    return spans;
}

bool Repeats(Tile::RepeatMode mode)
{
    return mode == Tile::REPEAT_STRETCH || mode == Tile::REPEAT_TRUNCATE;
}

} // namespace

// Tiles

void DecoratorTiled::Tile::CalculateDimensions(Element* element, const Texture& texture) const
{
    RenderInterface* render_interface = element->GetRenderInterface();
    const auto [place, is_new] = data.try_emplace(render_interface);
    if (!is_new)
        return;

    const Vector2i texels = texture.GetDimensions(render_interface);
    TileData& measured = place->second;
    for (int axis = 0; axis < 2; ++axis) {
        const auto size = static_cast<float>(texels[axis]);
        for (int corner = 0; corner < 2; ++corner) {
            const bool in_texels = tex_coords_absolute[corner][axis] && size > 0;
            measured.tex_coords[corner][axis] = tex_coords[corner][axis] / (in_texels ? size : 1);
        }
        measured.dimensions[axis] = std::abs((measured.tex_coords[1][axis] - measured.tex_coords[0][axis]) * size);
    }
}

Vector2f DecoratorTiled::Tile::GetDimensions(Element* element) const
{
    const auto measured = data.find(element->GetRenderInterface());
    return measured == data.end() ? Vector2f(0, 0) : measured->second.dimensions;
}

void DecoratorTiled::Tile::GenerateGeometry(std::vector<Vertex>& vertices, std::vector<unsigned short>& indices,
                                            Element* element, const Vector2f& surface_origin,
                                            const Vector2f& surface_dimensions, const Vector2f& tile_dimensions) const
{
    // Shares of an element without room need not be numbers.
    const auto has_area = [](const Vector2f& size) { return size.x > 0 && size.y > 0; };
    const auto measured = data.find(element->GetRenderInterface());
    if (measured == data.end() || !has_area(tile_dimensions) || !has_area(surface_dimensions))
        return;

    auto [texels, tex_coords] = measured->second;
    auto& [begin, end] = tex_coords;
    if (orientation == MIRRORED_HORIZONTALLY)
        std::swap(begin.x, end.x);
    if (orientation == MIRRORED_VERTICALLY)
        std::swap(begin.y, end.y);

    RepeatMode mode = repeat_mode;
    const float quads = (surface_dimensions.x / tile_dimensions.x + 1) * (surface_dimensions.y / tile_dimensions.y + 1);
    if (Repeats(mode) && !(quads <= static_cast<float>(MAX_QUADS - vertices.size() / 4))) {
        Log::Message(Log::Warning, "A tile of %g x %g pixels is too small to be repeated, and stretched instead: %s",
                     tile_dimensions.x, tile_dimensions.y, element->GetAddress().CString());
        mode = STRETCH;
    }

    const auto columns = CutSurface(mode, surface_dimensions.x, tile_dimensions.x, begin.x, end.x, texels.x);
    const auto rows = CutSurface(mode, surface_dimensions.y, tile_dimensions.y, begin.y, end.y, texels.y);
    size_t vertex = vertices.size();
    size_t index = indices.size();
    vertices.resize(vertex + columns.size() * rows.size() * 4);
    indices.resize(index + columns.size() * rows.size() * 6);
    for (const Span& row : rows) {
        for (const Span& column : columns) {
            GeometryUtilities::GenerateQuad(
                &vertices[vertex], &indices[index], surface_origin + Vector2f(column.position, row.position),
                {column.length, row.length}, Colourb(255, 255, 255, 255), {column.tex_begin, row.tex_begin},
                {column.tex_end, row.tex_end}, static_cast<int>(vertex));
            vertex += 4;
            index += 6;
        }
    }
}

void DecoratorTiled::ScaleTileDimensions(Vector2f& tile_dimensions, float axis_value, int axis)
{
    // A tile without a size can't take one on.
    if (tile_dimensions[axis] == axis_value || tile_dimensions[axis] == 0)
        return;
    tile_dimensions[1 - axis] = Math::LimitLength(tile_dimensions[1 - axis] * (axis_value / tile_dimensions[axis]));
    tile_dimensions[axis] = axis_value;
}

// The decorator

bool DecoratorTiled::Initialise(const std::vector<TileDeclaration>& declarations)
{
    tiles.clear();
    for (const TileDeclaration& declaration : declarations) {
        Tile& tile = tiles.emplace_back(declaration.tile);
        if (declaration.texture_name.Empty())
            continue;
        tile.texture_index = LoadTexture(declaration.texture_name, declaration.rcss_path);
        if (!tile.HasTexture())
            return false;
    }
    return CompleteTiles();
}

bool DecoratorTiled::CompletePair(int first, int second, Tile::Orientation orientation)
{
    const bool has_first = tiles[first].HasTexture();
    if (has_first == tiles[second].HasTexture())
        return has_first;
    Tile& missing = tiles[has_first ? second : first];
    missing = tiles[has_first ? first : second];
    missing.orientation = orientation;
    return true;
}

uintptr_t DecoratorTiled::GenerateElementData(Element* element)
{
    auto pieces = std::make_unique<Pieces>();
    for (int i = 0; const Texture* texture = GetTexture(i); ++i)
        pieces->emplace_back(element).SetTexture(texture);
    for (const Tile& tile : tiles) {
        if (tile.HasTexture())
            tile.CalculateDimensions(element, *GetTexture(tile.texture_index));
    }
    ArrangeTiles(element, *pieces);
    return reinterpret_cast<uintptr_t>(pieces.release());
}

void DecoratorTiled::ReleaseElementData(uintptr_t element_data)
{
    delete reinterpret_cast<Pieces*>(element_data);
}

void DecoratorTiled::RenderElement(Element* element, uintptr_t element_data)
{
    RenderPieces(*reinterpret_cast<Pieces*>(element_data), element->GetAbsoluteOffset(Box::PADDING));
}

void DecoratorTiled::PlaceTile(int tile, Element* element, Pieces& pieces, const Vector2f& origin,
                               const Vector2f& surface, const Vector2f& tile_dimensions) const
{
    if (!tiles[tile].HasTexture())
        return;
    Geometry& piece = pieces[tiles[tile].texture_index];
    tiles[tile].GenerateGeometry(piece.GetVertices(), piece.GetIndices(), element, origin, surface, tile_dimensions);
}

void DecoratorTiled::RenderPieces(Pieces& pieces, const Vector2f& position)
{
    for (Geometry& piece : pieces)
        piece.Render(position);
}

} // namespace Folio::Core
