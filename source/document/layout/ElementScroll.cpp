/*
 * Keeps an element's scroll bars in step with its size and scroll offset. Layout calls
 * EnableScrollbar or DisableScrollbar while it measures, and FormatScrollbars once the element's
 * box and content size are set, since bar lengths and positions are read from those. Scrolling
 * runs both ways: a bar's event sets the element's offset through ProcessEvent, and
 * UpdateScrollbar carries the element's offset back to the bar. Both convert between an offset and
 * a fraction with the same scroll range. Scripts can remove the parts, so layout checks with Has
 * that a part is still a child before it relies on it.
 */
#include "document/layout/ElementScroll.h"

#include "document/elements/Element.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/Event.h"
#include "document/elements/Factory.h"
#include "document/layout/LayoutEngine.h"
#include "document/layout/WidgetSliderScroll.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"

#include <algorithm>

namespace Folio::Core {

namespace {

const char* const SCROLL_CHANGE = "scrollchange";

} // namespace

// Defined here, as the destructor is, because the header only declares WidgetSliderScroll and
// unique_ptr needs the complete type to delete it.
ElementScroll::Scrollbar::Scrollbar() = default;

ElementScroll::Scrollbar::~Scrollbar() noexcept = default;

ElementScroll::ElementScroll(Element* element) : element(element) {}

ElementScroll::~ElementScroll() noexcept
{
    // A script may still hold a bar after this object is gone, so the listener, a plain pointer to
    // this, has to come off. The widget refers to the bar's element and goes before the bar leaves
    // its parent.
    for (Scrollbar& scrollbar : scrollbars) {
        if (!scrollbar.element)
            continue;
        scrollbar.element->RemoveEventListener(SCROLL_CHANGE, this);
        scrollbar.widget.reset();
        element->RemoveChild(*scrollbar.element);
    }
}

bool ElementScroll::Has(const ElementReference& part) const
{
    // Bars are the last children.
    const ElementList& children = element->children;
    return part && std::find(children.rbegin(), children.rend(), *part) != children.rend();
}

void ElementScroll::VisitParts(const PartVisitor& visit) const
{
    // Tests the references, not Has: hidden bars, and those a script took out, are visited as
    // well.
    for (const Scrollbar& scrollbar : scrollbars) {
        if (scrollbar.element)
            visit(**scrollbar.element);
        if (scrollbar.widget)
            scrollbar.widget->VisitParts(visit);
    }
    if (corner)
        visit(**corner);
}

void ElementScroll::Update()
{
    for (const Scrollbar& scrollbar : scrollbars) {
        if (scrollbar.widget)
            scrollbar.widget->Update();
    }
}

void ElementScroll::EnableScrollbar(Orientation orientation, float element_width)
{
    Scrollbar& scrollbar = scrollbars[orientation];
    // Does nothing for a bar made earlier. If a script has removed it, the check below leaves the
    // bar off and its thickness counts as 0.
    CreateScrollbar(orientation);
    if (!Has(scrollbar.element))
        return;
    if (!scrollbar.enabled) {
        scrollbar.element->SetProperty(VISIBILITY, "visible");
        scrollbar.enabled = true;
    }

    Box box;
    // The width stands in for the height too, so percentages on either axis of the bar resolve
    // against element_width.
    LayoutEngine::BuildBox(box, GetBlockOfBar(orientation, {element_width, element_width}), *scrollbar.element, false);
    const Vector2f size = box.GetSize(Box::MARGIN);
    // An automatic height is -1 and must not be added as a length. With 3 units of edges above, 3
    // below and a HEIGHT that resolves to 10, the last branch gives 16, where the margin size
    // would give 5.
    if (orientation == VERTICAL)
        scrollbar.size = size.x;
    else if (box.GetSize().y >= 0)
        scrollbar.size = size.y;
    else
        scrollbar.size = box.GetCumulativeEdge(Box::CONTENT, Box::TOP) +
                         box.GetCumulativeEdge(Box::CONTENT, Box::BOTTOM) +
                         scrollbar.element->ResolveProperty(HEIGHT, element_width);
}

/// A vertical bar that no rule gives a width has none. It would take all of the element's otherwise.
Vector2f ElementScroll::GetBlockOfBar(Orientation orientation, const Vector2f& block) const
{
    const bool has_width = scrollbars[orientation].element->GetProperty(WIDTH)->unit != Property::KEYWORD;
    return orientation == HORIZONTAL || has_width ? block : Vector2f(0, block.y);
}

void ElementScroll::DisableScrollbar(Orientation orientation)
{
    Scrollbar& scrollbar = scrollbars[orientation];
    // An enabled bar has an element, because EnableScrollbar sets the flag only after Has
    // succeeds. So the element needs no check below.
    if (!scrollbar.enabled)
        return;
    scrollbar.element->SetProperty(VISIBILITY, "hidden");
    scrollbar.enabled = false;
    // It stands between two bars, or not at all.
    if (corner)
        corner->SetProperty(VISIBILITY, "hidden");
}

void ElementScroll::UpdateScrollbar(Orientation orientation)
{
    const Scrollbar& scrollbar = scrollbars[orientation];
    if (!scrollbar.widget || !Has(scrollbar.element) || scrollbar.element->GetDisplay() == DISPLAY_NONE)
        return;
    // The offset can lie outside the range for a while, for instance when content has shrunk.
    // Setting the bar only on a difference ends the cycle of bar event and scroll offset.
    const float position = std::clamp(GetScrolledFraction(orientation), 0.0f, 1.0f);
    if (position != scrollbar.widget->GetBarPosition())
        scrollbar.widget->SetBarPosition(position);
}

void ElementScroll::FormatScrollbars()
{
    const Vector2f containing_block = element->GetBox().GetSize(Box::PADDING);
    for (Orientation orientation : {VERTICAL, HORIZONTAL}) {
        if (IsShown(orientation))
            FormatScrollbar(orientation, containing_block);
    }

    if (IsShown(VERTICAL) && IsShown(HORIZONTAL))
        FormatCorner(containing_block);
    else if (corner)
        corner->SetProperty(VISIBILITY, "hidden");
}

void ElementScroll::FormatScrollbar(Orientation orientation, const Vector2f& containing_block)
{
    Scrollbar& scrollbar = scrollbars[orientation];
    if (!scrollbar.widget)
        return;
    const bool vertical = orientation == VERTICAL;
    const int axis = vertical ? 1 : 0;
    const float available_length = containing_block[axis];

    scrollbar.widget->SetBarLength(vertical ? element->GetClientHeight() : element->GetClientWidth());
    scrollbar.widget->SetTrackLength(vertical ? element->GetScrollHeight() : element->GetScrollWidth());
    scrollbar.widget->SetBarPosition(GetScrolledFraction(orientation));

    const float margin = scrollbar.element->ResolveProperty(SCROLLBAR_MARGIN, available_length);
    const float other_size = GetScrollbarSize(vertical ? HORIZONTAL : VERTICAL);
    // The margin and the other bar share the same end of the track, so only the larger is taken
    // off. At a length of 200, a margin of 4 and another bar of 16 leave 184.
    scrollbar.widget->FormatElements(GetBlockOfBar(orientation, containing_block),
                                     available_length - std::max(margin, other_size));
    scrollbar.widget->SetLineHeight(ElementUtilities::GetScrollStep(element));

    // Inside the padding area, against its far edge.
    const Box& bar_box = scrollbar.element->GetBox();
    // In a padding area 300 wide, a bar 16 wide with a right margin of 2 starts at 282. The
    // element's border is added in SetOffset below.
    const Vector2f far_corner = containing_block - bar_box.GetSize(Box::BORDER);
    const Vector2f offset = vertical ? Vector2f(far_corner.x - bar_box.GetEdge(Box::MARGIN, Box::RIGHT),
                                                bar_box.GetEdge(Box::MARGIN, Box::TOP))
                                     : Vector2f(bar_box.GetEdge(Box::MARGIN, Box::LEFT),
                                                far_corner.y - bar_box.GetEdge(Box::MARGIN, Box::BOTTOM));
    scrollbar.element->SetOffset(element->GetBox().GetPosition(Box::PADDING) + offset, element, true);
}

void ElementScroll::FormatCorner(const Vector2f& containing_block)
{
    CreateCorner();
    if (!Has(corner))
        return;
    // As wide as the vertical bar and as high as the horizontal one, so it fills just the square
    // that both leave free.
    const Vector2f size(scrollbars[VERTICAL].size, scrollbars[HORIZONTAL].size);
    corner->SetBox(Box(size));
    corner->SetOffset(element->GetBox().GetPosition(Box::PADDING) + containing_block - size, element, true);
    corner->SetProperty(VISIBILITY, "visible");
}

void ElementScroll::ProcessEvent(Event& event)
{
    if (event != SCROLL_CHANGE)
        return;
    const float position = event.GetParameter<float>("value", 0);
    // The value is a fraction of the range: 0.5 of 300 scrolls to 150. Any target but the vertical
    // bar counts as the horizontal one.
    if (scrollbars[VERTICAL].element == event.GetTargetElement())
        element->SetScrollTop(GetScrollRange(VERTICAL) * position);
    else
        element->SetScrollLeft(GetScrollRange(HORIZONTAL) * position);
}

void ElementScroll::CreateScrollbar(Orientation orientation)
{
    Scrollbar& scrollbar = scrollbars[orientation];
    // Tests the reference and not Has, so a bar that a script removed isn't made again.
    if (scrollbar.element)
        return;
    const bool vertical = orientation == VERTICAL;

    const auto made = Adopt(
        Factory::InstanceElement(element, "*", vertical ? "scrollbarvertical" : "scrollbarhorizontal", Dictionary()));
    scrollbar.element = made.Get();
    if (!scrollbar.element)
        return;
    scrollbar.element->AddEventListener(SCROLL_CHANGE, this);
    scrollbar.element->SetProperty(CLIP, "1");

    scrollbar.widget = std::make_unique<WidgetSliderScroll>(*scrollbar.element);
    // A bar without a widget stays as a plain element; the methods that use the widget test for
    // null.
    if (!scrollbar.widget->Initialise(vertical ? WidgetSlider::VERTICAL : WidgetSlider::HORIZONTAL))
        scrollbar.widget.reset();

    element->AppendChild(*scrollbar.element, false);
    // The layout that wants the bar asks for its size right away.
    scrollbar.element->GetDefinition();
}

void ElementScroll::CreateCorner()
{
    if (corner)
        return;
    const auto made = Adopt(Factory::InstanceElement(element, "*", "scrollbarcorner", Dictionary()));
    corner = made.Get();
    if (!corner)
        return;
    element->AppendChild(*corner, false);
}

float ElementScroll::GetScrollRange(Orientation orientation) const
{
    return orientation == VERTICAL ? element->GetScrollHeight() - element->GetClientHeight()
                                   : element->GetScrollWidth() - element->GetClientWidth();
}

float ElementScroll::GetScrolledFraction(Orientation orientation) const
{
    const float range = GetScrollRange(orientation);
    const float offset = orientation == VERTICAL ? element->GetScrollTop() : element->GetScrollLeft();
    // Content that fits gives a range of 0 or less, and the fraction is then 0 instead of a
    // division by zero. An offset of 75 in a range of 300 gives 0.25.
    return range > 0 ? offset / range : 0;
}

} // namespace Folio::Core
