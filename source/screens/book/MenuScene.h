#pragma once

#include "core/KeyDelegate.h"
#include "pages/RML.h"
#include "screens/book/IMenuScene.h"
#include "screens/buttonbar/StandardButtons.h"
#include "ui/widgets/BackKeyController.h"
#include "ui/widgets/Label.h"

#include <vector>

/// The book's main menu: the document "rml/main_scene.rml" with the title on it, and the button bar.
///
/// The document's script drives it through the operations of `IMenuScene`. On the very first run it opens the book by
/// itself.
class MenuScene : public IMenuScene, public zu::KeyDelegate, public zu::BackKeyDelegate {
public:
    static pelio2d::Scene* scene();
    ~MenuScene() override;

    /// Asks the play-time limit. It doesn't open the book.
    void onPlayButton() override;
    void onOpenBook() override { sendToNext(); }
    void hideButtons() override;
    void hideButtonsNow() override;
    void showButtons() override;
    void hideTitle() override;
    /// For every later page scene.
    void hideArrowNext() override;
    void hideArrowPrev() override;
    void showExitDialog() override;

    zu::StandardButtons* createMenuButtons();
    /// Opens the settings behind the parental gate.
    virtual void onSettingButton();
    /// These two tell the document. It hears of no closing by the back key.
    virtual void onSettingsOpen(pelio2d::Object* sender);
    virtual void onSettingsClose();
    /// Enables the bar again.
    void closeCallback() { buttonBar->enableMenu(); }

    void showTitle();
    void continueToBook();
    void sendToNext();
    static void exitDialogClosed(bool yes);

    /// The update flow, in MenuSceneUpdate.cpp. In a right-to-left language whose content is missing, the document
    /// takes no input until it is there, and the menu goes back to the earlier language when it does not come.
    void updaterInvocation();
    /// The release notes wait until no update runs and nothing covers the menu.
    void announceNewBuild();
    void updaterCallback();
    void updaterDownloadedCallback();
    void firstRunUpdaterCallback();

    /// The first arrow key shows a focus, and the centre key presses what it is on.
    bool keyPressed(int code) override;
    bool backPressed() override;
    void enableKeyboard(bool on) { keyboardEnabled = on; }
    /// By the index of a target; both ignore one that isn't there.
    void setFocus(int index);
    void simulatePressButton(int index);

    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void onExit() override;

private:
    static constexpr auto isFirstRun = "isFirstRun";

    MenuScene();
    void sendEvent(const char* event);
    void lockWithoutContent();
    void removeUpdater();

    pelio2d::Ref<zu::StandardButtons> buttonBar;
    pelio2d::Ref<RML> documentNode;
    pelio2d::Ref<zu::Label> titleLabel;
    pelio2d::Ref<pelio2d::Node> focusNode;
    std::vector<int> focusIds;
    int focusIndex = 0;
    bool keyboardEnabled = false, isOpening = false, isLocked = false;
};
