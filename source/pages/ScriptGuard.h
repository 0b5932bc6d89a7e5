#pragma once

#include "platform/package/Log.h"
#include "scripting/PythonException.h"

#include <boost/python/errors.hpp>

#include <exception>

/// Calls what may run scripts. An error ends here as a line of the log, behind the given words, and the program goes
/// on. The caller holds the GIL.
template <class Call>
void guardScripts(const char* failure, Call&& call)
{
    try {
        call();
    } catch (const boost::python::error_already_set&) {
        const std::string error = PyErr_Occurred() ? pythonException() : "It was cleared on the way";
        pelio2d::logError("%s%s", failure, error.c_str());
    } catch (const std::exception& error) {
        pelio2d::logError("%s%s", failure, error.what());
    }
    // Errors of a page's own code are reported where they happen, and may stay behind.
    PyErr_Clear();
}
