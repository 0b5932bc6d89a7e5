/*
 * Implements the actions that combine others and those that change a property of a node. Sequences
 * and repeats start a member on their own target, step it under a guard, and pass on the time that
 * a finished member did not use. Timed actions compute the node's value afresh from their two ends
 * in each update, which gets the progress made so far. The curves at the end bend that progress
 * for Eased.
 */
#include "platform/engine/actions/Actions.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/scene/Node.h"

#include <cmath>

namespace pelio2d {

namespace {

// The duration must be set before the action runs; the other fields are filled in by the caller
// afterwards.
template <class T>
T* withDuration(T* action, float seconds)
{
    action->initWithDuration(seconds);
    return pooled(action);
}

// Exact at both ends.
template <class T>
T between(T begin, T end, float progress)
{
    return begin * (1 - progress) + end * progress;
}

// What a member throws ends here, so the sequence or repeat around it goes on and judges by isDone
// alone.
void stepGuarded(Action& action, float seconds)
{
    guarded("An action", [&] { action.step(seconds); });
}

} // namespace

Sequence* Sequence::create(std::vector<Ref<Action>> members)
{
    auto* sequence = new Sequence;
    // Null members are reported and left out, so step needs no check of its own.
    for (auto& member : members)
        if (PELIO_CHECK(member != nullptr))
            sequence->members.push_back(std::move(member));
    return pooled(sequence);
}

void Sequence::startWithTarget(Node* target)
{
    Action::startWithTarget(target);
    current = 0;
    started = false;
}

void Sequence::step(float seconds)
{
    // A callback of the member may stop or restart this sequence. Then the number differs, and
    // current and started no longer belong to this run.
    const unsigned mine = life();
    left = seconds;
    while (current < members.size()) {
        const Ref<Action> member = members[current];
        if (!std::exchange(started, true))
            member->startWithTarget(target());
        const float given = left;
        stepGuarded(*member, given);
        // The member may have stopped this sequence or run it anew, or sent its node to sleep.
        if (life() != mine || !member->isDone())
            return;
        // The rest goes to the next member within the same step: if 0.1 seconds were given and a
        // delay needed 0.04 of them, the next member gets 0.06.
        left = member->unused(given);
        member->stop();
        ++current;
        started = false;
        // The next member is not started yet. That happens in the first step after the node has
        // woken, from the state the node has then.
        if (!target()->isAwake())
            return;
    }
}

void Sequence::stop()
{
    Action::stop();
    // While started is set, current is a valid index, because step clears the flag whenever it
    // moves on.
    if (started)
        members[current]->stop();
}

Repeat* Repeat::create(Action* action, int times)
{
    // Negative counts become 0, so they cannot be mistaken for forever. A repeat of 0 times is
    // done before its first step.
    return pooled(new Repeat(action, std::max(times, 0)));
}

void Repeat::startWithTarget(Node* target)
{
    Action::startWithTarget(target);
    rounds = 0;
    action->startWithTarget(target);
}

void Repeat::step(float seconds)
{
    const unsigned mine = life();
    left = seconds;
    while (!isDone()) {
        const float given = left;
        stepGuarded(*action, given);
        if (life() != mine || !action->isDone())
            return;
        // Rounds share a step as well: with an action of 0.03 seconds, a step of 0.1 finishes
        // three rounds and gives about 0.01 to the fourth.
        left = action->unused(given);
        // When repeating for ever, rounds stays at 0 and so never equals times, which is -1.
        if (times != forever)
            ++rounds;
        if (isDone())
            return;
        // Starting anew resets the same action object; there is no copy for each round. The new
        // round begins from the state in which the last one left the node.
        action->startWithTarget(target());
        // An action that takes no time would repeat for ever within this step.
        if (!target()->isAwake() || (times == forever && left >= given))
            return;
    }
}

void Repeat::stop()
{
    Action::stop();
    action->stop();
}

Delay* Delay::create(float seconds)
{
    return withDuration(new Delay, seconds);
}

Call* Call::create(std::function<void()> function)
{
    auto* call = new Call;
    call->function = std::move(function);
    return pooled(call);
}

void Show::step(float)
{
    target()->setVisible(true);
}

MoveTo* MoveTo::create(float seconds, const Vec2& position)
{
    auto* action = withDuration(new MoveTo, seconds);
    action->end = position;
    return action;
}

void MoveTo::startWithTarget(Node* target)
{
    IntervalAction::startWithTarget(target);
    begin = target->getPosition();
}

void MoveTo::update(float progress)
{
    target()->setPosition(between(begin, end, progress));
}

MoveBy* MoveBy::create(float seconds, const Vec2& way)
{
    auto* action = withDuration(new MoveBy, seconds);
    action->way = way;
    return action;
}

void MoveBy::startWithTarget(Node* target)
{
    IntervalAction::startWithTarget(target);
    begin = target->getPosition();
}

void MoveBy::update(float progress)
{
    // Computed from the beginning each time instead of adding small steps, so rounding errors
    // don't pile up. Whatever else moves the node meanwhile is overwritten.
    target()->setPosition(begin + way * progress);
}

ScaleTo* ScaleTo::create(float seconds, float x, float y)
{
    auto* action = withDuration(new ScaleTo, seconds);
    action->end = {x, y};
    return action;
}

void ScaleTo::startWithTarget(Node* target)
{
    IntervalAction::startWithTarget(target);
    begin = {target->getScaleX(), target->getScaleY()};
}

void ScaleTo::update(float progress)
{
    const Vec2 scale = between(begin, end, progress);
    target()->setScale(scale.x, scale.y);
}

RotateBy* RotateBy::create(float seconds, float degrees)
{
    auto* action = withDuration(new RotateBy, seconds);
    action->degrees = degrees;
    return action;
}

void RotateBy::startWithTarget(Node* target)
{
    IntervalAction::startWithTarget(target);
    begin = target->getRotation();
}

void RotateBy::update(float progress)
{
    target()->setRotation(begin + degrees * progress);
}

FadeTo* FadeTo::create(float seconds, uint8_t opacity)
{
    auto* action = withDuration(new FadeTo, seconds);
    action->end = opacity;
    return action;
}

void FadeTo::startWithTarget(Node* target)
{
    IntervalAction::startWithTarget(target);
    begin = target->getOpacity();
}

void FadeTo::update(float progress)
{
    const float opacity = between<float>(begin, end, progress);
    // A curve may push progress past 1. From 0 to 255, a progress of 1.1 gives 280.5, which does
    // not fit a byte, so the value is clamped before it is narrowed.
    target()->setOpacity(uint8_t(std::lround(std::clamp(opacity, 0.f, 255.f))));
}

FadeIn* FadeIn::create(float seconds)
{
    auto* action = withDuration(new FadeIn, seconds);
    action->end = 255;
    return action;
}

// Defined here because FadeOut is not yet declared where the header declares this class.
Action* FadeIn::reverse() const
{
    return FadeOut::create(duration());
}

FadeOut* FadeOut::create(float seconds)
{
    // The end stays at 0, its initial value in FadeTo.
    return withDuration(new FadeOut, seconds);
}

ProgressFromTo* ProgressFromTo::create(float seconds, float from, float to)
{
    auto* action = withDuration(new ProgressFromTo, seconds);
    action->from = from;
    action->to = to;
    return action;
}

void ProgressFromTo::update(float progress)
{
    // The target has to be a HasPercentage besides being a node. If it is not, each update reports
    // that and changes nothing.
    if (auto* ring = dynamic_cast<HasPercentage*>(target()); PELIO_CHECK(ring != nullptr))
        ring->setPercentage(between(from, to, progress));
}

Reversed* Reversed::create(IntervalAction* action)
{
    // The duration is taken over once, at creation. From then on this action keeps the time, and
    // the inner one gets only updates, never steps.
    auto* reversed = withDuration(new Reversed, action->duration());
    reversed->action = action;
    return reversed;
}

void Reversed::startWithTarget(Node* target)
{
    IntervalAction::startWithTarget(target);
    // The inner action needs its own start to learn its target and to record where the node
    // begins.
    action->startWithTarget(target);
}

void Reversed::stop()
{
    IntervalAction::stop();
    action->stop();
}

Action* Reversed::clone() const
{
    auto* copy = dynamic_cast<IntervalAction*>(action->clone());
    // Null when the inner action has no copy, as the cast of a null pointer gives null again.
    return copy ? create(copy) : nullptr;
}

Eased* Eased::create(IntervalAction* action, Curve curve)
{
    auto* eased = withDuration(new Eased, action->duration());
    eased->action = action;
    eased->curve = std::move(curve);
    return eased;
}

void Eased::startWithTarget(Node* target)
{
    IntervalAction::startWithTarget(target);
    action->startWithTarget(target);
}

void Eased::stop()
{
    IntervalAction::stop();
    action->stop();
}

Action* Eased::clone() const
{
    auto* copy = dynamic_cast<IntervalAction*>(action->clone());
    return copy ? create(copy, curve) : nullptr;
}

Action* Eased::reverse() const
{
    auto* opposite = dynamic_cast<IntervalAction*>(action->reverse());
    // The curve is kept as it is and applied to the opposite action, so a movement that slows down
    // at its end does so on the way back too.
    return opposite ? create(opposite, curve) : nullptr;
}

namespace {

constexpr float pi = float(M_PI);
constexpr float overshoot = 1.70158f;

// A cubic that ends at 0 with speed and dips below it first.
float backwards(float t, float strength)
{
    return t * t * ((strength + 1) * t + strength);
}

} // namespace

float SineOut(float progress)
{
    return std::sin(progress * pi / 2);
}

float BackOut(float progress)
{
    // At 0 the cubic gives -1 and the result is 0; at 1 it gives 0 and the result is 1. In between
    // the result passes 1: progress 0.5 gives about 1.09.
    return backwards(progress - 1, overshoot) + 1;
}

float BackInOut(float progress)
{
    constexpr float strength = overshoot * 1.525f;
    const float t = progress * 2;
    // The first half is the cubic turned about, the second half is shaped like BackOut. Both are
    // scaled to half size and meet at 0.5 in the middle.
    return t < 1 ? -backwards(-t, strength) / 2 : backwards(t - 2, strength) / 2 + 1;
}

Curve PowerIn(float rate)
{
    // A rate of 2 turns 0.5 into 0.25, a slow beginning. With a positive rate 0 and 1 stay as they
    // are.
    return [=](float progress) { return std::pow(progress, rate); };
}

Curve PowerOut(float rate)
{
    // The inverse of PowerIn for the same rate: 2 turns 0.5 into about 0.71. The rate must not be
    // 0.
    return [=](float progress) { return std::pow(progress, 1 / rate); };
}

Curve ElasticOut(float period)
{
    return [=](float progress) {
        // The ends are returned unchanged, because at 1 the formula can still be off by up to 2 to
        // the power of -10, about 0.001. The period must not be 0.
        if (progress <= 0 || progress >= 1)
            return progress;
        return std::exp2(-10 * progress) * std::sin((progress - period / 4) * 2 * pi / period) + 1;
    };
}

} // namespace pelio2d
