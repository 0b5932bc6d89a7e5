/*
 * Adds the module `game` to the running interpreter, on top of `kavo`, which registers the base
 * class IMenuScene.
 */
#include "screens/book/scripts/GameModule.h"

#include "pages/ScriptGuard.h"
#include "screens/book/MenuScene.h"
#include "scripting/GILGuard.h"
#include "scripting/nodes/NodeObject.h"

#include <boost/python/module.hpp>

BOOST_PYTHON_MODULE(game)
{
    pypelio::nodeClass<MenuScene, IMenuScene>("MenuScene");
}

void registerGameModule()
{
    const GILGuard guard;
    PyObject* modules = PyImport_GetModuleDict();
    if (PyDict_GetItemString(modules, "game") || !PyDict_GetItemString(modules, "kavo"))
        return;
    guardScripts("Python error:\n", [] {
        initgame();
        // initgame leaves its failure as a pending Python error; thrown, it reaches guardScripts.
        if (PyErr_Occurred())
            boost::python::throw_error_already_set();
    });
}
