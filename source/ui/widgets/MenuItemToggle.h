/*
 * Declares toggles whose callback can be changed after creation, with and without resting places.
 * All factories end in `make`, which connects the engine's toggle to the virtual `call`, and
 * `call` runs whatever callback is stored at that moment.
 */
#pragma once

#include "platform/engine/widgets/ToggleMenuItem.h"
#include "ui/widgets/MMenu.h"
#include "ui/widgets/MoveInOutProtocol.h"
#include "ui/widgets/Theme.h"

namespace zu {

/// A toggle with a callback that can be replaced. The callback already sees the new index.
class MenuItemToggle : public pelio2d::ToggleMenuItem {
public:
    static MenuItemToggle* createWithTarget(SenderCallback callback, MenuItems items);
    /// The target is not used.
    static MenuItemToggle* createWithTarget(pelio2d::Object* target, SenderCallback callback, MenuItems items);
    /// The list ends with a null item.
    static MenuItemToggle* createWithTarget(SenderCallback callback, pelio2d::MenuItem* first, ...);
    // Starts without a callback; `setCallback` can supply one later.
    static MenuItemToggle* create(pelio2d::MenuItem* item = nullptr);

    virtual SenderCallback getCallback() const { return callback; }
    virtual void setCallback(SenderCallback value) { callback = std::move(value); }
    virtual void call(pelio2d::Object* sender);

protected:
    template <class Toggle>
    static Toggle* make(SenderCallback callback, MenuItems items)
    {
        auto* toggle = pelio2d::pooled(new Toggle);
        // Stored before the init, so that the callback is in place as soon as the toggle can be
        // activated.
        toggle->setCallback(std::move(callback));
        // Captures a plain pointer because the toggle holds this function itself; a counted
        // reference would keep it alive forever.
        return toggle->initWithItems(std::move(items), [toggle](pelio2d::Object* sender) { toggle->call(sender); })
                   ? toggle
                   : nullptr;
    }

private:
    SenderCallback callback;
};

// Its factories hide those of the base class, so the overload with an unused target is not
// available through this name.
class MenuItemToggleInOut : public MenuItemToggle, public MoveInOutProtocol {
public:
    static MenuItemToggleInOut* createWithTarget(SenderCallback callback, MenuItems items);
    static MenuItemToggleInOut* createWithTarget(SenderCallback callback, pelio2d::MenuItem* first, ...);
    static MenuItemToggleInOut* create(pelio2d::MenuItem* item = nullptr);
};

} // namespace zu
