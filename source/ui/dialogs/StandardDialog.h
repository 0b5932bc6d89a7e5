#pragma once

#include "platform/engine/widgets/Menu.h"
#include "ui/dialogs/Abstract_Dialog.h"
#include "ui/widgets/MenuItemText.h"

namespace zu {

namespace DialogSystem {
/// A cross in the top corner where reading ends, or a chevron in the one where it begins.
enum class CloseButtonType { Cross, Back };
} // namespace DialogSystem

/// The framed dialog: a coloured header over a white body with scattered line art, and a close button.
///
/// Derived dialogs put their title into the header, their content into the body and their buttons into the menu. That
/// is the engine's plain menu: the click lock of `MMenu` would stand still in a dialog that pauses the scheduler.
class StandardDialog : public Abstract_Dialog {
public:
    using CloseButtonType = DialogSystem::CloseButtonType;
    static constexpr float defaultHeaderHeight = -1;

    static StandardDialog* create(const pelio2d::Size& size, CloseButtonType type,
                                  float headerHeight = defaultHeaderHeight);
    using Abstract_Dialog::init;
    bool init(const pelio2d::Size& size, CloseButtonType type, float headerHeight = defaultHeaderHeight);

    pelio2d::Node* getHeader() const { return header; }
    pelio2d::Node* getBody() const { return body; }
    MenuItemText* getCloseButton() const { return closeButton; }
    /// Runs before the close callback, and not for the back key.
    void setCloseButtonCallback(std::function<void()> callback) { closeButtonAction = std::move(callback); }
    const std::function<void()>& getCloseButtonCallback() const { return closeButtonAction; }
    void onCloseButton();
    void setMenuEnabled(bool on) { menu->setEnabled(on); }

    /// Whether text fields in this language need the system's font.
    static bool useSystemFont(const std::string& language);

    /// A dialog that is higher than the screen shrinks to it, with what hangs so far below its lower edge.
    void moveToCentre(float below = 0);

protected:
    virtual void generateGraphics(const pelio2d::Size& size, float headerHeight);
    virtual void generateBackground(const pelio2d::Size& bodySize);
    void generateCloseButton(const pelio2d::Size& size, CloseButtonType type);

    /// White, in the middle of the header.
    Label* addTitle(const Translator::Result& title, float fontSize);

    // Children of the dialog.
    pelio2d::Node* header = nullptr;
    pelio2d::Node* body = nullptr;
    pelio2d::Menu* menu = nullptr;
    MenuItemText* closeButton = nullptr;

private:
    std::function<void()> closeButtonAction;
};

// The three sizes. `create` gives a plain standard dialog; derived dialogs call `init`.

class StandardDialogSmall : public StandardDialog {
public:
    static StandardDialog* create(CloseButtonType type);
    using StandardDialog::init;
    bool init(CloseButtonType type);
};

class StandardDialogMedium : public StandardDialog {
public:
    static StandardDialog* create(CloseButtonType type);
    using StandardDialog::init;
    bool init(CloseButtonType type);
};

/// Covers the screen, and is the only one that places itself.
class StandardDialogLarge : public StandardDialog {
public:
    static StandardDialog* create(CloseButtonType type);
    using StandardDialog::init;
    bool init(CloseButtonType type);

    /// Layouts are made for a screen of the full design height. On a wider phone, which shows less of it, a vertical
    /// distance shrinks with the body, so that rows don't run into each other.
    static float fitHeight(float distance);
};

} // namespace zu
