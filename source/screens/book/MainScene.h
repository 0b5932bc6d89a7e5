#pragma once

#include "animation/Player.h"
#include "core/AppLifeListener.h"
#include "core/GameScene.h"
#include "core/KeyDelegate.h"
#include "pages/RML.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/widgets/Menu.h"
#include "screens/book/GridNode.h"
#include "ui/widgets/BackKeyController.h"
#include "ui/widgets/Button9png.h"
#include "ui/widgets/MenuItemSprite.h"

#include <array>
#include <string>
#include <vector>

namespace zu {
class StandardDialog;
class UpdaterManager;
} // namespace zu

/// The scene in which the book is read: one page at a time in a grid, two arrows, and the button of the contents.
///
/// Pages decide what happens. The buttons only send them events, and a page's script names the page that takes its
/// place. Scripts can reach every child of the scene, so it holds them all, and puts back what a script has removed.
///
/// MainScene.cpp has pages and arrows, MainSceneContents.cpp the content view with the reading modes,
/// MainSceneDownload.cpp the download of the full content, and MainSceneController.cpp the focus that the keys move.
class MainScene : public zu::GameScene, public zu::AppLifeListener, public zu::KeyDelegate, public zu::BackKeyDelegate {
public:
    /// The codes of `replaceScene`. Any other changes the page without an animation.
    enum Transition { Fade, Right, Left, Up, Down, PreviousPage, NextPage };
    enum Mode { NoMode, ListenAndPlay, Autoplay, ReadAndPlay };
    enum Command { FocusLeft = 1, FocusRight, FocusUp, FocusDown, Press };

    /// A point of the page, y up, where a simulated click starts something. A one-shot point goes once it is pressed.
    struct ControllerAnimPos {
        int x, y;
        bool oneShot;
    };

    static pelio2d::Scene* scene();
    ~MainScene() override;

    /// Set by the menu, for every later page scene.
    inline static bool willHideArrowNext = false, willHideArrowPrev = false;

    // Pages

    /// An empty path, or "menu", leaves the book. A running transition is finished first. A page that cannot be loaded
    /// is logged, and the present one, which was paused already, is resumed.
    void replaceScene(const std::string& path, int transition);
    /// Ends the transition and starts the current page.
    void deleteOldPage();

    void saveScreenshot();
    void sendAchievements(int level);

    // Buttons. The next page lies on the side to which people read. An arrow slides in and out; with "Arrow" first in
    // the name it is gone at once.

    pelio2d::Menu* createMenu();
    void onNextButton() { onArrow("nextpage"); }
    void onPreviousButton() { onArrow("prevpage"); }
    void onContentButton() { sendButtonEvent("contentview"); }
    void onPhotoButton() { sendButtonEvent("photo"); }
    void onSaveButton() { sendButtonEvent("save"); }

    void showNextArrow() { isNextOnTheLeft() ? showLeftArrow() : showRightArrow(); }
    void showPrevArrow() { isNextOnTheLeft() ? showRightArrow() : showLeftArrow(); }
    void hideNextArrow() { isNextOnTheLeft() ? hideLeftArrow() : hideRightArrow(); }
    void hidePrevArrow() { isNextOnTheLeft() ? hideRightArrow() : hideLeftArrow(); }
    void hideArrowNext() { isNextOnTheLeft() ? hideLeftArrowNow() : hideRightArrowNow(); }
    void hideArrowPrev() { isNextOnTheLeft() ? hideRightArrowNow() : hideLeftArrowNow(); }
    void showRightArrow() { slideArrow(rightArrow, true); }
    void showLeftArrow() { slideArrow(leftArrow, true); }
    void hideRightArrow() { slideArrow(rightArrow, false); }
    void hideLeftArrow() { slideArrow(leftArrow, false); }
    void hideRightArrowNow() { hideArrowNow(rightArrow); }
    void hideLeftArrowNow() { hideArrowNow(leftArrow); }
    /// They stay touchable.
    void setArrowsBtnsInvisible();
    void showContentButton() { setShown(contentButton, true); }
    void hideContentButton() { setShown(contentButton, false); }
    void showPhotoAndSave() { setShown(photoButton, true), setShown(saveButton, true); }
    void hidePhotoAndSave() { setShown(photoButton, false), setShown(saveButton, false); }

    // The content view, which some names call "SLS"

    /// Slides it over the frozen page. When it is open already, goes back to the menu.
    void showContentView();
    void hideContentView();
    /// Without a slide. The page stays paused, for the caller to replace it; should that fail, it goes on.
    void deleteContentView();
    pelio2d::Menu* createCvModeBtns();
    /// When it notifies, the content view gets the mode's event.
    void changeMode(int mode, bool notify);
    void setPlayingMode(int mode) { changeMode(mode, false); }
    /// With y down; (0, 0) says that the page has no replay button.
    void sendReplayBtnPos(float x, float y);

    // The download of the book's full content. Afterwards the content view is refreshed, or the book turns to the page
    // that the download brings.

    void updaterInvocation();
    /// These two also tell the analytics where it was started, and whether by a touch.
    void updaterInvocationFromSLS(int page, bool byUser);
    void updaterInvocationFromPage(bool byUser);
    /// The callbacks of the update flow.
    void closeLoadingDialog();
    void updaterCallback();
    void updaterOnSuccessCallback();
    void updaterOnCancelCallback();
    /// The please-wait dialog was left with the back key.
    void updaterLoadingClosed();

    // The controller: a focus over three rows of targets. The first arrow key starts it.

    void sendAnimsPos(int x, int y, int oneShot);
    void removeAnimPos(int x, int y);
    void printAnims() const;
    void startController();
    void endController();
    void pageSceneKeyPressed(int command);
    /// These four ignore a target that isn't there.
    void setFocusSLS(int index, int row);
    void setFocusPage(int index, int row);
    void simulatePressButtonSLS(int index, int row);
    void simulatePressButtonPage(int index, int row);
    /// Whether the back key reaches the documents.
    void setKeyboardEnabled2(bool on) { keyboardEnabled = on; }
    bool keyPressed(int code) override;
    bool backPressed() override;

    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;
    void applicationDidEnterBackground() override { sendToPage("applicationDidEnterBackground"); }
    void applicationWillEnterForeground() override { sendToPage("applicationWillEnterForeground"); }

private:
    template <class T>
    using Ref = pelio2d::Ref<T>;

    struct Arrow {
        /// 1 at the right edge, -1 at the left one.
        float side;
        Ref<zu::MenuItemSprite> button;
        /// Null without its file.
        Ref<DUD::Player> glow;
    };
    struct LoadedPage {
        Ref<RML> page;
        Ref<GridNode> grid;
    };
    struct ModeButton {
        Ref<zu::Button9png> button;
        Ref<pelio2d::Sprite> glow;
    };

    static constexpr int lowGridZ = 5, gridZ = 7, highGridZ = 10, glowZ = 99, menuZ = 100, contentViewZ = 200,
                         focusZ = 10000000;

    static pelio2d::Rect visibleArea();
    static void setShown(pelio2d::Node* node, bool on);

    void connect(RML& document);
    /// Changes nothing in the scene. Raises when the page cannot be loaded.
    LoadedPage loadScene(const std::string& path);
    void showPage(RML* page, GridNode* grid);
    void sendToPage(const char* event);
    void announceLeaving(const std::string& path, int transition);
    void pausePage();
    void resumePage();
    void stayOnPage();
    void leaveForMenu();
    void animate(int transition);
    void finishTransition();
    void restoreChildren();

    void sendButtonEvent(const char* event);
    void onArrow(const char* event);
    static bool isNextOnTheLeft();
    Arrow& nextArrow() { return isNextOnTheLeft() ? leftArrow : rightArrow; }
    /// Where its glow stands in the scene.
    static pelio2d::Vec2 placeOf(const Arrow& arrow, bool shown);
    static void slideArrow(Arrow& arrow, bool in);
    static void hideArrowNow(Arrow& arrow);

    void slideContentView(RML& view, const pelio2d::Vec2& place, std::function<void(RML&)> atEnd);
    void addModeButton(Mode mode, const char* textKey, float side);
    void fitModeButtons();
    /// Forgets the content view and its buttons, and returns it.
    Ref<RML> releaseContentView();

    void startDownload(const std::string& source, bool byUser);
    void setInputEnabled(bool on);
    void removeLoadingDialog();
    void removeUpdater();
    void showDownloadedContent();

    int targetsInRow(int row) const;
    void moveFocusSLS(int command);
    void moveFocusPage(int command);
    void skipAbsentPageTargets();
    void moveFocusTo(const pelio2d::Vec2& position, const pelio2d::Size& size = {110, 110});
    void moveFocusTo(const pelio2d::Node* item, float shift = 0);

    Ref<RML> currentPage, oldPage, contentView;
    Ref<GridNode> currentGrid, oldGrid;
    /// The timer of the running transition, and its code.
    Ref<pelio2d::Action> transitionEnd;
    int runningTransition = 0;
    bool isLeaving = false;

    Ref<pelio2d::Menu> pageMenu;
    Arrow rightArrow{1, {}, {}}, leftArrow{-1, {}, {}};
    Ref<zu::MenuItemSprite> contentButton;
    /// For books that add them.
    Ref<zu::MenuItemSprite> photoButton, saveButton;

    /// By mode, from 1; empty while the content view is closed.
    std::array<ModeButton, 3> modeButtons;
    int playingMode = NoMode, controllerStartMode = NoMode;

    /// Owned by the node tree.
    pelio2d::WeakRef<zu::UpdaterManager> updaterManager;
    pelio2d::WeakRef<zu::StandardDialog> loadingDialog;

    Ref<pelio2d::Node> focusNode;
    std::vector<Ref<pelio2d::MenuItem>> slsItems, pageItems;
    std::vector<pelio2d::Vec2> slsPositions, pagePositions;
    std::vector<ControllerAnimPos> animPositions, pageAnimPositions;
    pelio2d::Vec2 replayButtonPos;
    int focusIndex = 0, focusRow = 0;
    bool keyboardEnabled = false;
};
