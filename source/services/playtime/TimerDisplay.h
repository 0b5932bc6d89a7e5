#pragma once

namespace zu {

/// A view that shows the play-time limit. A second base beside a node.
class TimerDisplay {
public:
    /// The limit has changed: show it anew.
    virtual void refreshTimer() = 0;

protected:
    ~TimerDisplay() = default;
};

} // namespace zu
