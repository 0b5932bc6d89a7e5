/*
 * Registrations live in one list in the order of their arrival, and `byOwner` indexes it by
 * iterators, which stay valid while other entries come and go. A step walks the list, gives each
 * due entry the time since its last call, and leaves entries that are removed meanwhile in place,
 * marked, until `sweep`. Actions run apart from this, over a list of nodes with its own cursor.
 */
#include "platform/engine/base/Scheduler.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/base/GlThread.h"
#include "platform/engine/scene/Node.h"

#include <algorithm>

namespace pelio2d {

void Scheduler::addUpdate(Owner owner, Function function)
{
    // Removal takes an entry out of `byOwner` at once, even during a step, so an owner can remove
    // its update and register it again within the same call.
    if (!find(owner.key, false, ""))
        add(owner, false, "", 0, std::move(function));
}

void Scheduler::addTimer(Owner owner, const std::string& name, float seconds, Function function)
{
    removeTimer(owner, name);
    add(owner, true, name, seconds, std::move(function));
}

void Scheduler::removeUpdate(Owner owner)
{
    remove(owner.key, [](const Entry& entry) { return !entry.isTimer; });
}

void Scheduler::removeTimer(Owner owner, const std::string& name)
{
    remove(owner.key, [&](const Entry& entry) { return entry.isTimer && entry.name == name; });
}

void Scheduler::removeAll(Owner owner)
{
    remove(owner.key, [](const Entry&) { return true; });
}

Scheduler::Entry* Scheduler::find(const void* owner, bool isTimer, const std::string& name) const
{
    const auto found = byOwner.find(owner);
    if (found != byOwner.end())
        for (const auto& entry : found->second)
            if (entry->isTimer == isTimer && entry->name == name)
                return &*entry;
    return nullptr;
}

void Scheduler::add(Owner owner, bool isTimer, const std::string& name, double interval, Function function)
{
    PELIO_ASSERT_GL_THREAD();
    // Null for owners that are no nodes; their entries never pause.
    const auto* node = dynamic_cast<const Node*>(owner.object);
    entries.push_back({owner, node, isTimer, name, interval, std::move(function)});
    byOwner[owner.key].push_back(std::prev(entries.end()));
}

template <class Chosen>
void Scheduler::remove(const void* owner, Chosen chosen)
{
    PELIO_ASSERT_GL_THREAD();
    const auto found = byOwner.find(owner);
    if (found == byOwner.end())
        return;

    // A function may own an object whose destructor calls the scheduler, so functions are destroyed when the lists are
    // consistent again.
    Entries gone;
    auto& owned = found->second;
    owned.erase(std::remove_if(owned.begin(), owned.end(),
                               [&](Entries::iterator entry) {
                                   if (!chosen(*entry))
                                       return false;
                                   // The mark keeps a removed entry from being run later in the
                                   // same step, while its place in the list stays valid for the
                                   // loop.
                                   entry->removed = true;
                                   if (stepping)
                                       unswept = true;
                                   else
                                       gone.splice(gone.end(), entries, entry);
                                   return true;
                               }),
                owned.end());
    if (owned.empty())
        byOwner.erase(found);
}

void Scheduler::stepUpdates(double seconds)
{
    if (entries.empty() || stepping)
        return;
    stepping = true;
    // Entries added during the step land behind this one and wait for the next. It can't vanish
    // before the loop reaches it, since removal only marks while `stepping` is set.
    const auto last = std::prev(entries.end());
    for (auto entry = entries.begin();; ++entry) {
        if (!entry->removed && (!entry->node || entry->node->isAwake()))
            run(*entry, seconds);
        if (entry == last)
            break;
    }
    stepping = false;
    sweep();
}

void Scheduler::run(Entry& entry, double seconds)
{
    // 60 steps of a sixtieth make a second, however their sum is rounded.
    constexpr double rounding = 1e-6;
    entry.elapsed += seconds;
    entry.waited += seconds;
    if (entry.waited + rounding < entry.interval)
        return;
    // What came too late is made up for, so that a clock that counts its calls stays right. After a stall it isn't.
    entry.waited = std::max(0., entry.waited - entry.interval);
    if (entry.waited >= entry.interval)
        entry.waited = 0;
    // Reset before the call. The function gets the whole time since its last call, not the
    // interval.
    const double elapsed = std::exchange(entry.elapsed, 0);
    const Ref<const Object> alive(entry.owner.object);
    guarded(entry.isTimer ? "A timed call" : "An update", [&] { entry.function(float(elapsed)); });
}

void Scheduler::sweep()
{
    if (!std::exchange(unswept, false))
        return;
    Entries gone;
    for (auto entry = entries.begin(); entry != entries.end();) {
        const auto next = std::next(entry);
        if (entry->removed)
            gone.splice(gone.end(), entries, entry);
        entry = next;
    }
}

void Scheduler::stepActions(double seconds)
{
    for (nextActor = actors.begin(); nextActor != actors.end();) {
        // The cursor moves on before the node runs, so the node may leave the list during its own
        // actions. The reference keeps it alive until they return.
        const Ref<Node> node(*nextActor++);
        if (node->isAwake())
            node->stepActions(float(seconds));
    }
}

std::list<Node*>::iterator Scheduler::addActor(Node& node)
{
    return actors.insert(actors.end(), &node);
}

void Scheduler::removeActor(std::list<Node*>::iterator actor)
{
    // The node that leaves may be the next one to be stepped; the cursor must pass it before its
    // iterator becomes invalid.
    if (nextActor == actor)
        ++nextActor;
    actors.erase(actor);
}

} // namespace pelio2d
