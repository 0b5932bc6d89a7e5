#pragma once

namespace DUD {

/// The player's own messages, one line of the log. Levels: 1 assertion, 2 error, 3 warning, others none.
void Log(int level, const char* format, ...) __attribute__((format(printf, 2, 3)));

} // namespace DUD
