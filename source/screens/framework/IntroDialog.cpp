/*
 * Shows the introduction, a card of slides over a dimmed layer, once per installation unless the
 * debugger repeats it. The static show decides whether it is due, builds the whole dialog hidden
 * and lets it appear after a delay; otherwise it may offer an update notice. All slides exist from
 * the start, and turn is the one place that changes the current slide, the dot and the visible
 * buttons. Moving forward also hides the next button to be used until reveal has run its delay.
 * The ways to close it meet in dismiss, which acts only once.
 */
#include "screens/framework/IntroDialog.h"

#include "core/AppLifeController.h"
#include "core/DataStorage.h"
#include "core/Debugger.h"
#include "core/Shared.h"
#include "core/TimestampTimer.h"
#include "core/Utilities.h"
#include "device/NativeManager.h"
#include "device/PLFlurry.h"
#include "device/ProgressWheel.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/SpriteSheets.h"
#include "platform/package/UserDefaults.h"
#include "screens/framework/DiplomaData.h"
#include "screens/framework/Pictures.h"
#include "services/accounts/KavoAccountController.h"
#include "services/updater/BuildNumbers.h"
#include "services/updater/ReleaseNotesDialog.h"
#include "ui/dialogs/AlertDialog2.h"
#include "ui/dialogs/DialogTools.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/KeyLayer.h"
#include "ui/widgets/ScissorNode.h"

namespace zu {

using namespace pelio2d;

namespace {

// The first key is stored persistently and marks the introduction as shown. The second is kept in
// TempData and tells how the child left it.
constexpr auto introShownKey = "gameIntroShowed", exitActionKey = "introExitAction";
constexpr auto durationEvent = "INTRO duration", lastSlideTimer = "slide3time";
constexpr Size panelSize(817, 759);
constexpr RgbColour ink(81, 81, 81);
constexpr float turnSeconds = 0.2f;

/// The slide without a picture of its own shows the book's artwork, and leaves the rest of the width to its text.
constexpr struct Slide {
    const char* picture;
    Vec2 anchor, position;
    // Wrapping widths of the three paragraphs. makePage takes the width of the artwork off them,
    // where it is shown.
    float paragraphWidths[3];
} slides[] = {{"images/intro/img-2.png", {1, 0.5f}, {378, -90}, {371, 300, 300}},
              {nullptr, {1, 1}, {338, 80}, {687, 687, 687}},
              {"images/intro/img-1.png", {1, 0.5f}, {413, -80}, {390, 260, 310}}};

Vec2 dotPosition(int slide)
{
    // Slides 0, 1 and 2 give x = -30, 0 and 30, which centres the row only for three slides.
    return Vec2(30 * (slide - 1), -329);
}

void logClose(const char* action)
{
    PLFlurry::logEvent("INTRO - CLOSE", "action", action, false);
}

void setShown(Node* node, bool shown)
{
    if (node)
        node->setVisible(shown);
}

void glide(Node* node, const Vec2& to)
{
    if (!node)
        return;
    // A quick second turn can arrive while the last one is still moving, and two moves on one node
    // would work against each other.
    node->stopActions();
    node->runAction(MoveTo::create(turnSeconds, to));
}

template <class T>
T* anchored(T* node, const Vec2& anchor)
{
    // Passes null through, so a created node can be anchored and placed in one expression.
    if (node)
        node->setAnchorPoint(anchor);
    return node;
}

void addTitle(Node& page, const std::string& key)
{
    constexpr Vec2 top(0, 313);
    constexpr Size box(640, 170);
    Label* title = makeLabel(tr[key], getFont(fonts::displayRegular), 44, ink);
    // The title hangs from its top edge at 313 in a box 170 high, so the line below it is drawn at
    // 143.
    if (place(page, anchored(title, {0.5f, 1}), top)) {
        title->setBox(box);
        title->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
    }
    auto* line = DialogTools::ColoredRect::create({777, 1}, FloatColour(ByteColour(ink, 128)));
    place(page, anchored(line, {}), top - Vec2(388, box.height));
}

SlidePage* makePage(int index)
{
    const Slide& slide = slides[index];
    // The translation keys count from 1: index 0 reads "LABEL_INTRO_PAGE1_TITLE".
    const std::string keys = "LABEL_INTRO_PAGE" + std::to_string(index + 1);
    SlidePage* page = SlidePage::create();
    addTitle(*page, keys + "_TITLE");

    const bool showsArtwork = !slide.picture;
    Sprite* picture = showsArtwork ? webpOrPng("intro/art") : spriteOrWarning(slide.picture);
    place(*page, anchored(picture, slide.anchor), slide.position);
    if (showsArtwork && !picture)
        assertionFailed(
            "You dont have artwork for your game for intro screen. You need to copy it to SD(HD)/intro/art.png",
            __FILE__, __func__, __LINE__);

    // Artwork 300 wide leaves 687 - 300 = 387 for the text. If it is missing, the text keeps the
    // full width.
    const float artworkWidth = showsArtwork && picture ? picture->getContentSize().width : 0;
    const float offset = showsArtwork ? translatedNumber("intro_page_2_text_offset", 0) : 0;
    // The translators' offset raises the start and also narrows the first gap by half of itself.
    // With an offset of 30 and a first paragraph 50 high, the text starts at 140 and the second
    // paragraph at 140 - (50 + 20 - 15) = 85.
    Vec2 position(-368, 110 + offset);
    for (int i = 0; i < 3; i++) {
        const std::string text = "\u2022" + tr[keys + "_PARAGRAPH" + std::to_string(i + 1)].getText();
        Label* paragraph =
            makeLabel(text, getFont(fonts::displayRegular), 22, ink, slide.paragraphWidths[i] - artworkWidth);
        // A paragraph without a label takes up no room.
        if (!place(*page, anchored(paragraph, {0, 1}), position))
            continue;
        paragraph->setAlignment(HorizontalAlignment::Left);
        position.y -= paragraph->getContentSize().height + 20 - (i == 0 ? offset / 2 : 0);
    }
    return page;
}

MenuItem* makeTextButton(const char* key, SenderCallback callback)
{
    Button9png* button = Button9png::create("images/gw_ui/button.png", "images/gw_ui/button-hover.png",
                                            std::move(callback), Rect(), Rect());
    Label* label = makeLabel(tr[key], getFont(fonts::displayRegular), 20, colours::white);
    // The label is attached only if both parts exist; addActions tests the button that is
    // returned.
    if (button && label) {
        label->setShadow({-0.5f, -0.7f}, 0.8f, 0);
        button->setLabel(label, 20, 12, true);
    }
    return button;
}

MenuItem* makeStoreButton(SenderCallback callback)
{
    const std::string badge =
        NativeManager::shared()->isAmazon() ? "images/store/btn_amazonstore" : "images/store/btn_playstore";
    return MenuItemSprite::create(spriteOrWarning(badge + "_normal.png"), spriteOrWarning(badge + "_hover.png"),
                                  std::move(callback));
}

} // namespace

SlidePage* SlidePage::create()
{
    auto* page = pooled(new SlidePage);
    return page->init() ? page : nullptr;
}

// Wraps a method as a callback with the method's own argument list, so one helper serves buttons,
// the parental lock and actions.
template <class... Arguments>
std::function<void(Arguments...)> IntroDialog::bind(void (IntroDialog::*method)(Arguments...))
{
    return whileAlive(this, [this, method](Arguments... arguments) { (this->*method)(arguments...); });
}

IntroDialog* IntroDialog::show(Node* parent, SenderCallback onShown, SenderCallback onClose)
{
    // When the introduction isn't due, the caller gets null and neither callback is ever called,
    // so it has to go on by itself.
    if (bool(PersistentData(introShownKey, false)) && !Debugger::repeatsIntro()) {
        showUpdateNotice(*parent);
        return nullptr;
    }
    PLFlurry::logEvent(durationEvent, true);
    auto* dialog = pooled(new IntroDialog);
    dialog->parentNode = parent;
    dialog->onClose = std::move(onClose);
    SpriteSheets::add("images/general1.plist");
    dialog->initDialog();
    dialog->setVisible(false);
    parent->addChild(dialog, 9999);
    // The caller's callback runs while the dialog is still hidden, and only then is it made
    // visible.
    const auto appear = [dialog, onShown] {
        callBack(onShown, dialog);
        dialog->setVisible(true);
    };
    // The parent runs the delay, not the dialog.
    parent->runAction(Sequence::create({Delay::create(1.2f), CallFunc::create(whileAlive(dialog, appear))}));
    return dialog;
}

void IntroDialog::show()
{
    // Brings back a dialog that was taken out of the tree. It does nothing while the dialog still
    // has a parent, or once the original one is gone.
    if (const Ref<Node> parent = parentNode.lock(); parent && !getParent())
        parent->addChild(this, 99999);
}

bool IntroDialog::initDialog()
{
    // Marked as shown when it is built, not when it is closed, so leaving the application halfway
    // doesn't bring it back.
    PersistentData[introShownKey] = true;
    if (!initWithColour({0, 0, 0, 168}))
        return false;
    addCard();
    addNavigation();
    for (int i = 0; i < slideCount; i++) {
        // The slides lie on top of each other at the centre of the card, with only the first one
        // visible.
        pages[i] = place(*card, makePage(i), {}, 9999);
        pages[i]->setVisible(i == 0);
        place(*card, spriteOrWarning("images/gw_ui/list.png"), dotPosition(i));
    }
    activeDot = place(*card, spriteOrWarning("images/gw_ui/list-active.png"), dotPosition(0));
    addActions(*pages[lastSlide]);
    // Both buttons start disabled, and enableButton frees them after the short fade. The close
    // button remains hidden until turn reaches the last slide.
    if (nextItem && closeItem) {
        nextItem->setEnabled(false);
        closeItem->setEnabled(false);
        nextItem->setOpacity(0);
        nextItem->runAction(
            Sequence::create({FadeIn::create(0.05f), CallFunc::create(bind(&IntroDialog::enableButton))}));
    }
    return true;
}

void IntroDialog::addCard()
{
    const pelio2d::Director& director = pelio2d::Director::shared();
    const Rect visible = director.visibleArea();
    setContentSize(visible.size);
    setPosition(visible.origin);

    ScissorNode* clip = ScissorNode::create();
    // The card's origin is its centre, and slides, dots and buttons are all placed relative to it.
    // The clip is as wide as a slide's travel, so a slide that has moved 817 aside is cut off
    // entirely and needn't be hidden.
    clip->setScissorStartPoint({-408, -389});
    clip->setContentSize({817, 779});
    // Shrinks the whole card together when less than the design height is visible.
    clip->setScale(visible.size.height / director.windowSize().height);
    card = place(*this, clip, middleOf(*this));
    place(*card, DialogTools::ColoredRect::create(panelSize, {1, 1, 1, 1}), {0, -20});

    constexpr Size barSize(821, 76);
    if (Node* bar = anchored(NinePatch::create("images/gw_ui/nav.png"), {0.5f, 0})) {
        bar->setContentSize(barSize);
        // Anchored at its bottom edge, so subtracting its height puts its top at the upper end of
        // the design height.
        place(*card, bar, {0, director.windowSize().height / 2 - barSize.height});
    }
}

void IntroDialog::addNavigation()
{
    navigation = place(*card, MMenu::create(), {});
    navigation->setSoundEnabled(true);
    navigation->setTag(5143);
    const auto add = [&](const std::string& glyph, const char* name, int tag, const Vec2& position, uint8_t pressedGrey,
                         void (IntroDialog::*action)(Object*)) {
        MenuItemText* item = MenuItemText::create(glyph, bind(action), {96, 96}, 48, colours::white, fonts::icons);
        // The comparison gives 1 or 0: buttons on the right are anchored by their right edge,
        // those on the left by their left edge.
        if (place(*navigation, anchored(item, Vec2(position.x > 0, 0.5f)), position)) {
            item->setSelectedFontColor({pressedGrey, pressedGrey, pressedGrey});
            item->setCascadesOpacity(true);
            item->setName(name);
            item->setTag(tag);
        }
        return item;
    };
    backItem = add("\uF053", "intro-back", -1, {-423, 346}, 140, &IntroDialog::previousSlide);
    // Shares its corner with the close button, so turn must show only one of the two.
    nextItem = add("\uF054", "intro-next", 5142, {423, 346}, 140, &IntroDialog::nextSlide);
    closeItem = add("\uF00D", "intro-close", 5144, {423, 349}, 166, &IntroDialog::closeCallback);
    setShown(backItem, false);
    setShown(closeItem, false);
}

void IntroDialog::addActions(Node& page)
{
    const SenderCallback openCompanion = bind(&IntroDialog::onClickGtw);
    // With the companion application installed the button opens it; otherwise a store badge takes
    // its place. Both lead to onClickGtw.
    MenuItem* companion = KavoAccountController::hasGtw()
                              ? makeTextButton("LABEL_ACCOUNTS_BUTTON_GOTO_GATEWAY", openCompanion)
                              : makeStoreButton(openCompanion);
    MenuItem* toGame =
        makeTextButton("LABEL_ACCOUNTS_BUTTON_GOTO_GAME", whileAlive(this, [this](Object*) { onGoToGame(); }));
    if (!companion || !toGame)
        return logWarning("The pictures of the introduction's buttons are missing");

    const Size size = companion->getContentSize();
    // Lines up the right edge at 333 whatever the width: a button 200 wide is centred at 233.
    const Vec2 position(333 - size.width / 2, -220);
    MMenu* menu = place(page, MMenu::create(), {}, 2);
    // With both buttons 60 high, this one lies 30 + 45 + 5 = 80 below the companion.
    place(*menu, toGame, position - Vec2(0, toGame->getContentSize().height / 2 + size.height * 0.75f + 5));
    place(*menu, companion, position)->setName("intro-companion");
}

void IntroDialog::onEnter()
{
    ColourLayer::onEnter();
    takeKeys(this, KeyLayer::Introduction);
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
}

void IntroDialog::onExit()
{
    ColourLayer::onExit();
    // The dialog may leave while reveal is still waiting, and the action that would hide the wheel
    // can't be relied on after that.
    hideProgressWheel();
    releaseKeys(this);
    AppLifeController::get().removeListener(this);
}

void IntroDialog::turn(int step)
{
    // The step is 1 or -1, and the callers make sure that the new index exists. Going from slide 0
    // to 1, page 0 glides to x = -817 while page 1 is set at 817 and glides to 0. For -1 the
    // directions are reversed.
    glide(pages[slide], {-step * panelSize.width, 0});
    slide += step;
    pages[slide]->setVisible(true);
    pages[slide]->setPosition(step * panelSize.width, 0);
    glide(pages[slide], {});
    glide(activeDot, dotPosition(slide));
    setShown(backItem, slide > 0);
    setShown(nextItem, slide < lastSlide);
    setShown(closeItem, slide == lastSlide);
}

void IntroDialog::nextSlide(Object* sender)
{
    // Going forward from the last slide closes the introduction.
    if (slide == lastSlide) {
        PLFlurry::logEvent("X_intro close swipe");
        return dismiss();
    }
    // A null sender means that no button was pressed, so the button's event isn't logged.
    if (sender)
        PLFlurry::logEvent("INTRO - NEXT");
    turn(1);
    // The timer runs from the moment the last slide opens, and dismiss reads it.
    if (slide == lastSlide)
        TimestampTimer::setTimer(lastSlideTimer);
    reveal(slide == lastSlide ? closeItem : nextItem);
}

void IntroDialog::previousSlide(Object* sender)
{
    hideProgressWheel();
    if (slide == 0)
        return;
    // reveal may have left the next button transparent with its fade still to come, and going back
    // shouldn't wait for that.
    if (nextItem)
        nextItem->setOpacity(255);
    if (sender)
        PLFlurry::logEvent("INTRO - BACK");
    turn(-1);
}

void IntroDialog::reveal(MenuItemText* item)
{
    if (!item)
        return;
    item->setEnabled(false);
    item->setOpacity(0);
    // Shows the wheel, waits, then hides it, which also enables the buttons, and a fade of no
    // length makes the item opaque at once. With a revealDelay of 0 the wheel isn't shown.
    item->runAction(
        Sequence::create({CallFunc::create(bind(&IntroDialog::showProgressWheel)), Delay::create(revealDelay),
                          CallFunc::create(bind(&IntroDialog::hideProgressWheel)), FadeIn::create(0)}));
}

void IntroDialog::enableButton()
{
    // Enables both regardless of the slide, since turn alone decides which one can be seen.
    for (MenuItemText* item : {nextItem.get(), closeItem.get()})
        if (item)
            item->setEnabled(true);
}

void IntroDialog::showProgressWheel()
{
    if (revealDelay != 0)
        ProgressWheel::show(true);
}

void IntroDialog::hideProgressWheel()
{
    enableButton();
    ProgressWheel::hide();
}

bool IntroDialog::touchBegan(Touch& touch, Event&)
{
    // Only the first finger counts.
    if (touch.id() != 0)
        return false;
    const Rect panel({-panelSize.width / 2, -panelSize.height / 2}, panelSize);
    // The touch is converted to the card's coordinates, where the panel is centred on the origin
    // and spans 408.5 to each side. A touch beside it is logged on each slide but closes only the
    // last.
    if (!panel.containsPoint(card->toNode(touch.location()))) {
        logClose("OUTSIDE");
        if (slide == lastSlide)
            dismiss();
    }
    return true;
}

void IntroDialog::closeCallback(Object*)
{
    logClose("X");
    TempData[exitActionKey] = "X";
    // Run as an action, so that the button's callback can return before the dialog and its menu
    // are removed.
    runAction(CallFunc::create(bind(&IntroDialog::dismiss)));
}

void IntroDialog::onGoToGame()
{
    logClose("GO TO GAME");
    TempData[exitActionKey] = "Go to Game button";
    dismiss();
}

void IntroDialog::onClickGtw(Object*)
{
    TempData[exitActionKey] = KavoAccountController::hasGtw() ? "Gateway Open" : "Gateway Download";
    // Asking doesn't dismiss the introduction; it stays open behind the gate, whatever the answer.
    ParentalLock::ask(ParentalLock::Section::Gateway, bind(&IntroDialog::onParentalLock));
}

void IntroDialog::onParentalLock(bool passed)
{
    PLFlurry::logEvent(gateEvent(KavoAccountController::hasGtw(), passed), "INTRO", "KAVO GATEWAY", false);
    if (passed)
        KavoAccountController::openGtw("");
}

void IntroDialog::dismiss()
{
    if (std::exchange(dismissed, true))
        return;
    // The callback or the removal may drop the last other reference, and this one keeps the object
    // alive until the method ends.
    const Ref<IntroDialog> alive(this);
    PLFlurry::endTimedEvent(durationEvent);
    TimestampTimer::getTimer(lastSlideTimer, true);
    // Emptied before the call, so the callback can't run again and what it captured is released.
    callBack(std::exchange(onClose, nullptr), nullptr);
    removeFromParentAndCleanup(true);
}

void IntroDialog::showUpdateNotice(Node& parent)
{
    if (!ReleaseNotesDialog::isDue())
        return;
    // Recorded and flushed before the alert is created, so this build's notice counts as given
    // even if the alert can't be made or is never answered.
    UserDefaults::setInt(keys::lastNotifiedBuildNumber, UserDefaults::getInt(keys::currentBuildNumber));
    UserDefaults::flush();
    if (AlertDialog2* alert = AlertDialog2::create(&parent, downloadUpgrade, tr["GAME_UPDATED_DIALOG"])) {
        alert->setOKText(tr["GAME_UPDATED_DOWNLOAD"]);
        // Not through `show`: the parent's scene may not be running yet.
        parent.addChild(alert->showOKButton(colours::teal), 10000);
    }
}

void IntroDialog::downloadUpgrade(bool accepted)
{
    // A refusal or a book without a store link opens nothing.
    if (const std::string link = storeLinkOf(diplomaDataOf(Shared::getGameId())); accepted && !link.empty())
        NativeManager::shared()->openUrl(link);
}

} // namespace zu
