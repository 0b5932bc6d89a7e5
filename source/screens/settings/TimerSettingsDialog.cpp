/*
 * Builds the dialog for the daily time limit in a phone or a tablet form and links it to the timer
 * display that it refreshes. Both forms fill themselves through addContent and end through
 * switchLimit, which sets the timer first and then refreshes the display. The value selector in
 * the middle writes its steps to the timer by itself, so Start only has to switch the limit on.
 */
#include "screens/settings/TimerSettingsDialog.h"

#include "core/Utilities.h"
#include "screens/settings/GameplayTimerSettingsComponent.h"
#include "screens/settings/SettingsParts.h"
#include "screens/settings/TimerValueSelector.h"
#include "services/playtime/GameplayTimer.h"
#include "services/playtime/TimerRunoutDialog.h"
#include "ui/widgets/Mirroring.h"
#include "ui/widgets/TextButton.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

void TimerSettingsDialog::showTimerSettings(TimerDisplay* display)
{
    if (StandardDialog* dialog = create(display))
        dialog->open();
    // The count is reset even when no dialog could be made.
    TimerRunoutDialog::resetDisplayCount();
}

StandardDialog* TimerSettingsDialog::create(TimerDisplay* display)
{
    // The two forms share their bases only separately, so the lambda takes the concrete type: it
    // reaches `display` through one base and returns the other. The cast goes across from the
    // display to its node, and gives null for a null display.
    const auto withDisplay = [display](auto* dialog) -> StandardDialog* {
        if (dialog)
            dialog->display = dynamic_cast<Node*>(display);
        return dialog;
    };
    return isPhone() ? withDisplay(TimerSettingsDialogMobile::create())
                     : withDisplay(TimerSettingsDialogTablet::create());
}

void TimerSettingsDialog::addContent(Node& body, Menu& menu)
{
    const auto [width, height] = body.getContentSize();
    const float textSize = phoneOrTablet(30, 20);

    constexpr auto fit = StandardDialogLarge::fitHeight;
    // The position walks down from the upper edge, and each row subtracts its distance from the
    // one before.
    Vec2 position(width / 2, height - fit(phoneOrTablet(80, 60)));
    place(body, makeLabel(tr["LABEL_TIMER_SHORT_DESC"], getFont(fonts::bodyBold), textSize, colours::text, width - 100),
          position);
    position.y -= fit(phoneOrTablet(80, 50));
    Label* explanation =
        makeLabel(tr["LABEL_TIMER_LONG_DESC"], getFont(fonts::body), textSize, colours::text, width - 200);
    // Anchored at its upper edge, the text grows downwards from the position, so its height tells
    // where the next row may begin.
    placeAnchored(body, explanation, {0.5f, 1}, position);
    // On a wide phone the rows are closer, but the number stays below the text.
    const float belowText = explanation->getContentSize().height + phoneOrTablet(85, 60);
    // If the fitted distance on a phone were 220 and the text 150 high, 150 + 85 = 235 would win
    // and keep the number clear of the text.
    position.y -= std::max(fit(phoneOrTablet(250, 200)), belowText);
    place(body, TimerValueSelector::create(), position);

    Label* label = makeLabel(tr["BUTTON_START"], getFont(fonts::display), phoneOrTablet(50, 33), colours::white);
    place(menu,
          makeTextButton(label, colours::green, phoneOrTablet(Vec2(50, 15), Vec2(30, 16)),
                         [this](Object*) { onStart(); }),
          {width / 2, fit(80)});
}

void TimerSettingsDialog::switchLimit(bool on)
{
    GameplayTimer& timer = *GameplayTimer::getInstance();
    // The timer gets its own default time back, so the switch brings no allowance of its own.
    timer.setTimer(on, timer.getDefaultTime());
    // The locked reference keeps the node alive during the refresh. The cast back succeeds because
    // create took the node from a TimerDisplay.
    if (const Ref<Node> node = display.lock())
        dynamic_cast<TimerDisplay&>(*node).refreshTimer();
}

TimerSettingsDialogMobile* TimerSettingsDialogMobile::create()
{
    auto* dialog = createAndInit<TimerSettingsDialogMobile>(CloseButtonType::Back);
    if (dialog)
        dialog->generateSettings();
    return dialog;
}

void TimerSettingsDialogMobile::generateSettings()
{
    addTitle(tr["LABEL_TIMER_LIMIT"], 50);
    addContent(*body, *menu);
}

void TimerSettingsDialogMobile::onStart()
{
    switchLimit(true);
    // The base class is named on purpose: this class's own close would switch the limit off again.
    StandardDialogLarge::close();
}

void TimerSettingsDialogMobile::close()
{
    onClose();
    StandardDialogLarge::close();
}

TimerSettingsDialogTablet* TimerSettingsDialogTablet::create()
{
    auto* dialog = createAndInit<TimerSettingsDialogTablet>(CloseButtonType::Back);
    if (dialog)
        dialog->generateSettings();
    return dialog;
}

void TimerSettingsDialogTablet::generateSettings()
{
    addTitle(tr["LABEL_TIMER_LIMIT"], 43);
    addContent(*body, *menu);
    generateFooter();
}

void TimerSettingsDialogTablet::generateFooter()
{
    GameplayTimerSettingsComponent::addFooter(*this, this);
}

void TimerSettingsDialogTablet::onStart()
{
    switchLimit(true);
    StandardDialogMedium::close();
}

void TimerSettingsDialogTablet::close()
{
    // This has to come before the base class closes the dialog, so that the display is refreshed
    // while the dialog is still there.
    onClose();
    StandardDialogMedium::close();
}

void TimerSettingsDialogTablet::onEnter()
{
    StandardDialogMedium::onEnter();
    setSwallowsTouches(false);
}

} // namespace zu
