/*
 * Keeps the text of an input field and passes what the keyboard sends on to a delegate, if there
 * is one. A tap attaches the box to the keyboard, and typing and deleting both go through
 * `setText`, so each change is reported. The `editing` flag pairs every begin with one end,
 * however often the box is tapped or closed.
 */
#include "platform/engine/widgets/EditBox.h"

#include "platform/engine/input/Keyboard.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Unicode.h"

namespace pelio2d {

EditBox* EditBox::create(const Size& size, const std::string& backgroundFile)
{
    auto* box = pooled(new EditBox);
    box->setContentSize(size);
    if (Sprite* background = Sprite::create(backgroundFile)) {
        const Size picture = background->getContentSize();
        background->setAnchorPoint({0, 0});
        background->setScale(size.width / picture.width, size.height / picture.height);
        box->addChild(background);
    }
    return box;
}

void EditBox::tap(Object*)
{
    Keyboard::attach(*this);
    if (!std::exchange(editing, true) && delegate)
        delegate->editBoxEditingDidBegin(this);
}

void EditBox::setText(const std::string& value)
{
    text = value;
    if (delegate)
        delegate->editBoxTextChanged(this, text);
}

void EditBox::insertText(const char* bytes, size_t length)
{
    const std::string typed(bytes, length);
    // Only a line feed that arrives alone means return; inside a longer text it is inserted.
    if (typed != "\n")
        setText(text + typed);
    else if (delegate)
        delegate->editBoxReturn(this);
}

void EditBox::deleteBackward()
{
    if (!text.empty())
        setText(text.substr(0, lastCharacterStart(text)));
}

void EditBox::keyPressed(int code)
{
    if (delegate)
        delegate->editBoxKeyPressed(this, code);
}

void EditBox::keyboardDidHide(const KeyboardNotice&)
{
    finish();
}

void EditBox::onExit()
{
    Keyboard::detach(*this);
    // Does nothing if hiding the keyboard has already ended the editing.
    finish();
    Node::onExit();
}

void EditBox::finish()
{
    if (std::exchange(editing, false) && delegate)
        delegate->editBoxEditingDidEnd(this);
}

} // namespace pelio2d
