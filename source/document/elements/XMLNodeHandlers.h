#pragma once

#include "document/elements/XMLNodeHandler.h"

namespace Folio::Core {

/// Every element inside the body.
class XMLNodeHandlerDefault : public XMLNodeHandler {
public:
    Element* ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes) override;
    bool ElementEnd(XMLParser* parser, const String& name) override;
    bool ElementData(XMLParser* parser, const String& data) override;
    void Release() override;
};

/// Title, links, styles and scripts; hands them to the document when the head closes.
class XMLNodeHandlerHead : public XMLNodeHandler {
public:
    Element* ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes) override;
    bool ElementEnd(XMLParser* parser, const String& name) override;
    bool ElementData(XMLParser* parser, const String& data) override;
    void Release() override;
};

/// The body tag, which may name a template to wrap the whole content.
class XMLNodeHandlerBody : public XMLNodeHandlerDefault {
public:
    Element* ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes) override;
};

/// A template tag in the body: its content goes into a fresh copy of the template.
class XMLNodeHandlerTemplate : public XMLNodeHandlerDefault {
public:
    Element* ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes) override;
};

} // namespace Folio::Core
