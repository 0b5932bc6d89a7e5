/*
 * Holds one source and, for each render interface that asked, the image made from it. The first
 * question for a handle or size loads the image by the kind of source: animation, camera, font
 * layer or file. The result is kept, failures included, until a release drops it, and the next
 * question loads again. The last reference releases the images and deletes the object.
 */
#include "document/render/TextureResource.h"

#include "document/render/TextureDatabase.h"
#include "document/values/Log.h"

#include <cstdio>
#include <cstring>
#include <string>

namespace Folio::Core {

namespace {

/// What a source made inside the process is made of: "dud" for "?dud::lamp.dud". Empty for files.
std::string KindOf(const String& source)
{
    const std::string text(source.CString(), source.Length());
    if (text.empty() || text[0] != '?')
        return {};
    // For "?dud::lamp.dud" the "::" stands at 4, so three characters are taken from 1. Without
    // "::" the rest of the text is the kind.
    return text.substr(1, text.find("::") - 1);
}

/// Whether the source has the form that font layers give theirs.
bool NamesFontLayer(const String& source)
{
    void* handle;
    void* effect;
    int index;
    return std::sscanf(source.CString(), "?font::%p/%p/%d", &handle, &effect, &index) == 3;
}

} // namespace

TextureResource::TextureResource()
{
    TextureDatabase::AddTexture(this);
}

TextureResource::~TextureResource() noexcept(false)
{
    TextureDatabase::RemoveTexture(this);
}

bool TextureResource::Load(const String& new_source)
{
    // The images belong to the old source. The new one isn't opened here, so success says nothing
    // about whether it exists.
    Release();
    source = new_source;
    return true;
}

TextureHandle TextureResource::GetHandle(RenderInterface* render_interface) const
{
    return ImageFor(render_interface).handle;
}

const Vector2i& TextureResource::GetDimensions(RenderInterface* render_interface) const
{
    return ImageFor(render_interface).dimensions;
}

void TextureResource::Release(RenderInterface* render_interface)
{
    for (auto image = images.begin(); image != images.end();) {
        // Null stands for all interfaces; otherwise the images of the others stay.
        if (render_interface && image->first != render_interface) {
            ++image;
            continue;
        }
        // An image that failed to load has handle 0 and nothing to give back, but its entry goes
        // too, which allows a new try.
        if (image->second.handle)
            image->first->ReleaseTexture(image->second.handle);
        image = images.erase(image);
    }
}

void TextureResource::OnReferenceDeactivate()
{
    // The destructor only leaves the database, so handles must go back to their interfaces here.
    Release();
    delete this;
}

const TextureResource::Image& TextureResource::ImageFor(RenderInterface* render_interface) const
{
    auto found = images.find(render_interface);
    if (found != images.end())
        return found->second;

    Image image;
    // A failed loader may have filled in part of the image, so it is reset. Storing the empty one
    // keeps a missing picture from being loaded, and warned about, on every draw.
    if (!LoadImage(*render_interface, image))
        image = Image();
    return images[render_interface] = image;
}

bool TextureResource::LoadImage(RenderInterface& render_interface, Image& image) const
{
    const std::string kind = KindOf(source);
    if (kind == "dud") {
        const String animation = source.Substring(std::strlen("?dud::"));
        if (render_interface.DudTexture(image.handle, image.dimensions, animation))
            return true;
        Log::Message(Log::Warning, "Failed to get DUD texture for %s", animation.CString());
        return false;
    }

    if (kind == "camera") {
        if (render_interface.CameraTexture(image.handle, image.dimensions))
            return true;
        Log::Message(Log::Warning, "Failed to get camera texture");
        return false;
    }

    // Any page can write such a source, so its addresses are never used: it is a name and nothing else.
    if (NamesFontLayer(source)) {
        const auto make_pixels = TextureDatabase::FindFontTexture(source);
        // Fills in the size that GenerateTexture needs next. The pixels are freed on return, so
        // the interface can't keep the pointer.
        const auto pixels = make_pixels ? make_pixels(image.dimensions) : nullptr;
        if (pixels && render_interface.GenerateTexture(image.handle, pixels.get(), image.dimensions))
            return true;
        Log::Message(Log::Warning, "Failed to generate internal texture %s.", source.CString());
        return false;
    }

    // Other sources that begin with "?" also end up here, with their whole text.
    if (render_interface.LoadTexture(image.handle, image.dimensions, source))
        return true;
    Log::Message(Log::Warning, "Failed to load texture from %s.", source.CString());
    return false;
}

} // namespace Folio::Core
