#pragma once

#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"

namespace Folio::Core {

class Dictionary;
class Element;
class XMLParser;

/// Turns the tags of one name, and everything inside them that has no handler of its own, into content.
class XMLNodeHandler : public ReferenceCountable {
public:
    /// The element that the tag's content goes to; null leaves it to the enclosing one.
    virtual Element* ElementStart(XMLParser* parser, const String& name, const Dictionary& attributes) = 0;
    virtual bool ElementEnd(XMLParser* parser, const String& name) = 0;
    virtual bool ElementData(XMLParser* parser, const String& data) = 0;
    virtual void Release() = 0;

    void OnReferenceDeactivate() override { Release(); }
};

} // namespace Folio::Core
