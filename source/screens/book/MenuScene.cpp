/*
 * Shows the book's menu and leads from it to the settings and into the book. onEnter() builds the
 * button bar and the document, whose script then calls the menu's operations: showButtons() brings
 * the title and the bar and starts the update flow, and sendToNext() turns the page to MainScene.
 * In the other direction, sendEvent() tells the script about keys, settings and the automatic
 * start. keyboardEnabled gates the key handling, while isOpening and isLocked decide whether it
 * may be switched on after the delay in showButtons().
 */
#include "screens/book/MenuScene.h"

#include "core/Services.h"
#include "core/Shared.h"
#include "core/Utilities.h"
#include "device/KLocalytics.h"
#include "device/NativeManager.h"
#include "document/style/StyleSheet.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "screens/book/Documents.h"
#include "screens/book/Focus.h"
#include "screens/book/MainScene.h"
#include "screens/book/PageTurn.h"
#include "screens/book/SplashScene.h"
#include "screens/book/Transitions.h"
#include "screens/settings/Settings.h"
#include "services/updater/ReleaseNotesDialog.h"
#include "sound/SoundsController.h"
#include "ui/dialogs/AlertDialog2.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/KeyLayer.h"

using namespace pelio2d;
using zu::CallFunc;
using zu::KLocalytics;
using zu::Shared;

namespace {

// The document and the bar share one level; the focus has to lie above both.
constexpr int documentZ = 6, focusZ = 10000000;
/// The focus target that stands for the document's own play button.
constexpr int playButtonId = 10;

Rect visibleArea()
{
    return pelio2d::Director::shared().visibleArea();
}

Action* after(float seconds, std::function<void()> function)
{
    return Sequence::create({Delay::create(seconds), CallFunc::create(std::move(function))});
}

/// From the middle of the document.
float titleShift()
{
    const std::string& language = Shared::getLang();
    // Tested first, so "ar" gets 10 only while right-to-left layout is not active.
    if (Shared::isRtlActive())
        return -25;
    return language == "ar" || language == "vi" || language == "th" ? 10 : language == "ja" ? 25 : 20;
}

} // namespace

Scene* MenuScene::scene()
{
    MenuScene* layer = pooled(new MenuScene);
    if (!layer->init())
        return nullptr;
    Scene* scene = Scene::create();
    scene->addChild(layer);
    return scene;
}

MenuScene::MenuScene()
{
    setFactory(MenuScene::scene);
    KLocalytics::setDimension("Debug", 0);
    KLocalytics::setDimension(Shared::getLoginEmail().empty() ? "Unregistered" : "Registered", 3);
    KLocalytics::setDimension("Rodizi roz Izov", 2);
}

MenuScene::~MenuScene()
{
    logLine("----- ~MenuScene()");
}

void MenuScene::onEnter()
{
    IMenuScene::onEnter();
    zu::takeKeys(this, zu::KeyLayer::Scene);
    // Keys are claimed now but stay without effect until showButtons() or the end of an update
    // switches them on.
    keyboardEnabled = false;
    zu::SplashFade::hide(1);

    // Made before the document, because the document receives this menu and its script may call
    // operations that use buttonBar.
    buttonBar = createMenuButtons();
    documentNode =
        zu::place(*this, makeEssentialDocumentNode("rml/main_scene.rml", *this), visibleArea().centre(), documentZ);
    if (documentNode)
        documentNode->setAnchorPoint({0.5f, 0.5f});
    addChild(buttonBar, documentZ);
    // Needs documentNode, whose touches it switches off when the language lacks its content.
    lockWithoutContent();
}

zu::StandardButtons* MenuScene::createMenuButtons()
{
    // The lower buttons keep their distance from the middle that they have on a 4:3 screen.
    const float inset = 45 + (visibleArea().size.width - 1024) / 2;
    // At a visible width of 1366 the inset is 45 + 342 / 2 = 216, and at 1024 it is 45. Both
    // offsets are set on the class, ahead of the bar's creation.
    zu::StandardButtons::setForParentsOffset({inset, 60});
    zu::StandardButtons::setMoreGamesIconOffset({inset, 0});

    zu::StandardButtons* bar = zu::StandardButtons::create();
    bar->setEnableMoving(true, false);
    bar->setSoundEnabled(true);
    bar->addButton(zu::STANDARD_BUTTON_SETTINGS, [this](Object*) { onSettingButton(); })->setName("settings");
    bar->addButton(zu::STANDARD_BUTTON_FOR_PARENTS, {});
    bar->addButton(zu::STANDARD_BUTTON_MORE_GAMES, {});
    bar->addStandardAccountControll({}, {}, {});
    return bar;
}

void MenuScene::onSettingButton()
{
    onSettingsOpen(this);
    if (zu::StandardDialog* settings = zu::Settings::create()) {
        settings->setCloseButtonCallback(whileAlive(this, [this] { onSettingsClose(); }));
        settings->open();
    }
}

void MenuScene::onSettingsOpen(Object*)
{
    sendEvent("settingsOpen");
    logLine("dialog opened from accounts");
}

void MenuScene::onSettingsClose()
{
    sendEvent("settingsClose");
    logLine("dialog closed from accounts");
}

void MenuScene::onEnterTransitionDidFinish()
{
    IMenuScene::onEnterTransitionDidFinish();
    logLine("volume1 %f", zu::SoundsController::shared()->getBackgroundMusicVolume());
}

void MenuScene::onExit()
{
    IMenuScene::onExit();
    zu::releaseKeys(this);
}

// Without a document the event is dropped silently, so callers needn't check.
void MenuScene::sendEvent(const char* event)
{
    if (documentNode)
        documentNode->sendEvent(event);
}

void MenuScene::showTitle()
{
    // showButtons() can come more than once. Removing the old label avoids a second title on top
    // of it, and a title hidden by hideTitle() returns as a new, visible one.
    if (titleLabel)
        titleLabel->removeFromParent();
    if (!documentNode)
        return;
    titleLabel = zu::makeLabel(zu::tr["MAINPAGE_TITLE"], getFont(zu::fonts::display), 48, zu::colours::white, 300);
    if (zu::place(*documentNode, titleLabel.get(), zu::middleOf(*documentNode) + Vec2(titleShift(), 20)))
        titleLabel->setShadow({3, -2}, 0.8f, 0);
}

void MenuScene::hideTitle()
{
    if (titleLabel)
        titleLabel->setVisible(false);
}

void MenuScene::showButtons()
{
    showTitle();
    // The value defaults to true and is cleared at once, so only the first call takes the short
    // way: no bar, no update, no keys, and the book opens after 1.5 seconds.
    const bool isFirst = UserDefaults::getBool(isFirstRun, true);
    UserDefaults::setBool(isFirstRun, false);
    if (isFirst) {
        keyboardEnabled = false;
        return runAction(after(1.5f, [this] { continueToBook(); }));
    }
    // The flags are read when the half second is over, not when the action is queued, so a book
    // opened or a lock lifted in between still counts.
    runAction(after(0.5f, [this] { enableKeyboard(!isOpening && !isLocked); }));
    buttonBar->moveIn();
    // A build that only this update brings to light waits for the next menu.
    const bool hasNews = zu::ReleaseNotesDialog::isDue();
    updaterInvocation();
    if (hasNews)
        announceNewBuild();
}

void MenuScene::hideButtons()
{
    buttonBar->moveOut();
}

void MenuScene::hideButtonsNow()
{
    buttonBar->moveOutNow();
}

void MenuScene::continueToBook()
{
    removeUpdater();
    sendEvent("autoOpenBook");
}

void MenuScene::onPlayButton()
{
    // Key input and a running update end before the play-time check, which gets goToMenu() as a
    // callback, the way to a fresh menu.
    keyboardEnabled = false;
    removeUpdater();
    zu::PlayTimeServices::current().checkTimeout("Main Menu", SplashScene::goToMenu, {});
}

void MenuScene::sendToNext()
{
    // Tests and sets in one step, so a second request during the page turn is ignored. The flag
    // stays true for the rest of this menu's life, and showButtons() and
    // updaterDownloadedCallback() read it to keep the keys off.
    if (std::exchange(isOpening, true))
        return;
    Folio::Core::StyleSheet::ClearCache();
    // The last argument of the transition is false for a forward turn: the menu is the page that
    // turns away.
    zu::NativeManager::shared()->replaceScene(
        TransitionPageTurn::create(PageTurn::standardSeconds, MainScene::scene(), false), 1);
}

void MenuScene::hideArrowNext()
{
    MainScene::willHideArrowNext = true;
}

void MenuScene::hideArrowPrev()
{
    MainScene::willHideArrowPrev = true;
}

void MenuScene::showExitDialog()
{
    zu::AlertDialog2::create(this, exitDialogClosed, zu::tr["LABEL_DIALOG_EXIT"], zu::tr["LABEL_ATTENTION"])
        ->showNegativeButton(zu::colours::grey)
        ->showPositiveButton(zu::colours::teal)
        ->show(false);
}

void MenuScene::exitDialogClosed(bool yes)
{
    if (yes)
        pelio2d::Director::shared().end();
}

// Returns true even while the keys are off and the document hears nothing.
bool MenuScene::backPressed()
{
    if (keyboardEnabled)
        sendEvent("backkey");
    return true;
}

bool MenuScene::keyPressed(int code)
{
    logLine("RML::keyPressed ZU keys");
    // The range check holds only as long as the arrow codes lie between Left and Centre.
    if (!keyboardEnabled || code < KeyCode::Left || code > KeyCode::Centre)
        return false;
    if (code == KeyCode::Centre) {
        // Before the first arrow key focusIds is empty, so this press does nothing, though the key
        // still counts as handled.
        simulatePressButton(focusIndex);
    } else if (focusNode) {
        const int count = int(focusIds.size()), step = code == KeyCode::Left || code == KeyCode::Up ? -1 : 1;
        // Adding count keeps the remainder from going negative: with two targets, a step of -1
        // from index 0 gives (0 + 2 - 1) % 2 = 1. The count can't be zero here, since focusIds is
        // filled whenever focusNode is set.
        setFocus((focusIndex + count + step) % count);
    } else {
        focusNode = zu::place(*this, zu::KeyController::createFocus(), visibleArea().centre(), focusZ);
        // The two ids must differ, because setFocus() and simulatePressButton() tell the targets
        // apart by id.
        focusIds = {playButtonId, zu::STANDARD_BUTTON_SETTINGS};
        setFocus(0);
    }
    return true;
}

void MenuScene::setFocus(int index)
{
    if (!focusNode || index < 0 || index >= int(focusIds.size()))
        return;
    focusIndex = index;
    // The play button belongs to the document, so the bar can't tell its place. Its frame is
    // fixed: 150 below the centre, 232 by 232.
    if (const int id = focusIds[size_t(index)]; id == playButtonId)
        moveFocus(*focusNode, visibleArea().centre() + Vec2(0, -150), {232, 232});
    else
        moveFocus(*focusNode, buttonBar->getButtonPosition(id), buttonBar->getButtonSize(id));
}

void MenuScene::simulatePressButton(int index)
{
    if (index < 0 || index >= int(focusIds.size()))
        return;
    // Takes the whole list away along with the focus. A second press then finds no target, and the
    // next arrow key starts again at the play button.
    const int id = std::exchange(focusIds, {})[size_t(index)];
    if (const Ref<Node> focus = std::exchange(focusNode, nullptr))
        focus->removeFromParent();
    // Whatever isn't the play button is taken for the settings, the one other target; a third id
    // in focusIds would need its own branch.
    if (id != playButtonId) {
        logLine("MenuScene::simulatePressButton: onSettings");
        return buttonBar->simulatePressButton(zu::STANDARD_BUTTON_SETTINGS);
    }
    logLine("MenuScene::simulatePressButton: onPlayButton");
    sendEvent("simulatePlayBtnPressed");
    keyboardEnabled = false;
}
