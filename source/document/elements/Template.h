#pragma once

#include "document/elements/DocumentHeader.h"
#include "document/values/SharedReference.h"
#include "document/values/String.h"

namespace Folio::Core {

class Element;
class Stream;

/// A frame for the content of pages: a name, a head, a body, and the id of the element that content goes into.
///
/// A template file holds one `template` tag with the attributes `name` and `content`, and in it a `head` and then a
/// `body` section. Whatever stands outside these pieces is ignored. The body is kept as text and read anew for each
/// use, so every page has its own elements.
class Template {
public:
    Template() = default;
    ~Template() noexcept(false);
    Template(const Template&) = delete;
    Template& operator=(const Template&) = delete;

    bool Load(Stream* stream);
    /// Copies the body into the element, and returns the content element, or else the element itself.
    Element* ParseTemplate(Element* element);

    const String& GetName() const { return name; }
    const DocumentHeader* GetHeader() const { return &header; }
    /// True while this template's own body is being read: it can't be used inside itself.
    bool IsBeingParsed() const { return being_parsed; }

private:
    String name;
    String content;
    DocumentHeader header;
    SharedReference<Stream> body;
    bool being_parsed = false;
};

} // namespace Folio::Core
