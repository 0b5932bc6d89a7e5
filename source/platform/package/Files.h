#pragma once

#include "platform/package/Value.h"

#include <string>
#include <vector>

namespace pelio2d {

/// Finds and reads files by name, along a search list and last in the root of the package.
///
/// A file of the package has the path "assets/...", a file on disk an absolute one. Everything works from any
/// thread, also while another one replaces the list.
class Files {
public:
    /// Absolute entries are folders on disk, relative ones folders of the package. Drops remembered look-ups.
    static void setSearchPaths(std::vector<std::string> paths);
    static std::vector<std::string> searchPaths();

    /// The first hit along the list, else empty. An earlier result comes back unchanged.
    static std::string fullPath(const std::string& name);
    /// The same for readers that try a plain file first and then the package, whose names have no "assets/".
    static std::string readerPath(const std::string& name);
    static bool exists(const std::string& name);

    /// The whole file, zero bytes included; empty when it is unreadable.
    static std::vector<unsigned char> bytes(const std::string& name);
    static std::string text(const std::string& name);
    /// From the package only, past the search list: certificates must not come from downloaded folders.
    static std::string packageBytes(const std::string& name);
    /// The empty value when the list is missing or damaged.
    static Value properties(const std::string& name);

    /// Ends with "/". Set by the host; refused when the path holds the word "assets", at which callers cut.
    static bool setWritableFolder(const std::string& absolutePath);
    static std::string writableFolder();

    /// Whether a failed `fullPath` logs a line.
    static void setMissingFileNotice(bool on);
    static bool missingFileNotice();
};

/// Replaces a file as a whole or not at all: written aside, then renamed. False on failure, with a log line unless the
/// file failed the same way before.
bool replaceFile(const std::string& absolutePath, const std::string& bytes, int mode = 0644);

/// Renames a damaged file to "PATH.damaged", with a warning, so that a new one can take its place.
void setAside(const std::string& absolutePath, const std::string& reason);

} // namespace pelio2d
