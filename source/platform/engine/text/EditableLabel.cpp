/*
 * Keeps the typed text apart from the text that `TextLabel` shows, which is bullets in secure
 * mode. Typing and deleting go through the delegate and then `setString`, which stores the text
 * and refreshes the display. Calls to `setString` from code don't ask the delegate.
 */
#include "platform/engine/text/EditableLabel.h"

#include "platform/engine/input/Keyboard.h"
#include "platform/package/Unicode.h"

#include <algorithm>

namespace pelio2d {

EditableLabel* EditableLabel::create(const std::string& text, const std::string& fontFile, float size)
{
    auto* label = pooled(new EditableLabel);
    return label->initWithString(text, fontFile, size) ? label : nullptr;
}

bool EditableLabel::initWithString(const std::string& text, const std::string& fontFile, float size, const Size& box,
                                   HorizontalAlignment horizontal, VerticalAlignment vertical)
{
    // The base starts empty and the text follows through this class, so that `_typed` and secure
    // mode are respected.
    if (!TextLabel::initWithString("", fontFile, size, box, horizontal, vertical))
        return false;
    EditableLabel::setString(text);
    return true;
}

void EditableLabel::attach()
{
    Keyboard::attach(*this);
}

void EditableLabel::detach()
{
    Keyboard::detach(*this);
}

bool EditableLabel::isAttached() const
{
    return Keyboard::receiver() == this;
}

void EditableLabel::setString(const std::string& text)
{
    _typed = text;
    showText();
}

size_t EditableLabel::characterCount() const
{
    // Counts only bytes that begin a character, so "é", two bytes in UTF-8, counts once.
    return size_t(std::count_if(_typed.begin(), _typed.end(), startsCharacter));
}

void EditableLabel::setSecure(bool on)
{
    _secure = on;
    showText();
}

void EditableLabel::showText()
{
    std::string bullets;
    for (size_t left = _secure ? characterCount() : 0; left > 0; --left)
        bullets += "\u2022";
    TextLabel::setString(_secure ? bullets : _typed);
}

void EditableLabel::insertText(const char* bytes, size_t length)
{
    // The delegate may release the label, which is still needed afterwards.
    const Ref<EditableLabel> alive(this);
    // Only the text before the first line break is used: "ab\ncd" offers "ab", then detaches, even
    // when the delegate refuses the text.
    const char* lineEnd = std::find(bytes, bytes + length, '\n');
    const std::string inserted(bytes, lineEnd);
    if (!inserted.empty() && (!_delegate || _delegate->allowsInsertion(*this, inserted)))
        setString(_typed + inserted);
    if (lineEnd != bytes + length)
        detach();
}

void EditableLabel::deleteBackward()
{
    if (_typed.empty())
        return;
    const Ref<EditableLabel> alive(this);
    const size_t last = lastCharacterStart(_typed);
    if (!_delegate || _delegate->allowsDeletion(*this, _typed.substr(last)))
        setString(_typed.substr(0, last));
}

void EditableLabel::onExit()
{
    // A label that has left the scene must not go on receiving keys.
    detach();
    TextLabel::onExit();
}

} // namespace pelio2d
