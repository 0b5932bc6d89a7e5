#pragma once

#include <cstdint>
#include <string>

namespace pelio2d {

/// The settings that survive a restart, in `defaults.plist` of the writable folder.
///
/// Thread-safe. What nobody flushes is written when the application goes to the background or shuts down.
class UserDefaults {
public:
    /// A missing key gives the default. A value of another kind is converted through its text.
    static bool getBool(const std::string& key, bool missing = false);
    static int64_t getInt(const std::string& key, int64_t missing = 0);
    static double getFloat(const std::string& key, double missing = 0);
    static std::string getText(const std::string& key, const std::string& missing = "");

    /// Texts keep every byte.
    static void setBool(const std::string& key, bool value);
    static void setInt(const std::string& key, int64_t value);
    static void setFloat(const std::string& key, double value);
    static void setText(const std::string& key, const std::string& value);
    static void remove(const std::string& key);

    /// Complete, or the old file stays, and `FileWriter` tries again.
    static void flush();
    /// The same on another thread, so that no frame waits for the disk.
    static void flushLater();
    /// Forgets what is in memory and reads the file anew, as after a restart or when the writable folder moved.
    static void reload();
};

} // namespace pelio2d
