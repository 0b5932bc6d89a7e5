#pragma once

namespace zu {

/// From now on a fatal or ending signal writes the stack of the interrupted code into a file of the writable folder,
/// named by date and time, and ends the process with the signal's number as its status.
///
/// Signals that a JVM raises for its own use are passed on to it.
void registerErrorHandler();

} // namespace zu
