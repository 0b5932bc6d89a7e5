#include "document/elements/PluginRegistry.h"

#include "document/elements/Plugin.h"

#include <vector>

namespace Folio::Core {
namespace {

using Plugins = std::vector<Plugin*>;

struct Lists {
    Plugins basic;
    Plugins document;
    Plugins element;
};

// Plug-ins register themselves while the library loads, and hear of elements that die with the last static object.
Lists& Registered()
{
    static auto& lists = *new Lists;
    return lists;
}

// By index: a plug-in may register another one while it is being told.
template <typename... Parameters, typename... Arguments>
void Notify(const Plugins& plugins, void (Plugin::*notification)(Parameters...), const Arguments&... arguments)
{
    for (size_t i = 0; i < plugins.size(); ++i)
        (plugins[i]->*notification)(arguments...);
}

} // namespace

void PluginRegistry::RegisterPlugin(Plugin* plugin)
{
    const int classes = plugin->GetEventClasses();
    Lists& lists = Registered();
    if (classes & Plugin::EVT_BASIC)
        lists.basic.push_back(plugin);
    if (classes & Plugin::EVT_DOCUMENT)
        lists.document.push_back(plugin);
    if (classes & Plugin::EVT_ELEMENT)
        lists.element.push_back(plugin);
}

void PluginRegistry::NotifyInitialise()
{
    Notify(Registered().basic, &Plugin::OnInitialise);
}

void PluginRegistry::NotifyShutdown()
{
    Lists& lists = Registered();
    // It stays in the list while it is told, so that it hears of the contexts that it destroys.
    while (!lists.basic.empty()) {
        const auto last = lists.basic.size() - 1;
        lists.basic[last]->OnShutdown();
        lists.basic.erase(lists.basic.begin() + last);
    }
    lists = {};
}

void PluginRegistry::NotifyContextCreate(Context* context)
{
    Notify(Registered().basic, &Plugin::OnContextCreate, context);
}

void PluginRegistry::NotifyContextDestroy(Context* context)
{
    Notify(Registered().basic, &Plugin::OnContextDestroy, context);
}

void PluginRegistry::NotifyDocumentOpen(Context* context, const String& document_path)
{
    Notify(Registered().document, &Plugin::OnDocumentOpen, context, document_path);
}

void PluginRegistry::NotifyDocumentLoad(ElementDocument* document)
{
    Notify(Registered().document, &Plugin::OnDocumentLoad, document);
}

void PluginRegistry::NotifyDocumentUnload(ElementDocument* document)
{
    Notify(Registered().document, &Plugin::OnDocumentUnload, document);
}

void PluginRegistry::NotifyElementCreate(Element* element)
{
    Notify(Registered().element, &Plugin::OnElementCreate, element);
}

void PluginRegistry::NotifyElementDestroy(Element* element)
{
    Notify(Registered().element, &Plugin::OnElementDestroy, element);
}

} // namespace Folio::Core
