#include "core/Shared.h"
#include "document/elements/Context.h"
#include "document/elements/Element.h"
#include "document/elements/ElementReference.h"
#include "document/elements/TextEntry.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "pages/RML.h"
#include "platform/engine/input/Event.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/input/Touch.h"
#include "platform/engine/widgets/ScrollBar.h"
#include "platform/package/Log.h"

#include <algorithm>

using namespace Folio::Core;
using pelio2d::logLine;

namespace {

/// The finger whose touches the document also gets as mouse events.
constexpr int firstFinger = 0;
constexpr int button = 0;
constexpr int noModifiers = 0;
constexpr word backspace = 8;

/// The device keeps no list of words for these, and tells of a deletion in an empty text only when something is there
/// to delete.
bool isCoded(const Element& element)
{
    return element.GetAttribute<String>("type", "") == "password" ||
           element.GetAttribute<String>("subtype", "") == "email";
}

/// The text that the hidden edit box gets for the element.
WString mirrorOf(const Element& element, const TextEntry& entry)
{
    const WString before = WString(entry.GetValue()).Substring(0, entry.GetCursorIndex());
    return isCoded(element) ? WString(WString("_") + before) : before;
}

/// Whether the element is shown and may have the focus.
bool isEditable(const Element& element)
{
    const Element* shown = &element;
    while (shown && shown->IsVisible())
        shown = shown->GetParentNode();
    return !shown && element.GetProperty<int>(FOCUS) != FOCUS_NONE;
}

/// A strip that scrolls only sideways follows the wheel too, onwards in the direction of reading.
void scrollSideways(Element* element, int lines)
{
    const auto scrolls = [](int overflow, float content, float view) {
        return (overflow == OVERFLOW_AUTO || overflow == OVERFLOW_SCROLL) && content > view;
    };
    for (; element; element = element->GetParentNode()) {
        int overflowX, overflowY;
        element->GetOverflow(&overflowX, &overflowY);
        if (scrolls(overflowY, element->GetScrollHeight(), element->GetClientHeight()))
            return;
        if (!scrolls(overflowX, element->GetScrollWidth(), element->GetClientWidth()))
            continue;
        const float way = float(lines) * pelio2d::wheelLine;
        element->SetScrollLeft(element->GetScrollLeft() + (zu::Shared::isRtlActive() ? -way : way));
        return;
    }
}

} // namespace

Vector2i RML::toDocument(const pelio2d::Vec2& point) const
{
    return {int(point.x), int(getContentSize().height - point.y)};
}

Vector2i RML::toDocument(const pelio2d::Touch& touch) const
{
    return toDocument(toNode(touch.location()));
}

bool RML::wheelTurned(const pelio2d::Touch& place, int lines)
{
    const pelio2d::Vec2 point = toNode(place.location());
    if (!pelio2d::Rect({}, getContentSize()).containsPoint(point))
        return false;
    if (touchesEnabled)
        passTouch([&] {
            const Vector2i pointer = toDocument(point);
            context->ProcessMouseMove(pointer.x, pointer.y, noModifiers);
            if (context->ProcessMouseWheel(lines, noModifiers))
                scrollSideways(context->GetHoverElement(), lines);
        });
    return true;
}

bool RML::touchBegan(pelio2d::Touch& touch, pelio2d::Event&)
{
    const pelio2d::Vec2 point = toNode(touch.location());
    const pelio2d::Size size = getContentSize();
    if (point.x < 0 || point.x > size.width || point.y < 0 || point.y > size.height)
        return false;
    logLine("ZAPIS: ([%d, %d])", int(point.x), int(point.y));
    if (!touchesEnabled)
        return true;

    const Vector2i place = toDocument(point);
    heldTouches[touch.id()] = place;
    passTouch([&] {
        if (touch.id() == firstFinger) {
            context->ProcessMouseMove(place.x, place.y, noModifiers);
            context->ProcessMouseButtonDown(button, noModifiers);
        }
        context->ProcessTouchEvent("touchbegan", place.x, place.y, touch.id());
    });
    return true;
}

void RML::touchMoved(pelio2d::Touch& touch, pelio2d::Event&)
{
    if (!touchesEnabled)
        return;
    const Vector2i place = toDocument(touch);
    if (const auto held = heldTouches.find(touch.id()); held != heldTouches.end())
        held->second = place;
    passTouch([&] {
        if (touch.id() == firstFinger)
            context->ProcessMouseMove(place.x, place.y, noModifiers);
        context->ProcessTouchEvent("touchmoved", place.x, place.y, touch.id());
    });
}

void RML::touchEnded(pelio2d::Touch& touch, pelio2d::Event&)
{
    if (!touchesEnabled)
        return;
    const Vector2i place = toDocument(touch);
    heldTouches.erase(touch.id());
    passTouch([&] {
        if (touch.id() == firstFinger) {
            context->ProcessMouseMove(place.x, place.y, noModifiers);
            context->ProcessMouseButtonUp(button, noModifiers);
        }
        context->ProcessTouchEvent("touchended", place.x, place.y, touch.id());
    });
}

void RML::touchCancelled(pelio2d::Touch& touch, pelio2d::Event&)
{
    if (!touchesEnabled)
        return;
    heldTouches.erase(touch.id());
    passTouch([&] { cancelTouch(touch.id(), toDocument(touch)); });
}

void RML::cancelTouch(int id, const Vector2i& place)
{
    if (id == firstFinger) {
        context->SetPreventClick(true);
        context->ProcessMouseButtonUp(button, noModifiers);
    }
    context->ProcessTouchEvent("touchcanceled", place.x, place.y, id);
}

void RML::passTouch(const std::function<void()>& task)
{
    const pelio2d::Ref<RML> alive(this);
    passingTouch = true;
    work(task);
    passingTouch = false;
    cancelHeldTouches();
}

void RML::setTouchesEnabled(bool on)
{
    touchesEnabled = on;
    cancelHeldTouches();
}

void RML::cancelHeldTouches()
{
    // A press that is under way right now would go on after its own end.
    if (touchesEnabled || passingTouch || heldTouches.empty())
        return;
    work([&] {
        for (const auto& [id, place] : std::exchange(heldTouches, {}))
            cancelTouch(id, place);
    });
}

bool RML::simulateClick(int x, int y)
{
    logLine("RML::simulateClick: simulateClick: %d, %d", x, y);
    const pelio2d::Size size = getContentSize();
    if (x < 0 || y < 0 || x > size.width || y > size.height || !touchesEnabled)
        return false;
    const Vector2i place = toDocument(pelio2d::Vec2(x, y));
    int finger = firstFinger;
    while (heldTouches.count(finger))
        ++finger;
    passTouch([&] {
        // The mouse belongs to a finger that is down, and may be dragging something.
        if (finger == firstFinger) {
            context->ProcessMouseMove(place.x, place.y, noModifiers);
            context->ProcessMouseButtonDown(button, noModifiers);
            context->ProcessMouseButtonUp(button, noModifiers);
        }
        context->ProcessTouchEvent("touchbegan", place.x, place.y, finger);
        context->ProcessTouchEvent("touchended", place.x, place.y, finger);
    });
    return finger == firstFinger;
}

Element* RML::editedElement() const
{
    // A part of it may have the focus, such as its scroll bar.
    Element* element = context->GetFocusElement();
    while (element && !dynamic_cast<TextEntry*>(element))
        element = element->GetParentNode();
    return element;
}

TextEntry* RML::focusedEntry() const
{
    return dynamic_cast<TextEntry*>(editedElement());
}

TextEntry* RML::focusedLine() const
{
    TextEntry* const entry = focusedEntry();
    return entry && !entry->HasSeveralLines() ? entry : nullptr;
}

bool RML::hasKeyboard() const
{
    return editBox || pelio2d::Keyboard::receiver() == this;
}

// Text fields ask again after every key, so a keyboard that is open stays open.
void RML::showKeyboard()
{
    // While the documents are unloaded, the focus goes from one to the next.
    if (!document)
        return;
    Element* const focus = context->GetFocusElement();
    if (focus && !focusedLine()) {
        if (pelio2d::Keyboard::receiver() != this) {
            hideKeyboard();
            pelio2d::Keyboard::attach(*this);
        }
        return;
    }
    // A script may have removed it with the other children.
    if (!editBox || editBox->getParent() != this) {
        editBox = pelio2d::EditBox::create({0, 0}, "dot.png");
        addChild(editBox, -1000);
    }
    // Outside the screen, but as high as the text, so that the device moves the page out of the keyboard's way.
    constexpr float outside = 2048;
    editBox->setContentSize({0, focus ? focus->GetClientHeight() : 0});
    editBox->setPosition(outside, focus ? getContentSize().height - focus->GetAbsoluteTop() : 0);
    editBox->tap(this);
    updateEditBoxText();
}

void RML::hideKeyboard()
{
    shownField = nullptr;
    pelio2d::Keyboard::detach(*this);
    if (const auto box = std::exchange(editBox, nullptr)) {
        box->setDelegate(nullptr);
        box->removeFromParentAndCleanup(true);
    }
}

void RML::endEditing()
{
    if (hasKeyboard() && focusedEntry())
        work([&] {
            deliverPendingText();
            const ElementReference edited = editedElement();
            ElementReference around = edited;
            // Some may not have the focus.
            while (around && edited == editedElement()) {
                around = around->GetParentNode();
                if (around)
                    around->Focus();
            }
        });
    hideKeyboard();
}

void RML::endHiddenEditing()
{
    const Element* const edited = hasKeyboard() ? editedElement() : nullptr;
    const Element* const shown = edited && isEditable(*edited) ? edited : nullptr;
    // A script may also use a field that was never shown.
    const bool wasShown = edited && std::exchange(shownField, shown) == edited;
    if (wasShown && !shown)
        endEditing();
}

void RML::keyboardDidHide(const pelio2d::KeyboardNotice&)
{
    // The box may have taken the keyboard over from the node, and tells of its own end.
    if (!editBox)
        endEditing();
}

void RML::updateEditBoxText()
{
    const TextEntry* entry = editBox ? focusedLine() : nullptr;
    if (!entry)
        return;
    const Element& element = *editedElement();
    editBox->setCapitalisesWords(!isCoded(element));
    editBox->setMode(element.GetAttribute<String>("subtype", "") == "email" ? pelio2d::EditBox::Mode::Email
                                                                            : pelio2d::EditBox::Mode::SingleLine);
    String text;
    mirrorOf(element, *entry).ToUTF8(text);
    if (text != editBox->getText().c_str()) {
        editBox->setDelegate(nullptr);
        editBox->setText(text.CString());
    }
    editBox->setDelegate(this);
}

void RML::editBoxTextChanged(pelio2d::EditBox*, const std::string& text)
{
    const TextEntry* entry = focusedLine();
    if (!entry)
        return;
    const Element& element = *editedElement();
    const WString before = mirrorOf(element, *entry), after(text.c_str());
    const WString::size_type marks = isCoded(element) ? 1 : 0;

    WString::size_type common = 0;
    while (common < std::min(before.Length(), after.Length()) && before[common] == after[common])
        ++common;
    // The mark stands for nothing in the document, but its deletion is still one press of the key.
    WString::size_type deletions = before.Length() - std::max(common, marks);
    if (common < marks)
        deletions = std::max(deletions, 1u);
    pendingText = WString(deletions, backspace) + after.Substring(common);
}

void RML::insertText(const char* bytes, size_t length)
{
    pendingText = pendingText.value_or(WString()) + WString(bytes, bytes + length);
}

void RML::deleteBackward()
{
    pendingText = pendingText.value_or(WString()) + WString(1, backspace);
}

void RML::keyPressed(int code)
{
    static const std::map<int, Input::KeyIdentifier> arrows{{pelio2d::KeyCode::Left, Input::KI_LEFT},
                                                            {pelio2d::KeyCode::Right, Input::KI_RIGHT},
                                                            {pelio2d::KeyCode::Up, Input::KI_UP},
                                                            {pelio2d::KeyCode::Down, Input::KI_DOWN}};
    if (const auto arrow = arrows.find(code); arrow != arrows.end())
        pressKey(arrow->second, 0);
}

void RML::editBoxReturn(pelio2d::EditBox*)
{
    pressKey(Input::KI_RETURN, '\n');
}

void RML::pressKey(Input::KeyIdentifier key, word character)
{
    work([&] {
        deliverPendingText();
        context->ProcessKeyDown(key, noModifiers);
        // A handler of the key may have moved the focus on to a field that would take the line break.
        if (const TextEntry* entry = focusedEntry(); character && !(entry && entry->HasSeveralLines()))
            context->ProcessTextInput(character);
        context->ProcessKeyUp(key, noModifiers);
    });
    // What is typed next is compared with what the box held.
    updateEditBoxText();
}

void RML::deliverPendingText()
{
    if (!pendingText)
        return;
    const WString typed = *std::exchange(pendingText, {});
    for (WString::size_type i = 0; i < typed.Length(); ++i) {
        if (typed[i] != backspace) {
            context->ProcessTextInput(typed[i]);
            continue;
        }
        context->ProcessKeyDown(Input::KI_BACK, noModifiers);
        context->ProcessKeyUp(Input::KI_BACK, noModifiers);
    }
}
