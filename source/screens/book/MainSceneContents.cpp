/*
 * Slides the content view over the paused page and away again, and keeps its three mode buttons in
 * step with the playing mode. Opening stores the view in contentView before anything moves. Both
 * ways of closing go through releaseContentView, which empties the members first, so that the
 * timers of a slide can compare against them and see whether they still apply. Choosing a mode
 * works with the view open or closed, because it touches only the buttons that exist.
 */
#include "screens/book/MainScene.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "platform/engine/actions/Actions.h"
#include "platform/package/Log.h"
#include "screens/book/Documents.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/Label.h"

#include <algorithm>
#include <cmath>

using namespace pelio2d;
using zu::CallFunc;
using zu::Shared;

namespace {

constexpr float slideSeconds = 0.5f;

} // namespace

void MainScene::showContentView()
{
    if (contentView)
        return replaceScene("", Left);
    if (transitionEnd)
        finishTransition();
    // Tested again, since the view must not open over a transition that is still or newly running,
    // nor while the book is being left.
    if (transitionEnd || isLeaving)
        return;

    // First, so that a missing document leaves the page running.
    const Ref<RML> view = contentView = makeDocumentNode("rml/contentview.rml", *this);
    // The focus was built over the targets of the page. With contentView set, targetsInRow reads
    // the other lists, which are empty now.
    if (focusNode)
        endController();
    // The slide starts one screen height above its end: with an area 768 high from 0, at y = 1152
    // for a centre at 384.
    const Vec2 height(0, visibleArea().size.height);
    connect(*view);
    view->setEnabled(false);
    view->setAnchorPoint({0.5f, 0.5f});
    zu::place(*this, view.get(), visibleArea().centre() + height, contentViewZ);
    slideContentView(*view, visibleArea().centre(), [this](RML& arrived) {
        // The timer runs on the scene and fires even if the view was closed meanwhile, or closed
        // and opened anew. An old view is left alone.
        if (&arrived != contentView)
            return;
        // Move and timer are separate actions, so the last step of the move may still be due.
        // Stopping it and setting the place lands the view exactly.
        arrived.stopActions();
        arrived.setPosition(visibleArea().centre());
        arrived.setTouchesEnabled(true);
        arrived.setEnabled(true);
        keyboardEnabled = true;
    });
    // Only after contentView is set, because addModeButton puts the glows into it.
    zu::place(*view, createCvModeBtns(), zu::middleOf(*view), menuZ);

    currentGrid->setStaticImage(true);
    pausePage();
}

/// The end is timed on the scene, since a script that removes the view also stops its actions.
void MainScene::slideContentView(RML& view, const Vec2& place, std::function<void(RML&)> atEnd)
{
    view.runAction(MoveTo::create(slideSeconds, place));
    // The reference keeps the view alive until atEnd, even when the member and the node tree have
    // let go of it.
    const auto end = [view = Ref<RML>(&view), atEnd = std::move(atEnd)] { atEnd(*view); };
    runAction(Sequence::create({Delay::create(slideSeconds), CallFunc::create(end)}));
}

Menu* MainScene::createCvModeBtns()
{
    // Autoplay stands on the side where reading starts: the left edge, or the right one for
    // right-to-left languages, with ReadAndPlay opposite.
    const float start = Shared::isRtlActive() ? 1 : -1;
    addModeButton(ListenAndPlay, "LISTEN_AND_PLAY_LABEL", 0);
    addModeButton(Autoplay, "AUTOPLAY_LABEL", start);
    addModeButton(ReadAndPlay, "READ_AND_PLAY_LABEL", -start);
    fitModeButtons();
    Menu* menu = Menu::create();
    for (const ModeButton& mode : modeButtons)
        if (mode.button)
            menu->addChild(mode.button);
    return menu;
}

/// The side is -1 for the left edge, 0 for the middle and 1 for the right edge.
void MainScene::addModeButton(Mode mode, const char* textKey, float side)
{
    constexpr float edgeMargin = 20, y = -176, glowWidth = 231, glowBorder = 15;
    const std::string& language = Shared::getLang();
    auto* label = zu::Label::create(zu::tr[textKey], getFont(zu::fonts::display), language == "ja" ? 32 : 36, {0, 45},
                                    HorizontalAlignment::Centre, VerticalAlignment::Centre);
    auto* button = zu::Button9png::create(
        "buttons/buttonInactive.png", "buttons/buttonHover.png", "buttons/buttonActive.png",
        [this, mode](Object*) { changeMode(mode, true); }, Rect(), Rect());
    if (!button)
        return;
    button->setLabel(label, 30, 20, true);
    // The left button is long in these two languages.
    const float middle = language == "fr" ? 45 : language == "pt_BR" ? 65 : 0;
    // The anchor becomes 0, 0.5 or 1, so an outer button is held by its outer end and grows
    // inwards. In an area 1024 wide the outer ends lie at -492 and 492 from the middle.
    button->setAnchorPoint({(side + 1) / 2, 0.5f});
    button->setPosition(side == 0 ? middle : side * (visibleArea().size.width / 2 - edgeMargin), y);

    // A button 462 wide stretches the glow by 2 and moves it 30 outwards, to cover its stretched
    // border. The middle glow is not moved.
    const float stretch = button->getContentSize().width / glowWidth;
    const Vec2 place = zu::middleOf(*contentView) + button->getPosition() + Vec2(side * stretch * glowBorder, 0);
    Sprite* glow = zu::place(*contentView, Sprite::create("buttons/buttonGlow.png"), place);
    if (glow) {
        glow->setAnchorPoint(button->getAnchorPoint());
        glow->setScaleX(stretch);
    }
    modeButtons.at(mode - 1) = {button, glow};
}

/// On a narrow screen long words would cover each other, so all three shrink until there is a gap between them.
void MainScene::fitModeButtons()
{
    constexpr float gap = 12;
    const Ref<zu::Button9png>& middle = modeButtons[ListenAndPlay - 1].button;
    float scale = 1;
    for (const auto& [button, glow] : modeButtons) {
        if (!button || !middle || button == middle)
            continue;
        const float room = std::abs(button->getPositionX() - middle->getPositionX()) - gap;
        // The positions are the outer end of one button and the centre of the other, so between
        // them lie one whole width and half of the middle one. With 492 between them and both
        // buttons 400 wide, 480 / 600 gives 0.8. The start value of 1 prevents enlarging.
        scale = std::min(scale, room / (button->getContentSize().width + middle->getContentSize().width / 2));
    }
    for (const auto& [button, glow] : modeButtons) {
        if (button)
            button->setScale(scale);
        // The x scale already holds the stretch from addModeButton and must be multiplied, not
        // replaced.
        if (glow)
            glow->setScale(glow->getScaleX() * scale, scale);
    }
}

// A mode without a button, such as NoMode, is stored too, and leaves all the buttons enabled.
void MainScene::changeMode(int mode, bool notify)
{
    static constexpr const char* events[] = {"changeModeToListenAndPlay", "changeModeToAutoplay",
                                             "changeModeToReadAndPlay"};
    playingMode = mode;
    int each = NoMode;
    for (const auto& [button, glow] : modeButtons) {
        const bool isChosen = ++each == mode;
        setShown(glow, isChosen);
        if (!button)
            continue;
        button->setEnabled(true);
        button->unselected();
        button->setEnabled(!isChosen);
    }
    // The range check also guards the index into events, which starts at 0 while the modes start
    // at 1.
    if (contentView && notify && mode >= ListenAndPlay && mode <= ReadAndPlay)
        contentView->sendEvent(events[mode - 1]);
    logLine("click na tlacitko_ %d", mode);
}

Ref<RML> MainScene::releaseContentView()
{
    if (!contentView)
        return nullptr;
    if (focusNode)
        endController();
    // The buttons stay visible while the view slides out, so they lose their callbacks, or a late
    // press would still change the mode.
    for (const ModeButton& mode : std::exchange(modeButtons, {}))
        if (mode.button)
            mode.button->setCallback({});
    currentGrid->setStaticImage(false);
    contentView->stopActions();
    contentView->setTouchesEnabled(false);
    return std::exchange(contentView, nullptr);
}

void MainScene::hideContentView()
{
    const Ref<RML> view = releaseContentView();
    if (!view)
        return;
    const Vec2 above = visibleArea().centre() + Vec2(0, visibleArea().size.height);
    // The weak reference recognises the page without keeping it alive.
    slideContentView(*view, above, [this, page = WeakRef<RML>(currentPage)](RML& gone) {
        keyboardEnabled = true;
        // Unless it was replaced or covered again during the slide.
        if (page.lock() == currentPage && !contentView && !isLeaving && !transitionEnd)
            resumePage();
        gone.removeFromParentAndCleanup(true);
    });
}

void MainScene::deleteContentView()
{
    const Ref<RML> view = releaseContentView();
    if (!view)
        return;
    // The removal runs as an action, not within this call. The pointer is plain because the view
    // owns the action, and a reference would make them hold each other.
    view->runAction(CallFunc::create([view = view.get()] { view->removeFromParentAndCleanup(false); }));
}

void MainScene::sendReplayBtnPos(float x, float y)
{
    // Mirrors y at the middle of the area: with the middle at 384, 100 becomes 668. Zero stays
    // zero, so that (0, 0) can still be recognised as no button.
    replayButtonPos = {x, y == 0 ? 0 : 2 * visibleArea().getMidY() - y};
}
