#pragma once

#include "platform/engine/scene/Node.h"

#include <functional>

namespace pelio2d {

/// Something in a `Menu` that can be chosen. The content size is the touch area.
class MenuItem : public Node {
public:
    using Action = std::function<void(Object* sender)>;

    static MenuItem* create(Action action);
    MenuItem();
    virtual bool initWithAction(Action action);
    void setAction(Action value) { action = std::move(value); }

    virtual void selected() { selection = true; }
    virtual void unselected() { selection = false; }
    /// Calls the action with the item, when it is enabled.
    virtual void activate();
    virtual void setEnabled(bool on) { enabled = on; }
    bool isSelected() const { return selection; }
    bool isEnabled() const { return enabled; }

private:
    Action action;
    bool selection = false;
    bool enabled = true;
};

} // namespace pelio2d
