#pragma once

#include "platform/engine/base/WeakRef.h"
#include "ui/dialogs/AlertDialog2.h"

namespace zu {

/// The parents' control panel: volumes, language, play-time limit, progress and account. Changes hold at once.
///
///     Settings::create()->open();
///
/// `open` puts the parental gate first. When the gate is given up, the dialog's close-button callback runs and the
/// dialog is never shown. This class is the second base of the phone and the tablet form.
class Settings {
public:
    /// Null when the form cannot be built.
    static StandardDialog* create();

    virtual void loginButtonCallback();
    /// These two ask first.
    virtual void resetButtonCallback();
    virtual void logoutButtonCallback();
    void onResetDialogCallback(bool yes);
    void onLogoutDialogCallback(bool yes);

    void onInfoClicked();

protected:
    ~Settings() = default;

    void openBehindGate();
    /// Anchor and position are those of a left-to-right layout.
    void addInfoButton(pelio2d::Menu& menu, float size, const pelio2d::Vec2& anchor, const pelio2d::Vec2& position);
    /// By the upper right corner of the first.
    void addSliders(const pelio2d::Vec2& position, float gap);
    /// The login or logout button, hidden and disabled, and who is logged in.
    void addAccountRow(pelio2d::Menu& menu, int loginFontSize);
    /// Only when there is progress.
    void addResetButton(pelio2d::Menu& menu);

private:
    StandardDialog& dialog() { return dynamic_cast<StandardDialog&>(*this); }
    /// The answer has to close the question.
    AlertDialog2* ask(const char* textKey, void (Settings::*onAnswer)(bool), const pelio2d::RgbColour& no,
                      const pelio2d::RgbColour& yes);

    pelio2d::WeakRef<AlertDialog2> logoutQuestion, resetQuestion;
    pelio2d::Ref<pelio2d::Node> infoButton;
};

} // namespace zu
