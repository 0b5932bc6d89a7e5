/*
 * Finds or creates the resource for a source and keeps track of the living ones without owning
 * them. Resources enter and leave the tables from their own constructor and destructor. Sources
 * are resolved to a path first, and that path is the key for sharing. The tables exist from
 * Initialise to Shutdown; fetching needs them, while functions that may run outside that span
 * check for them.
 */
#include "document/render/TextureDatabase.h"

#include "document/elements/Core.h"
#include "document/render/TextureResource.h"
#include "document/values/Log.h"
#include "document/values/SharedReference.h"
#include "document/values/SystemInterface.h"

#include <map>
#include <set>
#include <vector>

namespace Folio::Core {

namespace {

// A path names one resource at most, but several living ones may have the same path, so a release
// of all goes through the set.
struct Tables {
    std::map<String, TextureResource*> by_source;
    std::set<TextureResource*> living;
    std::map<String, TextureDatabase::PixelMaker> font_textures;
};

std::unique_ptr<Tables> tables;

bool StartsWith(const String& text, const char* prefix)
{
    return text.Find(prefix) == 0;
}

/// Animations and the camera run on their own in each place that shows them.
bool IsShared(const String& source)
{
    const bool reload = !source.Empty() && source[source.Length() - 1] == '!';
    return !reload && !StartsWith(source, "?dud::") && !StartsWith(source, "?camera::");
}

String Resolve(const String& source, const String& source_directory)
{
    // Sources made inside the process are names, not paths, and stay as they are.
    if (StartsWith(source, "?"))
        return source;

    String path;
    GetSystemInterface()->JoinPath(path, source_directory.Replace("|", ":"), source);
    return path;
}

} // namespace

void TextureDatabase::Initialise()
{
    FOLIO_ASSERT(!tables);
    tables = std::make_unique<Tables>();
}

void TextureDatabase::Shutdown()
{
    // Resources that are still shown live on; their later removal finds no tables and returns.
    tables.reset();
}

TextureResource* TextureDatabase::Fetch(const String& source, const String& source_directory)
{
    const String path = Resolve(source, source_directory);
    if (IsShared(source)) {
        const auto found = tables->by_source.find(path);
        if (found != tables->by_source.end())
            return Share(found->second).Release();
    }

    auto* resource = new TextureResource;
    // Stores the resolved path as the resource's source, which RemoveTexture later uses as the
    // key.
    resource->Load(path);
    // May displace an older resource of the same path, which stays in the living set.
    tables->by_source[path] = resource;
    return resource;
}

void TextureDatabase::ReleaseTextures()
{
    for (TextureResource* texture : tables->living)
        texture->Release();
}

void TextureDatabase::ReleaseTextures(RenderInterface* render_interface)
{
    if (!tables)
        return;
    for (TextureResource* texture : tables->living)
        texture->Release(render_interface);
}

void TextureDatabase::AnnounceFontTexture(const String& source, PixelMaker make_pixels)
{
    if (tables)
        tables->font_textures[source] = std::move(make_pixels);
}

void TextureDatabase::WithdrawFontTexture(const String& source)
{
    // Images already made from the source stay; only later loads find nothing.
    if (tables)
        tables->font_textures.erase(source);
}

TextureDatabase::PixelMaker TextureDatabase::FindFontTexture(const String& source)
{
    if (!tables)
        return nullptr;
    const auto found = tables->font_textures.find(source);
    // The caller gets its own copy of the function, which a withdrawal doesn't touch.
    return found != tables->font_textures.end() ? found->second : nullptr;
}

void TextureDatabase::AddTexture(TextureResource* texture)
{
    if (tables)
        tables->living.insert(texture);
}

void TextureDatabase::RemoveTexture(TextureResource* texture)
{
    if (!tables)
        return;
    tables->living.erase(texture);

    const auto entry = tables->by_source.find(texture->GetSource());
    // The entry may by now name a newer resource: if A was displaced by B, the end of A must leave
    // B in place.
    if (entry != tables->by_source.end() && entry->second == texture)
        tables->by_source.erase(entry);
}

} // namespace Folio::Core
