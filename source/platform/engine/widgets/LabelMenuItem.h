#pragma once

#include "platform/engine/widgets/MenuItem.h"

namespace pelio2d {

/// An item that shows a label, and is as large as it.
class LabelMenuItem : public MenuItem {
public:
    static LabelMenuItem* create(Node* label, Action action);
    virtual bool initWithLabel(Node* label, Action action);

    /// The label fills the item. Null removes.
    virtual void setLabel(Node* value);
    Node* label() const { return shown; }

private:
    Ref<Node> shown;
};

} // namespace pelio2d
