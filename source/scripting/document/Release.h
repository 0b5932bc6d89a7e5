#pragma once

#include <Python.h>

namespace Folio::Core::Python {

/// Drops one reference, and destroys at once everything that dies with it. CPython itself puts off objects that are
/// nested 50 deep, possibly until their context is gone.
inline void ReleaseScriptObject(PyObject* object)
{
    Py_DECREF(object);
    const PyThreadState* thread = PyThreadState_GET();
    if (thread && thread->trash_delete_later && thread->trash_delete_nesting <= 0)
        _PyTrash_thread_destroy_chain();
}

} // namespace Folio::Core::Python
