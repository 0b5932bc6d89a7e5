#pragma once

#include "document/elements/EventListener.h"
#include "document/values/String.h"

#include <boost/python/handle.hpp>

namespace Folio::Core::Python {

/// Runs a script for each event of its element: a callable, or the code of an event attribute, which becomes a function
/// in the namespace of the element's page at its first event.
///
/// Neither gets arguments. While they run, "event" and "self" are globals of their namespace; whatever the names held
/// before comes back afterwards.
///
/// A listener belongs to one element, and deletes itself when it is detached.
class EventListener : public Core::EventListener {
public:
    /// From a callable or a text.
    explicit EventListener(PyObject* action);
    /// The code runs in `names`, or without them in the namespace of the element's document.
    EventListener(const String& source_code, Element* element, PyObject* names = nullptr);

    void ProcessEvent(Event& event) override;
    void OnAttach(Element* element) override;
    void OnDetach(Element* element) override;

    // For the collector: what the listener keeps alive, and the way to make it let go.

    int Traverse(visitproc visit, void* argument) const;
    void Clear();

private:
    bool Compile();
    bool GetGlobalNamespace();

    Element* element = nullptr;
    boost::python::handle<> callable;
    boost::python::handle<> global_namespace;
    String source_code;
};

} // namespace Folio::Core::Python
