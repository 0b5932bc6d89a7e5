/*
 * Builds the Python module and ties it to the engine's start. Importing it registers converters,
 * classes and functions, and then a plug-in, whose OnInitialise has the engine make script objects
 * from then on. The import has to come first, because that step uses classes registered here, such
 * as the one for events.
 */
#include "scripting/document/Module.h"

#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/text/FontDatabase.h"
#include "scripting/Modules.h"
#include "scripting/document/ContextInterface.h"
#include "scripting/document/Converters.h"
#include "scripting/document/ElementInstancer.h"
#include "scripting/document/ElementInterface.h"
#include "scripting/document/EventInterface.h"
#include "scripting/document/PythonInterfaces.h"
#include "scripting/document/Utilities.h"

#include <boost/python/def.hpp>
#include <boost/python/module.hpp>
#include <boost/python/scope.hpp>

namespace python = boost::python;

namespace Folio::Core::Python {
namespace {

/// A context that belongs to the script's object alone.
python::object CreateContext(const String& name, const Vector2i& dimensions)
{
    // The temporary from Adopt lasts until the end of the statement, so the context is still held
    // while MakeObject runs.
    return MakeObject(Adopt(Core::CreateContext(name, dimensions)).Get());
}

bool LoadFontFace(const String& path)
{
    return FontDatabase::LoadFontFace(path);
}

void RegisterTag(const String& tag, const python::object& script_class)
{
    ElementInstancer::Register(tag, script_class.ptr());
}

} // namespace

// Never destroyed: the engine may tell it of its end later than any static object lives.
Module& Module::Shared()
{
    static auto* const module = new Module;
    return *module;
}

void Module::OnInitialise()
{
    ContextInterface::InitialiseFolioInterface();
    EventInterface::InitialiseFolioInterface();
    ElementInterface::InitialiseFolioInterface();
}

BOOST_PYTHON_MODULE(_foliocore)
{
    RegisterPythonInterfaces();
    RegisterPythonConverters();
    ContextInterface::InitialisePythonInterface();
    ElementInterface::InitialisePythonInterface();
    EventInterface::InitialisePythonInterface();
    RegisterKeyIdentifiers();
    python::def("CreateContext", &CreateContext);
    python::def("LoadFontFace", &LoadFontFace);
    python::def("RegisterTag", &RegisterTag);
    // The proxy class has to be registered before the next line, which turns an instance of it
    // into a Python object.
    ContextProxy::InitialisePythonInterface();
    python::scope().attr("contexts") = ContextProxy();
    // Comes last, so that the classes exist whenever OnInitialise is called.
    RegisterPlugin(&Module::Shared());
}

} // namespace Folio::Core::Python
