#pragma once

#include "platform/engine/base/WeakRef.h"
#include "services/playtime/TimerDisplay.h"
#include "ui/dialogs/StandardDialog.h"

namespace zu {

/// Where parents choose the daily allowance. Start switches the limit on; every other way out switches it off.
///
/// This is the second base of the phone and the tablet form.
class TimerSettingsDialog {
public:
    /// The display is a node. It is refreshed once, just before the dialog closes, unless it is gone by then.
    static void showTimerSettings(TimerDisplay* display);
    static StandardDialog* create(TimerDisplay* display);

    virtual void onStart() = 0;
    void onClose() { switchLimit(false); }

protected:
    ~TimerSettingsDialog() = default;

    void addContent(pelio2d::Node& body, pelio2d::Menu& menu);
    void switchLimit(bool on);

private:
    pelio2d::WeakRef<pelio2d::Node> display;
};

class TimerSettingsDialogMobile : public StandardDialogLarge, public TimerSettingsDialog {
public:
    static TimerSettingsDialogMobile* create();
    void generateSettings();

    void onStart() override;
    void close() override;
};

class TimerSettingsDialogTablet : public StandardDialogMedium, public TimerSettingsDialog {
public:
    static TimerSettingsDialogTablet* create();
    void generateSettings();
    void generateFooter();

    void onStart() override;
    void close() override;
    void onEnter() override;
};

} // namespace zu
