#pragma once

#include <string>

/// Takes the pending script error out of the interpreter, and answers its text: the usual traceback. Throws a
/// std::runtime_error when there is none. The caller holds the interpreter's lock.
std::string pythonException();
