/*
 * Cuts a template file into its head and body by plain text search and keeps the two in different
 * forms. Load parses the head at once into a header but stores the body as a stream, which
 * ParseTemplate parses again for each element that uses the template. ParseTemplate therefore
 * needs a Load that returned true.
 */
#include "document/elements/Template.h"

#include "document/elements/Element.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/XMLParseTools.h"
#include "document/elements/XMLParser.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamMemory.h"

#include <cstring>

namespace Folio::Core {
namespace {

/// A piece of the file, from the "<" of its opening tag to behind the ">" of its closing one.
struct Section {
    const char* begin = nullptr;
    const char* end = nullptr;
};

Section FindSection(const char* tag, const char* text)
{
    const char* begin = XMLParseTools::FindTag(tag, text, false);
    const char* closing_tag = begin ? XMLParseTools::FindTag(tag, begin, true) : nullptr;
    const char* end = closing_tag ? std::strchr(closing_tag, '>') : nullptr;
    return end ? Section{begin, end + 1} : Section{};
}

} // namespace

Template::~Template() noexcept(false) = default;

bool Template::Load(Stream* stream)
{
    String text;
    stream->Read(text, stream->Length());
    const Section head = FindSection("head", text.CString());
    const Section body_section = head.end ? FindSection("body", head.end) : Section{};
    const char* cursor = XMLParseTools::FindTag("template", text.CString(), false);
    // No member has been written up to here, so a failed load leaves the template as it was.
    if (!body_section.end || !cursor)
        return false;

    String attribute;
    String value;
    // The cursor starts on the "<" and later rests on the last character of an attribute, so it is
    // stepped first. The first round reads the tag name "template" itself as an attribute without
    // a value, which matches neither branch.
    while (XMLParseTools::ReadAttribute(++cursor, attribute, value)) {
        if (attribute == "name")
            name = value;
        else if (attribute == "content")
            content = value;
    }

    const auto head_stream = Adopt(new StreamMemory(head.begin, head.end - head.begin));
    head_stream->SetSourceURL(stream->GetSourceURL());
    XMLParser parser(nullptr);
    parser.Parse(head_stream);
    // With a null root the head handler finds no document to hand the header to, so it is taken
    // from the parser here.
    header = *parser.GetDocumentHeader();

    const size_t size = body_section.end - body_section.begin;
    const auto body_stream = Adopt(new StreamMemory(size));
    body_stream->SetSourceURL(stream->GetSourceURL());
    body_stream->PushBack(body_section.begin, size);
    body = body_stream;
    return true;
}

// The content element is looked for among the new elements only: the page may hold another copy.
Element* Template::ParseTemplate(Element* element)
{
    const int first_new_child = element->GetNumChildren();
    // An earlier use has already read the stream.
    body->Seek(0, SEEK_SET);
    being_parsed = true;
    XMLParser(element).Parse(body);
    being_parsed = false;

    if (content.Empty())
        return element;
    for (int i = first_new_child; i < element->GetNumChildren(); ++i) {
        if (Element* found = ElementUtilities::GetElementById(element->GetChild(i), content))
            return found;
    }
    return element;
}

} // namespace Folio::Core
