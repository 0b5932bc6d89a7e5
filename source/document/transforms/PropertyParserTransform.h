#pragma once

#include "document/style/PropertyParserNumber.h"

namespace Folio::Core {

namespace Transforms {
struct NumericValue;
}

/// Reads a `transform` value: a row of functions, each with exactly its own number of arguments.
class PropertyParserTransform : public PropertyParser {
public:
    PropertyParserTransform();

    bool ParseValue(Property& property, const String& value, const ParameterMap& parameters) const override;
    void Release() override;

private:
    /// Adds the function at the start of the text. Answers the characters it took, 0 when there is none.
    int ReadFunction(const char* text, Transform& transform) const;
    /// The same for one keyword; `kinds` has one letter an argument.
    int Scan(const char* text, const char* keyword, const char* kinds, Transforms::NumericValue* values) const;
    const PropertyParserNumber& ParserFor(char kind) const;

    PropertyParserNumber number;
    PropertyParserNumber scale;
    PropertyParserNumber length;
    PropertyParserNumber angle;
};

} // namespace Folio::Core
