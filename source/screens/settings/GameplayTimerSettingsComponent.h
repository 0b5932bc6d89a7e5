#pragma once

#include "platform/engine/scene/Layer.h"
#include "services/playtime/TimerDisplay.h"
#include "ui/widgets/MenuItemText.h"

namespace zu {

class StandardDialog;
class TimerSettingsDialogTablet;

/// The strip below a tablet's dialog that shows and switches the play-time limit.
///
/// It is drawn beneath its dialog and so hears touches after it. That dialog must not swallow; the strip swallows every
/// touch in its place.
class GameplayTimerSettingsComponent : public pelio2d::Layer, public TimerDisplay {
public:
    /// Switching the limit off closes the owner, which may be null.
    static GameplayTimerSettingsComponent* create(const pelio2d::Size& size, TimerSettingsDialogTablet* owner);
    /// Hangs an orange footer with a strip below the dialog, and centres the two on the screen.
    static void addFooter(StandardDialog& dialog, TimerSettingsDialogTablet* owner);

    using Layer::init;
    bool init(const pelio2d::Size& size, TimerSettingsDialogTablet* owner);
    void initLabel(const pelio2d::Size& size);
    /// Forgets the owner.
    void refreshTimer() override;

    void buttonStateCallback();
    void showHelp();

    void onEnter() override;
    void onExit() override;
    bool onTouchBegan(pelio2d::Touch&, pelio2d::Event&) override { return true; }

private:
    void showMinutes(bool on);

    pelio2d::Ref<Label> minutesLabel, clockLabel;
    pelio2d::Ref<MenuItemText> helpItem;
    /// The strip lies in it.
    TimerSettingsDialogTablet* owner = nullptr;
};

} // namespace zu
