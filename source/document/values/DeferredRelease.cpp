#include "document/values/DeferredRelease.h"

#include "document/values/ScopedFlag.h"

#include <utility>
#include <vector>

namespace Folio::Core {
namespace {

/// Destroyed from the last member to the first.
struct Waiting {
    std::vector<SharedReference<ReferenceCountable>> counted;
    std::vector<std::shared_ptr<void>> others;
};

bool releasing = false;

// Never destroyed: scripts may give elements up until the program ends.
Waiting& GetWaiting()
{
    static auto& waiting = *new Waiting;
    return waiting;
}

} // namespace

void DeferredRelease::Add(SharedReference<ReferenceCountable> object)
{
    if (IsScopeOpen() || releasing)
        GetWaiting().counted.push_back(std::move(object));
}

void DeferredRelease::Add(std::shared_ptr<void> object)
{
    if (IsScopeOpen() || releasing)
        GetWaiting().others.push_back(std::move(object));
}

void DeferredRelease::Run()
{
    if (IsScopeOpen() || releasing)
        return;
    // What dies gives up its own parts, which wait in their turn: a deep tree needs no deep stack.
    const ScopedFlag guard(releasing);
    Waiting& waiting = GetWaiting();
    while (!waiting.counted.empty() || !waiting.others.empty())
        const Waiting released = std::exchange(waiting, {});
}

} // namespace Folio::Core
