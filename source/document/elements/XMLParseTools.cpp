/*
 * Scans zero-terminated text for tags and attributes, and copies cached templates into elements.
 * Template::Load finds its tag with FindTag and then calls ReadAttribute in a loop, moving the
 * cursor one character on before each call; ReadAttribute sets its end position to suit that step.
 */
#include "document/elements/XMLParseTools.h"

#include "document/elements/Element.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/Template.h"
#include "document/elements/TemplateCache.h"
#include "document/values/Log.h"
#include "document/values/StringUtilities.h"

#include <cstring>
#include <strings.h>

namespace Folio::Core {

using StringUtilities::IsWhitespace;

const char* XMLParseTools::FindTag(const char* tag, const char* text, bool closing_tag)
{
    const size_t length = std::strlen(tag);
    for (const char* start = text; (start = std::strchr(start, '<')); ++start) {
        bool closes = false;
        const char* name = start + 1;
        // A slash anywhere before the name marks a closing tag, so "< / head>" counts as one.
        for (; IsWhitespace(*name) || *name == '/'; ++name)
            closes = closes || *name == '/';
        if (closes != closing_tag || strncasecmp(name, tag, length) != 0)
            continue;
        // The name has to end here, or "head" would also match "<header>".
        const char end = name[length];
        if (IsWhitespace(end) || end == '/' || end == '>' || end == '\0')
            return start;
    }
    return nullptr;
}

bool XMLParseTools::ReadAttribute(const char*& cursor, String& name, String& value)
{
    name.Clear();
    value.Clear();
    const auto skip_whitespace = [&cursor] {
        while (IsWhitespace(*cursor))
            ++cursor;
    };

    skip_whitespace();
    const char* begin = cursor;
    while (*cursor && *cursor != '=' && *cursor != '>' && !IsWhitespace(*cursor))
        ++cursor;
    name.Assign(begin, cursor);
    skip_whitespace();
    if (!*cursor || *cursor == '>')
        return false;
    // An attribute without a value: in "a b=1" the cursor is already on "b", so it goes back one
    // for the caller's step to land there again.
    if (*cursor != '=') {
        --cursor;
        return true;
    }

    ++cursor;
    skip_whitespace();
    const char quote = *cursor == '"' || *cursor == '\'' ? *cursor++ : '\0';
    begin = cursor;
    // A quoted value runs to the next quote of the same kind, so it may hold spaces, ">" and the
    // other quote.
    while (*cursor && (quote ? *cursor != quote : *cursor != '>' && !IsWhitespace(*cursor)))
        ++cursor;
    if (!*cursor || (!quote && *cursor == '>'))
        return false;
    value.Assign(begin, cursor);
    return true;
}

Element* XMLParseTools::ParseTemplate(Element* element, const String& template_name)
{
    Template* page_template = TemplateCache::GetTemplate(template_name);
    // A template whose body is being read counts as not found, so one that names itself does not
    // recurse without end.
    if (page_template && !page_template->IsBeingParsed())
        return page_template->ParseTemplate(element);

    const ElementDocument* document = element->GetOwnerDocument();
    Log::ParseError(document ? document->GetSourceURL() : String(), -1, "Failed to find template '%s'.",
                    template_name.CString());
    return element;
}

} // namespace Folio::Core
