/*
 * Cycles through a list of child items of which one is visible. The toggle keeps the pressed and
 * enabled state itself and passes each change on to the visible child; setSelectedIndex brings a
 * newly shown child up to that state, so hidden ones may lag behind. With an empty list it still
 * works as a plain item.
 */
#include "platform/engine/widgets/ToggleMenuItem.h"

#include "platform/engine/base/Callback.h"

namespace pelio2d {

ToggleMenuItem* ToggleMenuItem::create(std::vector<Ref<MenuItem>> items, Action action)
{
    auto* item = pooled(new ToggleMenuItem);
    return item->initWithItems(std::move(items), std::move(action)) ? item : nullptr;
}

bool ToggleMenuItem::initWithItems(std::vector<Ref<MenuItem>> all, Action action)
{
    if (!initWithAction(std::move(action)))
        return false;
    items = std::move(all);
    for (const auto& item : items) {
        item->setVisible(false);
        addChild(item);
    }
    if (!items.empty())
        setSelectedIndex(0);
    return true;
}

void ToggleMenuItem::setSelectedIndex(int value)
{
    // Also refuses every index of an empty list, so selectedItem is not null below.
    if (!PELIO_CHECK(value >= 0 && size_t(value) < items.size()))
        return;
    selectedItem()->setVisible(false);
    // The item that leaves is released, so it does not come back looking pressed.
    selectedItem()->unselected();
    index = value;

    MenuItem& now = *selectedItem();
    setContentSize(now.getContentSize());
    now.setPosition(Rect({}, getContentSize()).centre());
    now.setVisible(true);
    now.setEnabled(isEnabled());
    if (isSelected())
        now.selected();
}

MenuItem* ToggleMenuItem::selectedItem() const
{
    return items.empty() ? nullptr : items[size_t(index)].get();
}

void ToggleMenuItem::selected()
{
    MenuItem::selected();
    if (MenuItem* item = selectedItem())
        item->selected();
}

void ToggleMenuItem::unselected()
{
    MenuItem::unselected();
    if (MenuItem* item = selectedItem())
        item->unselected();
}

void ToggleMenuItem::activate()
{
    // Steps on before the base class activates, so that an action run there reads the new index.
    // With three items, index 2 goes to (2 + 1) % 3 = 0.
    if (isEnabled() && !items.empty())
        setSelectedIndex((index + 1) % int(items.size()));
    MenuItem::activate();
}

void ToggleMenuItem::setEnabled(bool on)
{
    MenuItem::setEnabled(on);
    if (MenuItem* item = selectedItem())
        item->setEnabled(on);
}

} // namespace pelio2d
