#pragma once

#include "platform/engine/base/Ref.h"

#include <functional>
#include <list>
#include <string>
#include <unordered_map>
#include <vector>

namespace pelio2d {

class Node;

/// Holds the actions, the per-frame updates and the timed calls, and steps them once a frame.
///
/// Updates and timers run in the order of their registration; those registered meanwhile wait for the next frame.
/// What belongs to a node pauses with it. The scheduler keeps no owner alive between frames, so an owner must remove
/// itself before it is destroyed. Nodes do so by themselves.
class Scheduler : public Object {
public:
    /// Who registers: any pointer, under which it is found again. An `Object` is kept alive during its calls.
    struct Owner {
        Owner(const Object* object) : key(object), object(object) {}
        Owner(const void* address) : key(address) {}
        const void* key;
        const Object* object = nullptr;
    };
    using Function = std::function<void(float seconds)>;

    /// Every frame. Registering again changes nothing.
    void addUpdate(Owner owner, Function function);
    void removeUpdate(Owner owner);
    /// At most once a frame, with the time since its last call. Interval 0 is every frame. The same name replaces
    /// the timer.
    void addTimer(Owner owner, const std::string& name, float seconds, Function function);
    void removeTimer(Owner owner, const std::string& name);
    void removeAll(Owner owner);

    void stepActions(double seconds);
    void stepUpdates(double seconds);

private:
    friend class Node;

    struct Entry {
        Owner owner;
        const Node* node;
        bool isTimer;
        std::string name;
        double interval;
        Function function;
        double elapsed = 0;
        double waited = 0;
        bool removed = false;
    };
    using Entries = std::list<Entry>;

    Entry* find(const void* owner, bool isTimer, const std::string& name) const;
    void add(Owner owner, bool isTimer, const std::string& name, double interval, Function function);
    template <class Chosen>
    void remove(const void* owner, Chosen chosen);
    void run(Entry& entry, double seconds);
    void sweep();

    std::list<Node*>::iterator addActor(Node& node);
    void removeActor(std::list<Node*>::iterator actor);

    Entries entries;
    std::unordered_map<const void*, std::vector<Entries::iterator>> byOwner;
    // The entry under way must outlive its own removal, so whatever goes during a step is swept after it.
    bool stepping = false;
    bool unswept = false;

    // Nodes with actions. `nextActor` is where a step goes on, whoever leaves meanwhile.
    std::list<Node*> actors;
    std::list<Node*>::iterator nextActor = actors.end();
};

} // namespace pelio2d
