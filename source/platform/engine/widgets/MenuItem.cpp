#include "platform/engine/widgets/MenuItem.h"

namespace pelio2d {

MenuItem* MenuItem::create(Action action)
{
    auto* item = pooled(new MenuItem);
    return item->initWithAction(std::move(action)) ? item : nullptr;
}

MenuItem::MenuItem()
{
    Node::setAnchorPoint({0.5f, 0.5f});
    setCascadesOpacity(true);
    setCascadesColor(true);
}

bool MenuItem::initWithAction(Action value)
{
    action = std::move(value);
    return true;
}

void MenuItem::activate()
{
    if (!enabled || !action)
        return;
    // The action may remove the item, or give it another action.
    const Ref<MenuItem> alive(this);
    const Action called = action;
    called(this);
}

} // namespace pelio2d
