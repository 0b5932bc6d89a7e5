/*
 * Follows one touch at a time and keeps the item beneath it selected. A touch that lands on an
 * item moves the state from Waiting to Tracking; moves reselect through itemAt, and the end or a
 * cancel clears the selection and returns to Waiting. Only the end activates.
 */
#include "platform/engine/widgets/Menu.h"

#include "platform/engine/base/Director.h"

namespace pelio2d {

Menu* Menu::create()
{
    return create({});
}

Menu* Menu::create(const std::vector<Ref<MenuItem>>& items)
{
    auto* menu = pooled(new Menu);
    return menu->initWithItems(items) ? menu : nullptr;
}

bool Menu::init()
{
    return initWithItems({});
}

bool Menu::initWithItems(const std::vector<Ref<MenuItem>>& items)
{
    if (!Layer::init())
        return false;
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
    setPosition(Rect({}, getContentSize()).centre());
    int z = 0;
    // The rising z puts later items on top, where itemAt looks first.
    for (const auto& item : items)
        addChild(item, z++);
    return true;
}

void Menu::onExit()
{
    // Leaving in the middle of a touch must not keep an item selected, nor the state Tracking, in
    // which onTouchBegan refuses touches.
    if (state == State::Tracking)
        select(nullptr);
    state = State::Waiting;
    Layer::onExit();
}

bool Menu::isShown() const
{
    for (const Node* node = this; node; node = node->getParent() ? node->getParent() : node->host())
        if (!node->isVisible())
            return false;
    return true;
}

bool Menu::onTouchBegan(Touch& touch, Event&)
{
    if (state != State::Waiting || !isEnabled() || !isShown())
        return false;
    select(itemAt(touch));
    if (!selectedItem)
        return false;
    state = State::Tracking;
    return true;
}

void Menu::onTouchMoved(Touch& touch, Event&)
{
    // Off all items this is null, which deselects; the touch is still followed and may slide back
    // on.
    MenuItem* item = itemAt(touch);
    if (item != selectedItem)
        select(item);
}

void Menu::onTouchEnded(Touch&, Event&)
{
    // The item is held and the menu is back in Waiting before the action runs, as that may change
    // or remove either.
    const Ref<MenuItem> chosen = selectedItem;
    select(nullptr);
    state = State::Waiting;
    if (chosen)
        chosen->activate();
}

void Menu::onTouchCancelled(Touch&, Event&)
{
    select(nullptr);
    state = State::Waiting;
}

MenuItem* Menu::itemAt(const Touch& touch)
{
    const auto& items = getChildren();
    for (auto child = items.rbegin(); child != items.rend(); ++child) {
        auto* item = dynamic_cast<MenuItem*>(child->get());
        if (item && item->isVisible() && item->isEnabled() &&
            Rect({}, item->getContentSize()).containsPoint(item->toNode(touch.location())))
            return item;
    }
    return nullptr;
}

void Menu::select(MenuItem* item)
{
    // Selecting the same item again would deselect it first, hence the comparison in onTouchMoved.
    if (const Ref<MenuItem> old = std::exchange(selectedItem, item))
        old->unselected();
    if (item)
        item->selected();
}

} // namespace pelio2d
