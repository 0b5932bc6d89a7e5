/*
 * Shows that the play time is used up and offers a quarter of an hour more behind the parental
 * lock. While it is open, the main scheduler stands still, and the dialog watches the timer
 * through the services scheduler instead. It holds two callbacks: the one for leaving is set as
 * the close callback from the start, and `playOn` swaps in the other before closing. Each display
 * ends in `onExit`, which sends the analytics event.
 */
#include "services/playtime/TimerRunoutDialog.h"

#include "core/DataStorage.h"
#include "core/Utilities.h"
#include "device/KLocalytics.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/scene/Sprite.h"
#include "services/playtime/GameplayTimer.h"
#include "services/playtime/TimerLook.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/TextButton.h"

#include <climits>

namespace zu {

using namespace pelio2d;

namespace {

constexpr auto displayCountKey = "TimerDisplayCount";

}

/// Three texts and a button in one column.
struct TimerRunoutDialog::Layout {
    /// The depth counts from the top of the body.
    struct Row {
        float fontSize, depth;
    };

    // With `textAnchorY` 1 a row's depth is the top edge of its text, with 0.5 its middle. The
    // button hangs from its top edge in both layouts.
    float titleSize, columnX, textAnchorY;
    Row rest, screenTime, postpone, button;
    Vec2 buttonMargin;
    float clockSize;
    const char* illustration;
    /// Both its anchor and its share of the body's width.
    float illustrationX;
};

TimerRunoutDialog* TimerRunoutDialog::create(const std::string& place, Callback onExit, Callback onPostpone)
{
    auto* dialog = pooled(new TimerRunoutDialog);
    if (!dialog->init(CloseButtonType::Cross))
        return nullptr;
    if (isPhone())
        dialog->generateDialogMobile();
    else
        dialog->generateDialogTablet();
    // Unless `playOn` replaces it, closing the dialog means leaving the game.
    dialog->setCloseCallback(std::move(onExit));
    dialog->postponeCallback = std::move(onPostpone);
    dialog->where = place;
    return dialog;
}

void TimerRunoutDialog::generateDialogTablet()
{
    const float screenTimeSize = tr.getLanguage() == "ja" ? 24 : 28;
    // clang-format off
    generateDialog({43, middleOf(*body).x, 1, {45, 12}, {screenTimeSize, 120}, {20, 165}, {33, 202.5f}, {70, 16}, 35,
                    "images/dialogs/timeout/illustration_tablet.png", 0.5f});
    // clang-format on
}

void TimerRunoutDialog::generateDialogMobile()
{
    // clang-format off
    generateDialog({50, 347, 0.5f, {60, 162}, {30, 281}, {30, 363}, {50, 434}, {90, 15}, 50,
                    "images/dialogs/timeout/illustration_mobile.png", 1});
    // clang-format on
}

// `illustrationX` serves twice, so the picture keeps to its place at any body width: 0.5 centres
// it, and 1 puts its right edge on the body's right edge.
void TimerRunoutDialog::generateDialog(const Layout& layout)
{
    const Size size = body->getContentSize();
    addTitle(tr["LABEL_TIMER_OVER"], layout.titleSize);
    placeAnchored(*body, Sprite::create(layout.illustration), {layout.illustrationX, 0},
                  {layout.illustrationX * size.width, 0});

    // Depths grow downwards while the body's coordinates grow upwards, hence the subtraction from
    // the height.
    const auto positionOf = [&](const Layout::Row& row) {
        return Vec2(layout.columnX, size.height - fitHeight(row.depth));
    };
    const auto addText = [&](const char* key, const char* font, const RgbColour& colour, const Layout::Row& row) {
        placeAnchored(*body, makeLabel(tr[key], getFont(font), row.fontSize, colour), {0.5f, layout.textAnchorY},
                      positionOf(row));
    };
    addText("LABEL_TIMER_REST", fonts::display, colours::teal, layout.rest);
    addText("LABEL_TIMER_SCREENTIME", fonts::bodyBold, colours::text, layout.screenTime);
    addText("LABEL_TIMER_POSTPONE", fonts::bodyBold, colours::text, layout.postpone);

    // The 15 in the key has to agree with the time that `GameplayTimer::postpone` grants.
    Label* label = makeLabel(tr["LABEL_TIMER_15"], getFont(fonts::display), layout.button.fontSize, colours::white);
    Button9png* button = makeTextButton(label, colours::orange, layout.buttonMargin, [this](Object*) { postpone(); });
    if (!button)
        return;
    button->setName("postpone");
    addClockGlyph(*placeAnchored(*menu, button, {0.5f, 1}, positionOf(layout.button)), layout.clockSize, 25);
}

void TimerRunoutDialog::postpone()
{
    ParentalLock::ask(ParentalLock::Section::PlayTime,
                      whileAlive(this, [this](bool passed) { postponeParentalLock(passed); }));
}

void TimerRunoutDialog::postponeParentalLock(bool passed)
{
    // A failed lock leaves the dialog open with the game still paused.
    if (!passed)
        return;
    // The time is granted before closing, because `run` would otherwise go on with nothing left.
    // `leftBy` must also be set by then, since `onExit` reports it.
    GameplayTimer::getInstance()->postpone();
    leftBy = "postpone";
    playOn();
}

void TimerRunoutDialog::playOn()
{
    setCloseCallback(postponeCallback);
    close();
}

void TimerRunoutDialog::close()
{
    resumeGame();
    StandardDialogLarge::close();
}

void TimerRunoutDialog::resumeGame()
{
    // Called from both `close` and `onExit`, so that a dialog removed without closing also lets
    // the game go on. The flag makes the second call do nothing.
    if (std::exchange(hasPausedGame, false))
        pelio2d::Director::shared().resumeMainScheduler();
}

void TimerRunoutDialog::onEnter()
{
    StandardDialogLarge::onEnter();
    KLocalytics::screenFlow("Timer");
    pelio2d::Director::shared().pauseMainScheduler();
    hasPausedGame = true;
    // The main scheduler is paused, so this check would never run there. It closes the dialog when
    // time appears by another way, such as midnight passing, which `getTime` notices.
    pelio2d::Director::shared().services().addUpdate(this, [this](float) {
        if (GameplayTimer::getInstance()->getTime() > 0)
            playOn();
    });
}

void TimerRunoutDialog::onExit()
{
    resumeGame();
    // The update holds a bare `this` and must end with the dialog. Clearing the opened flag next
    // lets `checkTimeout` open a new one.
    pelio2d::Director::shared().services().removeUpdate(this);
    GameplayTimer::getInstance()->setDialogOpened(false);
    report(leftBy);
    StandardDialogLarge::onExit();
}

void TimerRunoutDialog::applicationDidEnterBackground()
{
    // The process may be ended in the background without `onExit`, so the event is sent now.
    if (isRunning())
        report("closeGame");
}

void TimerRunoutDialog::resetDisplayCount()
{
    PersistentData[displayCountKey] = 0;
}

void TimerRunoutDialog::report(const std::string& how) const
{
    // The cap keeps the addition from overflowing: a stored `INT_MAX` is first lowered by one and
    // so stays `INT_MAX`.
    const int count = std::min(storedOr(displayCountKey, 0), INT_MAX - 1) + 1;
    PersistentData[displayCountKey] = count;
    // This is the daily allowance and not what is left, so a postponement does not change it:
    // 900000 ms are reported as 15.
    const int minutes = GameplayTimer::getInstance()->getDefaultTime() / millisecondsPerMinute;
    KLocalytics::tagEvent(
        "Timer Closed",
        {{"Count", std::to_string(count)}, {"Where", where}, {"Time Set", std::to_string(minutes)}, {"how", how}});
}

} // namespace zu
