#pragma once

#include <string>

/// Takes the pending script error out of the interpreter, and returns its text: the usual traceback. Throws a
/// std::runtime_error when there is none. The caller holds the GIL.
std::string pythonException();
