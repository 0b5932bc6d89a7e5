#pragma once

#include "document/values/String.h"

namespace Folio::Core {

class Context;
class Element;
class ElementDocument;

/// Observer of the document engine's life: start and stop, contexts, documents and elements.
///
/// The engine never owns a plug-in. Whoever registers one keeps it alive until the engine has shut down.
class Plugin {
public:
    enum EventClasses { EVT_BASIC = 1, EVT_DOCUMENT = 2, EVT_ELEMENT = 4, EVT_ALL = 7 };

    virtual ~Plugin() = default;

    /// The classes of notifications wanted; read once, at registration.
    virtual int GetEventClasses() { return EVT_ALL; }

    virtual void OnInitialise() {}
    virtual void OnShutdown() {}
    virtual void OnContextCreate(Context*) {}
    virtual void OnContextDestroy(Context*) {}

    virtual void OnDocumentOpen(Context*, const String& /*document_path*/) {}
    virtual void OnDocumentLoad(ElementDocument*) {}
    virtual void OnDocumentUnload(ElementDocument*) {}

    virtual void OnElementCreate(Element*) {}
    virtual void OnElementDestroy(Element*) {}
};

} // namespace Folio::Core
