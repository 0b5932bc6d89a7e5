#include "pages/ElementOwners.h"

#include "document/elements/ElementDocument.h"
#include "document/elements/EventDispatcher.h"
#include "pages/RML.h"

#include <algorithm>

using Folio::Core::Element;

ElementOwners& ElementOwners::shared()
{
    static ElementOwners& only = *new ElementOwners;
    return only;
}

void ElementOwners::OnElementCreate(Element* element)
{
    const RML* node = RML::getCurrentNode();
    if (node && !dynamic_cast<Folio::Core::ElementDocument*>(element))
        owners[element] = node;
}

void ElementOwners::detachElements(const RML& node)
{
    const auto isOwned = [&](const auto& entry) { return entry.second == &node; };
    // A detached element may take others with it.
    for (auto entry = owners.begin(); (entry = std::find_if(entry, owners.end(), isOwned)) != owners.end();
         entry = owners.begin()) {
        Element* const owned = entry->first;
        owners.erase(entry);
        // CPython defers deep deallocations. Such an element is already dying, and a new reference would free it twice.
        if (const auto* scriptObject = static_cast<PyObject*>(owned->GetScriptObject());
            scriptObject && Py_REFCNT(scriptObject) == 0)
            continue;
        const Folio::Core::ElementReference element = owned;
        element->Detach();
        // Its listeners belong to the page, and would keep the page's namespace.
        element->GetEventDispatcher()->DetachAllEvents();
    }
}
