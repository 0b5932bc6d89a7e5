/*
 * Turns touches into item clicks while allowing one press at a time across all menus of this
 * class. A touch that begins on an item claims the shared lastMenuTag, moving only switches that
 * item's highlight, and the end of the touch clicks the item if it is still highlighted. Ending,
 * cancelling, leaving the scene and destruction all give the claim back, without which no such
 * menu could be pressed again.
 */
#include "ui/widgets/MMenu.h"

#include "platform/engine/actions/Actions.h"
#include "platform/engine/input/Touch.h"
#include "platform/package/Log.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/Theme.h"

namespace zu {

using namespace pelio2d;

MenuItems itemsOf(MenuItem* first, va_list others)
{
    MenuItems items;
    // A variable argument list doesn't know its length, so a call without the closing null would
    // read past its arguments.
    for (MenuItem* item = first; item; item = va_arg(others, MenuItem*))
        items.push_back(item);
    return items;
}

MMenu* MMenu::create(MenuItem* first, ...)
{
    va_list others;
    va_start(others, first);
    MMenu* menu = createWithItems(first, others);
    va_end(others);
    return menu;
}

MMenu* MMenu::createWithItems(MenuItem* first, va_list others)
{
    return createWithArray(itemsOf(first, others));
}

MMenu* MMenu::createWithArray(const MenuItems& items)
{
    auto* menu = pooled(new MMenu);
    return menu->initWithItems(items) ? menu : nullptr;
}

MMenu::~MMenu()
{
    releasePress();
}

TouchListener* MMenu::getTouchListener() const
{
    return dynamic_cast<TouchListener*>(touchListener.get());
}

void MMenu::releasePress()
{
    // Only the holder clears the claim; a menu that goes away leaves another menu's press alone.
    if (lastMenuTag == this)
        lastMenuTag = nullptr;
}

void MMenu::onExit()
{
    // This also drops a pending unlock from click, so clicks stay off after the menu has left.
    stopActions();
    disableTouch();
    releasePress();
    Menu::onExit();
    removeAllChildrenWithCleanup(true);
}

/// By value: the observer may replace itself.
void MMenu::tell(Observer observer, Touch& touch, Event& event)
{
    if (observer)
        observer({&touch}, event);
}

bool MMenu::onTouchBegan(Touch& touch, Event& event)
{
    if (touch.id() != 0 || (!viewRect.equals(Rect::ZERO) && !viewRect.containsPoint(touch.location())))
        return false;
    // Told before the checks below, so the observer also hears touches that the menu then
    // declines.
    tell(began, touch, event);
    if (!isEnabled() || !isShown())
        return false;
    selectedItem = itemForTouch(touch);
    // The claim may belong to another menu or to this one; either way a second press is refused.
    if (!selectedItem || lastMenuTag)
        return false;
    lastMenuTag = this;
    state = State::Tracking;
    selectedItem->selected();
    return true;
}

void MMenu::onTouchMoved(Touch& touch, Event& event)
{
    tell(moved, touch, event);
    if (!selectedItem)
        return;
    if (itemForTouch(touch) == selectedItem)
        selectedItem->selected();
    else
        selectedItem->unselected();
}

void MMenu::onTouchEnded(Touch& touch, Event& event)
{
    // The observer or the item may drop the last other reference to this menu, yet its members are
    // still used afterwards.
    const Ref<MMenu> alive(this);
    releasePress();
    tell(ended, touch, event);
    // Sliding off the item has removed its highlight, so lifting the finger there clicks nothing;
    // sliding back restores it.
    if (selectedItem && selectedItem->isSelected()) {
        selectedItem->unselected();
        if (clicks)
            click(selectedItem);
    }
    state = State::Waiting;
}

// The item is held by value, so it survives its own activation even if that empties the menu.
void MMenu::click(Ref<MenuItem> item)
{
    constexpr float lockSeconds = 0.1f;
    logLine("CLICK TAG %i", item->getTag());
    if (hasSound)
        playClick();
    // Lock and unlock are set up before the activation, because that may take the menu off the
    // scene, and onExit can then stop the waiting action.
    disableTouch();
    runAction(Sequence::create({Delay::create(lockSeconds), CallFunc::create([this] { enableTouch(); })}));
    item->activate();
}

void MMenu::onTouchCancelled(Touch& touch, Event& event)
{
    const Ref<MMenu> alive(this);
    releasePress();
    tell(ended, touch, event);
    if (selectedItem)
        selectedItem->unselected();
    state = State::Waiting;
}

} // namespace zu
