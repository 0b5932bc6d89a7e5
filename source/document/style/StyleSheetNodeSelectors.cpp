/*
 * Tells whether an element stands where a structural pseudo-class wants it among its siblings.
 * Nearly all tests hand CountSiblings a side and a predicate, then either pass the count plus one
 * to IsNth or ask that the count be 0. The test for an empty element looks at the element's own
 * children instead. No result is kept, so each call walks the children anew.
 */
#include "document/style/StyleSheetNodeSelectors.h"

#include "document/elements/Element.h"
#include "document/elements/ElementText.h"
#include "document/style/Keywords.h"

#include <climits>

namespace Folio::Core {
namespace {

constexpr int NO_CHILD = -1;

enum Side { BEFORE, AFTER };

/// Counts the siblings on one side of the element for which the test holds, up to the limit. NO_CHILD
/// for a root, and for what is a part of a widget instead of a child of the document.
template <typename Test>
int CountSiblings(const Element* element, Side side, Test test, int limit = INT_MAX)
{
    const Element* parent = element->GetParentNode();
    if (!parent)
        return NO_CHILD;

    int count = 0;
    const int children = parent->GetNumChildren();
    for (int index = 0; index < children; ++index) {
        // AFTER walks from the last child back to the element: with children a, b, c, d and the
        // element b it meets d, c and then b, and answers 2.
        const Element* sibling = parent->GetChild(side == BEFORE ? index : children - 1 - index);
        // The element is met before it is tested, so its own "display: none" doesn't matter. A
        // walk cut short by the limit can't tell whether the element is a child at all; callers
        // that set a limit therefore only compare with 0.
        if (sibling == element || count == limit)
            return count;
        if (test(sibling))
            ++count;
    }
    return NO_CHILD;
}

bool IsShown(const Element* element)
{
    return element->GetDisplay() != DISPLAY_NONE;
}

/// Texts have tags that no markup can write, which spares most siblings a look at their class.
bool IsText(const Element* element)
{
    return *element->GetTagName().CString() == '#' && dynamic_cast<const ElementText*>(element);
}

bool IsCounted(const Element* element)
{
    return !IsText(element) && IsShown(element);
}

auto IsOfTypeOf(const Element* element)
{
    // The lambda holds the bare pointer, so it may be used only while the element lives.
    return [element](const Element* sibling) {
        return sibling->GetTagName() == element->GetTagName() && IsShown(sibling);
    };
}

} // namespace

bool StyleSheetNodeSelectorNthChild::IsApplicable(const Element* element, int a, int b) const
{
    const int count = CountSiblings(element, BEFORE, IsCounted);
    // The element itself makes the count one higher: with two counted siblings before it, 2n+1 is
    // asked about 3 and holds for n = 1. Without the check for NO_CHILD, a root would come out as
    // 0 and match 2n.
    return count != NO_CHILD && IsNth(a, b, count + 1);
}

bool StyleSheetNodeSelectorNthLastChild::IsApplicable(const Element* element, int a, int b) const
{
    const int count = CountSiblings(element, AFTER, IsCounted);
    return count != NO_CHILD && IsNth(a, b, count + 1);
}

bool StyleSheetNodeSelectorNthOfType::IsApplicable(const Element* element, int a, int b) const
{
    const int count = CountSiblings(element, BEFORE, IsOfTypeOf(element));
    return count != NO_CHILD && IsNth(a, b, count + 1);
}

bool StyleSheetNodeSelectorNthLastOfType::IsApplicable(const Element* element, int a, int b) const
{
    const int count = CountSiblings(element, AFTER, IsOfTypeOf(element));
    return count != NO_CHILD && IsNth(a, b, count + 1);
}

bool StyleSheetNodeSelectorFirstChild::IsApplicable(const Element* element, int, int) const
{
    return CountSiblings(element, BEFORE, IsCounted, 1) == 0;
}

bool StyleSheetNodeSelectorLastChild::IsApplicable(const Element* element, int, int) const
{
    return CountSiblings(element, AFTER, IsCounted, 1) == 0;
}

bool StyleSheetNodeSelectorFirstOfType::IsApplicable(const Element* element, int, int) const
{
    return CountSiblings(element, BEFORE, IsOfTypeOf(element), 1) == 0;
}

bool StyleSheetNodeSelectorLastOfType::IsApplicable(const Element* element, int, int) const
{
    return CountSiblings(element, AFTER, IsOfTypeOf(element), 1) == 0;
}

bool StyleSheetNodeSelectorOnlyChild::IsApplicable(const Element* element, int, int) const
{
    return CountSiblings(element, BEFORE, IsCounted, 1) == 0 && CountSiblings(element, AFTER, IsCounted, 1) == 0;
}

bool StyleSheetNodeSelectorOnlyOfType::IsApplicable(const Element* element, int, int) const
{
    const auto is_of_type = IsOfTypeOf(element);
    return CountSiblings(element, BEFORE, is_of_type, 1) == 0 && CountSiblings(element, AFTER, is_of_type, 1) == 0;
}

bool StyleSheetNodeSelectorEmpty::IsApplicable(const Element* element, int, int) const
{
    // IsShown alone decides here, so a shown text is enough to make the element not empty.
    for (int index = 0; index < element->GetNumChildren(); ++index)
        if (IsShown(element->GetChild(index)))
            return false;
    return true;
}

} // namespace Folio::Core
