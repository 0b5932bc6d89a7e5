#pragma once

#include "platform/engine/actions/Action.h"
#include "platform/engine/input/Listener.h"
#include "platform/engine/render/ScissorClip.h"
#include "platform/engine/text/EditableLabel.h"

namespace zu {

/// A one-line text input without a frame, which moves its scene so that it stays above the on-screen keyboard.
///
/// A tap on it takes the focus; a tap elsewhere, the return key or the keyboard's closing ends the input. Its area is
/// the size given to `setSize`, placed around the position by the anchor point. At most one field has the focus.
class TextField : public pelio2d::EditableLabel {
public:
    using ChangeCallback = std::function<void(TextField*)>;

    /// With overflow a long text scrolls; without, what exceeds the width or the length limit is removed again. Null
    /// without a usable font.
    static TextField* create(const std::string& text, const std::string& fontFile, float fontSize, bool allowOverflow);
    bool initWithString(const std::string& text, const std::string& fontFile, float fontSize, bool allowOverflow);
    using EditableLabel::initWithString;

    inline static TextField* currentFocused = nullptr;
    /// While the scene moves up for the keyboard.
    inline static bool animationInProgress = false;
    static void enableAnimation() { animationInProgress = false; }

    void focus();
    /// Nothing without the focus.
    void unfocus();

    void setTextChangedCallback(ChangeCallback callback) { textChangedCallback = std::move(callback); }
    /// In bytes of UTF-8; -1 is no limit.
    void setMaxLength(int bytes) { maxLength = bytes; }
    int getMaxLength() const { return maxLength; }
    /// Of ASCII letters only.
    void setUppercase(bool on) { uppercase = on; }
    void setPasswordMode(bool on);
    void setTextColor(const pelio2d::RgbColour& colour);
    void setColor(const pelio2d::RgbColour& colour) override;
    void setSize(const pelio2d::Size& value) { size = value; }
    const pelio2d::Size& getSize() const { return size; }
    /// From the next time that the field enters the scene.
    void setTouchPriority(int priority) { touchPriority = priority; }
    /// Only kept: the field always moves to three quarters of the visible height.
    void setYPositionForKeyboardOffset(float y) { keyboardOffsetY = y; }

    /// Shown while the field is empty and without the focus. It is never part of `getString`.
    virtual void setPlaceHolder(const std::string& text);
    /// Not used in Chinese, Russian and Japanese, whose letters a decorative font lacks.
    void setPlaceholderFont(const std::string& fontFile);
    void setPlaceholderColor(const pelio2d::RgbColour& colour);
    void placePlaceholder();
    /// Puts the cursor behind the text, while the field has the focus.
    void setCursor();

    void setString(const std::string& text) override;
    void insertText(const char* bytes, size_t length) override;
    void deleteBackward() override;
    void keyboardWillShow(const pelio2d::KeyboardNotice& notice) override;
    void keyboardWillHide(const pelio2d::KeyboardNotice&) override { unfocus(); }
    void keyboardDidHide(const pelio2d::KeyboardNotice&) override { unfocus(); }

    virtual bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    virtual void onTouchMoved(pelio2d::Touch&, pelio2d::Event&) {}
    virtual void onTouchEnded(pelio2d::Touch&, pelio2d::Event&) {}
    void onEnter() override;
    void onExit() override;
    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    TextField() = default;
    ~TextField() override;

private:
    void useTextLook();
    void append(const std::string& typed);
    bool isTooLong() const;
    void tellChange();
    void closeInput();
    void stopListening();
    /// The scene that the field lies in; null for none.
    pelio2d::Node* ownScene();
    void moveScene(const pelio2d::Vec2& target);
    /// Relative to the anchor point.
    pelio2d::Rect area() const;

    std::string textFont, placeholderFont, placeholder;
    pelio2d::RgbColour textColor{0, 0, 0}, placeholderColor{128, 128, 128};
    pelio2d::Size size;
    float keyboardOffsetY = -1;
    int maxLength = -1, keyboardType = 0, touchPriority = -518;
    bool allowOverflow = false, uppercase = false, focused = false;
    ChangeCallback textChangedCallback;
    pelio2d::Ref<pelio2d::TextLabel> cursor;
    pelio2d::Ref<pelio2d::TouchListener> touchListener;
    pelio2d::Ref<pelio2d::Action> sceneMove;
    pelio2d::ScissorClip clip;
};

} // namespace zu
