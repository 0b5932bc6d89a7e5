#pragma once

#include <optional>
#include <string>

namespace zu {

/// Encrypts texts for this installation alone.
///
/// The key is random and lies in a file of its own that only the user can read, so settings that are copied, backed up
/// or shown to somebody tell nothing. Thread-safe.
class Seal {
public:
    /// A sealed text opens only for the purpose that it was sealed for. Empty, with a log line, without a key.
    static std::string close(const std::string& text, const std::string& purpose);
    /// Empty, with a log line, for what was changed, or sealed elsewhere. Nothing while the key is out of reach.
    static std::optional<std::string> open(const std::string& sealed, const std::string& purpose);

private:
    static std::string key();
};

} // namespace zu
