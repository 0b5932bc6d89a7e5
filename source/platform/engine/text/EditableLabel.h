#pragma once

#include "platform/engine/input/TextReceiver.h"
#include "platform/engine/text/TextLabel.h"

namespace pelio2d {

class EditableLabel;

/// Asked before each change that the keyboard makes. False vetoes it.
///
/// Offered to other books; the sample book doesn't use it.
class InputDelegate {
public:
    virtual ~InputDelegate() = default;
    virtual bool allowsInsertion(EditableLabel& label, const std::string& inserted) { return true; }
    virtual bool allowsDeletion(EditableLabel& label, const std::string& deleted) { return true; }
};

/// A one-line label that takes typed text while it is attached to the keyboard. The text is never logged.
///
/// Characters are appended, backspace takes the last whole one, and return detaches.
class EditableLabel : public TextLabel, public TextReceiver {
public:
    /// An empty font name means the system's font. Null without a usable font.
    static EditableLabel* create(const std::string& text, const std::string& fontFile, float size);
    bool initWithString(const std::string& text, const std::string& fontFile, float size, const Size& box = {},
                        HorizontalAlignment horizontal = HorizontalAlignment::Left,
                        VerticalAlignment vertical = VerticalAlignment::Top) override;

    virtual void attach();
    virtual void detach();
    bool isAttached() const;

    /// The text as typed, also in secure mode.
    void setString(const std::string& text) override;
    const std::string& getString() const override { return _typed; }
    size_t characterCount() const;
    /// Shows one bullet for each character.
    void setSecure(bool on);
    bool isSecure() const { return _secure; }
    /// Not held.
    void setInputDelegate(InputDelegate* delegate) { _delegate = delegate; }
    InputDelegate* inputDelegate() const { return _delegate; }

    void insertText(const char* bytes, size_t length) override;
    void deleteBackward() override;
    void onExit() override;

private:
    void showText();

    std::string _typed;
    InputDelegate* _delegate = nullptr;
    bool _secure = false;
};

} // namespace pelio2d
