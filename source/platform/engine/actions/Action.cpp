/*
 * Keeps what actions share: the node, a count of starts and stops, and for timed actions the clock
 * that turns seconds into progress.
 */
#include "platform/engine/actions/Action.h"

#include "platform/engine/base/Callback.h"

#include <algorithm>

namespace pelio2d {

void Action::startWithTarget(Node* target)
{
    node = target;
    ++lives;
}

void Action::stop()
{
    node = nullptr;
    ++lives;
}

Action* Action::clone() const
{
    PELIO_CHECK(!"this action can be cloned");
    return nullptr;
}

Action* Action::reverse() const
{
    PELIO_CHECK(!"this action can be reversed");
    return nullptr;
}

bool IntervalAction::initWithDuration(float seconds)
{
    length = seconds;
    return true;
}

void IntervalAction::startWithTarget(Node* target)
{
    Action::startWithTarget(target);
    elapsed = 0;
    done = false;
}

void IntervalAction::step(float seconds)
{
    elapsed += seconds;
    done = elapsed >= length;
    // With a length of 2, a step that reaches 2.5 updates with exactly 1 and leaves 0.5 unused. A
    // length of 0 is done at once and never gets to the division.
    update(done ? 1 : float(elapsed / length));
}

float IntervalAction::unused(float stepped) const
{
    return std::clamp(float(elapsed - length), 0.f, stepped);
}

} // namespace pelio2d
