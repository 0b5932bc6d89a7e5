#pragma once

#include "document/style/StyleSheetNodeSelector.h"

namespace Folio::Core {

// The structural pseudo-classes. All look at the document's own children only, not at scroll bars and
// the like. Children with "display: none" are passed over, and so are texts, except where the test
// is about children of one tag.
#define FOLIO_STRUCTURAL_SELECTOR(name)                                                                                \
    class StyleSheetNodeSelector##name : public StyleSheetNodeSelector {                                               \
    public:                                                                                                            \
        bool IsApplicable(const Element* element, int a, int b) const override;                                        \
    };
FOLIO_STRUCTURAL_SELECTOR(NthChild)
FOLIO_STRUCTURAL_SELECTOR(NthLastChild)
FOLIO_STRUCTURAL_SELECTOR(NthOfType)
FOLIO_STRUCTURAL_SELECTOR(NthLastOfType)
FOLIO_STRUCTURAL_SELECTOR(FirstChild)
FOLIO_STRUCTURAL_SELECTOR(LastChild)
FOLIO_STRUCTURAL_SELECTOR(FirstOfType)
FOLIO_STRUCTURAL_SELECTOR(LastOfType)
FOLIO_STRUCTURAL_SELECTOR(OnlyChild)
FOLIO_STRUCTURAL_SELECTOR(OnlyOfType)
FOLIO_STRUCTURAL_SELECTOR(Empty)
#undef FOLIO_STRUCTURAL_SELECTOR

} // namespace Folio::Core
