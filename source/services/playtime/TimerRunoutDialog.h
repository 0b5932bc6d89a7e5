#pragma once

#include "core/AppLifeListener.h"
#include "core/Services.h"
#include "ui/dialogs/StandardDialog.h"

namespace zu {

/// Tells the child that today's play time is over, and freezes everything behind it.
///
/// Closing it runs the exit callback. An adult who passes the gate postpones the end instead, and the postpone callback
/// runs, as it does when the next day brings new time. Either runs after the main scheduler was resumed, so it may
/// build a scene.
class TimerRunoutDialog : public StandardDialogLarge, public AppLifeListener {
public:
    static TimerRunoutDialog* create(const std::string& place, Callback onExit, Callback onPostpone);
    /// The analytics count how often the dialog was shown since this call.
    static void resetDisplayCount();

    void postpone();
    void postponeParentalLock(bool passed);
    void close() override;

    void onEnter() override;
    void onExit() override;
    void applicationDidEnterBackground() override;

private:
    struct Layout;

    void generateDialogTablet();
    void generateDialogMobile();
    void generateDialog(const Layout& layout);
    void playOn();
    void resumeGame();
    void report(const std::string& how) const;

    Callback postponeCallback;
    std::string where, leftBy = "closeDialog";
    bool hasPausedGame = false;
};

} // namespace zu
