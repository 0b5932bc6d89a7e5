#pragma once

#include "platform/engine/base/Ref.h"

#include <functional>

namespace pelio2d {

class Node;

/// Changes a node over time.
///
/// `Node::runAction` starts it at once; its first step comes in the next frame and counts no time. It waits while
/// the node sleeps, and does not keep it alive. A finished action can be kept, asked and run again.
class Action : public Object {
public:
    /// Null when it is not running.
    Node* target() const { return node; }
    virtual void startWithTarget(Node* target);
    virtual void step(float seconds) = 0;
    virtual bool isDone() const = 0;
    /// The node lets go of it, at its end or before.
    virtual void stop();
    /// How much of its last step an action that is done did not need. What follows it gets the rest.
    virtual float unused(float stepped) const { return 0; }

    /// Null, with an assertion, where an action has no copy or no opposite.
    virtual Action* clone() const;
    virtual Action* reverse() const;

protected:
    /// Changes whenever the action is started or stopped, so that a step sees what its own callbacks did.
    unsigned life() const { return lives; }

private:
    Node* node = nullptr;
    unsigned lives = 0;
};

/// Runs from 0 to 1 over its duration. The last update gets exactly 1.
class IntervalAction : public Action {
public:
    bool initWithDuration(float seconds);
    float duration() const { return length; }
    virtual void update(float progress) = 0;

    void startWithTarget(Node* target) override;
    void step(float seconds) override;
    bool isDone() const override { return done; }
    float unused(float stepped) const override;

private:
    float length = 0;
    double elapsed = 0;
    bool done = false;
};

/// Does its work in the one step that it gets, also inside a sequence. It has no copy and no opposite.
class InstantAction : public Action {
public:
    bool isDone() const override { return true; }
    float unused(float stepped) const override { return stepped; }
};

} // namespace pelio2d
