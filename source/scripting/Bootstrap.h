#pragma once

#include <Python.h>

namespace tessel::python {

/// The interpreter's life: from the loading of the library to its end.
///
/// The standard modules that scripts need are part of the library, so the device needs no Python files. Afterwards
/// nobody holds the interpreter's lock; whoever enters scripts takes it with a GILGuard.
///
/// At the end the interpreter is finalised only when scripts hold no more objects of the engines: their destructors
/// would meet a renderer that is gone.
class Bootstrap {
public:
    Bootstrap();
    ~Bootstrap();

    Bootstrap(const Bootstrap&) = delete;
    Bootstrap& operator=(const Bootstrap&) = delete;

private:
    PyThreadState* threadState = nullptr;
};

extern Bootstrap bootstrap;

} // namespace tessel::python
