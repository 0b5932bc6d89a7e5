/*
 * Maps a path in one registered folder to the same relative path in whichever folder holds the
 * copy modified last. Registration and look-up share one list under one mutex, which a look-up
 * also holds while it asks the disk for times.
 */
#include "platform/package/FileVersions.h"

#include <filesystem>
#include <mutex>

namespace pelio2d {
namespace {

using Time = std::filesystem::file_time_type;

struct State {
    std::mutex mutex;
    /// Each ends with "/".
    std::vector<std::string> folders;
};

State& state()
{
    static auto* instance = new State;
    return *instance;
}

/// The earliest one for what is no file, and for a time in the future: then the clock has been set back.
Time arrivalOf(const std::string& path)
{
    std::error_code failure;
    if (!std::filesystem::is_regular_file(path, failure))
        return Time::min();
    const Time time = std::filesystem::last_write_time(path, failure);
    return failure || time > Time::clock::now() ? Time::min() : time;
}

} // namespace

void FileVersions::setFolders(const std::vector<std::string>& folders)
{
    const std::lock_guard lock(state().mutex);
    state().folders.clear();
    for (const std::string& folder : folders)
        state().folders.push_back((std::filesystem::path(folder) / "").lexically_normal());
}

std::string FileVersions::newest(const std::string& path)
{
    const std::lock_guard lock(state().mutex);
    for (const std::string& own : state().folders) {
        // The match is textual, so the path must be normalised like the folders. With /a/ and /b/
        // registered, /a/x.png is compared with /b/x.png.
        if (path.compare(0, own.size(), own) != 0)
            continue;
        std::string newest = path;
        // Only a strictly later time wins, so on a tie the candidate found before stays.
        for (const std::string& folder : state().folders)
            if (const std::string other = folder + path.substr(own.size()); arrivalOf(other) > arrivalOf(newest))
                newest = other;
        return newest;
    }
    return path;
}

} // namespace pelio2d
