#include "scripting/controls/Module.h"

#include "controls/Controls.h"
#include "document/elements/Core.h"
#include "scripting/Modules.h"
#include "scripting/controls/DataWrappers.h"
#include "scripting/controls/ElementInterface.h"

#include <boost/python/import.hpp>
#include <boost/python/module.hpp>

namespace Folio::Controls::Python {

// Never destroyed: the engine may tell it of its end later than any static object lives.
Module& Module::Shared()
{
    static auto* const module = new Module;
    return *module;
}

void Module::OnInitialise()
{
    Controls::Initialise();
    ElementInterface::InitialiseFolioInterface();
}

BOOST_PYTHON_MODULE(_foliocontrols)
{
    // Its element class is the base of ours.
    boost::python::import("_foliocore");
    ElementInterface::InitialisePythonInterface();
    DataFormatterWrapper::InitialisePythonInterface();
    DataSourceWrapper::InitialisePythonInterface();
    Core::RegisterPlugin(&Module::Shared());
}

} // namespace Folio::Controls::Python
