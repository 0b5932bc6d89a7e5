/*
 * Joins three labels, for the text, the placeholder and the caret, into a field that is edited by
 * keyboard and tap. Key input arrives in the nested Input, which lets the base label change the
 * text, then has the field lay itself out and report the event. Both ways out of editing, a call
 * of detach and a hidden keyboard, meet in Input::detach and from there in setEditing, which owns
 * the caret's blinking. Functions that report may run foreign code that releases the field, so
 * they hold a reference to it meanwhile.
 */
#include "platform/engine/widgets/TextField.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/text/EditableLabel.h"
#include "platform/package/Unicode.h"

#include <algorithm>

namespace pelio2d {

namespace {

constexpr float blinkSeconds = 0.5f;
/// Before every node, so that a tap which a button swallows ends the input too.
constexpr int outsidePriority = -1000;

} // namespace

/// The label that holds the text, and tells the field what the keyboard does.
class TextField::Input : public EditableLabel {
public:
    explicit Input(TextField& field) : field(field) {}

    void insertText(const char* bytes, size_t length) override
    {
        edit(EventType::TextInserted, [&] { EditableLabel::insertText(bytes, length); });
    }
    void deleteBackward() override
    {
        edit(EventType::CharacterDeleted, [&] { EditableLabel::deleteBackward(); });
    }
    void keyboardWillShow(const KeyboardNotice&) override { field.report(EventType::KeyboardShown); }
    void keyboardDidHide(const KeyboardNotice&) override { detach(); }
    void detach() override
    {
        // The keyboard is let go first, so the function that hears of KeyboardDetached finds the
        // label detached.
        EditableLabel::detach();
        field.setEditing(false);
    }

    /// Drops characters from the start of what is shown. The text stays.
    void showEnd(float width)
    {
        // Starts again from the whole text, because an earlier call may have cut what is shown and
        // the text or the width may have changed since.
        setString(getString());
        while (getContentSize().width > width) {
            const std::string shown = TextLabel::getString();
            // A pasted text may be far too long, so it shrinks by half of its excess at a time.
            const float excess = 1 - width / getContentSize().width;
            // With 40 bytes shown at width 400 in a field of 100, the excess is 0.75 and 15 bytes
            // go. Near the end the product rounds down to 0, so at least one byte goes and the
            // loop advances. The cut then moves on to the next start of a character, so that no
            // UTF-8 sequence is split.
            const auto from = shown.begin() + std::max(1L, long(float(shown.size()) * excess / 2));
            TextLabel::setString({std::find_if(from, shown.end(), startsCharacter), shown.end()});
        }
    }

private:
    template <class Change>
    void edit(EventType event, Change change)
    {
        // The change or the event's function may drop the last other reference to the field, and
        // this input would go with it.
        const Ref<TextField> alive(&field);
        const size_t before = getString().size();
        change();
        // Input that leaves the length alone, such as a delete in an empty field, reports nothing.
        if (getString().size() == before)
            return;
        // Laid out before the report, so the function sees the new size.
        field.layOut();
        field.report(event);
    }

    // A plain reference: the field owns this label, and a counted one back would keep both alive
    // for ever.
    TextField& field;
};

TextField::TextField() = default;
TextField::~TextField() = default;

TextField* TextField::create(const std::string& placeholder, const std::string& fontFile, float size)
{
    auto* field = pooled(new TextField);
    return field->initWithPlaceholder(placeholder, fontFile, size) ? field : nullptr;
}

bool TextField::initWithPlaceholder(const std::string& placeholder, const std::string& fontFile, float size)
{
    _input = pooled(new Input(*this));
    // Without a usable font it fails before any child is added.
    if (!_input->initWithString("", fontFile, size))
        return false;
    _placeholder = TextLabel::create(placeholder, fontFile, size);
    _caret = TextLabel::create("|", fontFile, size);
    _caret->setVisible(false);
    for (TextLabel* label : {static_cast<TextLabel*>(_input), _placeholder.get(), _caret.get()})
        addChild(label);
    setAnchorPoint({0.5f, 0.5f});
    setTextColor({255, 255, 255}, 255);
    layOut();
    return true;
}

void TextField::setString(const std::string& text)
{
    _input->setString(text);
    layOut();
}

const std::string& TextField::getString() const
{
    return _input->getString();
}

void TextField::setPassword(bool on)
{
    _input->setSecure(on);
    layOut();
}

void TextField::setTextColor(const RgbColour& colour, uint8_t opacity)
{
    _input->setFillColor(ByteColour(colour, opacity));
    _caret->setFillColor(ByteColour(colour, opacity));
    _placeholder->setFillColor(ByteColour(colour, opacity / 2));
}

void TextField::setVerticalAlignment(VerticalAlignment alignment)
{
    _alignment = alignment;
    layOut();
}

void TextField::setFixedSize(const Size& size)
{
    _fixedSize = true;
    setContentSize(size);
    layOut();
}

// Must follow each change of text, password mode, alignment or fixed size. The content size is
// settled first, as the positions below derive from it.
void TextField::layOut()
{
    const bool isEmpty = getString().empty();
    _placeholder->setVisible(isEmpty);
    // A negative width could not be met even by an empty label, and showEnd would go on cutting.
    if (_fixedSize)
        _input->showEnd(std::max(0.f, getContentSize().width));
    else
        setContentSize(isEmpty ? _placeholder->getContentSize() : _input->getContentSize());

    // Alignment values 0, 1 and 2 give levels 1, 0.5 and 0. The level serves as anchor and as
    // share of the height: in a field 40 high the labels sit at y 40, 20 or 0 and stay inside the
    // edge they touch.
    const float level = 1 - int(_alignment) / 2.f;
    const auto put = [&](Node& label, float anchorX, float x) {
        label.setAnchorPoint({anchorX, level});
        label.setPosition(x, getContentSize().height * level);
    };
    put(*_input, 0, 0);
    put(*_placeholder, 0, 0);
    // Centred on the right end of the text as shown, so it has to come after showEnd.
    put(*_caret, 0.5f, _input->getContentSize().width);
}

void TextField::attach()
{
    const Ref<TextField> alive(this);
    _input->attach();
    setEditing(true);
}

void TextField::detach()
{
    _input->detach();
}

void TextField::setEditing(bool on)
{
    // A repeated call changes nothing, so attaching or detaching twice gives one event and one
    // blink timer.
    if (std::exchange(_editing, on) == on)
        return;
    // The caret shows at once; the first blink hides it half a second later.
    _caret->setVisible(on);
    if (on)
        schedule("blink", blinkSeconds, [this](float) { _caret->setVisible(!_caret->isVisible()); });
    else
        unschedule("blink");
    report(on ? EventType::KeyboardAttached : EventType::KeyboardDetached);
}

void TextField::report(EventType event)
{
    const Ref<TextField> alive(this);
    // Calls a copy, so the function may replace _onEvent while it runs.
    if (const auto function = _onEvent)
        function(this, event);
}

bool TextField::contains(const Touch& touch) const
{
    // A field under a hidden ancestor takes no taps, although its own flag says visible.
    for (const Node* node = this; node; node = node->getParent())
        if (!node->isVisible())
            return false;
    return Rect({}, getContentSize()).containsPoint(toNode(touch.location()));
}

// Attaching and detaching may move the camera, so both wait for the end of the touch, and test no position then.
void TextField::onEnter()
{
    Node::onEnter();
    _tapInside = TouchListener::create();
    _tapInside->setSwallows(true);
    _tapInside->began = [this](Touch& touch, Event&) { return _pressed = contains(touch); };
    // Follows the finger: sliding off before lifting does not attach, sliding back on does.
    _tapInside->moved = [this](Touch& touch, Event&) { _pressed = contains(touch); };
    _tapInside->ended = whileAlive(this, [this](Touch&, Event&) {
        if (_pressed)
            attach();
    });
    _tapOutside = TouchListener::create();
    // Takes part only while editing, so other taps pass this listener by.
    _tapOutside->began = [this](Touch& touch, Event&) { return _editing && !contains(touch); };
    _tapOutside->ended = whileAlive(this, [this](Touch&, Event&) { detach(); });

    EventDispatcher& events = Director::shared().events();
    events.add(_tapInside, this);
    events.add(_tapOutside, outsidePriority);
}

void TextField::onExit()
{
    EventDispatcher& events = Director::shared().events();
    // The listeners capture this field, so they leave the dispatcher with it. The next onEnter
    // makes new ones.
    events.remove(std::exchange(_tapInside, nullptr));
    events.remove(std::exchange(_tapOutside, nullptr));
    Node::onExit();
}

} // namespace pelio2d
