#pragma once

#include "platform/package/Log.h"

#include <exception>

/// Says whether a condition of our own code holds, and reports when it does not.
#define PELIO_CHECK(condition)                                                                                         \
    ((condition) || (::pelio2d::assertionFailed(#condition, __FILE__, __func__, __LINE__), false))

namespace pelio2d {

/// Runs a callback of the book. What it throws ends here with a log line, and the frame goes on.
template <class Call>
void guarded(const char* what, Call&& call)
{
    try {
        call();
    } catch (const std::exception& error) {
        logTagged(LogPriority::Error, "engine", "%s threw: %s", what, error.what());
    } catch (...) {
        logTagged(LogPriority::Error, "engine", "%s threw something that is no exception", what);
    }
}

} // namespace pelio2d
