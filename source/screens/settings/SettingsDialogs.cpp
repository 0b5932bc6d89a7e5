/*
 * Lays out the two forms of the settings, one for phones and one for tablets. Each is created in
 * two steps, `init` and then `generateSettings`, which fills the body and the menu with the shared
 * parts from `Settings` and the form's own controls. Entering the scene starts the analytics
 * record and leaving it sends the record, so one stay on screen is one event. Only the phone form
 * rebuilds part of itself, when its timer has to be refreshed.
 */
#include "screens/settings/SettingsDialogs.h"

#include "core/Utilities.h"
#include "platform/package/Log.h"
#include "screens/settings/GameplayTimerHelpDialog.h"
#include "screens/settings/GameplayTimerSettingsComponent.h"
#include "screens/settings/LanguagePicker.h"
#include "screens/settings/SettingsAnalyticsController.h"
#include "screens/settings/SettingsParts.h"
#include "screens/settings/TimerSettingsDialog.h"
#include "services/playtime/GameplayTimer.h"
#include "services/playtime/TimerLook.h"
#include "ui/widgets/TextButton.h"

namespace zu {

using namespace pelio2d;

namespace {

/// Of the phone's upper row of buttons, from the sides and the top of the body.
constexpr float rowInset = 87, rowDepth = 100;

Button9png* phoneButton(const Translator::Result& text, const RgbColour& colour, float margin, SenderCallback callback)
{
    return makeTextButton(makeLabel(text, getFont(fonts::display), 50, colours::white), colour, {margin, 15},
                          std::move(callback));
}

} // namespace

SettingsDialogMobile* SettingsDialogMobile::create()
{
    auto* dialog = createAndInit<SettingsDialogMobile>(CloseButtonType::Cross);
    // The content needs the body and the menu, so it is generated only once `init` has succeeded.
    if (dialog)
        dialog->generateSettings();
    return dialog;
}

void SettingsDialogMobile::generateSettings()
{
    // Vertical distances go through `fitHeight` so that the rows move closer together on a low
    // screen; horizontal ones are used as they are.
    const auto [width, height] = body->getContentSize();
    generateHeader();
    addSliders({width / 2 + ltrOrRtl(590, 360), height - fitHeight(180)}, fitHeight(80));
    generateLogInOut();
    addResetButton(*menu);
    Button9png* languages =
        phoneButton(tr["LABEL_SETTINGS_LANGUAGES"], colours::teal, 50, [this](Object*) { onLanguagesClick(); });
    placeAnchored(*menu, languages, mirroredAnchor({0, 0.5f}),
                  mirrored({rowInset, height - fitHeight(rowDepth)}, width));
    generateGameplayTimer();
}

void SettingsDialogMobile::generateHeader()
{
    addTitle(tr["LABEL_SETTINGS_TITLE"], 50);
    // Half the header's height below the top edge: with a dialog 800 high and a header of 120, at
    // 740.
    addInfoButton(*menu, 60, {0, 0.5f}, {40, getContentSize().height - middleOf(*header).y});
}

// Also called by `refreshTimer`, so it must build both buttons from scratch and replace the
// members.
void SettingsDialogMobile::generateGameplayTimer()
{
    const auto [width, height] = body->getContentSize();
    // The help mark takes the outer end of the row and the timer button starts 100 further in. In
    // a body 1000 wide they are at 913 and 813; mirrored, at 87 and 187.
    const Vec2 end = mirrored({width - rowInset, height - fitHeight(rowDepth)}, width);
    helpButton = makeGlyphButton("timer-help", glyphs::help, 90, colours::teal, [this](Object*) { showHelp(); });
    // The mark is anchored after it has been placed, because the side it lies on depends on the
    // language.
    orientQuestionMark(*place(*menu, helpButton.get(), end), {1, 0.5f});

    const auto showTimerSettings = [this](Object*) { TimerSettingsDialog::showTimerSettings(this); };
    const bool isOn = GameplayTimer::getInstance()->isActive();
    // A running timer shows the minutes left, in orange and with a wider margin, as a clock glyph
    // is added to it below. Otherwise the button carries a plain grey label.
    timerButton = isOn ? phoneButton(remainingMinutes(), colours::orange, 80, showTimerSettings)
                       : phoneButton(tr["LABEL_TIMER"], colours::grey, 50, showTimerSettings);
    if (!placeAnchored(*menu, timerButton.get(), mirroredAnchor({1, 0.5f}), end - mirrored({100, 0})))
        return;
    timerButton->setName("timer");
    if (isOn)
        addClockGlyph(*timerButton, 50, 20);
}

void SettingsDialogMobile::refreshTimer()
{
    // The old buttons have to leave the menu first. The members are about to be overwritten, and
    // the menu would go on showing the old pair under the new one.
    for (const auto& button : {helpButton, timerButton})
        if (button)
            button->removeFromParent();
    generateGameplayTimer();
}

void SettingsDialogMobile::showHelp()
{
    logLine("MENU POS: x: %f, y: %f", menu->getPositionX(), menu->getPositionY());
    GameplayTimerHelpDialog::create()->openAt(*helpButton);
}

void SettingsDialogMobile::onLanguagesClick()
{
    if (LanguageDialogMobile* languages = LanguageDialogMobile::create())
        languages->open();
}

void SettingsDialogMobile::onEnter()
{
    // The record starts on entering and not on creation, so a dialog that the parental gate kept
    // closed is never counted.
    StandardDialogLarge::onEnter();
    SettingsAnalyticsController::getInstance()->startTracking();
}

void SettingsDialogMobile::onExit()
{
    // The volumes and the timer are read at this moment, so the event holds the final state of the
    // visit.
    SettingsAnalyticsController::getInstance()->logEvent();
    StandardDialogLarge::onExit();
}

SettingsDialogTablet* SettingsDialogTablet::create()
{
    auto* dialog = createAndInit<SettingsDialogTablet>(CloseButtonType::Cross);
    if (dialog)
        dialog->generateSettings();
    return dialog;
}

void SettingsDialogTablet::generateSettings()
{
    // Distances are fixed here, without the phone's `fitHeight`. The flags sit in the middle, with
    // the sliders 125 further down.
    const auto [width, height] = body->getContentSize();
    generateFooter();
    generateHeader();
    place(*body, LanguagePicker::create(), {width / 2, height - 122});
    addSliders({width - ltrOrRtl(113, 230), height - 247}, 47);
    generateLogInOut(33);
    addResetButton(*menu);
}

void SettingsDialogTablet::generateHeader()
{
    addTitle(tr["LABEL_SETTINGS_TITLE"], 43);
    addInfoButton(*menu, 45, {0, 1}, {15, getContentSize().height - 17});
}

void SettingsDialogTablet::generateFooter()
{
    GameplayTimerSettingsComponent::addFooter(*this, nullptr);
}

void SettingsDialogTablet::onEnter()
{
    StandardDialogMedium::onEnter();
    SettingsAnalyticsController::getInstance()->startTracking();
    // Touches that the dialog handles still reach the listeners beneath it.
    setSwallowsTouches(false);
}

void SettingsDialogTablet::onExit()
{
    SettingsAnalyticsController::getInstance()->logEvent();
    StandardDialogMedium::onExit();
}

} // namespace zu
