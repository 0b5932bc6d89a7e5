#pragma once

#include "platform/engine/scene/Layer.h"
#include "platform/engine/widgets/MenuItem.h"

namespace pelio2d {

/// Lets a finger choose one of its items.
///
/// A layer whose touches are on, one by one and swallowing. It stands in the middle of the window, and its items
/// are placed from there. A finger may slide from item to item; where it lifts, the item is activated.
class Menu : public Layer {
public:
    static Menu* create();
    static Menu* create(const std::vector<Ref<MenuItem>>& items);

    bool init() override;
    /// Items get z 0, 1, 2 and so on.
    virtual bool initWithItems(const std::vector<Ref<MenuItem>>& items);

    /// Whether it takes touches at all.
    virtual void setEnabled(bool on) { enabled = on; }
    virtual bool isEnabled() const { return enabled; }

    void onExit() override;
    bool onTouchBegan(Touch& touch, Event& event) override;
    void onTouchMoved(Touch& touch, Event& event) override;
    void onTouchEnded(Touch& touch, Event& event) override;
    void onTouchCancelled(Touch& touch, Event& event) override;

protected:
    enum class State { Waiting, Tracking };

    /// The topmost item under the finger that is visible and enabled, or null.
    virtual MenuItem* itemAt(const Touch& touch);

    /// Visible, as is everything that it lies in.
    bool isShown() const;

    State state = State::Waiting;
    Ref<MenuItem> selectedItem;

private:
    void select(MenuItem* item);

    bool enabled = true;
};

} // namespace pelio2d
