#pragma once

#include <string>
#include <vector>

namespace pelio2d {

/// Folders that may hold versions of the same files, such as those of two ways to download.
///
/// Whichever of them `Files` searches first, it takes the version that arrived last. Thread-safe.
class FileVersions {
public:
    /// Absolute paths.
    static void setFolders(const std::vector<std::string>& folders);
    /// The newest version of a file that lies in one of the folders. Any other path comes back unchanged.
    static std::string newest(const std::string& path);
};

} // namespace pelio2d
