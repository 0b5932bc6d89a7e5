#pragma once

#include <Python.h>

namespace Folio::Core::Python {

/// Shows the interpreter's garbage collector what elements and events hold.
///
/// Pages are full of circles: an element's listener is a function that knows the element, an object kept as an
/// attribute of an element points back to it, a page's namespace holds the page. Many run through the engine, where the
/// collector can't look by itself, and a book that is read for an hour would keep every page it has shown.
class Collector {
public:
    // For a class and all that derive from it, before the first instance.

    static void ShowElements(PyObject* element_class);
    static void ShowEvents(PyObject* event_class);
};

} // namespace Folio::Core::Python
