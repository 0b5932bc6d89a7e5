#pragma once

#include "core/Translator.h"
#include "ui/widgets/MMenu.h"
#include "ui/widgets/ScissorNode.h"
#include "ui/widgets/Theme.h"

#include <array>
#include <list>

namespace pelio2d {
class Sprite;
}

namespace zu {

class AsyncURLRequest;
class Label;

/// The type of a button of the bar, and the tag of its menu item. It fixes the button's corner. "Start" and "end" are
/// where reading starts and ends: left and right in English.
enum StandardButtonId : int {
    STANDARD_BUTTON_HOME = 3001,           // top left
    STANDARD_BUTTON_PLAY = 3002,           // in the middle
    STANDARD_BUTTON_MORE_GAMES = 3003,     // bottom end
    STANDARD_BUTTON_FOR_PARENTS = 3004,    // bottom start
    STANDARD_BUTTON_MUTE = 3005,           // top right
    STANDARD_BUTTON_MUTE_BOTTOM = 3006,    // bottom right, beside the corner
    STANDARD_BUTTON_HELP = 3007,           // bottom right
    STANDARD_BUTTON_PHOTO = 3009,          // bottom left
    STANDARD_BUTTON_PLAY_NEXT = 3010,      // top right
    STANDARD_BUTTON_SKIP = 3011,           // top right
    STANDARD_BUTTON_RESTART = 3013,        // top right
    STANDARD_BUTTON_FINAL_REWARD = 3014,   // bottom middle
    STANDARD_BUTTON_SETTINGS = 3015,       // top end
    STANDARD_BUTTON_CONTENT_TOGGLE = 3016, // top right, beside the corner
    STANDARD_BUTTON_PAUSE = 3017,          // top left
    /// Comes with the settings button, and shows while the device itself is muted.
    STANDARD_BUTTON_MUTE_HINT = 3018
};

/// The standard buttons at the edges of a scene. A button's id fixes its look, its corner and how it slides away.
///
/// Home, play, play next, more games and for parents disable the bar when they are pressed; their action leaves the
/// scene or calls `enableMenu`. A bar that has left its scene is empty for good: everything then does nothing, as it
/// does for an id without a button. GL thread.
class StandardButtons : public ScissorNode {
public:
    using MenuItem = pelio2d::MenuItem;
    using Object = pelio2d::Object;
    using Vec2 = pelio2d::Vec2;
    /// Flags: over which edge a button leaves the screen.
    enum Slide { SlideHorizontal = 1, SlideVertical = 2 };

    static StandardButtons* create();
    ~StandardButtons() override { instances.remove(this); }
    bool init() override;

    /// Before the first button. Moving, the buttons start outside the screen.
    void setEnableMoving(bool moving, bool onTransitions);
    /// These three hold for the buttons that any bar adds afterwards.
    static void setPlayButtonOffset(const Vec2& offset) { playButtonOffset = offset; }
    static void setForParentsOffset(const Vec2& offset) { forParentsOffset = offset; }
    static void setMoreGamesIconOffset(const Vec2& offset) { moreGamesIconOffset = offset; }
    /// Kept, and never called by the bar.
    void setProgressResetCallback(SenderCallback callback) { progressResetCallback = std::move(callback); }
    /// Whether the buttons click.
    void setSoundEnabled(bool on);

    /// Null for an unknown id. Without a callback, more games and for parents open their pages. The pictures are the
    /// content toggle's: normal, selected and disabled of its first state, then of its second.
    MenuItem* addButton(int id, SenderCallback callback, const char* image1, const char* image2, const char* image3,
                        const char* image4, const char* image5, const char* image6);
    /// Normal and selected of both states.
    MenuItem* addButton(int id, SenderCallback callback, const char* image1, const char* image2, const char* image3,
                        const char* image4);
    MenuItem* addButton(int id, SenderCallback callback, const char* image1 = nullptr, const char* image2 = nullptr,
                        const char* image3 = nullptr);
    /// The target is not used.
    MenuItem* addButton(int id, Object* target, SenderCallback callback) { return addButton(id, std::move(callback)); }
    /// These two add nothing: books have no such buttons.
    void addNewAppButton() {}
    MenuItem* addStandardAccountControll(SenderCallback, SenderCallback, SenderCallback) { return nullptr; }

    /// Restart stands left of play next while that is visible, and else in its corner.
    void setButtonVisible(int id, bool visible);
    void setButtonEnabled(int id, bool enabled);
    void runPulsing(int id);
    /// Stops a slide too.
    void stopPulsing(int id);
    void simulatePressButton(int id);
    /// Of its anchor, in the space of the bar's parent.
    Vec2 getButtonPosition(int id) const;
    pelio2d::Size getButtonSize(int id) const;

    /// The play button pulses while the others are in.
    void moveIn();
    void moveOut();
    void moveOutNow();
    void setTouchEnabled(bool on);
    void enableMenu();
    void disableMenu();
    void pauseAllActions();
    void resumeAllActions();
    MMenu* getMenu() const { return menu; }

    /// The signs choose the corner: 1 is right or top, -1 left or bottom.
    void initBtnPositions(MenuItem* item, int horizontalSign, int verticalSign, int slide, float insetX, float insetY);
    /// The size is not used.
    static Label* createButtonLabel(const Translator::Result& text, const std::string& fontFile, float fontSize,
                                    const pelio2d::Size& size, float offsetY);
    void addButtonLabel(const Translator::Result& text, MenuItem* item, int z);

    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void onExitTransitionDidStart() override;
    void onExit() override;

    // --- Sound

    /// Where the lower mute toggle stands: above the corner button, or in the corner. The first wins.
    void setMuteButtonVertical();
    void setMuteButtonRightCornerDown();
    void buttonMuteCallback(Object* sender);
    /// Of both toggles. No callback runs.
    void setToggleStateIndex(int index);
    /// The toggles of all running bars show whether the music is muted. They do so by themselves.
    static void refreshAllMuteButtons();
    /// The upper toggle of each running bar, or else its lower one.
    static void enableAllMutes(bool enabled);
    /// Shows or hides the mute hint.
    void muteCallback(bool visible);

    // --- Pages for adults

    void showParentalLockForParents(Object* sender);
    void onParentalLockForParents(bool passed);
    void openForParents();
    /// Preselects the product that the sender is named after.
    void openMoreGames(Object* sender);
    /// Named after its product, which is one that is not installed where there is such. Null without any.
    static pelio2d::Sprite* pickMoreGamesIcon();
    void closeWebView();
    static void moreGamesWin();
    static void forParentsWin();

    // --- Cross-promotion of the two products under "promoted" in the addresses

    /// Ends the request whose response is the new state.
    void promoAnimation(AsyncURLRequest* request, const std::string& response, int number, int statusCode);
    /// Opens the promoted product or its store page behind the gate.
    void lockParent(Object* sender);
    static void onParentalLock(bool passed);
    /// The product that is promoted, 1 or 2; any other number is none. No constant: `promoAnimation` sets it.
    inline static int const_ = 0;

private:
    using Images = std::array<const char*, 6>;

    MenuItem* button(int id) const;
    template <class Function>
    void forEachItem(Function function);

    MenuItem* makeButton(int id, SenderCallback callback, const Images& images);
    MenuItem* makeMoreGames(SenderCallback callback);
    MenuItem* makeForParents(SenderCallback callback);
    MenuItem* makeMuteToggle(SenderCallback callback);
    SenderCallback enablingAfterFailure(SenderCallback callback);
    SenderCallback withPlayTimeCheck(SenderCallback callback);
    void addMuteHint();
    void addItem(MenuItem* item, int id);
    void placeButton(MenuItem* item, int id);
    void placeLowerMute();

    inline static Vec2 playButtonOffset{0, -80}, forParentsOffset, moreGamesIconOffset;
    /// The bars in a running scene, newest first.
    inline static std::list<StandardButtons*> instances;

    bool movingEnabled = false, moveOnTransitions = true, buttonAdded = false;
    bool muteVertical = false, muteRightCornerDown = false;
    pelio2d::Ref<MMenu> menu;
    /// The part of the design area that this screen shows, in whole units.
    pelio2d::Size layoutSize;
    float labelOffsetY = 0;
    SenderCallback progressResetCallback;
};

} // namespace zu
