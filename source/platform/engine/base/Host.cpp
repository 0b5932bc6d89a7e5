/*
 * Keeps one pointer to the newest host; an older one's death leaves it alone.
 */
#include "platform/engine/base/Host.h"

namespace pelio2d {

namespace {
Host* living = nullptr;
}

Host* Host::current()
{
    return living;
}

Host::Host()
{
    living = this;
}

Host::~Host()
{
    if (living == this)
        living = nullptr;
}

} // namespace pelio2d
