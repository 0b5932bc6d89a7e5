/*
 * Compares boxes; edge widths count bitwise, so 0 and -0 differ.
 */
#include "document/layout/Box.h"

#include <cstring>

namespace Folio::Core {

bool Box::operator==(const Box& other) const
{
    return content == other.content && std::memcmp(edges, other.edges, sizeof(edges)) == 0;
}

} // namespace Folio::Core
