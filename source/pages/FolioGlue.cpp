/*
 * Starts and stops scripts and the document engine as one, and keeps the single object that joins
 * them. `instance` starts the script modules, runs the start-up script and then starts the
 * documents, all under the GIL; when a step fails, the object is deleted and the error goes on to
 * the caller. What can be done only once in a process is remembered outside the object, in
 * `modules`, so a later start passes over it. `end` takes things down in the opposite order, and
 * `wasStopped` tells the next start to register the script plug-ins again.
 */
#include "pages/FolioGlue.h"

#include "controls/Controls.h"
#include "core/Shared.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/text/Font.h"
#include "pages/Assets.h"
#include "pages/ElementOwners.h"
#include "pages/RML.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/package/Log.h"
#include "scripting/GILGuard.h"
#include "scripting/Modules.h"
#include "scripting/PythonException.h"
#include "scripting/controls/Module.h"
#include "scripting/document/Module.h"

#include <boost/python/errors.hpp>
#include <boost/python/exec.hpp>
#include <boost/python/extract.hpp>
#include <boost/python/import.hpp>

#include <algorithm>
#include <exception>
#include <stdexcept>
#include <utility>

namespace python = boost::python;
using namespace Folio;
using pelio2d::logError;
using pelio2d::logWarning;

FolioGlue* FolioGlue::instance_ = nullptr;

namespace {

struct ScriptModule {
    void (*initialise)();
    bool ready = false;
};

// Later ones use classes of earlier ones. Each can be started once in a process, also when the rest of a start fails.
std::vector<ScriptModule> modules = {{initpelio2d}, {init_foliocore}, {init_foliocontrols}, {initassetimport}};

void runStartScript()
{
    const python::object script = getAsset("zupython/init.py");
    if (script.is_none()) {
        logWarning("Can't load asset zupython/init.py");
        return;
    }
    const python::object names = python::import("__main__").attr("__dict__");
    // Run with the names of `__main__` as both globals and locals, so what the script defines
    // stays there for later scripts.
    python::exec(python::extract<const char*>(script)(), names, names);
}

/// Gives the new document its script names.
class FolioGluePlugin : public Core::Plugin {
public:
    int GetEventClasses() override { return EVT_DOCUMENT; }
    void OnDocumentLoad(Core::ElementDocument* document) override
    {
        // A document that is loaded while no node is current gets no script names.
        if (RML* node = RML::getCurrentNode())
            node->OnDocumentLoad(document);
    }
};

/// The engine forgets its plug-ins when it stops.
bool wasStopped = false;

} // namespace

void FolioGlue::addScriptModule(void (*initialise)())
{
    const auto isSame = [&](const ScriptModule& module) { return module.initialise == initialise; };
    // Goes in just before the last entry, the importer, so added modules keep the order in which
    // they were added. This may move the list's storage, so no module may call it while
    // `startScripts` walks the list.
    if (std::none_of(modules.begin(), modules.end(), isSame))
        modules.insert(modules.end() - 1, {initialise});
}

FolioGlue* FolioGlue::instance()
{
    if (instance_)
        return instance_;
    // Set before the start: its scripts may already ask for the current node.
    instance_ = new FolioGlue;
    try {
        const GILGuard guard;
        instance_->startScripts();
        instance_->startDocuments();
    } catch (...) {
        // The pointer is cleared before the object is destroyed, and the next call of `instance`
        // begins anew.
        delete std::exchange(instance_, nullptr);
        throw;
    }
    return instance_;
}

void FolioGlue::end()
{
    if (!instance_)
        return;
    const GILGuard guard;
    // The pages close while the document engine still runs, since they and their elements need it.
    // The GIL is held to the end, because closing and collecting both touch Python objects.
    RML::closeAll();
    PyGC_Collect(); // pages that ended, whose elements still need the engine
    Core::Shutdown();
    wasStopped = true;
    delete std::exchange(instance_, nullptr);
}

void FolioGlue::startScripts()
{
    try {
        for (ScriptModule& module : modules) {
            if (module.ready)
                continue;
            module.initialise();
            // The modules' start functions return nothing and report a failure through Python's
            // error state. Here it becomes an exception, before the module can count as ready.
            if (PyErr_Occurred())
                python::throw_error_already_set();
            module.ready = true;
        }
        runStartScript();
    } catch (const python::error_already_set&) {
        const std::string error = pythonException();
        logError("Python error:\n%s", error.c_str());
        // Callers get the Python error's text in an ordinary C++ exception, and need not know
        // about Python's error state.
        throw std::runtime_error(error);
    }
}

void FolioGlue::startDocuments()
{
    if (std::exchange(wasStopped, false)) {
        Core::RegisterPlugin(&Core::Python::Module::Shared());
        Core::RegisterPlugin(&Controls::Python::Module::Shared());
    }
    // The interfaces are members of this object, so the engine must be shut down before the object
    // goes, as `end` does.
    Core::SetSystemInterface(&systemInterface);
    Core::SetFileInterface(&fileInterface);
    Core::SetRenderInterface(&renderInterface);
    if (!Core::Initialise())
        throw std::runtime_error("The document engine doesn't start");

    // Static, so that the engine's pointer to it stays good however often the glue is made and
    // deleted.
    static FolioGluePlugin gluePlugin;
    Core::RegisterPlugin(&gluePlugin);
    Controls::Initialise();
    Core::RegisterPlugin(&ElementOwners::shared());

    constexpr float designHeight = 768;
    const pelio2d::View& view = *pelio2d::Director::shared().view();
    // Fonts grow with the height of the view: a frame 1536 high gives a scale of 2.
    Core::Font::scale = view.frameSize().height / designHeight;
    Core::Font::resolution = view.scaleX();
    Core::Font::retina = zu::Shared::isRetina();
}

Core::Context* FolioGlue::createContext(const std::string& name, const pelio2d::Vec2& size)
{
    return Core::CreateContext(name.c_str(), Core::Vector2i(int(size.x), int(size.y)));
}

void FolioGlue::deleteContext(Core::Context* context)
{
    Core::ReleaseContext(context);
}

RML& currentNode()
{
    if (RML* node = FolioGlue::instance()->getCurrentNode())
        return *node;
    throw std::runtime_error("FolioGlue::instance()->getCurrentNode() not set");
}
