#pragma once

#include "document/render/DecoratorInstancer.h"
#include "document/render/DecoratorTiled.h"

namespace Folio::Core {

/// Makes decorators of pictures. Each tile of a kind is declared by the properties that begin with its name, or by the
/// name alone, with all values in a row:
///
///     frame-decorator: tiled-box;
///     frame-left-image: frame.png repeat-stretch 0px 16px 16px 48px;
class DecoratorTiledInstancer : public DecoratorInstancer {
public:
    Decorator* InstanceDecorator(const String& name, const PropertyDictionary& properties) override;

protected:
    /// Tiles without repeat modes are always stretched.
    void RegisterTileProperty(const String& tile_name, bool register_repeat_modes);
    virtual DecoratorTiled* MakeDecorator() const = 0;

private:
    static void GetTileProperties(DecoratorTiled::TileDeclaration& declaration, const PropertyDictionary& properties,
                                  const String& tile_name);
    static void LoadTexCoord(const PropertyDictionary& properties, const String& name, float& tex_coord,
                             bool& absolute);

    std::vector<String> tile_names;
};

class DecoratorTiledHorizontalInstancer : public DecoratorTiledInstancer {
public:
    DecoratorTiledHorizontalInstancer();

protected:
    DecoratorTiled* MakeDecorator() const override;
};

class DecoratorTiledVerticalInstancer : public DecoratorTiledInstancer {
public:
    DecoratorTiledVerticalInstancer();

protected:
    DecoratorTiled* MakeDecorator() const override;
};

class DecoratorTiledBoxInstancer : public DecoratorTiledInstancer {
public:
    DecoratorTiledBoxInstancer();

protected:
    DecoratorTiled* MakeDecorator() const override;
};

class DecoratorTiledImageInstancer : public DecoratorTiledInstancer {
public:
    DecoratorTiledImageInstancer();

protected:
    DecoratorTiled* MakeDecorator() const override;
};

} // namespace Folio::Core
