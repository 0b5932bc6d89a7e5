/*
 * Shows the allowance in minutes between two arrows and writes each step straight to the gameplay
 * timer. At the start init reads the timer's default time and looks up its place among the values.
 * After that the arrows go through select, which changes the index, the label and the timer
 * together.
 */
#include "screens/settings/TimerValueSelector.h"

#include "core/Debugger.h"
#include "core/Utilities.h"
#include "platform/engine/widgets/Menu.h"
#include "screens/settings/SettingsParts.h"
#include "services/playtime/GameplayTimer.h"
#include "services/playtime/TimerLook.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

TimerValueSelector* TimerValueSelector::create()
{
    return createAndInit<TimerValueSelector>();
}

bool TimerValueSelector::init()
{
    // Added before the search below, so that it can be found too. It follows 120, so one step down
    // from 15 reaches it.
    if (Debugger::easesParents())
        values.push_back(1);
    const Size size = phoneOrTablet(Size(500, 140), Size(250, 100));
    setContentSize(size);
    setAnchorPoint({0.5f, 0.5f});

    Menu* menu = place(*this, Menu::create(), {});
    const auto addArrow = [&](const char* glyph, float side, bool stepsUp) {
        const auto step = [this, stepsUp](Object*) { stepsUp ? onValueUp() : onValueDown(); };
        MenuItemText* arrow =
            makeGlyphButton(stepsUp ? "more-time" : "less-time", glyph, phoneOrTablet(80, 50), colours::white, step);
        arrow->setColor(colours::teal);
        placeAnchored(*menu, arrow, {side, 0.5f}, {side * size.width, size.height / 2});
    };
    // The glyphs stay on their sides and only the direction of the steps swaps: in right-to-left
    // languages the left arrow steps up.
    addArrow("\uF053", 0, Shared::isRtlActive());
    addArrow("\uF054", 1, !Shared::isRtlActive());

    const Vec2 foot(size.width / 2, 10);
    placeAnchored(*this, makeLabel(tr["LABEL_MINUTES"], getFont(fonts::bodyBold), phoneOrTablet(30, 20), colours::text),
                  {0.5f, 0}, foot);
    // The label shows the timer's own minutes even if they are not in the list. With 20 it shows
    // 20 at index 0, and a step up goes to 30.
    const int minutes = GameplayTimer::getInstance()->getDefaultTime() / millisecondsPerMinute;
    valueLabel = makeLabel(std::to_string(minutes), getFont(fonts::display), phoneOrTablet(90, 65), colours::orange);
    place(*this, valueLabel.get(), foot + Vec2(0, phoneOrTablet(90, 55)));
    // An allowance that is not among the values leaves the index at the first.
    index = size_t(std::find(values.begin(), values.end(), minutes) - values.begin()) % values.size();
    return true;
}

void TimerValueSelector::select(size_t position)
{
    // With six values, a step down from index 0 arrives as 5 and a step up from index 5 as 6,
    // which becomes 0. Adding the size first keeps the unsigned index from falling below zero.
    index = position % values.size();
    valueLabel->setString(std::to_string(values[index]));
    GameplayTimer::getInstance()->setTimer(true, values[index] * millisecondsPerMinute);
}

} // namespace zu
