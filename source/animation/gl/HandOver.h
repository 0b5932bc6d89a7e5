#pragma once

namespace DUD {

/// Gives GL to the animation player for a while, and back to the engine whatever happens meanwhile.
class HandOver {
public:
    HandOver() { toAnimation(); }
    ~HandOver() { toEngine(); }
    HandOver(const HandOver&) = delete;
    HandOver& operator=(const HandOver&) = delete;

    /// For animations that call back before and after each frame.
    static void toAnimation();
    static void toEngine();
};

} // namespace DUD
