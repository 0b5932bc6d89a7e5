#include "document/elements/Context.h"
#include "document/elements/Element.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/EventDispatcher.h"
#include "document/render/ElementBackground.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/values/DeferredRelease.h"
#include "document/values/ScopedFlag.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

namespace Folio::Core {

int scrollThreshold = 50;

namespace {

constexpr int FIRST_FINGER = 0;
const Vector2i NO_TOUCH(-1, -1);

bool ScrollsByHand(int overflow)
{
    return overflow == OVERFLOW_AUTO || overflow == OVERFLOW_SCROLL;
}

bool IsSwipe(int way)
{
    return scrollThreshold >= 0 && std::abs(way) > scrollThreshold;
}

/// Whether the content follows the finger along one axis, from now on or since long. The first step covers the whole
/// way since the finger went down. Content that fits leaves the finger to the elements around it.
bool FollowsFinger(bool scrolls, float hidden, bool& is_dragging, int start, int point, int& previous)
{
    if (scrolls && hidden > 0 && !is_dragging && IsSwipe(point - start)) {
        is_dragging = true;
        previous = start;
    }
    return scrolls && is_dragging;
}

/// Whether the first finger, which is the mouse too, is on a scroll bar or a slider. That needs the whole drag itself,
/// and a scroll bar moves the content the other way.
bool IsOnSlider(const Context* context)
{
    const auto is_slider = [](const String& tag) {
        return tag == "slidertrack" || tag == "sliderbar" || tag.Find("scrollbar") == 0;
    };
    const Element* touched = context ? context->GetHoverElement() : nullptr;
    while (touched && !is_slider(touched->GetTagName()))
        touched = touched->GetParentNode();
    return touched;
}

} // namespace

// Listeners

void Element::AddEventListener(const String& event, EventListener* listener, bool in_capture_phase)
{
    event_dispatcher.AttachEvent(event, listener, in_capture_phase);
}

void Element::RemoveEventListener(const String& event, EventListener* listener, bool in_capture_phase)
{
    event_dispatcher.DetachEvent(event, listener, in_capture_phase);
}

void Element::RemoveAllEventListeners(const String& event)
{
    event_dispatcher.DetachEvent(event);
}

bool Element::DispatchEvent(const String& event, const Dictionary& parameters, bool interruptible,
                            Event::StealAction on_steal)
{
    return event_dispatcher.DispatchEvent(this, event, parameters, interruptible, on_steal);
}

// The element's own answers

void Element::ProcessEvent(Event& event)
{
    if (event == MOUSEDOWN)
        ProcessPress(event);
    if (event == MOUSESCROLL) {
        ProcessWheel(event);
        return;
    }
    if (event.GetTargetElement() != this)
        return;

    ProcessTouchScroll(event);
    if (event == MOUSEOVER)
        SetPseudoClass("hover", true);
    else if (event == MOUSEOUT)
        SetPseudoClass("hover", false);
    else if (event == FOCUS)
        SetPseudoClass("focus", true);
    else if (event == BLUR)
        SetPseudoClass("focus", false);
}

void Element::ProcessPress(const Event& event)
{
    const Vector2f point(event.GetParameter<float>("mouse_x", 0), event.GetParameter<float>("mouse_y", 0));
    if (event.GetParameter<int>("button", 0) == 0 && IsPointWithinElement(Project(point)))
        SetPseudoClass("active", true);
}

void Element::ProcessWheel(Event& event)
{
    int overflow_y;
    GetOverflow(nullptr, &overflow_y);
    if (!ScrollsByHand(overflow_y))
        return;

    const int delta = event.GetParameter<int>("wheel_delta", 0);
    const bool can_scroll =
        delta < 0 ? GetScrollTop() > 0 : delta > 0 && GetScrollHeight() > GetScrollTop() + GetClientHeight();
    if (!can_scroll)
        return;
    SetScrollTop(GetScrollTop() + delta * ElementUtilities::GetScrollStep(this));
    event.StopPropagation();
}

/// The content follows the first finger once that has gone far enough, and from then on the touch belongs to this
/// element alone.
void Element::ProcessTouchScroll(Event& event)
{
    const bool began = event == "touchbegan";
    const bool canceled = event == "touchcanceled";
    const bool ended = event == "touchended";
    if (!began && !canceled && !ended && !(event == "touchmoved"))
        return;

    int overflow_x, overflow_y;
    GetOverflow(&overflow_x, &overflow_y);
    const bool scrolls_x = ScrollsByHand(overflow_x);
    const bool scrolls_y = ScrollsByHand(overflow_y);
    if ((!scrolls_x && !scrolls_y) || event.GetParameter<int>("touch_id", 0) != FIRST_FINGER)
        return;

    const Vector2f projected =
        Project(Vector2f(event.GetParameter<float>("touch_abs_x", 0), event.GetParameter<float>("touch_abs_y", 0)));
    // An element that is seen from its edge shows no point at all.
    const Vector2i point = std::isfinite(projected.x) && std::isfinite(projected.y)
                               ? Vector2i(Math::RealToInteger(projected.x), Math::RealToInteger(projected.y))
                               : touch_last;

    if (canceled || (began && IsPointWithinElement(projected))) {
        touch_dragging_x = touch_dragging_y = false;
        touch_start = touch_last = began && !IsOnSlider(GetContext()) ? point : NO_TOUCH;
        return;
    }
    if (began || touch_start.x == NO_TOUCH.x)
        return;

    // Who swipes over a list that could scroll either way doesn't mean the entry, even if the list fits. The touch
    // itself stays free for the elements around it.
    if (Context* context = GetContext();
        context && scrolls_x && scrolls_y && (IsSwipe(point.x - touch_start.x) || IsSwipe(point.y - touch_start.y)))
        context->SetPreventClick(true);

    Vector2i previous = std::exchange(touch_last, point);
    const bool follows_x = FollowsFinger(scrolls_x, GetScrollWidth() - GetClientWidth(), touch_dragging_x,
                                         touch_start.x, point.x, previous.x);
    const bool follows_y = FollowsFinger(scrolls_y, GetScrollHeight() - GetClientHeight(), touch_dragging_y,
                                         touch_start.y, point.y, previous.y);
    if (ended)
        touch_start = NO_TOUCH;
    if (follows_x)
        SetScrollLeft(GetScrollLeft() - point.x + previous.x);
    if (follows_y)
        SetScrollTop(GetScrollTop() - point.y + previous.y);
    if (touch_dragging_x || touch_dragging_y)
        event.Steal();
}

// Focus

bool Element::Focus()
{
    if (GetProperty<int>(FOCUS) == FOCUS_NONE)
        return false;
    // A handler of the events below asks for what is happening already.
    if (receives_focus)
        return true;
    const DeferredRelease::Scope scope;
    const ScopedFlag guard(receives_focus);
    Context* context = GetContext();
    if (!context || !context->OnFocusChange(this))
        return false;

    focus_child = nullptr;
    for (Element* element = this; element->parent; element = element->parent) {
        // A handler may have taken the element away, and the focus stays in the page.
        if (!element->IsAmongSiblings()) {
            element->parent->Focus();
            return false;
        }
        element->parent->focus_child = element;
    }
    if (context->GetRootElement()->Holds(this))
        return true;
    context->FocusLastDocument();
    return false;
}

bool Element::IsAmongSiblings() const
{
    const ElementList& siblings = parent->children;
    return std::find(siblings.begin(), siblings.end(), this) != siblings.end();
}

void Element::Blur()
{
    Context* context = GetContext();
    if (!parent || !context)
        return;
    if (context->GetFocusElement() == this)
        parent->Focus();
    else if (parent->focus_child == this)
        parent->focus_child = nullptr;
}

void Element::Click()
{
    if (Context* context = GetContext())
        context->GenerateClickEvent(this);
}

Element* Element::GetFocusLeafNode()
{
    Element* leaf = this;
    while (leaf->focus_child)
        leaf = leaf->focus_child;
    return leaf;
}

void Element::Detach()
{
    OnDetach();
    background.OnDetach();
    detached = true;
}

} // namespace Folio::Core
