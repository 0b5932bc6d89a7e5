#pragma once

#include "core/KeyDelegate.h"
#include "platform/engine/scene/ShapeNode.h"
#include "ui/widgets/BackKeyController.h"
#include "ui/widgets/MMenu.h"
#include "ui/widgets/MenuItemSprite.h"

#include <array>

namespace zu {

/// The menu button of a play screen: it dims the screen and fans its action buttons out around itself.
///
/// While it is open, the main scheduler and the sound effects are paused, so the game stands still, and the menu's own
/// actions with it. The button, the dimmed screen, the back key and every action but `Pause` close it. It serves one
/// stay in a scene: on leaving it drops its buttons, and does nothing from then on.
class ContextMenu : public pelio2d::Node, public BackKeyDelegate, public KeyDelegate {
public:
    /// Also the tags of the buttons. The main button has the tag 0, the grey layer 8.
    enum Type { Repeat = 1, Home, Sound, Settings, Help, Pause, Photo };

    /// Not in the pool: the caller owns it. Null without the picture of the main button.
    static pelio2d::Ref<ContextMenu> create();
    bool init() override;

    /// The buttons fan out clockwise in the order of their types, beginning at the right. The actions of `Repeat` and
    /// `Home` run 0.7 s after the press; after `Home` the menu stays disabled.
    void addButton(Type type, SenderCallback action);
    /// The item keeps its place. Pressing it closes the menu before its own callback runs.
    void addCustomButton(MenuItemSprite* item, bool disableMenu, bool delayed);
    /// A button that is off takes no place in the fan.
    void setButtonEnabled(Type type, bool on);
    void setButtonVisible(Type type, bool on) { setButtonEnabled(type, on); }
    /// Unlike `enable`, this outlasts the closing of the menu.
    void setEnabled(bool on);
    void enable(bool on);

    /// Moves the main button; the node itself stays where it is.
    void setPosition(float x, float y) override;
    void setPosition(const pelio2d::Vec2& point) override { setPosition(point.x, point.y); }
    MMenu* getMenu() const { return menu; }
    MenuItemSprite* getMainButton() const { return mainButton; }
    void setMainButtonVisible(bool on);
    /// They run when opening and closing begin.
    void setOpenCallback(std::function<void()> callback) { openCallback = std::move(callback); }
    void setCloseCallback(std::function<void()> callback) { closeCallback = std::move(callback); }

    void mainButtonClicked();
    void showMenu();
    void hideMenu();
    void setFocus(int tag);
    void simulatePressButton(int tag);

    bool backPressed() override;
    /// While open, it covers the scene.
    bool keyPressed(int) override { return isShown; }
    bool touchBegan(pelio2d::Touch&, pelio2d::Event&) { return true; }
    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;

    // The steps of the operations above.
    MenuItemSprite* createButton(const std::string& file);
    void callCallback(SenderCallback action, bool disableMenu, bool closeMenu, bool delayed, pelio2d::Object* item);
    void musicCallback(SenderCallback action, pelio2d::Object* item);
    void showSoundState();
    void repositionButtons(bool open);
    void setButtonsVisible(bool on);
    void showGreyLayer();
    void hideGreyLayer();
    void greyLayerClicked();
    void callShowMenuCallback();
    void callHideMenuCallback();
    void resetShowMenuCallback();
    void resetHideMenuCallback();
    /// But for ending the menu's click lock.
    void doNothing();
    /// From three bars at 0 to a cross at 1.
    void drawMainIcon(float progress);
    void setLocalyticsValue(int tag);

protected:
    /// Marks the button that a remote control has chosen. A derived class may supply one.
    pelio2d::Ref<pelio2d::Node> focusMarker;
    int focusedTag = 0;

private:
    struct Slot {
        pelio2d::Ref<MenuItemSprite> button;
        bool isInFan = false;
    };

    /// Each gives the number of buttons that move.
    int fanOut();
    int fanIn();
    void pauseGame();
    void resumeGame();

    pelio2d::Ref<MMenu> menu;
    pelio2d::Ref<MenuItemSprite> mainButton, greyLayer;
    pelio2d::Ref<pelio2d::ShapeNode> iconNode;
    /// By type.
    std::array<Slot, Photo + 1> slots;
    std::function<void()> openCallback, closeCallback, showMenuCallback, hideMenuCallback;
    std::string localyticsValue;
    float iconProgress = 0, iconSpeed = 0;
    bool isShown = false, isAnimating = false, hasPausedGame = false;
    bool homePressed = false, disabledFromOutside = false, volumesWereZero = false;
};

} // namespace zu
