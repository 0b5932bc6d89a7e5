#pragma once

#include "document/values/Assert.h"
#include "document/values/Types.h"

namespace Folio::Core {

/// The engine's way to the host's log. Messages are cut at 1021 characters, and dropped while no host is installed.
class Log {
public:
    enum Type { Always, Error, Assert, Warning, Info, Debug };

    static bool Initialise() { return true; }
    static void Shutdown() {}
    static void Message(Type type, const char* format, ...) __attribute__((format(printf, 2, 3)));
    /// An error in a file; a negative line is left out.
    static void ParseError(const String& file, int line, const char* format, ...) __attribute__((format(printf, 3, 4)));
};

class Clock {
public:
    /// By the host's clock; 0 while no host is installed.
    static Time GetElapsedTime();
};

} // namespace Folio::Core
