#pragma once

#include <functional>
#include <string>

/// The one way in which the platform and the modules above it report.
///
/// Thread-safe. Usable from the loading of the library to its unloading, so static objects may log too.
namespace pelio2d {

enum class LogPriority { Debug, Info, Warning, Error };

/// One line a call, without a length limit. For what goes as planned: the priority is Info.
void logLine(const char* format, ...) __attribute__((format(printf, 1, 2)));
/// Something is amiss, and a fallback takes its place.
void logWarning(const char* format, ...) __attribute__((format(printf, 1, 2)));
/// What was asked for failed.
void logError(const char* format, ...) __attribute__((format(printf, 1, 2)));

/// The device's own log: a line with a priority and the tag of its source.
void logTagged(LogPriority priority, const char* tag, const char* format, ...) __attribute__((format(printf, 3, 4)));

/// Reports a broken assumption of our own code. The program goes on.
void assertionFailed(const char* text, const char* file, const char* function, int line);

/// Only lines of `logTagged` have a tag.
using LogSink = std::function<void(LogPriority priority, const std::string& tag, const std::string& line)>;

/// Takes the place of the standard error stream; an empty sink gives it back. The sink may log itself.
void setLogSink(LogSink sink);

} // namespace pelio2d
