#pragma once

#include "ui/widgets/MenuItemToggle.h"

namespace zu {

/// The button bar's switch of the music: state 0 is on, state 1 muted.
///
/// A press goes to the target, whose member decides when the toggle's own callback runs.
class MuteToggle : public MenuItemToggleInOut {
public:
    /// The target outlives the toggle's presses. The list ends with a null item.
    template <class Target, class... Items>
    static MuteToggle* createWithTarget(Target* target, void (Target::*selector)(pelio2d::Object*), Items... items)
    {
        MenuItems states;
        for (pelio2d::MenuItem* item : std::initializer_list<pelio2d::MenuItem*>{items...})
            if (item)
                states.push_back(item);
        auto* toggle = make<MuteToggle>({}, std::move(states));
        if (toggle)
            toggle->setAction([target, selector](pelio2d::Object* sender) { (target->*selector)(sender); });
        return toggle;
    }
};

} // namespace zu
