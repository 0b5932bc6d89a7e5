#pragma once

namespace Folio::Core {

class Element;

/// One structural pseudo-class: a test of an element's place among its siblings. `a` and `b` come
/// from an argument of the form "an+b"; tests that have none ignore them.
class StyleSheetNodeSelector {
public:
    virtual ~StyleSheetNodeSelector() = default;

    virtual bool IsApplicable(const Element* element, int a, int b) const = 0;

protected:
    /// Whether the count is a * n + b for some n from 0 up.
    static bool IsNth(int a, int b, int count);
};

} // namespace Folio::Core
