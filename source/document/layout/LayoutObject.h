#pragma once

#include <cstddef>

namespace Folio::Core {

/// Base of everything that a formatting run builds and throws away again. These objects come and
/// go by the thousand, so they share one pool. It has a single size of chunk, for the largest of them.
struct LayoutObject {
    static void* operator new(std::size_t size);
    static void operator delete(void* chunk);
};

} // namespace Folio::Core
