#pragma once

#include "document/render/Decorator.h"
#include "document/render/Geometry.h"

#include <map>
#include <vector>

namespace Folio::Core {

/// A decorator that is made of pictures.
///
/// A tile is a rectangle of a texture that covers a rectangle of the element: stretched, or laid side by side.
/// The kinds differ in which tiles they have and where those go. What comes out for one element is a geometry for
/// each texture, not for each tile, so tiles cut from one picture are drawn together.
///
/// Positions are relative to the padding area of the element, which is where all kinds begin.
class DecoratorTiled : public Decorator {
public:
    struct Tile {
        /// In the order in which style sheets name them. Clamping shows the tile once and goes on with its last row
        /// or column of texels. Where a tile doesn't fit, stretching squeezes it and truncating cuts it off.
        enum RepeatMode { STRETCH, CLAMP_STRETCH, CLAMP_TRUNCATE, REPEAT_STRETCH, REPEAT_TRUNCATE };
        enum Orientation { AS_STORED, MIRRORED_HORIZONTALLY, MIRRORED_VERTICALLY };

        bool HasTexture() const { return texture_index >= 0; }

        /// Measures the tile for the element's render interface, once.
        void CalculateDimensions(Element* element, const Texture& texture) const;
        /// In texels; (0, 0) before they are calculated.
        Vector2f GetDimensions(Element* element) const;
        /// Appends the quads that cover the surface. Nothing covers or is covered without a size.
        void GenerateGeometry(std::vector<Vertex>& vertices, std::vector<unsigned short>& indices, Element* element,
                              const Vector2f& surface_origin, const Vector2f& surface_dimensions,
                              const Vector2f& tile_dimensions) const;

        int texture_index = -1;
        // Begin and end, in shares of the texture; in texels on the axes that are marked as absolute.
        Vector2f tex_coords[2] = {{0, 0}, {1, 1}};
        bool tex_coords_absolute[2][2] = {};
        RepeatMode repeat_mode = STRETCH;
        Orientation orientation = AS_STORED;

    private:
        struct TileData {
            Vector2f dimensions;
            Vector2f tex_coords[2];
        };
        mutable std::map<RenderInterface*, TileData> data;
    };

    /// A tile as a style sheet declares it. Without a texture name there is none.
    struct TileDeclaration {
        Tile tile;
        String texture_name;
        String rcss_path;
    };

    /// One declaration for each tile of the kind, in its order. False when too little is declared to draw anything.
    bool Initialise(const std::vector<TileDeclaration>& declarations);

    uintptr_t GenerateElementData(Element* element) override;
    void ReleaseElementData(uintptr_t element_data) override;
    void RenderElement(Element* element, uintptr_t element_data) override;

    /// Brings one axis (0 for x, 1 for y) to a length and keeps the proportions.
    static void ScaleTileDimensions(Vector2f& tile_dimensions, float axis_value, int axis);

protected:
    /// What is drawn for one element, by texture.
    using Pieces = std::vector<Geometry>;

    /// Makes up for tiles that were not declared. False when the kind can't do without them.
    virtual bool CompleteTiles() = 0;
    virtual void ArrangeTiles(Element* element, Pieces& pieces) const = 0;

    /// If only one of two opposite tiles has a texture, the other becomes its mirror image. False when neither has.
    bool CompletePair(int first, int second, Tile::Orientation orientation);
    void PlaceTile(int tile, Element* element, Pieces& pieces, const Vector2f& origin, const Vector2f& surface,
                   const Vector2f& tile_dimensions) const;
    static void RenderPieces(Pieces& pieces, const Vector2f& position);

    std::vector<Tile> tiles;
};

} // namespace Folio::Core
