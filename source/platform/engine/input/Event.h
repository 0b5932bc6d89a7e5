#pragma once

namespace pelio2d {

/// What every handler of a touch or a key gets beside it.
class Event {
public:
    /// Later listeners do not hear of it.
    void stopPropagation() { stopped = true; }
    bool isStopped() const { return stopped; }

private:
    bool stopped = false;
};

} // namespace pelio2d
