#pragma once

#include "document/elements/ElementText.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/values/StringUtilities.h"

#include <algorithm>
#include <sstream>
#include <string>

namespace Folio::Core {

/// The tree below an element as text, a line for each element and each visible text. An element's line shows what its
/// style adds: the computed values that differ from the parent's, or from the default where nothing is inherited.
inline void DumpPage(std::ostream& dump, Element* element, const std::string& indent = "")
{
    if (const auto* text = dynamic_cast<const ElementText*>(element)) {
        String content;
        text->GetText().ToUTF8(content);
        content = StringUtilities::StripWhitespace(content);
        if (!content.Empty())
            dump << indent << '"' << content.CString() << "\"\n";
        return;
    }

    const std::string address = element->GetAddress().CString();
    dump << indent << address.substr(0, address.find(" < ")) << " {";
    const Element* parent = element->GetParentNode();
    for (const String& name : StyleSheetSpecification::GetRegisteredProperties()) {
        const PropertyDefinition* definition = StyleSheetSpecification::GetProperty(name);
        const Property* given =
            definition->IsInherited() && parent ? parent->GetProperty(name) : definition->GetDefaultValue();
        const String value = element->GetProperty(name)->ToString();
        if (value != given->ToString())
            dump << " " << name.CString() << ": " << value.CString() << ";";
    }
    dump << " }\n";
    for (int i = 0; i < element->GetNumChildren(); ++i)
        DumpPage(dump, element->GetChild(i), indent + "    ");
}

inline std::string DumpPage(Element* element)
{
    std::ostringstream dump;
    DumpPage(dump, element);
    return dump.str();
}

} // namespace Folio::Core
