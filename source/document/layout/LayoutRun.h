#pragma once

#include "document/elements/EventDispatcher.h"
#include "document/elements/LayoutLock.h"

#include <cstdint>

namespace Folio::Core {

/// One formatting run that was asked for from outside. It holds the layout of the document back: otherwise reading a
/// position in the middle of the run would start another one. No listener of a page runs meanwhile, so the tree stays
/// as it is, and the run may hold its elements by plain pointers.
class LayoutRun {
public:
    explicit LayoutRun(Element& element);
    LayoutRun(const LayoutRun&) = delete;
    LayoutRun& operator=(const LayoutRun&) = delete;
    ~LayoutRun() noexcept(false);

private:
    const LayoutLock lock;
    const EventDispatcher::Formatting formatting;
    const std::uint32_t outer_run;
};

} // namespace Folio::Core
