#pragma once

#include <string>

/// Unless they say otherwise, these throw `std::runtime_error` with the path and the system's reason.
namespace zu {

/// True as well when it exists already.
[[nodiscard]] bool makeDirectory(const std::string& path);
/// All but the last component of the path.
void createParentDirectories(const std::string& path);
/// Creates the target's directories, and replaces an existing target.
void renameFile(const std::string& from, const std::string& to);
/// Without the first file, the second gets a time before that of any download. Of several such files, the last is the
/// newest.
void copyTime(const std::string& from, const std::string& to);
/// Also removes the directories inside `base` that this leaves empty. A missing file is no error.
void removeFile(const std::string& base, const std::string& path);
/// Waits until all files and names on the directory's file system have reached the disk: far cheaper than file by file.
void syncFileSystem(const std::string& path);

} // namespace zu
