/*
 * Runs the book: one page in its grid, the buttons over it, and the change from page to page.
 * `replaceScene` ends a transition still running, tells the old page it is leaving, loads the next
 * one and starts `animate`. When the time is up, `finishTransition` removes the old grid and
 * starts the new page. Two members guard this against scripts that ask for pages inside their own
 * events: `isLeaving` refuses requests, and `transitionEnd` is set while a transition runs.
 */
#include "screens/book/MainScene.h"

#include "core/Debugger.h"
#include "core/Shared.h"
#include "device/NativeManager.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Log.h"
#include "screens/book/Documents.h"
#include "screens/book/IMenuScene.h"
#include "screens/book/PageTurn.h"
#include "screens/book/Transitions.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/KeyLayer.h"

using namespace pelio2d;
using zu::CallFunc;
using zu::Shared;

namespace {

/// From the edges of the screen to the middle of a button.
constexpr float arrowMargin = 81, contentButtonMargin = 62;

zu::MenuItemSprite* makeButton(const std::string& picture, bool flipped, const char* name, std::function<void()> action)
{
    // Either picture may be missing, which gives a null sprite. Flipping lets one drawing serve
    // both directions.
    Sprite* looks[] = {Sprite::create(picture + ".png"), Sprite::create(picture + "_hover.png")};
    for (Sprite* look : looks)
        if (look)
            look->setFlippedX(flipped);
    zu::MenuItemSprite* button = zu::MenuItemSprite::create(looks[0], looks[1], [action](Object*) { action(); });
    button->setName(name);
    return button;
}

} // namespace

Scene* MainScene::scene()
{
    MainScene* layer = pooled(new MainScene);
    if (!layer->init())
        return nullptr;
    Scene* scene = Scene::create();
    scene->addChild(layer);
    return scene;
}

MainScene::~MainScene()
{
    logLine("----- ~MainScene()");
}

Rect MainScene::visibleArea()
{
    return pelio2d::Director::shared().visibleArea();
}

// Accepts null, so callers need not check for nodes that may not exist.
void MainScene::setShown(Node* node, bool on)
{
    if (node)
        node->setVisible(on);
}

void MainScene::onEnter()
{
    GameScene::onEnter();
    zu::takeKeys(this, zu::KeyLayer::Scene);
    keyboardEnabled = true;

    // The buttons come before the page, whose first event may already move them.
    for (Arrow* arrow : {&rightArrow, &leftArrow})
        if ((arrow->glow =
                 zu::place(*this, DUD::Player::create("buttons/pb_glow.dud", 1), placeOf(*arrow, true), glowZ)))
            arrow->glow->setAnchorPoint({0.5f, 0.5f});
    pageMenu = zu::place(*this, createMenu(), visibleArea().centre(), menuZ);
    // The buttons exist from here on, so wishes to hide an arrow that were noted in these flags
    // can be carried out.
    if (willHideArrowNext)
        hideArrowNext();
    if (willHideArrowPrev)
        hideArrowPrev();
    if (zu::Debugger::hidesButtons())
        setArrowsBtnsInvisible();

    // The first page has no transition that would end in `deleteOldPage`, so its touches and its
    // "startPage" are seen to here. `showPage` leaves touches off.
    if (RML* first = makeEssentialDocumentNode("rml/page1.rml", *this)) {
        showPage(first, PageTurn::makeGrid({}));
        first->setTouchesEnabled(true);
        sendToPage("startPage");
    }
}

void MainScene::onExit()
{
    zu::releaseKeys(this);
    // Set before the event, so that a page asked for in its handler is refused by `replaceScene`.
    isLeaving = true;
    sendToPage("onExit");
    GameScene::onExit();
}

void MainScene::update(float seconds)
{
    // Before the base class updates, so that nodes a script has removed are back in the tree by
    // then.
    restoreChildren();
    GameScene::update(seconds);
}

/// Without its page or its buttons the child could not go on.
void MainScene::restoreChildren()
{
    // Only a node without any parent is put back. One that was moved elsewhere stays there.
    const auto restore = [](Node* parent, Node* child) {
        if (parent && child && !child->getParent())
            parent->addChild(child);
    };
    restore(currentGrid, currentPage);
    for (Node* child :
         std::initializer_list<Node*>{currentGrid, pageMenu, contentView, focusNode, rightArrow.glow, leftArrow.glow})
        restore(this, child);
}

// Pages

void MainScene::connect(RML& document)
{
    document.setReplaceSceneCallback(
        whileAlive(this, [this](const std::string& path, int code) { replaceScene(path, code); }));
    // Touches stay off until the page is started, so the child cannot act on a page that is still
    // moving in.
    document.setTouchesEnabled(false);
}

// Changes nothing in the scene. When the document raises an error, the current page and grid are
// still in place.
MainScene::LoadedPage MainScene::loadScene(const std::string& path)
{
    logLine("loadscene");
    GridNode* grid = PageTurn::makeGrid({});
    logLine("rml load");
    return {makeDocumentNode(path, *this), grid};
}

// The leaving page and grid move to `oldPage` and `oldGrid`, and both grids stay in the scene
// until `deleteOldPage`. An earlier transition must be finished first, or its old grid would be
// forgotten here without being removed.
void MainScene::showPage(RML* page, GridNode* grid)
{
    connect(*page);
    oldPage = std::exchange(currentPage, page);
    oldGrid = std::exchange(currentGrid, grid);
    grid->addChild(page);
    addChild(grid, gridZ);
}

void MainScene::sendToPage(const char* event)
{
    if (currentPage)
        currentPage->sendEvent(event);
}

void MainScene::replaceScene(const std::string& path, int transition)
{
    // Finishing puts both grids to rest and sends the current page its "resume" and "startPage",
    // so that it is properly running before it is asked to leave.
    if (transitionEnd)
        finishTransition();
    // The page that has just been started may itself have asked for another, and that is the later wish.
    if (transitionEnd || isLeaving || !currentPage)
        return;

    // The old page hears several events now, and cannot ask for yet another page in them. All come before the next one
    // is loaded, which may read what they store.
    isLeaving = true;
    if (focusNode)
        endController();
    announceLeaving(path, transition);
    pageMenu->setEnabled(false);
    pausePage();
    // `isLeaving` stays true on this way out, so no further page is accepted before the menu
    // comes.
    if (path.empty() || path == "menu")
        return leaveForMenu();
    if (transition == PreviousPage || transition == NextPage)
        sendToPage(transition == NextPage ? "localyticsOnNext" : "localyticsOnPrev");

    LoadedPage next;
    // The next page starts with an empty list. If it cannot be loaded, the old positions are put
    // back for the page that stays.
    std::vector<ControllerAnimPos> oldPositions = std::exchange(animPositions, {});
    try {
        next = loadScene(path);
    } catch (const std::exception& error) {
        logError("The page stays, since the next one cannot be loaded: %s", error.what());
        animPositions = std::move(oldPositions);
    }
    // The page is null only when `loadScene` raised an error, since nothing is assigned then.
    if (!next.page)
        return stayOnPage();
    // Requests are accepted again. One that comes during the transition finishes it first.
    isLeaving = false;
    showPage(next.page, next.grid);
    animate(transition);
}

/// Behind the contents it stays paused. A "resume" that asks for the missing page again would never end.
void MainScene::stayOnPage()
{
    pageMenu->setEnabled(true);
    if (!contentView)
        resumePage();
    isLeaving = false;
}

void MainScene::announceLeaving(const std::string& path, int transition)
{
    // An empty path with `Left` gets the event of the home button, while "menu" counts as going on
    // to the next page. Both stop the play time. Other changes are not announced here.
    if (transition == Fade) {
        sendToPage("changePageFromContentView");
    } else if (transition == Left && (path.empty() || path == "menu")) {
        sendToPage(path.empty() ? "onExitPageByHomeBtn" : "localyticsOnNext");
        zu::PlayTimeServices::current().stop();
    }
}

void MainScene::pausePage()
{
    // Its handler may bring another page, and that one runs.
    const Ref<RML> page = currentPage;
    // Touches go off before the event, but the page is disabled only after it. `resumePage` keeps
    // the mirrored order and enables the page before its event.
    page->setTouchesEnabled(false);
    page->sendEvent("pause");
    page->setEnabled(false);
}

void MainScene::resumePage()
{
    currentPage->setTouchesEnabled(true);
    currentPage->setEnabled(true);
    sendToPage("resume");
}

void MainScene::leaveForMenu()
{
    // The menu is built inside the action, not during the call that came from the page.
    runAction(CallFunc::create([] {
        zu::NativeManager::shared()->replaceScene(
            TransitionPageTurn::create(PageTurn::standardSeconds, IMenuScene::scene(), true), 1);
    }));
}

void MainScene::animate(int transition)
{
    float seconds = PageTurn::standardSeconds;
    // The new grid starts one screen away against the way, and both grids then move along it. On a
    // screen 1024 wide, `Right` gives a way of -1024: the new page starts 1024 right of the centre
    // and pushes the old one out to the left. The transition names the side the new page comes
    // from.
    const auto slide = [&](float x, float y) {
        const Vec2 way(x * visibleArea().size.width, y * visibleArea().size.height);
        currentGrid->setPosition(visibleArea().centre() - way);
        for (const auto& grid : {oldGrid, currentGrid})
            grid->runAction(MoveBy::create(seconds, way));
    };
    switch (transition) {
    case Fade:
        // The contents stay until the end, and a second tap there would start the page twice.
        if (contentView)
            contentView->setTouchesEnabled(false);
        seconds = 0.75f;
        oldGrid->setZ(lowGridZ);
        oldGrid->setOpacity(0);
        oldGrid->runAction(FadeIn::create(seconds));
        break;
    case Right:
    case Left:
        slide(transition == Right ? -1 : 1, 0);
        break;
    case Up:
    case Down:
        slide(0, transition == Up ? -1 : 1);
        break;
    case PreviousPage:
        oldGrid->setZ(lowGridZ);
        // The new page is put into the fully turned state at once, and the reversed turn lays it
        // down from there.
        PageTurn::update(*currentGrid, 1);
        currentGrid->runAction(PageTurn::create(seconds)->reverse());
        break;
    case NextPage:
        oldGrid->setZ(highGridZ);
        oldGrid->runAction(PageTurn::create(seconds));
        break;
    default:
        // An unknown transition has no motion, but still goes through the timer below, so that the
        // page is started in the same way as after the others.
        seconds = 0;
        if (const Ref<RML> view = releaseContentView())
            view->removeFromParentAndCleanup(false);
    }
    // On the scene, not on a grid, which a script may remove.
    runningTransition = transition;
    // Kept in a member so that `deleteOldPage` can stop the timer when the transition is cut
    // short. While it is set, a transition counts as running.
    transitionEnd = Sequence::create({Delay::create(seconds), CallFunc::create([this] { finishTransition(); })});
    runAction(transitionEnd);
}

void MainScene::finishTransition()
{
    // Read before `deleteOldPage`, whose events may start another transition and overwrite the
    // member.
    const bool closesContents = runningTransition == Fade;
    deleteOldPage();
    if (closesContents)
        hideContentView();
}

void MainScene::deleteOldPage()
{
    // Cleared before the events below, so that a page asked for in them does not try to finish
    // this transition again. The reference keeps the action alive while it is stopped, perhaps
    // from within its own call.
    if (const Ref<Action> timer = std::exchange(transitionEnd, nullptr))
        stopAction(timer);
    // When the transition is cut short, the grid may be halfway along or bent. These steps bring
    // it to where the full motion would have ended.
    currentGrid->stopActions();
    currentGrid->setPosition(visibleArea().centre());
    currentGrid->flatten();
    pageMenu->setEnabled(true);
    oldPage = nullptr;
    if (const Ref<GridNode> grid = std::exchange(oldGrid, nullptr))
        grid->removeFromParentAndCleanup(false);

    // The reference keeps the page alive during its own event, which may replace it.
    const Ref<RML> page = currentPage;
    page->sendEvent("resume");
    // The "resume" handler may have brought another page or begun the way to the menu. This page
    // must then not be started.
    if (page != currentPage || isLeaving)
        return;
    page->setTouchesEnabled(true);
    page->sendEvent("startPage");
}

void MainScene::saveScreenshot()
{
    currentGrid->saveScreenshot();
}

void MainScene::sendAchievements(int level)
{
    Shared::sendAchievements(level);
}

// Buttons

Menu* MainScene::createMenu()
{
    // The menu sits at the centre of the visible area, so its buttons are placed relative to that.
    // On an area of 1024 by 768 the corner is (512, 384), and an arrow with side 1 gets x = 512 -
    // 81 = 431 and y = 384 - 150 = 234.
    const Vec2 corner = visibleArea().topRight() - visibleArea().centre();
    for (Arrow* arrow : {&rightArrow, &leftArrow}) {
        // The picture and the tag go with the side of the screen, the name and the action with the
        // reading direction.
        const bool isNext = arrow == &nextArrow();
        arrow->button = makeButton("buttons/button_arrow", arrow == &leftArrow, isNext ? "next" : "previous",
                                   [this, isNext] { isNext ? onNextButton() : onPreviousButton(); });
        arrow->button->setPosition(arrow->side * (corner.x - arrowMargin), corner.y - 150);
        arrow->button->setTag(arrow == &rightArrow ? 1234567 : 2234567);
    }
    contentButton = makeButton("buttons/button_menu", Shared::isRtlActive(), "contents", [this] { onContentButton(); });
    contentButton->setPosition(nextArrow().side * (corner.x - contentButtonMargin), corner.y - contentButtonMargin);
    return Menu::create({rightArrow.button, leftArrow.button, contentButton});
}

void MainScene::sendButtonEvent(const char* event)
{
    // Touches are off while a page is paused or moving in, so a button pressed then does nothing.
    if (currentPage && currentPage->getTouchesEnabled())
        sendToPage(event);
}

void MainScene::onArrow(const char* event)
{
    if (rightArrow.glow)
        rightArrow.glow->stop(DUD::Core::ANIM_SEEK_START);
    sendButtonEvent(event);
}

bool MainScene::isNextOnTheLeft()
{
    return Shared::isRtlActive();
}

// In coordinates of the scene. A hidden arrow lies as far below the lower edge as a shown one lies
// above it: on an area 1024 wide from (0, 0), side 1 gives (943, 81) or (943, -81).
Vec2 MainScene::placeOf(const Arrow& arrow, bool shown)
{
    const Rect area = visibleArea();
    return {area.getMidX() + arrow.side * (area.size.width / 2 - arrowMargin),
            area.getMinY() + (shown ? arrowMargin : -arrowMargin)};
}

void MainScene::slideArrow(Arrow& arrow, bool in)
{
    constexpr float seconds = 0.8f;
    const Vec2 place = placeOf(arrow, in);
    if (arrow.glow) {
        arrow.glow->stopActions();
        arrow.glow->runAction(MoveTo::create(seconds, place));
    }
    // An earlier slide in would enable the arrow after this one.
    MenuItem* button = arrow.button;
    button->stopActions();
    // Disabled in both directions. An arrow sliding in takes presses only once it has arrived, and
    // one sliding out stays disabled.
    button->setEnabled(false);
    button->runAction(Sequence::create(
        {MoveTo::create(seconds, place - visibleArea().centre()), CallFunc::create([=] { button->setEnabled(in); })}));
}

void MainScene::hideArrowNow(Arrow& arrow)
{
    const Vec2 place = placeOf(arrow, false);
    if (arrow.glow) {
        arrow.glow->stopActions();
        arrow.glow->setPosition(place);
    }
    // A slide still running would move the button on from here, and one leading in would enable it
    // at its end.
    arrow.button->stopActions();
    // The glow is a child of the scene, the button one of the centred menu, hence the subtraction
    // for the button alone.
    arrow.button->setPosition(place - visibleArea().centre());
    arrow.button->setEnabled(false);
}

void MainScene::setArrowsBtnsInvisible()
{
    // The nodes only turn transparent. Their places and whether they are enabled stay as they are.
    for (Node* node : std::initializer_list<Node*>{rightArrow.button, leftArrow.button, rightArrow.glow, leftArrow.glow,
                                                   contentButton})
        if (node)
            node->setOpacity(0);
}
