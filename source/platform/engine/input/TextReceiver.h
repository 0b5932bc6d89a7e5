#pragma once

#include <cstddef>

namespace pelio2d {

/// Height of the on-screen keyboard in pixels, and how long it takes to come or go.
struct KeyboardNotice {
    float height = 0;
    float seconds = 0;
};

/// Whoever edits text. Attached to the `Keyboard`, it gets what is typed.
class TextReceiver {
public:
    virtual ~TextReceiver();

    /// UTF-8. Return arrives as "\n".
    virtual void insertText(const char* bytes, size_t length) {}
    virtual void deleteBackward() {}
    /// Every key but the back key, also those that type. Codes stand in KeyCode.h.
    virtual void keyPressed(int code) {}

    virtual void keyboardWillShow(const KeyboardNotice& notice) {}
    virtual void keyboardDidShow(const KeyboardNotice& notice) {}
    virtual void keyboardWillHide(const KeyboardNotice& notice) {}
    /// Also when the editing ends for another reason. Nothing more is typed.
    virtual void keyboardDidHide(const KeyboardNotice& notice) {}
};

} // namespace pelio2d
