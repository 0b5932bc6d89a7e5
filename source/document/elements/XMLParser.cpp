#include "document/elements/XMLParser.h"

#include "document/elements/Element.h"
#include "document/elements/XMLNodeHandler.h"
#include "document/values/Log.h"
#include "document/values/Stream.h"

#include <map>

namespace Folio::Core {
namespace {

// Style, layout, drawing and destruction walk the tree by recursion, and the drawing thread of a phone has a small
// stack. No page of a book comes near this.
constexpr size_t MAXIMUM_DEPTH = 128;

struct Handlers {
    std::map<String, SharedReference<XMLNodeHandler>> by_tag;
    SharedReference<XMLNodeHandler> for_content;
};

Handlers& Registered()
{
    static auto& handlers = *new Handlers;
    return handlers;
}

XMLNodeHandler* FindHandler(const String& tag)
{
    const auto entry = Registered().by_tag.find(tag);
    return entry == Registered().by_tag.end() ? nullptr : entry->second.Get();
}

} // namespace

XMLParser::XMLParser(Element* root) : frames(1)
{
    frames.back().element = root;
    for (; root; root = root->GetParentNode())
        ++root_depth;
    RegisterCDATATag("script");
}

XMLNodeHandler* XMLParser::RegisterNodeHandler(const String& tag, XMLNodeHandler* handler)
{
    auto& place = tag.Empty() ? Registered().for_content : Registered().by_tag[tag.ToLower()];
    place = Share(handler);
    return handler;
}

void XMLParser::ReleaseHandlers()
{
    const Handlers released = std::exchange(Registered(), {});
}

const URL& XMLParser::GetSourceURL() const
{
    return source->GetSourceURL();
}

void XMLParser::PushDefaultHandler()
{
    current_handler = Registered().for_content;
}

bool XMLParser::PushHandler(const String& tag)
{
    XMLNodeHandler* handler = FindHandler(tag.ToLower());
    if (handler)
        current_handler = handler;
    return handler;
}

void XMLParser::HandleElementStart(const String& name, const Dictionary& attributes)
{
    const String tag = name.ToLower();
    Dictionary lowered_attributes;
    int position = 0;
    String attribute;
    Variant* value;
    while (attributes.Iterate(position, attribute, value))
        lowered_attributes.Set(attribute.ToLower(), *value);

    // Without a root only the head is wanted, and content that strays into it has no place to go.
    if (frames.front().element || tag == "head")
        PushHandler(tag);
    XMLNodeHandler* handler = current_handler;
    Element* element = handler ? handler->ElementStart(this, tag, lowered_attributes) : nullptr;
    // The content of a tag without an element goes to the enclosing one.
    if (!element || IsTooDeep())
        element = frames.back().element;
    // The handler may have chosen another one for the content.
    frames.push_back({tag, element, handler, current_handler});
}

bool XMLParser::IsTooDeep()
{
    const bool too_deep = root_depth + frames.size() > MAXIMUM_DEPTH;
    if (too_deep && !depth_reported) {
        Log::ParseError(GetSourceURL().GetURL(), GetLineNumber(), "Tags are nested too deeply; the rest is read flat.");
        depth_reported = true;
    }
    return too_deep;
}

void XMLParser::HandleElementEnd(const String& name)
{
    const String tag = name.ToLower();
    const bool is_stray = frames.size() == 1;
    const ParseFrame frame = frames.back();
    if (tag != frame.tag || is_stray)
        Log::Message(Log::Error, "Closing tag '%s' mismatched on %s:%d was expecting '%s'.", tag.CString(),
                     GetSourceURL().GetURL().CString(), GetLineNumber(), frame.tag.CString());
    if (is_stray)
        return;

    frames.pop_back();
    current_handler = frames.back().content_handler;
    if (frame.handler)
        frame.handler->ElementEnd(this, tag);
}

void XMLParser::HandleData(const String& data)
{
    if (XMLNodeHandler* handler = frames.back().handler)
        handler->ElementData(this, data);
}

} // namespace Folio::Core
