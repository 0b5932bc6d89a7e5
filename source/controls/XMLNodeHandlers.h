#pragma once

#include "document/elements/XMLNodeHandlers.h"

namespace Folio::Controls {

/// Reads "datagrid" and its "col" tags; the content of a "col" is the column's header.
class XMLNodeHandlerDataGrid : public Core::XMLNodeHandlerDefault {
public:
    Core::Element* ElementStart(Core::XMLParser* parser, const Core::String& name,
                                const Core::Dictionary& attributes) override;
};

/// Reads "tabset" with its "tabs", "tab", "panels" and "panel" tags.
class XMLNodeHandlerTabSet : public Core::XMLNodeHandlerDefault {
public:
    Core::Element* ElementStart(Core::XMLParser* parser, const Core::String& name,
                                const Core::Dictionary& attributes) override;
};

/// Reads "textarea": its character data is its value, and tags inside it create nothing.
class XMLNodeHandlerTextArea : public Core::XMLNodeHandlerDefault {
public:
    Core::Element* ElementStart(Core::XMLParser* parser, const Core::String& name,
                                const Core::Dictionary& attributes) override;
    bool ElementData(Core::XMLParser* parser, const Core::String& data) override;
};

} // namespace Folio::Controls
