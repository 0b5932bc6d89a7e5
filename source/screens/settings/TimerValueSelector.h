#pragma once

#include "ui/widgets/Label.h"

#include <vector>

namespace zu {

/// Two arrows that step through the daily allowances. Every step switches the limit on with the new one.
class TimerValueSelector : public pelio2d::Node {
public:
    static TimerValueSelector* create();
    bool init() override;

    /// Both wrap around.
    void onValueDown() { select(index + values.size() - 1); }
    void onValueUp() { select(index + 1); }

private:
    void select(size_t position);

    /// Minutes.
    std::vector<int> values{15, 30, 45, 60, 90, 120};
    size_t index = 0;
    pelio2d::Ref<Label> valueLabel;
};

} // namespace zu
