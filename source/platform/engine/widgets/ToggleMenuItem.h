#pragma once

#include "platform/engine/widgets/MenuItem.h"

namespace pelio2d {

/// An item that shows one of several others, and goes on to the next when it is activated.
class ToggleMenuItem : public MenuItem {
public:
    static ToggleMenuItem* create(std::vector<Ref<MenuItem>> items, Action action);
    virtual bool initWithItems(std::vector<Ref<MenuItem>> items, Action action);

    /// Runs no action.
    virtual void setSelectedIndex(int index);
    int selectedIndex() const { return index; }
    /// Null without any.
    MenuItem* selectedItem() const;
    const std::vector<Ref<MenuItem>>& subItems() const { return items; }

    void selected() override;
    void unselected() override;
    void activate() override;
    void setEnabled(bool on) override;

private:
    std::vector<Ref<MenuItem>> items;
    int index = 0;
};

} // namespace pelio2d
