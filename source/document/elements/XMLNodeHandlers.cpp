/*
 * Turns the tags and text that the parser reports into elements, template copies or header
 * entries. A content handler returns the element that the parser keeps in the tag's frame, and
 * whatever stands inside the tag goes there. The head handler makes no elements; it fills the
 * parser's header, which goes to the document once the head closes.
 */
#include "document/elements/XMLNodeHandlers.h"

#include "document/elements/Element.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/Factory.h"
#include "document/elements/XMLParseTools.h"
#include "document/elements/XMLParser.h"
#include "document/values/Log.h"
#include "document/values/SystemInterface.h"
#include "document/values/URL.h"

namespace Folio::Core {

// Content

Element* XMLNodeHandlerDefault::ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes)
{
    // The parser pushes the tag's own frame after this method returns, so the current frame is
    // still that of the enclosing tag.
    Element* parent = parser->GetParseFrame()->element;
    const auto element = Adopt(Factory::InstanceElement(parent, name, name, attributes));
    if (!element) {
        Log::Message(Log::Error, "Failed to create element for tag %s, instancer returned NULL.", name.CString());
        // The tag's content then goes to the enclosing element, so only the tag itself is lost.
        return nullptr;
    }
    parent->AppendChild(element);
    return element;
}

bool XMLNodeHandlerDefault::ElementEnd(XMLParser*, const String&)
{
    return true;
}

bool XMLNodeHandlerDefault::ElementData(XMLParser* parser, const String& data)
{
    return Factory::InstanceElementText(parser->GetParseFrame()->element, data);
}

void XMLNodeHandlerDefault::Release()
{
    delete this;
}

Element* XMLNodeHandlerBody::ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes)
{
    FOLIO_ASSERT(name == "body");
    Element* parent = parser->GetParseFrame()->element;
    Element* content = parent;
    const String template_name = attributes.Get<String>("template", "");
    if (!template_name.Empty())
        content = XMLParseTools::ParseTemplate(parent, template_name);
    if (ElementDocument* document = parent->GetOwnerDocument())
        document->SetAttributes(attributes);
    // The parser notes the handler that is current after this call as the one for the content.
    // Without the switch, an inner tag with no handler of its own would come back here and fail
    // the assertion on "body".
    parser->PushDefaultHandler();
    return content;
}

Element* XMLNodeHandlerTemplate::ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes)
{
    FOLIO_ASSERT(name == "template");
    parser->PushDefaultHandler();
    // The value of src is looked up as a template's name, not as a path. Without the attribute the
    // name is empty, which no cached template has, so the content stays in the enclosing element
    // and an error is logged.
    return XMLParseTools::ParseTemplate(parser->GetParseFrame()->element, attributes.Get<String>("src", ""));
}

// Head

Element* XMLNodeHandlerHead::ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes)
{
    DocumentHeader* header = parser->GetDocumentHeader();
    const String& source = parser->GetSourceURL().GetURL();
    if (name == "head") {
        header->source = source;
    } else if (name == "link") {
        const String type = attributes.Get<String>("type", "").ToLower();
        const String href = attributes.Get<String>("href", "");
        if (type.Empty() || href.Empty())
            Log::ParseError(source, parser->GetLineNumber(), "Link tag requires type and href attributes");
        else if (type == "text/rcss" || type == "text/css")
            header->style_sheet_paths.push_back(href);
        else if (type == "text/template")
            header->template_paths.push_back(href);
        else
            Log::ParseError(source, parser->GetLineNumber(), "Invalid link type '%s'", type.CString());
    } else if (name == "script") {
        const String script = attributes.Get<String>("src", "");
        if (!script.Empty())
            header->script_paths.push_back(script);
    }
    // With null the frame keeps the enclosing element, through which ElementEnd later reaches the
    // document.
    return nullptr;
}

bool XMLNodeHandlerHead::ElementEnd(XMLParser* parser, const String& name)
{
    // The frame of the closing tag is already gone, so this is the enclosing element. It is null
    // when the parser has no root, as for a template's head; the header then stays with the parser
    // for its caller.
    const Element* element = parser->GetParseFrame()->element;
    if (name != "head" || !element)
        return true;
    if (ElementDocument* document = element->GetOwnerDocument())
        document->ProcessHeader(parser->GetDocumentHeader());
    return true;
}

bool XMLNodeHandlerHead::ElementData(XMLParser* parser, const String& data)
{
    DocumentHeader* header = parser->GetDocumentHeader();
    // Here the frame is that of the tag around the text, so its name tells where the text belongs.
    const String& tag = parser->GetParseFrame()->tag;
    if (tag == "title" && GetSystemInterface())
        GetSystemInterface()->TranslateString(header->title, data);
    else if (tag == "script" && !data.Empty())
        header->inline_scripts.push_back(data);
    else if (tag == "style" && !data.Empty())
        header->inline_styles.push_back(data);
    return true;
}

void XMLNodeHandlerHead::Release()
{
    delete this;
}

} // namespace Folio::Core
