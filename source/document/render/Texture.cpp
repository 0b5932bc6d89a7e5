#include "document/render/Texture.h"

#include "document/render/TextureDatabase.h"
#include "document/render/TextureResource.h"

namespace Folio::Core {

bool Texture::Load(const String& source, const String& source_path)
{
    // The old resource goes first, so that a fresh load doesn't keep two pictures in memory.
    *this = Texture();
    resource = Adopt(TextureDatabase::Fetch(source, source_path));
    return bool(resource);
}

String Texture::GetSource() const
{
    return resource ? resource->GetSource() : String();
}

TextureHandle Texture::GetHandle(RenderInterface* render_interface) const
{
    return resource ? resource->GetHandle(render_interface) : 0;
}

Vector2i Texture::GetDimensions(RenderInterface* render_interface) const
{
    return resource ? resource->GetDimensions(render_interface) : Vector2i(0, 0);
}

} // namespace Folio::Core
