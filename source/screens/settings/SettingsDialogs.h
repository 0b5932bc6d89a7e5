#pragma once

#include "screens/settings/Settings.h"
#include "services/playtime/TimerDisplay.h"

namespace zu {

/// The settings on a phone's whole screen. Languages and the play-time limit have dialogs of their own.
class SettingsDialogMobile : public StandardDialogLarge, public Settings, public TimerDisplay {
public:
    static SettingsDialogMobile* create();

    void open() override { openBehindGate(); }
    void refreshTimer() override;
    void showHelp();
    void onLanguagesClick();

    void onEnter() override;
    void onExit() override;

private:
    void generateSettings();
    void generateHeader();
    void generateLogInOut() { addAccountRow(*menu, 50); }
    void generateGameplayTimer();

    pelio2d::Ref<pelio2d::Node> helpButton, timerButton;
};

/// The settings on a tablet, with the flags in the dialog and the play-time limit in a strip below it.
class SettingsDialogTablet : public StandardDialogMedium, public Settings {
public:
    static SettingsDialogTablet* create();

    void open() override { openBehindGate(); }
    void onEnter() override;
    void onExit() override;

private:
    void generateSettings();
    void generateHeader();
    void generateLogInOut(int fontSize) { addAccountRow(*menu, fontSize); }
    void generateFooter();
};

} // namespace zu
