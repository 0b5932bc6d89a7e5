#include "document/values/TypeConverter.h"

#include "document/values/StringUtilities.h"

#include <cstdio>

namespace Folio::Core {

namespace {

constexpr String::size_type number_size = 32;

template <typename Component, int Count, typename Vector>
bool VectorToString(const Vector& vector, String& target)
{
    const Component* components = vector;
    target.Clear();
    for (int i = 0; i < Count; ++i) {
        String text;
        if (!TypeConverter<Component, String>::Convert(components[i], text))
            return false;
        target += text;
        if (i < Count - 1)
            target += ", ";
    }
    return true;
}

template <typename Component, int Count, typename Vector>
bool StringToVector(const String& text, Vector& target)
{
    StringList items;
    StringUtilities::ExpandString(items, text);
    if (items.size() < Count)
        return false;
    Component* components = target;
    for (int i = 0; i < Count; ++i) {
        if (!TypeConverter<String, Component>::Convert(items[i], components[i]))
            return false;
    }
    return true;
}

} // namespace

#define FOLIO_CONVERTER(Source, Target)                                                                                \
    template <>                                                                                                        \
    bool TypeConverter<Source, Target>::Convert(const Source& source, Target& target)

FOLIO_CONVERTER(float, int)
{
    target = Math::RealToInteger(source);
    return true;
}
FOLIO_CONVERTER(String, int)
{
    return std::sscanf(source.CString(), "%d", &target) == 1;
}

FOLIO_CONVERTER(int, float)
{
    target = static_cast<float>(source);
    return true;
}
FOLIO_CONVERTER(String, float)
{
    target = StringUtilities::ReadNumber(source.CString()).value_or(0);
    return true;
}

FOLIO_CONVERTER(int, unsigned int)
{
    target = static_cast<unsigned int>(source);
    return true;
}
FOLIO_CONVERTER(float, unsigned int)
{
    target = source > 0 ? static_cast<unsigned int>(source) : 0;
    return true;
}
FOLIO_CONVERTER(String, unsigned int)
{
    return std::sscanf(source.CString(), "%u", &target) == 1;
}

FOLIO_CONVERTER(int, bool)
{
    target = source != 0;
    return true;
}
FOLIO_CONVERTER(float, bool)
{
    target = source != 0;
    return true;
}
FOLIO_CONVERTER(String, bool)
{
    const String text = source.ToLower();
    const bool is_true = text == "1" || text == "true";
    if (!is_true && text != "0" && text != "false")
        return false;
    target = is_true;
    return true;
}

FOLIO_CONVERTER(char, unsigned short)
{
    target = static_cast<unsigned short>(static_cast<signed char>(source));
    return true;
}
// Only numbers above 255 fail; negative ones wrap, as colours in pages count on.
FOLIO_CONVERTER(String, unsigned char)
{
    int number;
    if (std::sscanf(source.CString(), "%d", &number) != 1)
        return false;
    target = static_cast<unsigned char>(number);
    return number <= 255;
}

FOLIO_CONVERTER(int, String)
{
    return target.FormatString(number_size, "%d", source) > 0;
}
FOLIO_CONVERTER(float, String)
{
    return target.FormatString(number_size, "%.4f", static_cast<double>(source)) > 0;
}
FOLIO_CONVERTER(unsigned char, String)
{
    return target.FormatString(number_size, "%u", source) > 0;
}

FOLIO_CONVERTER(Vector2f, String)
{
    return VectorToString<float, 2>(source, target);
}
FOLIO_CONVERTER(Vector2i, String)
{
    return VectorToString<int, 2>(source, target);
}
FOLIO_CONVERTER(Vector3f, String)
{
    return VectorToString<float, 3>(source, target);
}
FOLIO_CONVERTER(Vector4f, String)
{
    return VectorToString<float, 4>(source, target);
}
FOLIO_CONVERTER(Colourf, String)
{
    return VectorToString<float, 4>(source, target);
}
FOLIO_CONVERTER(Colourb, String)
{
    return VectorToString<unsigned char, 4>(source, target);
}

FOLIO_CONVERTER(String, Vector2f)
{
    return StringToVector<float, 2>(source, target);
}
FOLIO_CONVERTER(String, Vector2i)
{
    return StringToVector<int, 2>(source, target);
}
FOLIO_CONVERTER(String, Colourf)
{
    return StringToVector<float, 4>(source, target);
}
FOLIO_CONVERTER(String, Colourb)
{
    return StringToVector<unsigned char, 4>(source, target);
}

FOLIO_CONVERTER(URL, String)
{
    target = source.GetURL();
    return true;
}
FOLIO_CONVERTER(String, URL)
{
    return target.SetURL(source);
}

} // namespace Folio::Core
