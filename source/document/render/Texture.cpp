#include "document/render/Texture.h"

#include "document/render/TextureDatabase.h"
#include "document/render/TextureResource.h"

#include <utility>

namespace Folio::Core {

Texture::Texture(const Texture& other) : resource(other.resource)
{
    if (resource)
        resource->AddReference();
}

Texture::Texture(Texture&& other) noexcept : resource(std::exchange(other.resource, nullptr)) {}

Texture& Texture::operator=(Texture other) noexcept
{
    std::swap(resource, other.resource);
    return *this;
}

Texture::~Texture()
{
    if (resource)
        resource->RemoveReference();
}

bool Texture::Load(const String& source, const String& source_path)
{
    // The old resource goes first, so that a fresh load doesn't keep two pictures in memory.
    *this = Texture();
    resource = TextureDatabase::Fetch(source, source_path);
    return resource != nullptr;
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
