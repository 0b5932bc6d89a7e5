/*
 * Keeps the loaded fonts by family, style and weight, and finds faces for a list of family names.
 * Files and byte streams both go through OpenFace and FileFace, which puts the face into its
 * FontFamily; files are also noted by name, so that a repeated request costs no second load.
 * Initialise creates the registry that all of this shares; without it, loading fails and lookups
 * find nothing. Font effects have a table of their own, which outlives Shutdown.
 */
#include "document/text/FontDatabase.h"

#include "document/elements/Factory.h"
#include "document/style/PropertyDictionary.h"
#include "document/text/FontEffect.h"
#include "document/text/FontFaceHandle.h"
#include "document/text/FontFamily.h"
#include "document/values/FileInterface.h"
#include "document/values/Log.h"
#include "document/values/SharedReference.h"
#include "document/values/StringUtilities.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <optional>
#include <set>
#include <tuple>

namespace Folio::Core {
namespace {

/// What a font is filed under, where that isn't left to the font itself.
struct Filing {
    // Without a value the face decides: FindPlace then takes its own family name or style flags.
    std::optional<String> family;
    std::optional<Font::Style> style;
    std::optional<Font::Weight> weight;
};

using Place = std::tuple<String, Font::Style, Font::Weight>;

/// A font file that was loaded, and every place in the families where it stands.
struct LoadedFile {
    // From the first load of the file, and kept to tell where the file would be filed; later loads
    // for other places open faces of their own.
    FT_Face face;
    std::set<Place> places;
};

struct Registry {
    ~Registry()
    {
        // FreeType destroys the remaining faces along with the library, so the families, which
        // refer to faces, have to go first.
        families.clear();
        FT_Done_FreeType(library);
    }

    FT_Library library = nullptr;
    std::map<String, FontFamily> families;
    std::map<String, LoadedFile> files; // by name
};

/// Never destroyed: a program that ends without a shutdown has no GL left in which fonts could free their textures.
auto& registry = *new std::unique_ptr<Registry>;

/// Holds no references: an effect leaves when its last holder lets go. That may be a font at the very end of the
/// program, so the table is never destroyed.
std::map<String, FontEffect*>& KnownEffects()
{
    static auto& effects = *new std::map<String, FontEffect*>;
    return effects;
}

bool SelectCharacterMap(FT_Face face)
{
    // FreeType has selected a Unicode map if there is one.
    return face->charmap || (FT_Select_Charmap(face, FT_ENCODING_APPLE_ROMAN) == 0 && face->charmap);
}

// FreeType reads from data for as long as the face exists and copies nothing, so the bytes have to
// outlive it. Index 0 opens only the first face of a collection.
FT_Face OpenFace(const byte* data, size_t length, const char* source)
{
    FT_Face face = nullptr;
    const FT_Error error = FT_New_Memory_Face(registry->library, data, static_cast<FT_Long>(length), 0, &face);
    if (error) {
        Log::Message(Log::Error, "FreeType error %d while loading face from %s.", error, source);
        return nullptr;
    }
    if (SelectCharacterMap(face))
        return face;
    Log::Message(Log::Error, "Font face (from %s) does not contain a Unicode or Apple Roman character map.", source);
    FT_Done_Face(face);
    return nullptr;
}

std::unique_ptr<byte[]> ReadFile(const String& file_name, size_t& length)
{
    FileInterface* files = GetFileInterface();
    const FileHandle file = files ? files->Open(file_name) : 0;
    if (!file)
        return nullptr;
    length = files->Length(file);
    auto data = std::make_unique<byte[]>(length);
    // From here on the length is what was really read, which may be less than the file reported.
    length = files->Read(data.get(), length, file);
    files->Close(file);
    return data;
}

Place FindPlace(FT_Face face, const Filing& filing)
{
    const auto own_style = face->style_flags & FT_STYLE_FLAG_ITALIC ? Font::STYLE_ITALIC : Font::STYLE_NORMAL;
    const auto own_weight = face->style_flags & FT_STYLE_FLAG_BOLD ? Font::WEIGHT_BOLD : Font::WEIGHT_NORMAL;
    return {filing.family.value_or(face->family_name ? face->family_name : ""), filing.style.value_or(own_style),
            filing.weight.value_or(own_weight)};
}

Place FileFace(FT_Face face, const Filing& filing, std::unique_ptr<byte[]> data, const String& source)
{
    const Place place = FindPlace(face, filing);
    const auto& [family, style, weight] = place;
    const String shown_family = filing.style && face->family_name ? face->family_name : family;
    Log::Message(Log::Info, "Loaded font face %s %s (from %s).", shown_family.CString(),
                 face->style_name ? face->style_name : "", source.CString());
    // The bytes are handed over with the face, which still reads from them. For a byte stream data
    // is null, and the caller has to keep the memory.
    registry->families[family].AddFace(face, style, weight, std::move(data));
    return place;
}

/// Every page names its fonts again, so a file that stands in its place already is left there.
bool IsLoaded(const String& file_name, const Filing& filing)
{
    const auto file = registry->files.find(file_name);
    // What counts is the place where the face would go now: a file that was filed under its own
    // family name and is then asked for under another is read again by LoadFile.
    return file != registry->files.end() && file->second.places.count(FindPlace(file->second.face, filing));
}

bool LoadFile(const String& file_name, const Filing& filing)
{
    if (registry && IsLoaded(file_name, filing))
        return true;
    size_t length = 0;
    std::unique_ptr<byte[]> data = registry ? ReadFile(file_name, length) : nullptr;
    FT_Face face = data ? OpenFace(data.get(), length, file_name.CString()) : nullptr;
    if (!face) {
        Log::Message(Log::Error, "Failed to load font face from %s.", file_name.CString());
        return false;
    }
    // An entry from an earlier load is kept, so the file gains a place while its first face stays.
    LoadedFile& file = registry->files.try_emplace(file_name, LoadedFile{face, {}}).first->second;
    file.places.insert(FileFace(face, filing, std::move(data), file_name));
    return true;
}

bool LoadMemory(const byte* data, int length, const Filing& filing)
{
    FT_Face face = registry ? OpenFace(data, length, "memory") : nullptr;
    if (!face) {
        Log::Message(Log::Error, "Failed to load font face from byte stream.");
        return false;
    }
    FileFace(face, filing, nullptr, "byte stream");
    return true;
}

/// One of each family in the list that is loaded and has the style.
FontFaceList FindFaces(const String& families, Font::Style style, Font::Weight weight)
{
    // Takes the name before the first comma and calls itself for the rest, so the faces keep the
    // order of the list: "A, B, C" gives the face of A, then those of "B, C". A family that is
    // missing or has no such face is skipped.
    const String::size_type comma = families.Find(",");
    if (comma == String::npos) {
        const auto family = registry->families.find(families);
        FontFace* face = family == registry->families.end() ? nullptr : family->second.FindFace(style, weight);
        return face ? FontFaceList{face} : FontFaceList();
    }

    FontFaceList faces = FindFaces(StringUtilities::StripWhitespace(families.Substring(0, comma)), style, weight);
    const FontFaceList others =
        FindFaces(StringUtilities::StripWhitespace(families.Substring(comma + 1)), style, weight);
    faces.insert(faces.end(), others.begin(), others.end());
    return faces;
}

} // namespace

bool FontDatabase::Initialise()
{
    if (registry)
        return true;
    registry = std::make_unique<Registry>();
    const FT_Error error = FT_Init_FreeType(&registry->library);
    if (!error)
        return true;
    Log::Message(Log::Error, "Failed to initialise FreeType, error %d.", error);
    // Drops the registry, so that later calls see none and another Initialise starts afresh.
    Shutdown();
    return false;
}

void FontDatabase::Shutdown()
{
    registry.reset();
}

bool FontDatabase::LoadFontFace(const String& file_name)
{
    return LoadFile(file_name, {});
}

bool FontDatabase::LoadFontFace(const String& file_name, const String& family)
{
    return LoadFile(file_name, {family, {}, {}});
}

bool FontDatabase::LoadFontFace(const String& file_name, const String& family, Font::Style style, Font::Weight weight)
{
    return LoadFile(file_name, {family, style, weight});
}

bool FontDatabase::LoadFontFace(const unsigned char* data, int data_length)
{
    return LoadMemory(data, data_length, {});
}

bool FontDatabase::LoadFontFace(const unsigned char* data, int data_length, const String& family, Font::Style style,
                                Font::Weight weight)
{
    return LoadMemory(data, data_length, {family, style, weight});
}

// The weight plays no part, and one family of the list with this style is enough.
bool FontDatabase::HasFace(const String& families, Font::Style style)
{
    StringList names;
    StringUtilities::ExpandString(names, families);
    return registry && std::any_of(names.begin(), names.end(), [style](const String& family) {
               const auto found = registry->families.find(family);
               return found != registry->families.end() && found->second.HasFace(style);
           });
}

FontFaceHandle* FontDatabase::GetFontFaceHandle(const String& families, const String& charset, Font::Style style,
                                                Font::Weight weight, int size)
{
    const FontFaceList faces = registry ? FindFaces(families, style, weight) : FontFaceList();
    // The first face found makes the handle and is given the others in the order of the list;
    // without a face there is no handle.
    return faces.empty() ? nullptr : faces[0]->GetHandle(charset, size, {faces.begin() + 1, faces.end()});
}

FontEffect* FontDatabase::GetFontEffect(const String& name, const PropertyDictionary& properties)
{
    // Name and values make up the key, such as "shadow;offset:2px;", and equal keys share one
    // effect. "font-effect" is left out, so properties that differ only there give the same key.
    String key = name + ";";
    for (const auto& [property_name, property] : properties.GetProperties()) {
        if (property_name != "font-effect")
            key += property_name + ":" + property.Get<String>() + ";";
    }

    const auto known = KnownEffects().find(key);
    if (known != KnownEffects().end())
        return Share(known->second).Release();
    FontEffect* effect = Factory::InstanceFontEffect(name, properties);
    // A failure is not remembered, so the next call asks the factory again.
    if (effect)
        KnownEffects()[key] = effect;
    return effect;
}

// This has to happen before the effect is gone, or GetFontEffect would hand out a dead pointer.
// The key isn't known here, so the entry is searched by pointer; an effect that is not in the
// table is ignored.
void FontDatabase::ReleaseFontEffect(const FontEffect* effect)
{
    auto& effects = KnownEffects();
    const auto entry =
        std::find_if(effects.begin(), effects.end(), [&](const auto& known) { return known.second == effect; });
    if (entry != effects.end())
        effects.erase(entry);
}

} // namespace Folio::Core
