#pragma once

#include <map>
#include <string>

namespace zu::updates {

/// Which of the package's files the downloads in one part of a mirror stand in for.
///
/// A download is newer than the package's file of its name as that was then. A later package may bring another version,
/// and that one is newer than the download.
///
/// The record is ".replaced" in the part's folder: a text archive of a map: name -> SHA-1 of the package's file, empty
/// where it had none.
class ReplacedFiles {
public:
    explicit ReplacedFiles(const std::string& folder);

    /// Notes what the package has now.
    void add(const std::string& name);
    /// Throws `std::runtime_error` on failure.
    void save() const;

    bool isKnown(const std::string& name) const { return digests.count(name) > 0; }
    /// Whether the package has another version than the recorded one. Without a record, any version is.
    bool hasNewVersion(const std::string& name) const;

private:
    const std::string path;
    std::map<std::string, std::string> digests;
};

} // namespace zu::updates
