#pragma once

/// Checks of the engine's own promises. A failed check is logged through the system interface, whose answer
/// decides: true goes on after the check, false stops the program on the spot, where a debugger finds it.
/// So code behind a check must still be safe when the check failed.

namespace Folio::Core {

/// Logs the failed check; answers whether the program may go on.
bool Assert(const char* message, const char* file, int line);

} // namespace Folio::Core

#define FOLIO_ASSERTMSG(condition, message)                                                                            \
    do {                                                                                                               \
        if (__builtin_expect(!(condition), 0) && !::Folio::Core::Assert(message, __FILE__, __LINE__))                  \
            __builtin_trap();                                                                                          \
    } while (false)

#define FOLIO_ASSERT(condition) FOLIO_ASSERTMSG(condition, "FOLIO_ASSERT(" #condition ")")
#define FOLIO_ERRORMSG(message) FOLIO_ASSERTMSG(false, message)
#define FOLIO_ERROR FOLIO_ERRORMSG("FOLIO_ERROR")
