#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/text/TextLabel.h"

namespace pelio2d {

/// A one-line input field with a placeholder, a caret and a password mode. The text is never logged.
///
/// A tap on it attaches the keyboard; a tap elsewhere, return or leaving the scene detaches it. Of a text that is wider
/// than a field of fixed size, the end is shown.
class TextField : public Node {
public:
    /// `KeyboardShown`: the keyboard on the screen covers a part of it.
    enum class EventType { KeyboardAttached, KeyboardDetached, TextInserted, CharacterDeleted, KeyboardShown };
    using EventFunction = std::function<void(Object* sender, EventType event)>;

    /// An empty font name means the system's font. Null without a usable font.
    static TextField* create(const std::string& placeholder, const std::string& fontFile, float size);

    /// Reports no event.
    void setString(const std::string& text);
    const std::string& getString() const;
    void setPassword(bool on);
    /// The placeholder is half as opaque.
    void setTextColor(const RgbColour& colour, uint8_t opacity);
    void setVerticalAlignment(VerticalAlignment alignment);
    /// The size no longer follows the text.
    void setFixedSize(const Size& size);
    void onEvent(EventFunction function) { _onEvent = std::move(function); }

    void attach();
    void detach();

    void onEnter() override;
    void onExit() override;

private:
    class Input;

    TextField();
    ~TextField() override;
    bool initWithPlaceholder(const std::string& placeholder, const std::string& fontFile, float size);
    bool contains(const Touch& touch) const;
    void setEditing(bool on);
    void layOut();
    void report(EventType event);

    Ref<Input> _input;
    Ref<TextLabel> _placeholder, _caret;
    Ref<TouchListener> _tapInside, _tapOutside;
    EventFunction _onEvent;
    VerticalAlignment _alignment = VerticalAlignment::Top;
    bool _fixedSize = false, _editing = false, _pressed = false;
};

} // namespace pelio2d
