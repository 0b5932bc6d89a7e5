#pragma once

#include "document/elements/ElementDocument.h"

namespace Folio::Core {

/// Keeps the layout of an element's document waiting while the tree changes. What listeners do meanwhile may take the
/// element to another document, so the lock remembers its own.
class LayoutLock {
public:
    explicit LayoutLock(const Element& element) : document(element.GetOwnerDocument())
    {
        if (document)
            document->LockLayout(true);
    }
    ~LayoutLock() noexcept(false)
    {
        if (document)
            document->LockLayout(false);
    }
    LayoutLock(const LayoutLock&) = delete;
    LayoutLock& operator=(const LayoutLock&) = delete;

private:
    ElementReference document;
};

} // namespace Folio::Core
