#pragma once

#include "platform/engine/input/TextReceiver.h"
#include "platform/engine/scene/Node.h"

#include <string>

namespace pelio2d {

class EditBox;

/// All on the GL thread.
class EditBoxDelegate {
public:
    virtual ~EditBoxDelegate() = default;
    virtual void editBoxEditingDidBegin(EditBox* box) {}
    virtual void editBoxEditingDidEnd(EditBox* box) {}
    virtual void editBoxTextChanged(EditBox* box, const std::string& text) {}
    virtual void editBoxReturn(EditBox* box) {}
    virtual void editBoxKeyPressed(EditBox* box, int code) {}
};

/// The hidden box behind a document's text input: the document draws the text, the box only collects it. The text
/// is never logged.
class EditBox : public Node, public TextReceiver {
public:
    enum class Mode { SingleLine, Email };

    /// It does without the picture, too.
    static EditBox* create(const Size& size, const std::string& backgroundFile);

    /// As a finished tap: opens the keyboard. Removal from the parent closes it.
    void tap(Object* sender);
    /// The delegate hears of it as of typing; callers detach it first.
    void setText(const std::string& text);
    const std::string& getText() const { return text; }
    /// Both are for the keyboard on the screen; real keys type what they say.
    void setCapitalisesWords(bool on) { capitalising = on; }
    bool capitalisesWords() const { return capitalising; }
    void setMode(Mode value) { inputMode = value; }
    Mode mode() const { return inputMode; }
    /// Not held.
    void setDelegate(EditBoxDelegate* value) { delegate = value; }

    void onExit() override;
    void insertText(const char* bytes, size_t length) override;
    void deleteBackward() override;
    void keyPressed(int code) override;
    void keyboardDidHide(const KeyboardNotice& notice) override;

private:
    void finish();

    std::string text;
    EditBoxDelegate* delegate = nullptr;
    Mode inputMode = Mode::SingleLine;
    bool capitalising = false;
    bool editing = false;
};

} // namespace pelio2d
