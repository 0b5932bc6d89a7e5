#pragma once

#include "document/values/String.h"

namespace Folio::Core {

class Element;

/// Finds tags and attributes in plain text, without a parser. Template files are cut into their parts with it.
class XMLParseTools {
public:
    /// The "<" of the first tag of that (lower-case) name, or null.
    static const char* FindTag(const char* tag, const char* text, bool closing_tag);
    /// Reads one attribute and moves the cursor to its last character; false at the tag's end.
    static bool ReadAttribute(const char*& cursor, String& name, String& value);
    /// Copies the named template into the element. Returns what the content of its user goes into: the template's
    /// content element, or the element itself.
    static Element* ParseTemplate(Element* element, const String& template_name);
};

} // namespace Folio::Core
