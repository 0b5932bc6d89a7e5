#pragma once

#include "platform/engine/widgets/Menu.h"
#include "platform/engine/widgets/MenuItem.h"

#include <cstdarg>

namespace zu {

using MenuItems = std::vector<pelio2d::Ref<pelio2d::MenuItem>>;
/// The first item and those that follow it, up to a null one.
MenuItems itemsOf(pelio2d::MenuItem* first, va_list others);

/// A menu for a child's hands: only the first finger counts, only one such menu in the program holds a press, a press
/// never moves on to another item, and clicks are locked for a tenth of a second after each.
///
/// It removes its items when it leaves the scene.
class MMenu : public pelio2d::Menu {
public:
    using Observer = std::function<void(const pelio2d::Touches&, pelio2d::Event&)>;

    static MMenu* create() { return createWithArray({}); }
    /// The list ends with a null item.
    static MMenu* create(pelio2d::MenuItem* first, ...);
    static MMenu* createWithItems(pelio2d::MenuItem* first, va_list others);
    static MMenu* createWithArray(const MenuItems& items);
    ~MMenu() override;

    void setSoundEnabled(bool on) { hasSound = on; }
    bool isSoundEnabled() const { return hasSound; }
    /// While clicks are off, presses are still shown.
    void enableTouch() { clicks = true; }
    void disableTouch() { clicks = false; }
    /// In world space. Touches that begin outside are ignored; the zero rectangle lifts that.
    void setViewRect(const pelio2d::Rect& rect) { viewRect = rect; }

    /// Observers hear the first finger also while the menu is disabled or hidden. To them, a cancelled touch has ended.
    void registerTouchBegan(Observer observer) { began = std::move(observer); }
    void registerTouchMoved(Observer observer) { moved = std::move(observer); }
    void registerTouchEnded(Observer observer) { ended = std::move(observer); }

    /// The item of the last press, also after it ended.
    pelio2d::MenuItem* getSecectedItem() const { return selectedItem; }
    pelio2d::TouchListener* getTouchListener() const;
    pelio2d::MenuItem* itemForTouch(const pelio2d::Touch& touch) { return itemAt(touch); }

    void onExit() override;
    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event) override;
    void onTouchMoved(pelio2d::Touch& touch, pelio2d::Event& event) override;
    void onTouchEnded(pelio2d::Touch& touch, pelio2d::Event& event) override;
    void onTouchCancelled(pelio2d::Touch& touch, pelio2d::Event& event) override;

private:
    static void tell(Observer observer, pelio2d::Touch& touch, pelio2d::Event& event);
    void click(pelio2d::Ref<pelio2d::MenuItem> item);
    void releasePress();

    /// The menu that holds a press.
    inline static MMenu* lastMenuTag = nullptr;

    bool clicks = true, hasSound = false;
    Observer began, moved, ended;
    pelio2d::Rect viewRect;
};

} // namespace zu
