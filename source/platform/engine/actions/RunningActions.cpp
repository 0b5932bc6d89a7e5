/*
 * Steps the actions of a node and removes those that are done or stopped. Callbacks may run or
 * stop actions in the middle of a step, so stopping only empties an entry, and empty entries are
 * swept out when no step is under way. Loops go by index, because the list may grow beneath them.
 */
#include "platform/engine/actions/RunningActions.h"

#include "platform/engine/actions/Action.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Node.h"

#include <algorithm>

namespace pelio2d {

void RunningActions::run(Action& action, Node& node)
{
    try {
        action.startWithTarget(&node);
    } catch (...) {
        // A start that fails leaves no entry behind, and the action forgets the node.
        action.stop();
        throw;
    }
    entries.push_back({&action, Director::shared().frameNumber()});
}

void RunningActions::stop(const Action& action)
{
    for (size_t i = 0; i < entries.size(); ++i)
        if (entries[i].action == &action)
            letGo(i);
    sweep();
}

void RunningActions::stopAll()
{
    for (size_t i = 0; i < entries.size(); ++i)
        letGo(i);
    sweep();
}

int RunningActions::count() const
{
    return int(std::count_if(entries.begin(), entries.end(), [](const Entry& entry) { return entry.action; }));
}

void RunningActions::step(const Node& node, float seconds)
{
    const uint64_t frame = Director::shared().frameNumber();
    stepping = true;
    for (size_t i = 0; i < entries.size() && node.isAwake(); ++i) {
        // Keeps the action alive through its own step, even if a callback empties the entry.
        const Ref<Action> action = entries[i].action;
        // Entries added during this loop are reached as well, but their frame number holds them
        // back until the next frame.
        if (!action || entries[i].since == frame)
            continue;
        const float time = std::exchange(entries[i].stepped, true) ? seconds : 0;
        guarded("An action", [&] { action->step(time); });
        // The entry is looked up again: the step may have stopped the action already.
        if (entries[i].action && action->isDone())
            letGo(i);
    }
    stepping = false;
    sweep();
}

// The entry stays, empty, until no step counts on its place.
void RunningActions::letGo(size_t index)
{
    // The entry is emptied before the action hears of it, so a stop from within finds nothing to
    // stop twice.
    if (const Ref<Action> action = std::exchange(entries[index].action, nullptr))
        action->stop();
}

void RunningActions::sweep()
{
    if (!stepping)
        entries.erase(std::remove_if(entries.begin(), entries.end(), [](const Entry& entry) { return !entry.action; }),
                      entries.end());
}

} // namespace pelio2d
