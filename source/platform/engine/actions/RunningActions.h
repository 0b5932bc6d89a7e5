#pragma once

#include "platform/engine/base/Ref.h"

#include <cstdint>
#include <vector>

namespace pelio2d {

class Action;
class Node;

/// The actions of one node, stepped in the order in which they were run, so that the later one has the last word.
class RunningActions {
public:
    ~RunningActions() { stopAll(); }

    void run(Action& action, Node& node);
    void stop(const Action& action);
    void stopAll();
    int count() const;
    /// Ends early when the node falls asleep.
    void step(const Node& node, float seconds);

private:
    struct Entry {
        Ref<Action> action;
        uint64_t since;
        bool stepped = false;
    };

    void letGo(size_t index);
    void sweep();

    std::vector<Entry> entries;
    bool stepping = false;
};

} // namespace pelio2d
