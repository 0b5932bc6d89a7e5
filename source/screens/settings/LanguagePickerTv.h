#pragma once

#include "screens/settings/LanguageGrid.h"
#include "ui/dialogs/StandardDialog.h"

namespace zu {

class LanguageDialogTv;

/// The flags for a remote control: ten a row, a focus marker, and no question before the switch.
///
/// Focus index 0 is the dialog's close button, and the flags follow. The picker handles no key but the back key, which
/// goes to the main menu; its dialog turns arrows into `moveFocus`.
class LanguagePickerTv : public LanguageGrid, public KeyDelegate, public BackKeyDelegate {
public:
    static LanguagePickerTv* create(LanguageDialogTv* dialog);
    using LanguageGrid::init;
    bool init(LanguageDialogTv* dialog);
    void loadLanguages() { readLanguages({"en"}); }
    void languageButtonCallback(pelio2d::Object* sender) override;

    /// These two ignore an index without an entry. The focus scrolls its flag into view.
    void setFocus(int index);
    void simulatePressButton(int index);
    int getFocus() const { return focus; }
    /// By the code of an arrow key. Up from the first row is the close button.
    void moveFocus(int key);

    bool keyPressed(int) override { return false; }
    bool backPressed() override;
    void onEnter() override;
    void onExit() override;

private:
    pelio2d::Node* focusable(int index) const;

    int focus = 1;
    std::vector<pelio2d::Ref<pelio2d::Node>> focusables;
    pelio2d::Ref<pelio2d::Node> marker;
};

/// The screen of flags on a television. Arrows move the focus, and the centre key presses.
class LanguageDialogTv : public StandardDialogLarge {
public:
    static LanguageDialogTv* create();
    void initContent();
    bool keyPressed(int code) override;

private:
    pelio2d::Ref<LanguagePickerTv> picker;
};

} // namespace zu
