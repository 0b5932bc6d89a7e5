/*
 * Turns keys, text, mouse and touches from the host into events on elements, and keeps the state
 * that links one input to the next. A pointer move looks up the element under the point, and the
 * hover chain, the cursor and a running drag follow from that. Presses and releases carry no
 * position and act on what the last move found, so the host must send the move first. Touches go a
 * way of their own, through a list of receivers kept for each touch id, and meet the mouse where a
 * stolen touch ends the active state and holds back the click.
 */
#include "document/elements/Context.h"

#include "document/elements/ElementDocument.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/EventFunctors.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/values/Log.h"
#include "document/values/WString.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Folio::Core {

namespace {

// Only this button moves the focus, clicks and drags; the others just send mousedown and mouseup.
constexpr int PRIMARY_BUTTON = 0;
/// The host sends this touch as mouse events too, so it is the only one that clicks.
constexpr int CLICKING_TOUCH = 0;
// A second press exactly this long after the first is already too late.
constexpr float DOUBLE_CLICK_TIME = 0.5f;

// The element itself is part of its chain, and null gives an empty one. The order is that of the
// references, not of depth, so events sent from a chain don't reliably run from the inside out.
std::set<ElementReference> ChainOf(Element* element)
{
    std::set<ElementReference> chain;
    for (; element; element = element->GetParentNode())
        chain.insert(element);
    return chain;
}

/// Whether the element, or anything between it and its document, is disabled.
bool IsDisabled(Element* element)
{
    // The walk ends before the document, so a disabled document doesn't count. Null is not
    // disabled, which lets callers pass an empty hover.
    for (; element && !dynamic_cast<ElementDocument*>(element); element = element->GetParentNode()) {
        if (element->IsPseudoClassSet("disabled"))
            return true;
    }
    return false;
}

/// What takes the focus when the element is pressed: the nearest one upwards that can.
Element* FocusTargetOf(Element* element)
{
    // The document's own property is a switch for the whole page: when it is none, nothing inside
    // takes the focus. Otherwise the climb below stops at the document at the latest.
    const ElementDocument* document = element->GetOwnerDocument();
    if (!document || document->GetProperty<int>(FOCUS) == FOCUS_NONE)
        return nullptr;
    while (element && element->GetProperty<int>(FOCUS) == FOCUS_NONE)
        element = element->GetParentNode();
    return element;
}

/// Listeners may let go of the element that is hovered or dragged, so the copy of the reference keeps it for the event.
/// True when there was nobody to stop it.
bool Send(ElementReference target, const String& event, const Dictionary& parameters)
{
    return !target || target->DispatchEvent(event, parameters, true);
}

/// The copy gets those that differ.
void ShareAttributes(const ElementReference& copy, const Element& original)
{
    // Values are compared as text, a missing attribute counting as empty, so that SetAttribute
    // runs just for those that differ. Attributes that only the copy has stay as they are.
    int position = 0;
    String name;
    Variant* value;
    while (original.GetAttributes().Iterate(position, name, value)) {
        if (copy->GetAttribute<String>(name, "") != value->Get<String>())
            copy->SetAttribute(name, *value);
    }
}

// Both edges belong to the area: an origin of 10 and a width of 20 take x from 10 to 30.
bool IsInside(const Vector2f& point, const Vector2i& origin, const Vector2i& size)
{
    return point.x >= origin.x && point.x <= origin.x + size.x && point.y >= origin.y && point.y <= origin.y + size.y;
}

} // namespace

// Keys and text

bool Context::ProcessKeyDown(Input::KeyIdentifier key_identifier, int key_modifier_state)
{
    Dictionary parameters;
    GenerateKeyEventParameters(parameters, key_identifier);
    GenerateKeyModifierEventParameters(parameters, key_modifier_state);
    return Send(KeyTarget(), KEYDOWN, parameters);
}

bool Context::ProcessKeyUp(Input::KeyIdentifier key_identifier, int key_modifier_state)
{
    Dictionary parameters;
    GenerateKeyEventParameters(parameters, key_identifier);
    GenerateKeyModifierEventParameters(parameters, key_modifier_state);
    return Send(KeyTarget(), KEYUP, parameters);
}

bool Context::ProcessTextInput(word character)
{
    Dictionary parameters;
    parameters.Set("data", character);
    return Send(KeyTarget(), TEXTINPUT, parameters);
}

bool Context::ProcessTextInput(const String& text)
{
    // Each character is an event of its own and looks up its target anew, so a listener that moves
    // the focus also redirects the rest of the text.
    const WString characters(text);
    bool unstopped = true;
    // The call stands left of the && so that the remaining characters are still sent after one was
    // stopped.
    for (WString::size_type i = 0; i < characters.Length(); ++i)
        unstopped = ProcessTextInput(characters[i]) && unstopped;
    return unstopped;
}

Element* Context::KeyTarget() const
{
    // Without a focus the root gets the keys, so listeners of the context hear them even then.
    return focus ? *focus : root.Get();
}

// The pointer

void Context::ProcessMouseMove(int x, int y, int key_modifier_state)
{
    // The position changes first because the parameters and the hover chain are both made from the
    // member.
    const Vector2i old_mouse_position = std::exchange(mouse_position, Vector2i(x, y));
    Dictionary parameters, drag_parameters;
    GenerateMouseEventParameters(parameters);
    GenerateKeyModifierEventParameters(parameters, key_modifier_state);
    GenerateDragEventParameters(drag_parameters);
    GenerateKeyModifierEventParameters(drag_parameters, key_modifier_state);

    UpdateHoverChain(parameters, drag_parameters, old_mouse_position);
    // A repeated position has still refreshed the hover chain, as the page may have changed under
    // a resting pointer, but it is no move.
    if (mouse_position == old_mouse_position || !hover)
        return;
    Send(hover, MOUSEMOVE, parameters);
    // EndDrag leaves drag_drop_events set but empties drag_hover, and sending to nothing does
    // nothing.
    if (drag_drop_events)
        Send(drag_hover, DRAGMOVE, drag_parameters);
}

void Context::ProcessMouseButtonDown(int button_index, int key_modifier_state)
{
    Dictionary parameters;
    GenerateMouseEventParameters(parameters, button_index);
    GenerateKeyModifierEventParameters(parameters, key_modifier_state);

    // Listeners may change what is hovered, but this press belongs to what was pressed.
    const ElementReference pressed = hover;
    const ElementSet pressed_chain = hover_chain;
    if (button_index != PRIMARY_BUTTON) {
        Send(pressed, MOUSEDOWN, parameters);
        return;
    }

    const ElementReference new_focus = pressed ? FocusTargetOf(*pressed) : nullptr;
    // When the focus is refused the press ends here, without a mousedown and with the former
    // active element. Where nothing can take the focus the press goes on, but active becomes empty
    // and the release can't click.
    if (new_focus && new_focus != focus && !new_focus->Focus())
        return;
    active = new_focus;

    // A stopped mousedown never reaches the double click test and leaves last_press alone. With
    // presses at 0.0, 0.2 and 0.4 of which the second is stopped, the third is compared with the
    // first.
    const bool unstopped = Send(pressed, MOUSEDOWN, parameters) && ProcessDoubleClick(*pressed, parameters);
    // Added to what is there, and also after a stopped mousedown, so that the next release clears
    // the active state of everything pressed since the last one.
    active_chain.insert(active_chain.end(), pressed_chain.begin(), pressed_chain.end());
    if (unstopped)
        ChooseDragCandidate();
}

/// The second press on one element within a short time; how far the pointer moved doesn't matter.
bool Context::ProcessDoubleClick(Element* pressed, const Dictionary& parameters)
{
    // Listeners of mousedown may have taken elements out of the tree, so this comes before
    // anything is compared.
    ForgetRemovedElements();
    const Time now = Clock::GetElapsedTime();
    // Taking the former press out lets a double click use up both. Presses at 1.0, 1.3 and 1.6 on
    // one element make one double click at 1.3; the third finds nothing and is stored as a first
    // press.
    const auto former = std::exchange(last_press, std::nullopt);
    // It is the focus target that must be the same, not the innermost element: pressing the
    // picture and then the label of one button counts.
    if (!former || active != former->active || now - former->time >= DOUBLE_CLICK_TIME) {
        last_press = {pressed, active, now};
        return true;
    }
    // A button whose picture was replaced was pressed twice, the new picture once.
    return Send(former->element ? ElementReference(pressed) : active, DBLCLICK, parameters);
}

// Only picks what a later move may drag; StartDrag runs at the first change of position. The climb
// starts at what is hovered now, after the listeners of the press.
void Context::ChooseDragCandidate()
{
    drag_started = false;
    drag_drop_events = false;
    drag = nullptr;
    for (Element* element = *hover; element; element = element->GetParentNode()) {
        const int kind = element->GetProperty<int>(DRAG);
        // A block that is nearer than a draggable ancestor wins, so a part of a draggable element
        // can be kept from dragging it.
        if (kind == DRAG_BLOCK)
            return;
        if (kind != DRAG_NONE) {
            drag = element;
            // The other kinds send events to the dragged element alone; these two also send them
            // to what lies under the pointer.
            drag_drop_events = kind == DRAG_DRAG_DROP || kind == DRAG_CLONE;
            return;
        }
    }
}

void Context::ProcessMouseButtonUp(int button_index, int key_modifier_state)
{
    Dictionary parameters;
    GenerateMouseEventParameters(parameters, button_index);
    GenerateKeyModifierEventParameters(parameters, key_modifier_state);

    Send(hover, MOUSEUP, parameters);
    if (button_index != PRIMARY_BUTTON)
        return;

    // Decided after mouseup, whose listeners may change the hover. The release has to lead to the
    // same focus target as the press, so the pointer may wander within one button and still click.
    const bool clicks = hover && active && !prevent_click && active == FocusTargetOf(*hover);
    // The flag counts for one primary release, whether or not that would have clicked, and is
    // cleared before listeners of the click can run.
    prevent_click = false;
    if (clicks)
        Send(active, CLICK, parameters);
    ReleaseActiveChain();
    EndDrag(key_modifier_state);
}

void Context::ReleaseActiveChain()
{
    // The list is emptied before any element changes, so a call that comes back here finds nothing
    // left to release.
    const auto released = std::exchange(active_chain, {});
    std::for_each(released.begin(), released.end(), PseudoClassFunctor("active", false));
}

void Context::EndDrag(int key_modifier_state)
{
    if (!drag)
        return;

    // Made while drag is still set, since drag_element is read from it.
    Dictionary parameters;
    GenerateDragEventParameters(parameters);
    GenerateKeyModifierEventParameters(parameters, key_modifier_state);
    // The drag is over before its last events go out: a listener that causes another hover update
    // can't continue it. The local references hold the two elements for these events.
    const ElementReference dragged = std::exchange(drag, nullptr);
    const ElementReference target = std::exchange(drag_hover, nullptr);
    drag_hover_chain.clear();
    // A press that never moved had only a candidate, which is dropped without events.
    if (!drag_started)
        return;

    if (drag_drop_events) {
        Send(target, DRAGDROP, parameters);
        Send(target, DRAGOUT, parameters);
    }
    Send(dragged, DRAGEND, parameters);
    ReleaseDragClone();
}

bool Context::ProcessMouseWheel(int wheel_delta, int key_modifier_state)
{
    // Over nothing the wheel counts as unstopped, like any event that no listener stopped.
    if (!hover)
        return true;
    Dictionary parameters;
    GenerateKeyModifierEventParameters(parameters, key_modifier_state);
    parameters.Set("wheel_delta", wheel_delta);
    return Send(hover, MOUSESCROLL, parameters);
}

void Context::UpdateHoverChain(const Dictionary& parameters, const Dictionary& drag_parameters,
                               const Vector2i& old_mouse_position)
{
    // Comes before the search for the hovered element, because listeners of the drag may move or
    // remove what is under the pointer.
    if (drag && mouse_position != old_mouse_position)
        ContinueDrag(drag_parameters, old_mouse_position);

    const Vector2f position(mouse_position.x, mouse_position.y);
    hover = GetElementAtPoint(position);
    // A disabled element isn't replaced by an ancestor: nothing is hovered, and the whole old
    // chain gets mouseout.
    if (IsDisabled(*hover))
        hover = nullptr;
    UpdateCursor();

    // Listeners may come back here, by unloading a document for one, so both chains are compared before any event.
    const ElementSet old_hover_chain = hover_chain;
    const ElementSet new_hover_chain = ChainOf(*hover);
    // Ancestors common to both chains hear nothing. Moving from A to B within P sends mouseout to
    // A and mouseover to B, and P gets neither.
    SendEvents(old_hover_chain, new_hover_chain, MOUSEOUT, parameters, true);
    SendEvents(new_hover_chain, old_hover_chain, MOUSEOVER, parameters, true);

    // Asked again, as the listeners above may have ended the drag. The dragged element is left out
    // of the search, or it would hide what lies below it.
    if (drag) {
        drag_hover = GetElementAtPoint(position, *drag);
        const ElementSet old_drag_chain = std::exchange(drag_hover_chain, ChainOf(*drag_hover));
        // A copy, because listeners may come back and replace the member while the events are
        // sent.
        const ElementSet new_drag_chain = drag_hover_chain;
        if (drag_started && drag_drop_events) {
            SendEvents(old_drag_chain, new_drag_chain, DRAGOUT, drag_parameters, true);
            SendEvents(new_drag_chain, old_drag_chain, DRAGOVER, drag_parameters, true);
        }
    }
    hover_chain = new_hover_chain;
}

void Context::ContinueDrag(const Dictionary& parameters, const Vector2i& old_mouse_position)
{
    // Listeners of dragstart may empty drag; this reference keeps the element for the event that
    // follows.
    const ElementReference dragged = drag;
    // The drag starts where the pointer was before this move. With the pointer at x 100 and a
    // first move to 104, dragstart reports 100 and the drag event right after it 104.
    if (!drag_started)
        StartDrag(*dragged, parameters, old_mouse_position);
    dragged->DispatchEvent("drag", parameters);
}

/// Handlers of "dragstart" dim the element or take it away, so the clone is made before. It shows what they change in
/// the element's attributes and markup all the same.
void Context::StartDrag(Element* dragged, const Dictionary& parameters, const Vector2i& grabbed_at)
{
    // Read afresh at each call, since handlers of dragstart may change the property.
    const auto is_cloned = [dragged] { return dragged->GetProperty<int>(DRAG) == DRAG_CLONE; };
    const auto styled_markup = [dragged] {
        return dragged->GetAttribute<String>("class", "") + "\n" + dragged->GetAttribute<String>("style", "") + "\n" +
               dragged->GetInnerRML();
    };
    String former_markup;
    if (is_cloned()) {
        former_markup = styled_markup();
        CreateDragClone(dragged, grabbed_at);
    }

    Dictionary start_parameters(parameters);
    start_parameters.Set("mouse_x", grabbed_at.x);
    start_parameters.Set("mouse_y", grabbed_at.y);
    dragged->DispatchEvent(DRAGSTART, start_parameters);
    drag_started = true;

    // A drag that is no longer a clone loses it. A missing clone, as when a handler has just asked
    // for one, or changed class, style or content needs a new one. Otherwise the first clone stays
    // and takes over the attributes.
    if (!is_cloned())
        ReleaseDragClone();
    else if (!drag_clone || styled_markup() != former_markup)
        CreateDragClone(dragged, grabbed_at);
    else
        ShareAttributes(ElementReference(drag_clone), *dragged);
}

void Context::UpdateCursor()
{
    const Property* cursor = hover ? hover->GetProperty(CURSOR) : nullptr;
    // Keywords don't name a cursor document, so they show the default one, as does hovering
    // nothing.
    if (!cursor || cursor->unit == Property::KEYWORD)
        active_cursor = default_cursor;
    else
        SetMouseCursor(cursor->Get<String>());
}

// Touches

void Context::ProcessTouchEvent(const String& type, int x, int y, int touch_id)
{
    const Touch touch{type, Vector2i(x, y), touch_id};
    const bool ends = type == "touchended" || type == "touchcanceled";
    if (type == "touchbegan")
        BeginTouch(touch);
    else if (type == "touchmoved" || ends)
        ContinueTouch(touch);
    if (!ends)
        return;

    // Erased after the events, because SendTouch needs the list while they are sent. This also
    // removes the entry that ContinueTouch makes for an unknown id.
    touch_receivers.erase(touch_id);
    // A stolen touch holds back the click only until here, so the button must be released before
    // the end of the touch is sent. The next tap clicks again.
    if (touch_id == CLICKING_TOUCH)
        prevent_click = false;
}

/// The touched element and all around it, up to the document, each hear of the touch and receive what follows.
void Context::BeginTouch(const Touch& touch)
{
    ElementReference receiver = GetElementAtPoint(Vector2f(touch.position.x, touch.position.y));
    // Touching something disabled still reaches the document, which alone receives the touch.
    if (IsDisabled(*receiver))
        receiver = receiver->GetOwnerDocument();

    while (receiver) {
        // Entered before the event is sent: SendTouch keeps a thief only if it finds it in the
        // list.
        touch_receivers[touch.id].push_back(receiver);
        if (SendTouch(touch, *receiver) || dynamic_cast<ElementDocument*>(*receiver))
            return;
        receiver = receiver->GetParentNode();
    }
}

void Context::ContinueTouch(const Touch& touch)
{
    // A copy, because a theft replaces the list during the loop. Each receiver is checked again
    // against the current list and the tree, as listeners of an earlier one may have removed it.
    const auto receivers = touch_receivers[touch.id];
    for (const ElementReference& receiver : receivers) {
        if (ReceivesTouch(touch.id, *receiver) && SendTouch(touch, *receiver))
            return;
    }
}

bool Context::ReceivesTouch(int touch_id, const Element* element) const
{
    const auto receivers = touch_receivers.find(touch_id);
    return receivers != touch_receivers.end() && IsInTree(element) &&
           std::find(receivers->second.begin(), receivers->second.end(), element) != receivers->second.end();
}

/// True when somebody took the touch for this receiver alone.
bool Context::SendTouch(const Touch& touch, Element* receiver)
{
    bool stolen = false;
    // The callback merely notes the theft; the receivers change after the dispatch has returned.
    receiver->DispatchEvent(touch.type, TouchParameters(touch, receiver), true, [&stolen](Event*) { stolen = true; });
    if (!stolen)
        return false;

    // Asked before the list is emptied. A thief that has left the tree or the list in the meantime
    // isn't entered again.
    const bool receives = ReceivesTouch(touch.id, receiver);
    // The list is already the new one when the cancellations go out. If a panel steals from a
    // button, itself and the document, the panel alone remains, and button and document get
    // touchcanceled.
    const auto others = std::exchange(touch_receivers[touch.id], {});
    if (receives)
        touch_receivers[touch.id].emplace_back(receiver);
    for (const ElementReference& other : others) {
        if (other != receiver && IsInTree(*other))
            other->DispatchEvent("touchcanceled", TouchParameters(touch, *other));
    }
    ReleaseActiveChain();
    if (touch.id == CLICKING_TOUCH)
        prevent_click = true;
    return true;
}

Dictionary Context::TouchParameters(const Touch& touch, Element* receiver)
{
    // touch_x and touch_y count from the content box: with its left edge at 40, a touch at 100 has
    // a touch_x of 60.
    const Vector2f origin = receiver->GetAbsoluteOffset(Box::CONTENT);
    Dictionary parameters;
    parameters.Set("touch_abs_x", touch.position.x);
    parameters.Set("touch_abs_y", touch.position.y);
    parameters.Set("touch_id", touch.id);
    parameters.Set("touch_x", touch.position.x - origin.x);
    parameters.Set("touch_y", touch.position.y - origin.y);
    return parameters;
}

// Hits

Element* Context::GetElementAtPoint(const Vector2f& point, const Element* ignore_element, Element* element)
{
    // Hits are tested against boxes, so the layout of every document must be current first.
    for (int i = 0; i < root->GetNumChildren(); ++i)
        root->GetChild(i)->UpdateLayout();

    if (!element) {
        // FindElementAt skips ignored members but not the element it starts from, so this case is
        // settled here.
        if (ignore_element == root)
            return nullptr;
        element = root;
    }
    // While a modal document has the focus, a search from the root sees nothing outside it. A
    // search from another element isn't narrowed.
    if (element == root && focus) {
        ElementDocument* document = focus->GetOwnerDocument();
        if (document && document->IsModal())
            element = document;
    }
    return FindElementAt(point, ignore_element, element);
}

Element* Context::FindElementAt(const Vector2f& point, const Element* ignore_element, Element* element)
{
    if (element->local_stacking_context) {
        if (element->stacking_context_dirty)
            element->BuildLocalStackingContext();
        const ElementList& members = element->stacking_context;
        // From the last member to the first, since the last is drawn on top. Members come before
        // the element's own box because they may stick out of it and be hit there.
        for (auto member = members.rbegin(); member != members.rend(); ++member) {
            if (ignore_element && ignore_element->Holds(*member))
                continue;
            if (Element* hit = FindElementAt(point, ignore_element, *member))
                return hit;
        }
    }

    if (!element->IsPointWithinElement(element->Project(point)))
        return nullptr;
    Vector2i clip_origin, clip_size;
    if (ElementUtilities::GetClippingRegion(clip_origin, clip_size, element) &&
        !IsInside(point, clip_origin, clip_size))
        return nullptr;
    return element;
}

// Focus and clicks

bool Context::OnFocusChange(Element* element)
{
    ElementDocument* old_document = focus ? focus->GetOwnerDocument() : nullptr;
    ElementDocument* new_document = element->GetOwnerDocument();
    // A modal document gives up the focus only to another modal one. The refusal comes before any
    // event or change.
    if (old_document && old_document->IsModal() && !(new_document && new_document->IsModal()))
        return false;

    const ElementSet old_chain = ChainOf(*focus);
    const ElementSet new_chain = ChainOf(element);
    const Dictionary parameters;
    // These events can't be interrupted, and ancestors common to both elements get neither blur
    // nor focus.
    SendEvents(old_chain, new_chain, BLUR, parameters, false);
    SendEvents(new_chain, old_chain, FOCUS, parameters, false);
    focus = element;

    if (new_document) {
        const Property* z_index = new_document->GetProperty(Z_INDEX);
        // A document with a z-index of its own keeps its place.
        if (z_index->unit == Property::KEYWORD && z_index->Get<int>() == Z_INDEX_AUTO)
            new_document->PullToFront();
    }
    if (new_document != old_document) {
        // Each document stands once in the history, the latest last: after A, B and C, focusing A
        // again gives B, C, A.
        const auto known = std::find(focus_history.begin(), focus_history.end(), new_document);
        if (known != focus_history.end())
            focus_history.erase(known);
        if (new_document)
            focus_history.emplace_back(new_document);
    }
    return true;
}

void Context::GenerateClickEvent(Element* element)
{
    Dictionary parameters;
    GenerateMouseEventParameters(parameters, PRIMARY_BUTTON);
    Send(element, CLICK, parameters);
}

// Parameters

void Context::GenerateKeyEventParameters(Dictionary& parameters, Input::KeyIdentifier key_identifier)
{
    parameters.Set("key_identifier", static_cast<int>(key_identifier));
}

void Context::GenerateMouseEventParameters(Dictionary& parameters, int button_index)
{
    parameters.Set("mouse_x", mouse_position.x);
    parameters.Set("mouse_y", mouse_position.y);
    // The default of -1 leaves the button out, as for moves and drags.
    if (button_index >= 0)
        parameters.Set("button", button_index);
}

void Context::GenerateKeyModifierEventParameters(Dictionary& parameters, int key_modifier_state)
{
    // In the order of the bits of Input::KeyModifier.
    static const String names[] = {"ctrl_key",      "shift_key",    "alt_key",        "meta_key",
                                   "caps_lock_key", "num_lock_key", "scroll_lock_key"};
    // The lowest bit belongs to the first name: a state of 5, binary 101, sets ctrl_key and
    // alt_key to 1 and the other five to 0.
    int bits = key_modifier_state;
    for (const String& name : names) {
        parameters.Set(name, bits & 1);
        bits >>= 1;
    }
}

void Context::GenerateDragEventParameters(Dictionary& parameters)
{
    GenerateMouseEventParameters(parameters);
    // A bare pointer that holds no reference, and null while nothing is dragged.
    parameters.Set("drag_element", static_cast<void*>(*drag));
}

void Context::SendEvents(const ElementSet& old_items, const ElementSet& new_items, const String& event,
                         const Dictionary& parameters, bool interruptible)
{
    // References in a list of their own keep the elements, whatever listeners do to the chains.
    // The difference needs sorted input, which the sets provide.
    std::vector<ElementReference> elements;
    std::set_difference(old_items.begin(), old_items.end(), new_items.begin(), new_items.end(),
                        std::back_inserter(elements));
    std::for_each(elements.begin(), elements.end(), FolioEventFunctor(event, parameters, interruptible));
}

} // namespace Folio::Core
