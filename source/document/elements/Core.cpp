/*
 * Starts and stops the engine's services, keeps the host's three interfaces, and holds the table
 * of contexts by name. Initialise needs the system interface, fills an empty file slot with a
 * default, starts the services and then tells the plug-ins. CreateContext works only after that,
 * and enters what the factory makes into the table. The table holds plain pointers: a context
 * leaves it through ReleaseContext, through the plug-in that hears of its destruction, or at
 * shutdown. Shutdown goes the other way round: plug-ins, contexts, services, and the interfaces
 * last.
 */
#include "document/elements/Core.h"

#include "document/elements/Context.h"
#include "document/elements/Factory.h"
#include "document/elements/Plugin.h"
#include "document/elements/PluginRegistry.h"
#include "document/elements/TemplateCache.h"
#include "document/render/GeometryDatabase.h"
#include "document/render/RenderInterface.h"
#include "document/render/TextureDatabase.h"
#include "document/style/StyleSheetFactory.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/text/FontDatabase.h"
#include "document/values/DeferredRelease.h"
#include "document/values/FileInterface.h"
#include "document/values/FileInterfaceDefault.h"
#include "document/values/Log.h"
#include "document/values/SystemInterface.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <vector>

namespace Folio::Core {
namespace {

using Contexts = std::map<String, Context*>;

// Never destroyed: the host's interfaces may be gone by the end of the program.
SharedReference<SystemInterface>& system_interface = *new SharedReference<SystemInterface>;
SharedReference<RenderInterface>& render_interface = *new SharedReference<RenderInterface>;
SharedReference<FileInterface>& file_interface = *new SharedReference<FileInterface>;
bool initialised = false;

// Holds no references, so an entry must go before its context does. Otherwise GetContext would
// return a dangling pointer.
Contexts& RegisteredContexts()
{
    static auto& contexts = *new Contexts;
    return contexts;
}

/// Another context may have the name by now.
void FreeName(const Context& context)
{
    Contexts& contexts = RegisteredContexts();
    const auto entry = contexts.find(context.GetName());
    // Say "main" was released while a script kept it, and the host made a new "main". When the old
    // one dies, the pointers differ and the new entry stays.
    if (entry != contexts.end() && entry->second == &context)
        contexts.erase(entry);
}

/// Takes contexts out of the table when they are destroyed.
class PluginContextRelease : public Plugin {
public:
    void OnShutdown() override { delete this; }
    void OnContextDestroy(Context* context) override { FreeName(*context); }
};

/// Scripts may keep contexts for as long as they like, but nothing of the host's.
void CloseContexts()
{
    // The references keep the contexts alive while Close runs. The table is emptied before that,
    // so a lookup during Close finds none of them, and nothing changes the map during a walk over
    // it.
    std::vector<SharedReference<Context>> contexts;
    for (const auto& [name, context] : RegisteredContexts())
        contexts.push_back(Share(context));
    RegisteredContexts().clear();
    for (Context* context : contexts) {
        Log::Message(Log::Warning, "Context '%s' still active on shutdown.", context->GetName().CString());
        context->Close();
    }
}

bool StartServices()
{
    if (!Log::Initialise())
        return false;
    TextureDatabase::Initialise();
    // The chain ends at the first failure, so later services are not started. Initialise then
    // calls StopServices for the whole set, so a Shutdown there must cope with a service that
    // never started.
    return FontDatabase::Initialise() && StyleSheetSpecification::Initialise() && StyleSheetFactory::Initialise() &&
           TemplateCache::Initialise() && Factory::Initialise();
}

// The factory goes late: what the others release goes back to its instancers.
void StopServices()
{
    TemplateCache::Shutdown();
    StyleSheetFactory::Shutdown();
    StyleSheetSpecification::Shutdown();
    FontDatabase::Shutdown();
    TextureDatabase::Shutdown();
    Factory::Shutdown();
    Log::Shutdown();
}

} // namespace

bool Initialise()
{
    if (initialised)
        return true;
    if (!system_interface) {
        Log::Message(Log::Error, "No system interface set!");
        return false;
    }

    // Never destroyed: a program may end without a shutdown.
    static FileInterfaceDefault* const default_file_interface = new FileInterfaceDefault;
    // Remembered so that a failed start clears only the default that was put in here, and leaves
    // an interface of the host's in place.
    const bool without_files = !file_interface;
    if (without_files)
        SetFileInterface(default_file_interface);

    if (!StartServices()) {
        StopServices();
        if (without_files)
            SetFileInterface(nullptr);
        return false;
    }

    // The flag is set only after the plug-ins have been told. While OnInitialise runs from here,
    // CreateContext still returns null.
    PluginRegistry::RegisterPlugin(new PluginContextRelease);
    PluginRegistry::NotifyInitialise();
    initialised = true;
    return true;
}

void Shutdown()
{
    // Plug-ins hear of it while contexts and services still exist. PluginContextRelease deletes
    // itself on this call, which is why CloseContexts clears the table on its own.
    PluginRegistry::NotifyShutdown();

    CloseContexts();
    StopServices();
    initialised = false;

    SetRenderInterface(nullptr);
    SetFileInterface(nullptr);
    SetSystemInterface(nullptr);
}

String GetVersion()
{
    return "custom";
}

void SetSystemInterface(SystemInterface* replacement)
{
    // Share takes the new reference before the slot lets go of the old one, so setting the same
    // interface again doesn't destroy it.
    system_interface = Share(replacement);
}

SystemInterface* GetSystemInterface()
{
    return system_interface;
}

void SetRenderInterface(RenderInterface* replacement)
{
    render_interface = Share(replacement);
}

RenderInterface* GetRenderInterface()
{
    return render_interface;
}

void SetFileInterface(FileInterface* replacement)
{
    file_interface = Share(replacement);
}

FileInterface* GetFileInterface()
{
    return file_interface;
}

Context* CreateContext(const String& name, const Vector2i& dimensions, RenderInterface* own_render_interface)
{
    if (!initialised)
        return nullptr;
    if (!own_render_interface && !render_interface) {
        Log::Message(Log::Warning,
                     "Failed to create context '%s', no render interface specified and no default render interface "
                     "exists.",
                     name.CString());
        return nullptr;
    }
    if (GetContext(name)) {
        Log::Message(Log::Warning, "Failed to create context '%s', context already exists.", name.CString());
        return nullptr;
    }

    Context* context = Factory::InstanceContext(name);
    if (!context) {
        Log::Message(Log::Warning, "Failed to instance context '%s', instancer returned NULL.", name.CString());
        return nullptr;
    }
    context->SetRenderInterface(own_render_interface ? own_render_interface : render_interface.Get());
    context->SetDimensions(dimensions);
    // Entered before the plug-ins are told, so that they can already find the context by name,
    // with its render interface and dimensions set.
    RegisteredContexts()[name] = context;
    PluginRegistry::NotifyContextCreate(context);
    return context;
}

void ReleaseContext(Context* context)
{
    // Close needs a living context, and FreeName reads its name, so the host's reference is given
    // up last.
    context->Close();
    FreeName(*context);
    DeferredRelease::Add(Adopt(context));
}

Context* GetContext(const String& name)
{
    const Contexts& contexts = RegisteredContexts();
    auto entry = contexts.find(name);
    return entry == contexts.end() ? nullptr : entry->second;
}

Context* GetContext(int index)
{
    const Contexts& contexts = RegisteredContexts();
    if (contexts.empty())
        return nullptr;
    // With three contexts, index 7 becomes 2 and index -1 becomes 0. The empty table is dealt with
    // above, because clamp needs an upper bound that isn't below the lower one.
    return std::next(contexts.begin(), std::clamp(index, 0, GetNumContexts() - 1))->second;
}

int GetNumContexts()
{
    return int(RegisteredContexts().size());
}

void RegisterPlugin(Plugin* plugin)
{
    // A plug-in that comes late has missed NotifyInitialise, so it is called here. One that comes
    // earlier gets the call from Initialise.
    if (initialised)
        plugin->OnInitialise();
    PluginRegistry::RegisterPlugin(plugin);
}

void ReleaseCompiledGeometries()
{
    GeometryDatabase::ReleaseGeometries();
}

void ReleaseTextures()
{
    TextureDatabase::ReleaseTextures();
}

} // namespace Folio::Core
