#pragma once

#include "document/elements/ContextInstancer.h"

#include <boost/python/handle.hpp>

namespace Folio::Core::Python {

/// Makes every context of the engine an instance of the script class "Context".
class ContextInstancer : public Core::ContextInstancer {
public:
    explicit ContextInstancer(PyObject* context_class);

    Context* InstanceContext(const String& name) override;
    /// The context dies with its script object.
    void ReleaseContext(Context*) override {}
    void Release() override { delete this; }

private:
    boost::python::handle<> context_class;
};

/// All contexts, by name and by number: the module's "contexts".
struct ContextProxy {
    static void InitialisePythonInterface();
};

class ContextInterface {
public:
    static void InitialisePythonInterface();
    static void InitialiseFolioInterface();
};

} // namespace Folio::Core::Python
