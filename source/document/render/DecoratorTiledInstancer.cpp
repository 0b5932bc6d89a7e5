/*
 * Turns style properties into tiled decorators. The constructor of each kind registers its tile
 * names, which defines the properties and fixes the order of the tiles. InstanceDecorator later
 * reads one declaration for each name in that same order, and hands them to the decorator that
 * MakeDecorator supplies.
 */
#include "document/render/DecoratorTiledInstancer.h"

#include "document/render/DecoratorTiledBox.h"
#include "document/render/DecoratorTiledImage.h"
#include "document/render/DecoratorTiledStrip.h"
#include "document/style/PropertyDictionary.h"

namespace Folio::Core {

Decorator* DecoratorTiledInstancer::InstanceDecorator(const String&, const PropertyDictionary& properties)
{
    std::vector<DecoratorTiled::TileDeclaration> declarations(tile_names.size());
    // Declaration i belongs to tile_names[i], so a tile's index in the decorator is settled by the
    // order of registration.
    for (size_t i = 0; i < tile_names.size(); ++i)
        GetTileProperties(declarations[i], properties, tile_names[i]);

    DecoratorTiled* decorator = MakeDecorator();
    // When Initialise refuses the declarations, the caller gets null in place of a decorator.
    if (decorator->Initialise(declarations))
        return decorator;
    decorator->RemoveReference();
    ReleaseDecorator(decorator);
    return nullptr;
}

void DecoratorTiledInstancer::RegisterTileProperty(const String& tile_name, bool register_repeat_modes)
{
    // Kept for InstanceDecorator, which builds the property names from it again. A suffix changed
    // here must change in GetTileProperties too.
    tile_names.push_back(tile_name);
    RegisterProperty(tile_name + "-src", "").AddParser("string");
    RegisterProperty(tile_name + "-s-begin", "0").AddParser("length");
    RegisterProperty(tile_name + "-s-end", "1").AddParser("length");
    RegisterProperty(tile_name + "-t-begin", "0").AddParser("length");
    RegisterProperty(tile_name + "-t-end", "1").AddParser("length");
    RegisterShorthand(tile_name + "-s", tile_name + "-s-begin, " + tile_name + "-s-end");
    RegisterShorthand(tile_name + "-t", tile_name + "-t-begin, " + tile_name + "-t-end");

    String all_names = tile_name + "-src, ";
    if (register_repeat_modes) {
        // In the order of Tile::RepeatMode.
        RegisterProperty(tile_name + "-repeat", "stretch")
            .AddParser("keyword", "stretch, clamp-stretch, clamp-truncate, repeat-stretch, repeat-truncate");
        all_names += tile_name + "-repeat, ";
    }
    // The shorthand takes the begin corner first and then the end corner, not s and then t. The
    // values 0px 16px 16px 48px thus mean s from 0 to 16 and t from 16 to 48.
    for (const char* tex_coord : {"-s-begin, ", "-t-begin, ", "-s-end, ", "-t-end"})
        all_names += tile_name + tex_coord;
    RegisterShorthand(tile_name, all_names);
}

void DecoratorTiledInstancer::GetTileProperties(DecoratorTiled::TileDeclaration& declaration,
                                                const PropertyDictionary& properties, const String& tile_name)
{
    DecoratorTiled::Tile& tile = declaration.tile;
    // The first index is the corner, begin or end, and the second is the axis, s or t, as in the
    // arrays of the tile.
    const char* const tex_coords[2][2] = {{"-s-begin", "-t-begin"}, {"-s-end", "-t-end"}};
    for (int corner = 0; corner < 2; ++corner) {
        for (int axis = 0; axis < 2; ++axis)
            LoadTexCoord(properties, tile_name + tex_coords[corner][axis], tile.tex_coords[corner][axis],
                         tile.tex_coords_absolute[corner][axis]);
    }
    // Tiles registered without repeat modes have no such property, and keep the mode with which
    // the declaration was created. For the others the value of the keyword is cast straight to the
    // enum, so the keyword list and the enum must change together.
    if (const Property* repeat = properties.GetProperty(tile_name + "-repeat"))
        tile.repeat_mode = static_cast<DecoratorTiled::Tile::RepeatMode>(repeat->Get<int>());
    if (const Property* source = properties.GetProperty(tile_name + "-src")) {
        declaration.texture_name = source->Get<String>();
        declaration.rcss_path = source->source;
    }
}

void DecoratorTiledInstancer::LoadTexCoord(const PropertyDictionary& properties, const String& name, float& tex_coord,
                                           bool& absolute)
{
    // Without the property, the coordinate and its flag keep the values they had.
    const Property* property = properties.GetProperty(name);
    if (!property)
        return;
    // A percentage becomes a fraction, so 50% gives 0.5. Other units keep their number: 16px stays
    // 16 and is marked absolute, while a plain 0.5 stays a fraction of the texture.
    tex_coord = Math::LimitLength(property->Get<float>() * (property->unit == Property::PERCENT ? 0.01f : 1));
    absolute = property->unit == Property::PX;
}

// The kinds. The decorators count on the order of their tiles.

DecoratorTiledHorizontalInstancer::DecoratorTiledHorizontalInstancer()
{
    // Left, right and centre fall on BEGIN, END and CENTRE of DecoratorTiledStrip. Only the centre
    // gets a repeat mode, since the ends are placed at exactly their own size.
    RegisterTileProperty("left-image", false);
    RegisterTileProperty("right-image", false);
    RegisterTileProperty("center-image", true);
}

DecoratorTiled* DecoratorTiledHorizontalInstancer::MakeDecorator() const
{
    return new DecoratorTiledHorizontal;
}

DecoratorTiledVerticalInstancer::DecoratorTiledVerticalInstancer()
{
    // The same order as for the horizontal kind: both ends first, then the centre.
    RegisterTileProperty("top-image", false);
    RegisterTileProperty("bottom-image", false);
    RegisterTileProperty("center-image", true);
}

DecoratorTiled* DecoratorTiledVerticalInstancer::MakeDecorator() const
{
    return new DecoratorTiledVertical;
}

DecoratorTiledBoxInstancer::DecoratorTiledBoxInstancer()
{
    // The corners take indices 0 to 3, and the loop after this one gives 4 to 8 to the edges and
    // the centre, as in the TileIndex of DecoratorTiledBox.cpp.
    for (const char* corner : {"top-left-image", "top-right-image", "bottom-left-image", "bottom-right-image"})
        RegisterTileProperty(corner, false);
    for (const char* inner : {"left-image", "right-image", "top-image", "bottom-image", "center-image"})
        RegisterTileProperty(inner, true);
}

DecoratorTiled* DecoratorTiledBoxInstancer::MakeDecorator() const
{
    return new DecoratorTiledBox;
}

DecoratorTiledImageInstancer::DecoratorTiledImageInstancer()
{
    // The single tile has index 0, which DecoratorTiledImage passes to PlaceTile.
    RegisterTileProperty("image", false);
}

DecoratorTiled* DecoratorTiledImageInstancer::MakeDecorator() const
{
    return new DecoratorTiledImage;
}

} // namespace Folio::Core
