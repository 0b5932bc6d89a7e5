#pragma once

#include <functional>
#include <string>

namespace pelio2d {

/// Replaces files on a thread of its own, one after the other in the order of the calls, so that no frame waits for
/// the disk. Each is replaced as a whole or not at all, and only the user can read it. What cannot be written, as on a
/// full disk, stays in memory and is tried again every few seconds; it holds up no other file. Thread-safe.
class FileWriter {
public:
    /// Takes the place of a call for the same file just before it that has not had its turn yet.
    static void replace(const std::string& absolutePath, std::string bytes);
    /// The same with a function that writes the file and answers whether it could.
    static void run(const std::string& file, std::function<bool()> write);
    /// Waits until everything is written, or has been tried once more: before a file is read back, and at the end of
    /// the program.
    static void finish();
};

} // namespace pelio2d
