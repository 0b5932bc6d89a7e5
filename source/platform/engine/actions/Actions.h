/*
 * Declares the ready-made actions: those that run others in turn or repeatedly, instant ones,
 * timed changes of a node's properties, and wrappers that reverse or bend another action's
 * progress. Static create functions make them, and a clone is built anew from the same arguments,
 * without the state of a run. An action has one target and one clock, so it must not run in two
 * places at a time. Actions without a clone or reverse of their own inherit the ones that assert
 * and return null.
 */
#pragma once

#include "platform/engine/actions/Action.h"
#include "platform/engine/base/Geometry.h"

#include <vector>

namespace pelio2d {

/// One after the other. Holds its members themselves, so each belongs to one sequence.
class Sequence : public Action {
public:
    static Sequence* create(std::vector<Ref<Action>> members);

    void startWithTarget(Node* target) override;
    void step(float seconds) override;
    // An empty sequence is done from the beginning.
    bool isDone() const override { return current == members.size(); }
    void stop() override;
    // What remained after the last member, so that a sequence or repeat around this one can go on
    // within the same step.
    float unused(float) const override { return left; }

private:
    std::vector<Ref<Action>> members;
    // The member that runs or is to start next; the number of members once all are done.
    size_t current = 0;
    // Set from the start of the current member until it is done, so that stop knows whether there
    // is a member to stop.
    bool started = false;
    float left = 0;
};

// Runs the same action object again and again. The action must be able to start afresh after it
// has finished.
class Repeat : public Action {
public:
    static Repeat* create(Action* action, int times);

    void startWithTarget(Node* target) override;
    void step(float seconds) override;
    // Never true for forever, since rounds doesn't count then.
    bool isDone() const override { return rounds == times; }
    void stop() override;
    float unused(float) const override { return left; }

protected:
    static constexpr int forever = -1;
    Repeat(Action* action, int times) : action(action), times(times) {}

private:
    Ref<Action> action;
    int times;
    int rounds = 0;
    float left = 0;
};

// Its own class because Repeat::create turns negative counts into 0 and so cannot ask for an
// endless run.
class RepeatForever : public Repeat {
public:
    static RepeatForever* create(Action* action) { return pooled(new RepeatForever(action)); }

private:
    explicit RepeatForever(Action* action) : Repeat(action, forever) {}
};

// Lets time pass and leaves the node alone, so a copy serves as its opposite.
class Delay : public IntervalAction {
public:
    static Delay* create(float seconds);
    void update(float) override {}
    Action* clone() const override { return create(duration()); }
    Action* reverse() const override { return clone(); }
};

// Calls a function in its single step. If the function throws, the action still counts as done,
// and a sequence moves on to the next member.
class Call : public InstantAction {
public:
    static Call* create(std::function<void()> function);
    void step(float) override { function(); }

private:
    std::function<void()> function;
};

class Show : public InstantAction {
public:
    static Show* create() { return pooled(new Show); }
    void step(float) override;
};

/// The following begin where the node is when they start.
class MoveTo : public IntervalAction {
public:
    static MoveTo* create(float seconds, const Vec2& position);
    void startWithTarget(Node* target) override;
    void update(float progress) override;
    Action* clone() const override { return create(duration(), end); }

private:
    Vec2 begin, end;
};

// Moves relative to the start, so each round of a repeat carries the node further. The opposite is
// the negated way; MoveTo has none, as it learns its beginning only when it starts.
class MoveBy : public IntervalAction {
public:
    static MoveBy* create(float seconds, const Vec2& way);
    void startWithTarget(Node* target) override;
    void update(float progress) override;
    Action* clone() const override { return create(duration(), way); }
    Action* reverse() const override { return create(duration(), -way); }

private:
    Vec2 begin, way;
};

class ScaleTo : public IntervalAction {
public:
    static ScaleTo* create(float seconds, float factor) { return create(seconds, factor, factor); }
    static ScaleTo* create(float seconds, float x, float y);
    void startWithTarget(Node* target) override;
    void update(float progress) override;
    Action* clone() const override { return create(duration(), end.x, end.y); }

private:
    Vec2 begin, end;
};

class RotateBy : public IntervalAction {
public:
    static RotateBy* create(float seconds, float degrees);
    void startWithTarget(Node* target) override;
    void update(float progress) override;
    Action* clone() const override { return create(duration(), degrees); }
    Action* reverse() const override { return create(duration(), -degrees); }

private:
    float begin = 0, degrees = 0;
};

// Opacity runs from 0 to 255.
class FadeTo : public IntervalAction {
public:
    static FadeTo* create(float seconds, uint8_t opacity);
    void startWithTarget(Node* target) override;
    void update(float progress) override;
    Action* clone() const override { return create(duration(), end); }

protected:
    uint8_t begin = 0, end = 0;
};

// Fades to 255 from the opacity that the node has at the start, not from 0. A node that is already
// opaque shows no change.
class FadeIn : public FadeTo {
public:
    static FadeIn* create(float seconds);
    Action* clone() const override { return create(duration()); }
    Action* reverse() const override;
};

class FadeOut : public FadeTo {
public:
    static FadeOut* create(float seconds);
    // Overridden so that the copy is a FadeOut again and keeps its opposite; the clone of FadeTo
    // would have none.
    Action* clone() const override { return create(duration()); }
    Action* reverse() const override { return FadeIn::create(duration()); }
};

/// What `ProgressFromTo` fills: a node with a percentage.
class HasPercentage {
public:
    virtual ~HasPercentage() = default;
    virtual void setPercentage(float percentage) = 0;
    virtual float getPercentage() const = 0;
};

// Begins at a given value and not at the node's own, so its opposite only swaps the two ends.
class ProgressFromTo : public IntervalAction {
public:
    static ProgressFromTo* create(float seconds, float from, float to);
    void update(float progress) override;
    Action* clone() const override { return create(duration(), from, to); }
    Action* reverse() const override { return create(duration(), to, from); }

private:
    float from = 0, to = 0;
};

/// Runs another action from its end to its beginning.
class Reversed : public IntervalAction {
public:
    static Reversed* create(IntervalAction* action);
    void startWithTarget(Node* target) override;
    // At a progress of 0.25 the inner action gets 0.75, and the last update gives it exactly 0.
    void update(float progress) override { action->update(1 - progress); }
    void stop() override;
    Action* clone() const override;
    // The opposite of the opposite is the action itself, as a copy. Null when it has none.
    Action* reverse() const override { return action->clone(); }

private:
    Ref<IntervalAction> action;
};

/// From progress to progress; between 0 and 1 it may leave that range.
using Curve = std::function<float(float)>;
// Fast at first and slow at the end: 0.5 gives about 0.71.
float SineOut(float progress);
/// Overshoots a little before it comes to rest.
float BackOut(float progress);
/// Takes a run-up as well.
float BackInOut(float progress);
// Rates above 1 begin slowly here and fast in PowerOut.
Curve PowerIn(float rate);
Curve PowerOut(float rate);
// Swings around 1 ever more weakly. The period is the length of one swing as a part of the whole
// duration.
Curve ElasticOut(float period);

// Keeps the time itself and passes the bent progress to the inner action. The last update gives
// the curve exactly 1, so the curve must return 1 there for the action to reach its end.
class Eased : public IntervalAction {
public:
    static Eased* create(IntervalAction* action, Curve curve);
    void startWithTarget(Node* target) override;
    void update(float progress) override { action->update(curve(progress)); }
    void stop() override;
    Action* clone() const override;
    Action* reverse() const override;

private:
    Ref<IntervalAction> action;
    Curve curve;
};

} // namespace pelio2d
