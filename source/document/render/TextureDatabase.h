#pragma once

#include "document/values/String.h"
#include "document/values/Vector2.h"

#include <functional>
#include <memory>

namespace Folio::Core {

class RenderInterface;
class TextureResource;

/// All textures of the process, by source.
///
/// It owns none of them: they live as long as somebody shows them. Sources that ask for a reload,
/// animations and the camera get a resource for each caller. The table then names the newest, but a
/// release of all textures reaches every one.
///
/// Pages name their sources freely, so a "?font::" source says nothing by itself: it stands for
/// pixels only while the font layer behind it has it announced here.
class TextureDatabase {
public:
    /// Makes RGBA pixels and tells their size; null when there are none.
    using PixelMaker = std::function<std::unique_ptr<const unsigned char[]>(Vector2i& dimensions)>;

    static void Initialise();
    static void Shutdown();

    /// The resource carries a reference for the caller.
    static TextureResource* Fetch(const String& source, const String& source_directory);

    static void ReleaseTextures();
    static void ReleaseTextures(RenderInterface* render_interface);

    static void AnnounceFontTexture(const String& source, PixelMaker make_pixels);
    static void WithdrawFontTexture(const String& source);
    /// Empty for a source that no living font layer has announced.
    static PixelMaker FindFontTexture(const String& source);

private:
    friend class TextureResource;
    static void AddTexture(TextureResource* texture);
    static void RemoveTexture(TextureResource* texture);
};

} // namespace Folio::Core
