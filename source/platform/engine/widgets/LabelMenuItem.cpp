/*
 * Keeps one label as a child of a menu item and copies its size, which makes the label's extent
 * the touch area.
 */
#include "platform/engine/widgets/LabelMenuItem.h"

namespace pelio2d {

LabelMenuItem* LabelMenuItem::create(Node* label, Action action)
{
    auto* item = pooled(new LabelMenuItem);
    return item->initWithLabel(label, std::move(action)) ? item : nullptr;
}

bool LabelMenuItem::initWithLabel(Node* label, Action action)
{
    if (!initWithAction(std::move(action)))
        return false;
    setLabel(label);
    return true;
}

void LabelMenuItem::setLabel(Node* value)
{
    // Passing the same label again, say after its text changed, only takes over its new size.
    const Ref<Node> old = std::exchange(shown, value);
    if (old != value)
        removeChild(old);
    if (!value)
        return;
    value->setAnchorPoint({0, 0});
    setContentSize(value->getContentSize());
    if (old != value)
        addChild(value);
}

} // namespace pelio2d
