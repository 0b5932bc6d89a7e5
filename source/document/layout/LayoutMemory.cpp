#include "document/layout/LayoutMemory.h"

#include "document/elements/Element.h"

namespace Folio::Core {

std::uint32_t LayoutMemory::clock = 1;
std::uint32_t LayoutMemory::current_run = 0;

void LayoutMemory::NoteChange(Element* element)
{
    // Whoever noted a change at this time noted it at everything around, too.
    for (; element && element->layout_memory.last_change != clock; element = element->GetParentNode())
        element->layout_memory.last_change = clock;
}

bool LayoutMemory::IsCurrent(const Vector2f& block, float text) const
{
    return last_change < last_format && containing_block == block && following_text == text;
}

void LayoutMemory::Remember(const Vector2f& block, float text)
{
    last_format = current_run;
    containing_block = block;
    following_text = text;
}

} // namespace Folio::Core
