#include "document/layout/LayoutRun.h"

#include "document/elements/Element.h"
#include "document/layout/LayoutMemory.h"

namespace Folio::Core {

LayoutRun::LayoutRun(Element& element) : lock(element), outer_run(LayoutMemory::current_run)
{
    // The element may get another place than its surroundings gave it, so they must look again.
    LayoutMemory::NoteChange(element.GetParentNode());
    LayoutMemory::current_run = ++LayoutMemory::clock;
}

LayoutRun::~LayoutRun() noexcept(false)
{
    LayoutMemory::current_run = outer_run;
    ++LayoutMemory::clock;
}

} // namespace Folio::Core
