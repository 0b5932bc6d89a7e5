#pragma once

#include "platform/engine/base/Geometry.h"

namespace zu {

/// A second base that gives a node two resting places, one on the screen and one off it, and slides it between them.
///
/// A running move is not stopped by the next. The delays are kept for the owner; every move starts at once.
class MoveInOutProtocol {
public:
    virtual bool getMoveEnabled() const { return enabled; }
    virtual void setMoveEnabled(bool on) { enabled = on; }
    virtual const pelio2d::Vec2& getMovedInPos() const { return in.position; }
    virtual void setMovedInPos(const pelio2d::Vec2& position) { in.position = position; }
    virtual const pelio2d::Vec2& getMovedOutPos() const { return out.position; }
    virtual void setMovedOutPos(const pelio2d::Vec2& position) { out.position = position; }
    virtual float getMoveInDuration() const { return in.duration; }
    virtual void setMoveInDuration(float seconds) { in.duration = seconds; }
    virtual float getMoveOutDuration() const { return out.duration; }
    virtual void setMoveOutDuration(float seconds) { out.duration = seconds; }
    virtual float getMoveInDelay() const { return in.delay; }
    virtual void setMoveInDelay(float seconds) { in.delay = seconds; }
    virtual float getMoveOutDelay() const { return out.delay; }
    virtual void setMoveOutDelay(float seconds) { out.delay = seconds; }
    void setMoveDuration(float seconds) { in.duration = out.duration = seconds; }
    void setMoveDelay(float seconds) { in.delay = out.delay = seconds; }

    /// Forced, they move also while moving is disabled.
    void moveIn(bool force = false) { move(force, in.duration, in.position); }
    void moveOut(bool force = false) { move(force, out.duration, out.position); }
    void moveOutNow(bool force = false) { move(force, 0, out.position); }

    void runMoveAction(float seconds, const pelio2d::Vec2& target);

protected:
    ~MoveInOutProtocol() = default;

private:
    struct Place {
        pelio2d::Vec2 position;
        float duration = 0, delay = 0;
    };

    void move(bool force, float seconds, const pelio2d::Vec2& target);

    bool enabled = true;
    Place in, out;
};

} // namespace zu
