#pragma once

#include "document/values/ReferenceCountable.h"
#include "document/values/SharedReference.h"

#include <memory>

namespace Folio::Core {

/// Keeps what a page's code takes away until no call of the engine can still be working with it.
///
/// Nearly every call of the engine may run an event handler, and the handler may remove the very element, widget or
/// context that the call is working with. So the engine opens a scope wherever it calls out, and what is given up while
/// a scope is open waits here. The outermost Context::Update releases it, at its end. That is why a plain pointer to an
/// element of the tree is good for the length of a call, whatever handlers do meanwhile.
class DeferredRelease {
public:
    /// A call that may run a page's code.
    class Scope {
    public:
        Scope() { ++open_scopes; }
        ~Scope() { --open_scopes; }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;
    };

    static bool IsScopeOpen() { return open_scopes > 0; }

    /// Releases the object at once when no scope is open.
    static void Add(SharedReference<ReferenceCountable> object);
    /// These go before the counted objects that they may work with.
    static void Add(std::shared_ptr<void> object);

    /// Releases everything that waits, unless a scope is open.
    static void Run();

private:
    inline static int open_scopes = 0;
};

} // namespace Folio::Core
