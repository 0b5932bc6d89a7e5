#pragma once

#include <Python.h>

namespace tessel::python {

/// The interpreter's lifetime: from the loading of the library to its end.
///
/// The standard modules that scripts need are part of the library, so the device needs no Python files. Afterwards
/// nobody holds the GIL; whoever enters scripts takes it with a GILGuard.
///
/// At the end the interpreter is finalised only when scripts hold no more objects of the engines: their destructors
/// would meet a renderer that is gone.
class Bootstrap {
public:
    Bootstrap();
    /// For programs that load the library and never start the book.
    ~Bootstrap() { end(); }

    /// The last step of the book's shutdown. The interpreter cannot be started again.
    void end();

    Bootstrap(const Bootstrap&) = delete;
    Bootstrap& operator=(const Bootstrap&) = delete;

private:
    PyThreadState* threadState = nullptr;
    bool hasEnded = false;
};

extern Bootstrap bootstrap;

} // namespace tessel::python
