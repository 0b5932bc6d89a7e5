#pragma once

#include "document/render/RenderInterface.h"
#include "document/values/SharedReference.h"
#include "document/values/String.h"
#include "document/values/Vector2.h"

namespace Folio::Core {

class TextureResource;

/// A picture, as images, decorators and fonts hold it: a light value that shares one resource with
/// every other texture of the same source.
///
/// Loading one is free. The picture itself is fetched when a render interface first asks for it, so
/// a source that names nothing still loads, and then shows as handle 0 and size (0, 0).
class Texture {
public:
    /// `source_path` is the document or sheet that names the source, which is relative to it.
    bool Load(const String& source, const String& source_path = String());

    String GetSource() const;
    TextureHandle GetHandle(RenderInterface* render_interface) const;
    Vector2i GetDimensions(RenderInterface* render_interface) const;

private:
    SharedReference<TextureResource> resource;
};

} // namespace Folio::Core
