#pragma once

#include "document/elements/ElementDocument.h"

namespace Folio::Core {

/// Holds a document's dirty guard open: each element's structure is made stale once at most meanwhile.
class DirtyGuard {
public:
    /// Without a document there is nothing to guard.
    explicit DirtyGuard(ElementDocument* document) : document(document), keep_document(document)
    {
        if (document)
            document->GuardDirty(true);
    }
    ~DirtyGuard() noexcept(false)
    {
        if (document)
            document->GuardDirty(false);
    }
    DirtyGuard(const DirtyGuard&) = delete;
    DirtyGuard& operator=(const DirtyGuard&) = delete;

private:
    ElementDocument* document;
    ElementReference keep_document;
};

} // namespace Folio::Core
