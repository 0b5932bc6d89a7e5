#pragma once

#include "document/text/Font.h"
#include "document/values/String.h"

namespace Folio::Core {

class FontEffect;
class FontFaceHandle;
class PropertyDictionary;

/// Every font that was loaded, by family, and the font effects in use. One for the process.
class FontDatabase {
public:
    static bool Initialise();
    static void Shutdown();

    /// Family, style and weight come from the font itself where they aren't given. A file is read once for each family.
    static bool LoadFontFace(const String& file_name);
    static bool LoadFontFace(const String& file_name, const String& family);
    static bool LoadFontFace(const String& file_name, const String& family, Font::Style style, Font::Weight weight);
    /// The data is not copied and has to outlive the font.
    static bool LoadFontFace(const unsigned char* data, int data_length);
    static bool LoadFontFace(const unsigned char* data, int data_length, const String& family, Font::Style style,
                             Font::Weight weight);

    /// Whether any of the families has one.
    static bool HasFace(const String& families, Font::Style style);
    /// With one reference for the caller; null when the family isn't loaded. In a list of families, as in "Andika,
    /// Amiri", the letters that one lacks come from those after it.
    static FontFaceHandle* GetFontFaceHandle(const String& families, const String& charset, Font::Style style,
                                             Font::Weight weight, int size);

    /// With one reference for the caller; null when no such effect can be made. Equal declarations
    /// share one effect.
    static FontEffect* GetFontEffect(const String& name, const PropertyDictionary& properties);
    static void ReleaseFontEffect(const FontEffect* effect);
};

} // namespace Folio::Core
