#pragma once

#include "pages/FolioGlue.h"
#include "pages/RML.h"
#include "pages/ScriptGuard.h"
#include "platform/engine/base/Ref.h"
#include "scripting/GILGuard.h"

#include <boost/python/call.hpp>
#include <boost/python/object.hpp>

#include <memory>
#include <optional>

/// A script's callable in the hands of native code, which may call, copy and drop it without knowing of scripts.
///
/// It works for the page that handed it over, as long as that lives: the end of a sound may start an animation there.
class ScriptCallback {
public:
    /// The words come before the error in the log when the call fails.
    ScriptCallback(const boost::python::object& callable, const char* failure)
        : callable(boost::python::incref(callable.ptr()), drop), failure(failure), page(RML::getCurrentNode())
    {
    }

    template <class... Arguments>
    void operator()(const Arguments&... arguments) const
    {
        // The call may let go of whoever holds this.
        const ScriptCallback held = *this;
        const pelio2d::Ref<RML> living = page.lock();
        std::optional<CurrentNode> current;
        if (living)
            current.emplace(living);
        const GILGuard guard;
        guardScripts(held.failure, [&] { boost::python::call<void>(held.callable.get(), arguments...); });
    }

private:
    static void drop(PyObject* callable)
    {
        // The interpreter took everything with it.
        if (!Py_IsInitialized())
            return;
        const GILGuard guard;
        Py_DECREF(callable);
    }

    std::shared_ptr<PyObject> callable;
    const char* failure;
    pelio2d::WeakRef<RML> page;
};
