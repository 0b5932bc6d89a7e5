#pragma once

#include "document/values/String.h"

namespace Folio::Core {

class Context;
class Element;
class ElementDocument;
class Plugin;

/// Fans the engine's life-cycle notifications out to the registered plug-ins, first registered first.
class PluginRegistry {
public:
    static void RegisterPlugin(Plugin* plugin);

    static void NotifyInitialise();
    /// Tells the plug-ins from the last registered to the first, and forgets them all.
    static void NotifyShutdown();
    static void NotifyContextCreate(Context* context);
    static void NotifyContextDestroy(Context* context);
    static void NotifyDocumentOpen(Context* context, const String& document_path);
    static void NotifyDocumentLoad(ElementDocument* document);
    static void NotifyDocumentUnload(ElementDocument* document);
    static void NotifyElementCreate(Element* element);
    static void NotifyElementDestroy(Element* element);
};

} // namespace Folio::Core
