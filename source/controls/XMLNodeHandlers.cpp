/*
 * Turns the tags of data grids, tab sets and text areas into elements while a document is parsed.
 * Each ElementStart takes its parent from the parser's current frame, attaches what it creates
 * there and returns the element that receives the nested content. The handler pushed along the way
 * decides who reads that content: the same class for the inner tags of a grid or tab set, the
 * default handler for what stands in a column header, tab or panel.
 */
#include "controls/XMLNodeHandlers.h"

#include "controls/ElementTabSet.h"
#include "controls/data/ElementDataGrid.h"
#include "controls/forms/ElementFormControlTextArea.h"
#include "document/elements/Factory.h"
#include "document/elements/XMLParser.h"
#include "document/values/Log.h"
#include "document/values/SystemInterface.h"

namespace Folio::Controls {

using namespace Core;

namespace {

/// The element for a tag, appended to the parent, which owns it. Null when the instancer makes no T.
template <typename T>
T* AppendElement(Element* parent, const String& name, const Dictionary& attributes)
{
    const auto element = Adopt(Factory::InstanceElement(parent, name, name, attributes));
    // The cast gives null both for a failed creation and for an element of another type. The
    // latter is not appended, and the local reference lets go of it on return.
    auto* wanted = dynamic_cast<T*>(element.Get());
    if (wanted)
        parent->AppendChild(wanted);
    return wanted;
}

/// Makes the element of a tag that has no place. It is never shown, but lives while its content is read: a removed
/// child stays until its parent's next update.
void Discard(Element* parent, Element* element)
{
    parent->AppendChild(element);
    parent->RemoveChild(element);
}

// The header joins the grid before its content is read, so the returned element is filled
// afterwards, in place.
Element* StartColumn(Element* parent, const Dictionary& attributes)
{
    const auto header = Adopt(Factory::InstanceElement(parent, "datagridcolumn", "datagridcolumn", attributes));
    if (!header)
        return nullptr;
    // Only a direct parent counts: a column inside any other element is discarded, yet still
    // returned so that its content has somewhere to go.
    if (auto* grid = dynamic_cast<ElementDataGrid*>(parent))
        grid->AddColumn(attributes.Get<String>("fields", ""), attributes.Get<String>("formatter", ""),
                        attributes.Get<float>("width", 0), header.Get());
    else
        Discard(parent, header);
    return header.Get();
}

Element* StartTabOrPanel(Element* parent, const String& name, const Dictionary& attributes)
{
    const auto element = Adopt(Factory::InstanceElement(parent, "*", name, attributes));
    if (!element)
        return nullptr;
    auto* tab_set = dynamic_cast<ElementTabSet*>(parent);
    if (!tab_set)
        Discard(parent, element);
    else if (name == "tab")
        tab_set->SetTab(-1, element.Get());
    else
        tab_set->SetPanel(-1, element.Get());
    // Without a parent, as when the tab set has no container for it, the local reference may be
    // the last one, and the returned pointer would dangle.
    return element->GetParentNode() ? element.Get() : nullptr;
}

} // namespace

Element* XMLNodeHandlerDataGrid::ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes)
{
    FOLIO_ASSERT(name == "datagrid" || name == "col");
    Element* parent = parser->GetParseFrame()->element;
    if (name == "col") {
        // Pushed before the column is created, so the header's content is read as ordinary markup.
        parser->PushDefaultHandler();
        return StartColumn(parent, attributes);
    }
    if (name != "datagrid") {
        FOLIO_ERROR;
        return nullptr;
    }

    auto* grid = AppendElement<ElementDataGrid>(parent, name, attributes);
    if (!grid) {
        Log::Message(Log::Error, "Instancer failed to create data grid for tag %s.", name.CString());
        return nullptr;
    }
    // The columns are not known yet at this point. Each one added later announces itself to the
    // grid, which then refreshes its rows.
    grid->SetDataSource(attributes.Get<String>("source", ""));
    parser->PushHandler("datagrid");
    return grid;
}

Element* XMLNodeHandlerTabSet::ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes)
{
    FOLIO_ASSERT(name == "tabset" || name == "tabs" || name == "tab" || name == "panels" || name == "panel");
    Element* parent = parser->GetParseFrame()->element;
    const auto report_failure = [&] {
        Log::Message(Log::Error, "Instancer failed to create element for tag %s.", name.CString());
    };

    if (name == "tab" || name == "panel") {
        parser->PushDefaultHandler();
        return StartTabOrPanel(parent, name, attributes);
    }
    if (name == "tabset") {
        // Keeps this class in charge of the tags inside, so that "tab" and "panel" reach it.
        parser->PushHandler("tabset");
        auto* tab_set = AppendElement<ElementTabSet>(parent, name, attributes);
        if (tab_set)
            tab_set->CreateContainers();
        else
            report_failure();
        return tab_set;
    }
    // The content of these two goes to the tab set.
    if ((name == "tabs" || name == "panels") && !AppendElement<Element>(parent, name, attributes))
        report_failure();
    // A "tab" or "panel" must find the tab set itself as its parent, because StartTabOrPanel
    // discards it under any other element.
    return nullptr;
}

Element* XMLNodeHandlerTextArea::ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes)
{
    // The parent tells the two cases apart: under a text area the tag is nested content, elsewhere
    // it starts an element of its own.
    Element* parent = parser->GetParseFrame()->element;
    return dynamic_cast<ElementFormControlTextArea*>(parent) ? nullptr
                                                             : AppendElement<Element>(parent, name, attributes);
}

bool XMLNodeHandlerTextArea::ElementData(XMLParser* parser, const String& data)
{
    // The instancer may have made another type of element for the tag. Its character data is then
    // dropped, still with true as the answer.
    if (auto* text_area = dynamic_cast<ElementFormControlTextArea*>(parser->GetParseFrame()->element)) {
        String translated;
        GetSystemInterface()->TranslateString(translated, data);
        text_area->SetValue(translated);
    }
    return true;
}

} // namespace Folio::Controls
