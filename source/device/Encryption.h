#pragma once

#include <optional>
#include <string>

namespace zu {

/// Encrypts texts for this installation alone.
///
/// The key is random and lies in a file of its own that only the user can read, so settings that are copied, backed up
/// or shown to somebody tell nothing. Thread-safe.
class Encryption {
public:
    /// The result can be decrypted for the same purpose only. Empty, with a log line, without a key.
    static std::string encrypt(const std::string& text, const std::string& purpose);
    /// Empty, with a log line, for what was changed, or encrypted elsewhere. Nothing while the key is out of reach.
    static std::optional<std::string> decrypt(const std::string& encrypted, const std::string& purpose);

private:
    static std::string key();
};

} // namespace zu
