#pragma once

#include <string>

namespace DUD {

/// A GL error with its name and the place at which it was found, as one line for the log.
std::string describeGlError(unsigned error, const char* operation, const char* file, int line);

/// Logs a pending GL error with the place of the call, and goes on.
void checkGl(const char* operation, const char* file = __builtin_FILE(), int line = __builtin_LINE());

} // namespace DUD
