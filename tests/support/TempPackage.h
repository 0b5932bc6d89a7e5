#pragma once

#include <string>

namespace support {

/// "Suite.name" of the running test, usable as a file name.
std::string testName();
/// Makes the folders on the way, and returns the path.
std::string writeFile(const std::string& path, const std::string& bytes);
/// Empty when the file is missing.
std::string readFile(const std::string& path);

/// An empty package and an empty writable folder for the running test, installed as the platform's own, with fresh user
/// defaults and no search paths. They lie in the test program's output folder and stay there to be looked at.
class TempPackage {
public:
    explicit TempPackage(const std::string& outputFolder);

    /// Into the package; returns the full path.
    std::string put(const std::string& name, const std::string& bytes) const;
    /// Fills the package with symbolic links to the files of another, which `put` and `remove` can then replace.
    void linkFrom(const std::string& otherPackage) const;
    void remove(const std::string& name) const;

    /// Holds the other two.
    const std::string folder;
    /// These end with "/".
    const std::string package = folder + "/package/", writable = folder + "/writable/";
};

} // namespace support
