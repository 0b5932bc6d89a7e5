/*
 * Parses a row of transform functions into a list of primitives. ParseValue advances by the length
 * that ReadFunction reports, ReadFunction tries the table row by row until Scan accepts one, and
 * Scan checks each argument with the number parser its letter selects. Scan and ReadFunction
 * answer 0 for no match, and the property is written only after the whole text has been read.
 */
#include "document/transforms/PropertyParserTransform.h"

#include "document/transforms/Transform.h"
#include "document/transforms/TransformPrimitive.h"

#include <cstdlib>
#include <cstring>

namespace Folio::Core {

using namespace Transforms;

namespace {

// The object built here may be temporary, because AddPrimitive stores a clone. The template gives
// all the classes the one signature that the table needs.
template <class Function>
void Add(Transform& transform, const NumericValue* values)
{
    transform.AddPrimitive(Function(values));
}

/// One letter an argument: n(umber), s(cale), l(ength), a(ngle).
struct FunctionForm {
    const char* keyword;
    // Must have as many letters as the class has values, since its constructor reads that many
    // from the array.
    const char* arguments;
    void (*add)(Transform& transform, const NumericValue* values);
};

// Scan writes its values without checking a bound, so no row may have more letters than this;
// matrix3d uses them all.
constexpr int max_arguments = 16;

// The order is free although some keywords begin others: on "matrix3d(" the row for "matrix" finds
// a 3 in place of the bracket and fails.
constexpr FunctionForm function_forms[] = {
    {"perspective", "l", Add<Perspective>},
    {"matrix", "nnnnnn", Add<Matrix2D>},
    {"matrix3d", "nnnnnnnnnnnnnnnn", Add<Matrix3D>},
    {"translateX", "l", Add<TranslateX>},
    {"translateY", "l", Add<TranslateY>},
    {"translateZ", "l", Add<TranslateZ>},
    {"translate", "ll", Add<Translate2D>},
    {"translate3d", "lll", Add<Translate3D>},
    {"scaleX", "s", Add<ScaleX>},
    {"scaleY", "s", Add<ScaleY>},
    {"scaleZ", "s", Add<ScaleZ>},
    {"scale", "ss", Add<Scale2D>},
    {"scale3d", "sss", Add<Scale3D>},
    {"rotateX", "a", Add<RotateX>},
    {"rotateY", "a", Add<RotateY>},
    {"rotateZ", "a", Add<RotateZ>},
    {"rotate", "a", Add<Rotate2D>},
    {"rotate3d", "llla", Add<Rotate3D>},
    {"skewX", "a", Add<SkewX>},
    {"skewY", "a", Add<SkewY>},
    {"skew", "aa", Add<Skew2D>},
};

const char* SkipSpace(const char* text)
{
    while (StringUtilities::IsWhitespace(*text))
        ++text;
    return text;
}

/// Steps over the character and the space around it; false when another one stands there.
bool Skip(const char*& text, char character)
{
    const char* start = SkipSpace(text);
    if (*start != character)
        return false;
    text = SkipSpace(start + 1);
    return true;
}

/// The number parsers overlook a unit that they don't know, and "10px" is no factor.
bool IsBareNumber(const String& token)
{
    char* end;
    std::strtod(token.CString(), &end);
    return *SkipSpace(end) == 0;
}

} // namespace

PropertyParserTransform::PropertyParserTransform()
    : number(Property::NUMBER), scale(Property::NUMBER | Property::PERCENT),
      length(Property::NUMBER | Property::PX | Property::EM | Property::REM | Property::PERCENT | Property::PPI_UNIT),
      angle(Property::NUMBER | Property::DEG | Property::RAD | Property::PERCENT)
{
}

bool PropertyParserTransform::ParseValue(Property& property, const String& value, const ParameterMap&) const
{
    const auto transform = Adopt(new Transform());

    // Scan also takes the space after a closing bracket, so trailing space leaves nothing to fail
    // on. Empty text skips the loop and gives a transform without functions.
    for (const char* text = value.CString(); *text;) {
        const int consumed = ReadFunction(text, *transform);
        if (consumed == 0)
            return false;
        text += consumed;
    }

    property.value = Variant(SharedConstReference<Transform>(transform));
    property.unit = Property::TRANSFORM;
    return true;
}

int PropertyParserTransform::ReadFunction(const char* text, Transform& transform) const
{
    NumericValue values[max_arguments];
    for (const FunctionForm& form : function_forms) {
        const int consumed = Scan(text, form.keyword, form.arguments, values);
        if (consumed > 0) {
            form.add(transform, values);
            return consumed;
        }
    }
    return 0;
}

void PropertyParserTransform::Release()
{
    delete this;
}

int PropertyParserTransform::Scan(const char* text, const char* keyword, const char* kinds, NumericValue* values) const
{
    const char* position = SkipSpace(text);
    const std::size_t keyword_length = std::strlen(keyword);
    if (std::strncmp(position, keyword, keyword_length) != 0)
        return 0;
    position += keyword_length;

    for (const char* kind = kinds; *kind; ++kind) {
        if (!Skip(position, kind == kinds ? '(' : ','))
            return 0;
        // For "translate(10px, 5%)" the tokens are "10px" and "5%", and the method returns 19.
        const String token(position, position + std::strcspn(position, ",)"));
        Property argument;
        if (!ParserFor(*kind).ParseValue(argument, token, {}) ||
            (argument.unit == Property::NUMBER && !IsBareNumber(token)))
            return 0;
        *values++ = NumericValue(argument.Get<float>(), argument.unit);
        position += token.Length();
    }
    // A comma here means one argument too many. One too few has already failed in the loop, where
    // "scale(2)" has a bracket instead of its second comma-led argument.
    return Skip(position, ')') ? static_cast<int>(position - text) : 0;
}

const PropertyParserNumber& PropertyParserTransform::ParserFor(char kind) const
{
    return kind == 'n' ? number : kind == 's' ? scale : kind == 'l' ? length : angle;
}

} // namespace Folio::Core
