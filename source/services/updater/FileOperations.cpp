/*
 * Wraps the system calls with which files are moved, dated, deleted and synced, and turns their
 * failures into exceptions that carry errno. A directory that exists already and a file that is
 * missing already count as success, so an operation can be repeated after a run was cut short.
 */
#include "services/updater/FileOperations.h"

#include <cerrno>
#include <cstdio>
#include <ctime>
#include <fcntl.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace zu {
namespace {

[[noreturn]] void fail(const std::string& what)
{
    throw std::system_error(errno, std::generic_category(), what);
}

} // namespace

bool makeDirectory(const std::string& path)
{
    return ::mkdir(path.c_str(), 0754) == 0 || errno == EEXIST;
}

void createParentDirectories(const std::string& path)
{
    // For "/a/b/c.txt" this looks for "/a/b/" and is done if it exists. Otherwise the loop makes
    // "/a" and then "/a/b"; its search starts at 1 to pass over the root.
    if (::access(path.substr(0, path.rfind('/') + 1).c_str(), F_OK) == 0)
        return;
    for (size_t end = path.find('/', 1); end != path.npos; end = path.find('/', end + 1))
        if (const std::string directory = path.substr(0, end); !makeDirectory(directory))
            fail("Can't create directory " + directory);
}

void renameFile(const std::string& from, const std::string& to)
{
    createParentDirectories(to);
    if (std::rename(from.c_str(), to.c_str()) != 0)
        fail("Can't rename file " + from + " to " + to);
}

void copyTime(const std::string& from, const std::string& to)
{
    struct stat facts {};
    if (::stat(from.c_str(), &facts) != 0) {
        constexpr time_t fiftyYears = 50 * 365 * 86400;
        ::clock_gettime(CLOCK_REALTIME, &facts.st_mtim);
        facts.st_mtim.tv_sec -= fiftyYears;
    }
    const timespec times[] = {facts.st_mtim, facts.st_mtim};
    if (::utimensat(AT_FDCWD, to.c_str(), times, 0) != 0)
        fail("Can't set the time of " + to);
}

void removeFile(const std::string& base, const std::string& path)
{
    if (::unlink(path.c_str()) != 0 && errno != ENOENT) {
        // A failed move leaves a cache entry for a file that never was. It must not fail every later run.
        if (errno == EISDIR || errno == ENOTDIR)
            return;
        fail("Can't remove file " + path);
    }
    // With the base "/m/en" and the path "/m/en/a/b.png" this tries "/m/en/a" and stops before the
    // base itself. Directories that still hold something are left alone.
    for (size_t end = path.rfind('/'); end != path.npos && end > base.size(); end = path.rfind('/', end - 1)) {
        const std::string directory = path.substr(0, end);
        if (::rmdir(directory.c_str()) != 0 && errno != ENOTEMPTY && errno != EEXIST && errno != ENOENT)
            fail("Can't remove directory " + directory);
    }
}

void syncFileSystem(const std::string& path)
{
    const int directory = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isSynced = directory >= 0 && ::syncfs(directory) == 0;
    // Closing the descriptor may change errno, so the reason is saved here and put back for fail.
    const int reason = errno;
    if (directory >= 0)
        ::close(directory);
    errno = reason;
    if (!isSynced)
        fail("Can't sync " + path);
}

} // namespace zu
