#pragma once

#include "document/values/URL.h"
#include "document/values/Variant.h"

namespace Folio::Core {

/// The engine's one table of conversions: it decides what a script, an attribute or an event parameter gives when it
/// is asked for a number, a flag, a colour or a text.
///
/// The table is closed. A pair that isn't listed below fails with an assertion and leaves the target alone.
template <typename Source, typename Target>
class TypeConverter {
public:
    static bool Convert(const Source& source, Target& target)
    {
        if constexpr (std::is_same_v<Source, Target>) {
            target = source;
            return true;
        } else {
            FOLIO_ERRORMSG("No converter specified.");
            return false;
        }
    }
};

#define FOLIO_CONVERTER(Source, Target)                                                                                \
    template <>                                                                                                        \
    bool TypeConverter<Source, Target>::Convert(const Source& source, Target& target);

FOLIO_CONVERTER(float, int)
FOLIO_CONVERTER(String, int)
FOLIO_CONVERTER(int, float)
FOLIO_CONVERTER(String, float)
FOLIO_CONVERTER(int, unsigned int)
FOLIO_CONVERTER(float, unsigned int)
FOLIO_CONVERTER(String, unsigned int)
FOLIO_CONVERTER(int, bool)
FOLIO_CONVERTER(float, bool)
FOLIO_CONVERTER(String, bool)
FOLIO_CONVERTER(char, unsigned short)
FOLIO_CONVERTER(String, unsigned char)
FOLIO_CONVERTER(int, String)
FOLIO_CONVERTER(float, String)
FOLIO_CONVERTER(unsigned char, String)
FOLIO_CONVERTER(Vector2f, String)
FOLIO_CONVERTER(Vector2i, String)
FOLIO_CONVERTER(Vector3f, String)
FOLIO_CONVERTER(Vector4f, String)
FOLIO_CONVERTER(Colourf, String)
FOLIO_CONVERTER(Colourb, String)
FOLIO_CONVERTER(URL, String)
FOLIO_CONVERTER(String, URL)
FOLIO_CONVERTER(String, Vector2f)
FOLIO_CONVERTER(String, Vector2i)
FOLIO_CONVERTER(String, Colourf)
FOLIO_CONVERTER(String, Colourb)

#undef FOLIO_CONVERTER

} // namespace Folio::Core
