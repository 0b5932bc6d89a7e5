#pragma once

namespace DUD {

/// Logs a pending GL error with the place of the call, and goes on.
void checkGl(const char* operation, const char* file = __builtin_FILE(), int line = __builtin_LINE());

} // namespace DUD
