#pragma once

#include "document/values/String.h"

#include <cstddef>

namespace Folio::Core {

class PropertyDictionary;
class Stream;
class StyleSheetNode;

/// Reads RCSS: rules into a selector tree, or bare declarations as a "style" attribute holds them.
///
/// Nothing stops a parse; faults are logged and reading goes on with the next declaration. Pages are
/// tuned to three habits: a last declaration without ";" is dropped, a bare line feed joins the words
/// around it, and "/" (not "\") escapes a quote.
///
/// "@font-face" and "@entity" are carried out while reading. The rules of any other at-rule are kept
/// under a tag with the at-rule's name.
class StyleSheetParser {
public:
    /// Returns the number of rules read.
    int Parse(StyleSheetNode* node, Stream* stream);
    /// Warnings name the place.
    bool ParseProperties(PropertyDictionary& properties, const String& text, const String& place = String());

private:
    bool ReadProperties(PropertyDictionary& properties);
    bool ImportProperties(StyleSheetNode* node, const String& selector, const PropertyDictionary& properties,
                          int rule_number);

    enum class Quotes { Ignore, KeepTogether };
    char FindToken(String& token, const char* terminators, Quotes quotes = Quotes::Ignore);
    bool ReadCharacter(char& character);
    bool FillBuffer(std::size_t characters);

    Stream* stream = nullptr;
    String parse_buffer;
    String::size_type parse_buffer_position = 0;
    String stream_file_name;
    int line_number = 0;
};

} // namespace Folio::Core
