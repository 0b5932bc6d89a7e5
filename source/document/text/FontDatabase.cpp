#include "document/text/FontDatabase.h"

#include "document/values/Log.h"

namespace Folio::Core {

// No face can be read yet, so no family is known and every text is without a font.

bool FontDatabase::Initialise()
{
    return true;
}

void FontDatabase::Shutdown() {}

bool FontDatabase::LoadFontFace(const String& file_name)
{
    Log::Message(Log::Error, "Failed to load font face from %s.", file_name.CString());
    return false;
}

bool FontDatabase::LoadFontFace(const String& file_name, const String&)
{
    return LoadFontFace(file_name);
}

FontFaceHandle* FontDatabase::GetFontFaceHandle(const String&, const String&, Font::Style, Font::Weight, int)
{
    return nullptr;
}

FontEffect* FontDatabase::GetFontEffect(const String&, const PropertyDictionary&)
{
    return nullptr;
}

void FontDatabase::ReleaseFontEffect(const FontEffect*) {}

} // namespace Folio::Core
