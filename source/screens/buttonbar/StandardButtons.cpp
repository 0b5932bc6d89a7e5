/*
 * Keeps a bar of menu buttons around the edges of the screen, each known by an id that serves as
 * its tag in the menu. Positions are measured from the middle of a layout size computed once from
 * the frame, and sliding buttons get one place inside the edge and one outside. Entering and
 * leaving a scene can move them in and out. Leaving also empties the bar, after which lookups by
 * id find nothing.
 */
#include "screens/buttonbar/StandardButtons.h"

#include "core/Report.h"
#include "device/NativeManager.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/SpriteSheets.h"
#include "screens/buttonbar/Pulse.h"
#include "services/updater/ReleaseNotesDialog.h"
#include "sound/MusicMute.h"
#include "ui/widgets/Mirroring.h"
#include "ui/widgets/MoveInOutProtocol.h"

#include <algorithm>
#include <cstdlib>

namespace zu {

using namespace pelio2d;

namespace {

// The layout is between 1024 and 1366 wide; its height starts from 768 and shrinks for longer
// screens.
constexpr Size narrowest(1024, 768), widest(1366, 768);

// Widens the layout with the screen up to the widest size, then lowers it. 2048x1536 gives
// 1024x768. For 2400x1080 the extra width is 682, which the limit cuts to 1366, and 153 comes off
// the height: 1366x615.
Size layoutSizeFor(const Size& frame)
{
    constexpr float sixteenToNine = 1.7777778f;
    const auto [shorter, longer] = std::minmax(frame.width, frame.height);
    const float extra = std::trunc(longer * narrowest.height / shorter - narrowest.width);
    const float cut =
        frame.width / frame.height > sixteenToNine ? std::trunc(widest.height - shorter * widest.width / longer) : 0;
    return {std::min(narrowest.width + extra, widest.width), widest.height - cut};
}

// Null for an item that can't slide; callers have to allow for that.
MoveInOutProtocol* sliding(Node* item)
{
    return dynamic_cast<MoveInOutProtocol*>(item);
}

} // namespace

StandardButtons* StandardButtons::create()
{
    auto* bar = pooled(new StandardButtons);
    return bar->init() ? bar : nullptr;
}

bool StandardButtons::init()
{
    constexpr int modelWithShiftedLabels = 14;
    if (!ScissorNode::init())
        return false;
    SpriteSheets::add("images/general1.plist");
    layoutSize = layoutSizeFor(pelio2d::Director::shared().view()->frameSize());
    // Only this model takes an offset from the translations. A text that doesn't start with a
    // number counts as 0.
    if (NativeManager::shared()->getDeviceModel() == modelWithShiftedLabels)
        labelOffsetY = std::atoi(tr["defaultLabelOffsetY"]);
    menu = MMenu::create();
    addChild(menu);
    return true;
}

void StandardButtons::setEnableMoving(bool moving, bool onTransitions)
{
    // Buttons take their starting place, inside or outside, from this flag when they are placed,
    // so one that is there already would not follow the change. The call is reported but still
    // takes effect.
    if (moving && buttonAdded)
        ZU_REPORT("STANDARD BUTTONS - set moving enabled must be called before addButton");
    movingEnabled = moving;
    moveOnTransitions = onTransitions;
}

// Null when there is no such button, and also after onExit, which clears the menu. The methods
// below rely on this to do nothing then.
MenuItem* StandardButtons::button(int id) const
{
    return menu ? dynamic_cast<MenuItem*>(menu->getChildByTag(id)) : nullptr;
}

template <class Function>
void StandardButtons::forEachItem(Function function)
{
    if (menu)
        for (const auto& item : menu->getChildren())
            function(item.get());
}

// The signs choose the corner, and `slide` the axes on which the outer place lies beyond the edge.
// With a layout width of 1366, a half item width of 40 and no inset, the distance is 60: on the
// right the button rests at 683 - 60 = 623 and waits outside at 683 + 60 = 743.
void StandardButtons::initBtnPositions(MenuItem* item, int horizontalSign, int verticalSign, int slide, float insetX,
                                       float insetY)
{
    constexpr float margin = 20;
    const Vec2 inset = middleOf(*item) + Vec2(insetX + margin, insetY + margin);
    const auto position = [&](int outside) {
        return Vec2(horizontalSign * (layoutSize.width / 2 + (outside & SlideHorizontal ? inset.x : -inset.x)),
                    verticalSign * (layoutSize.height / 2 + (outside & SlideVertical ? inset.y : -inset.y)));
    };
    MoveInOutProtocol* slider = sliding(item);
    if (slider) {
        slider->setMovedInPos(position(0));
        slider->setMovedOutPos(position(slide));
    }
    // A button that will move in starts outside; one that can't or may not slide goes straight to
    // its resting place.
    item->setPosition(position(slider && movingEnabled && slider->getMoveEnabled() ? slide : 0));
}

void StandardButtons::placeButton(MenuItem* item, int id)
{
    constexpr int left = -1, right = 1, bottom = -1, top = 1;
    // The room that a button leaves for the one in the corner.
    constexpr float beside = 121;
    // `start` and `end` change sides with the reading direction, while `left` and `right` below
    // stay where they are.
    const int start = ltrOrRtl(left, right), end = -start;
    const auto put = [&](int side, int edge, const Vec2& inset = {}, Slide slide = SlideHorizontal) {
        initBtnPositions(item, side, edge, slide, inset.x, inset.y);
    };

    switch (id) {
    // This button and the final reward are set directly, so they get no inner and outer places
    // here.
    case STANDARD_BUTTON_PLAY:
        return item->setPosition(playButtonOffset);
    case STANDARD_BUTTON_FINAL_REWARD:
        return item->setPosition(0, -layoutSize.height / 2 + middleOf(*item).y + 20);
    case STANDARD_BUTTON_HOME:
    case STANDARD_BUTTON_PAUSE:
        return put(left, top);
    case STANDARD_BUTTON_MORE_GAMES:
        return put(end, bottom, moreGamesIconOffset);
    case STANDARD_BUTTON_FOR_PARENTS:
        return put(start, bottom, forParentsOffset);
    // Stands above the corner when vertical. Otherwise it stands beside it, 121 further in, or
    // just 10 when it has the corner to itself.
    case STANDARD_BUTTON_MUTE_BOTTOM:
        return muteVertical ? put(right, bottom, {0, beside})
                            : put(right, bottom, {muteRightCornerDown ? 10 : beside, 0}, SlideVertical);
    case STANDARD_BUTTON_HELP:
        return put(right, bottom);
    case STANDARD_BUTTON_PHOTO:
        return put(left, bottom);
    // Shares its corner with the next button and makes room only while that one is visible, so it
    // has to be placed again when that changes.
    case STANDARD_BUTTON_RESTART: {
        const MenuItem* next = button(STANDARD_BUTTON_PLAY_NEXT);
        return next && next->isVisible() ? put(right, top, {beside, 0}, SlideVertical) : put(right, top);
    }
    case STANDARD_BUTTON_SETTINGS:
        return put(end, top);
    case STANDARD_BUTTON_MUTE_HINT:
        return put(end, top, {108, 0});
    case STANDARD_BUTTON_CONTENT_TOGGLE:
        return put(right, top, {97, 0}, SlideVertical);
    default:
        return put(right, top);
    }
}

void StandardButtons::setButtonVisible(int id, bool visible)
{
    if (MenuItem* item = button(id))
        item->setVisible(visible);
    else
        return;

    // The restart button's place depends on whether the next button is visible. It is therefore
    // computed after setVisible, and only when the next button changes or restart itself appears.
    MenuItem* restart = button(STANDARD_BUTTON_RESTART);
    if (!restart || !(id == STANDARD_BUTTON_PLAY_NEXT || (id == STANDARD_BUTTON_RESTART && visible)))
        return;
    placeButton(restart, STANDARD_BUTTON_RESTART);
    const MenuItem* next = button(STANDARD_BUTTON_PLAY_NEXT);
    if (!next || (next->getPositionX() < narrowest.width / 2 && next->getPositionY() < narrowest.height / 2))
        restart->setPosition(sliding(restart)->getMovedInPos());
}

void StandardButtons::setButtonEnabled(int id, bool enabled)
{
    if (MenuItem* item = button(id))
        item->setEnabled(enabled);
}

void StandardButtons::runPulsing(int id)
{
    // Each beat ends at the scale read here, so repeating it doesn't make the button grow: 0.8
    // goes to 0.88 and back.
    if (MenuItem* item = button(id))
        item->runAction(RepeatForever::create(pulseAround(item->getScale())));
}

void StandardButtons::stopPulsing(int id)
{
    if (MenuItem* item = button(id))
        item->stopActions();
}

void StandardButtons::simulatePressButton(int id)
{
    if (MenuItem* item = button(id))
        item->activate();
}

Vec2 StandardButtons::getButtonPosition(int id) const
{
    const MenuItem* item = button(id);
    // Adds up the offsets of button, menu and bar, which gives a place in the coordinates of the
    // bar's parent. A missing button gives the zero vector.
    return item ? item->getPosition() + menu->getPosition() + getPosition() : Vec2();
}

Size StandardButtons::getButtonSize(int id) const
{
    const MenuItem* item = button(id);
    return item ? item->getContentSize() : Size();
}

void StandardButtons::moveIn()
{
    // Items that can't slide are passed over.
    forEachItem([](Node* item) { sliding(item) ? sliding(item)->moveIn() : void(); });
    runPulsing(STANDARD_BUTTON_PLAY);
}

void StandardButtons::moveOut()
{
    forEachItem([](Node* item) { sliding(item) ? sliding(item)->moveOut() : void(); });
    stopPulsing(STANDARD_BUTTON_PLAY);
}

void StandardButtons::moveOutNow()
{
    forEachItem([](Node* item) { sliding(item) ? sliding(item)->moveOutNow() : void(); });
    stopPulsing(STANDARD_BUTTON_PLAY);
}

void StandardButtons::pauseAllActions()
{
    forEachItem([](Node* item) { item->pause(); });
}

void StandardButtons::resumeAllActions()
{
    forEachItem([](Node* item) { item->resume(); });
}

void StandardButtons::setSoundEnabled(bool on)
{
    if (menu)
        menu->setSoundEnabled(on);
}

void StandardButtons::setTouchEnabled(bool on)
{
    if (!menu)
        return;
    // Sets both switches of the menu, whereas enableMenu and disableMenu set just the second.
    menu->setTouchEnabled(on);
    menu->setEnabled(on);
}

void StandardButtons::enableMenu()
{
    if (menu)
        menu->setEnabled(true);
}

void StandardButtons::disableMenu()
{
    if (menu)
        menu->setEnabled(false);
}

void StandardButtons::onEnter()
{
    ScissorNode::onEnter();
    logLine("onEnter sb");
    // The bar clips its content to the visible area, so buttons waiting outside it are not drawn.
    const Rect visible = pelio2d::Director::shared().visibleArea();
    setContentSize(visible.size);
    setScissorStartPoint(visible.origin);
    // The list lets a change of the mute state reach each bar that is on stage; onExit takes this
    // one out again.
    instances.push_front(this);
    onMusicMuteChange = refreshAllMuteButtons;
}

void StandardButtons::onEnterTransitionDidFinish()
{
    ScissorNode::onEnterTransitionDidFinish();
    if (movingEnabled && moveOnTransitions)
        moveIn();
    // A scene that moves the bar itself also knows when there is time for news.
    if (!movingEnabled || moveOnTransitions)
        ReleaseNotesDialog::checkUpdate();
    // The answer may come after the bar has gone, so whileAlive ties the callback to its life.
    if (button(STANDARD_BUTTON_MUTE_HINT))
        NativeManager::shared()->isMuteHWButton(whileAlive(this, [this](bool muted) { muteCallback(muted); }));
}

void StandardButtons::onExitTransitionDidStart()
{
    logLine("onExitStart sb");
    if (movingEnabled && moveOnTransitions)
        moveOut();
    ScissorNode::onExitTransitionDidStart();
}

void StandardButtons::onExit()
{
    ScissorNode::onExit();
    // Cleared before the children are removed below, so that later calls find no menu instead of a
    // destroyed one. onEnter doesn't build a new one.
    menu = nullptr;
    NativeManager::shared()->hwcallback_invalidate();
    // An empty callback takes the place of the one set when the transition finished.
    NativeManager::shared()->isMuteHWButton({});
    logLine("onExit sb");
    instances.remove(this);
    closeWebView();
    removeAllChildrenWithCleanup(true);
}

} // namespace zu
