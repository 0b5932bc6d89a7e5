#pragma once

#include "document/elements/BaseXMLParser.h"
#include "document/elements/DocumentHeader.h"
#include "document/values/String.h"

#include <vector>

namespace Folio::Core {

class Element;
class URL;
class XMLNodeHandler;

/// Turns markup into elements, through the handlers registered for its tags.
///
/// A frame is kept for each open tag. A handler sees the frame of the enclosing tag on top while its ElementStart runs,
/// and may change the handler of its own content there with PushHandler or PushDefaultHandler.
class XMLParser : public BaseXMLParser {
public:
    struct ParseFrame {
        String tag;
        Element* element = nullptr;
        XMLNodeHandler* handler = nullptr;
        XMLNodeHandler* content_handler = nullptr;
    };

    /// Content goes below the root, which may be null when only the head is wanted.
    explicit XMLParser(Element* root);

    /// Adds a reference to the handler and returns it. An empty tag stands for the content of the body.
    static XMLNodeHandler* RegisterNodeHandler(const String& tag, XMLNodeHandler* handler);
    static void ReleaseHandlers();

    DocumentHeader* GetDocumentHeader() { return &header; }
    const URL& GetSourceURL() const;

    void PushDefaultHandler();
    bool PushHandler(const String& tag);
    const ParseFrame* GetParseFrame() const { return &frames.back(); }

    void HandleElementStart(const String& name, const Dictionary& attributes) override;
    void HandleElementEnd(const String& name) override;
    void HandleData(const String& data) override;

private:
    bool IsTooDeep();

    DocumentHeader header;
    XMLNodeHandler* current_handler = nullptr;
    std::vector<ParseFrame> frames;
    size_t root_depth = 0;
    bool depth_reported = false;
};

} // namespace Folio::Core
