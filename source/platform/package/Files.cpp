/*
 * Turns a name into a full path, either "assets/..." or absolute, and reads or replaces whole
 * files. `fullPath` first accepts a name that is such a path already, then asks the memory of the
 * current search list, then walks its folders; reading goes through it, except for `packageBytes`.
 * The list is shared by pointer, so a look-up keeps the one it began with while another thread
 * swaps it. Writing takes absolute paths and lets one writer at a time have each path.
 */
#include "platform/package/Files.h"

#include "platform/package/FileVersions.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"
#include "platform/package/PropertyList.h"
#include "platform/package/UserDefaults.h"

#include <atomic>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <mutex>
#include <shared_mutex>
#include <sys/stat.h>
#include <unistd.h>
#include <unordered_map>
#include <utility>

namespace pelio2d {
namespace {

constexpr std::string_view packagePrefix = "assets/";

/// One search list with what was found along it. A look-up that still runs on a replaced list remembers its hit
/// there, so it cannot spoil the new one.
struct SearchList {
    explicit SearchList(std::vector<std::string> list) : paths(std::move(list)) {}

    const std::vector<std::string> paths;
    // Guards `found` alone; `paths` is const and read without it.
    std::shared_mutex mutex;
    std::unordered_map<std::string, std::string> found;
};

struct State {
    std::shared_mutex mutex;
    std::shared_ptr<SearchList> search = std::make_shared<SearchList>(std::vector<std::string>());
    std::string writableFolder;
    // Atomic, so it is read and set without the mutex.
    std::atomic<bool> missingFileNotice{true};
};

State& state()
{
    static auto* instance = new State;
    return *instance;
}

std::shared_ptr<SearchList> searchList()
{
    std::shared_lock lock(state().mutex);
    // The copy keeps the list alive after the unlock, even when `setSearchPaths` swaps it out
    // meanwhile.
    return state().search;
}

bool startsWith(const std::string& text, std::string_view start)
{
    return text.compare(0, start.size(), start) == 0;
}

bool isOnDisk(const std::string& path)
{
    struct stat facts;
    return ::stat(path.c_str(), &facts) == 0 && S_ISREG(facts.st_mode);
}

/// A result of an earlier look-up that still holds.
bool isFullPath(const std::string& path)
{
    // Remembered hits are checked here again, so one whose file has vanished is looked up anew.
    if (startsWith(path, packagePrefix))
        return Package::exists(path.substr(packagePrefix.size()));
    return startsWith(path, "/") && isOnDisk(path);
}

std::string lookUp(const std::vector<std::string>& folders, const std::string& name)
{
    const auto tidied = [](const std::filesystem::path& path) { return path.lexically_normal().string(); };
    for (const std::string& folder : folders) {
        // Tidied because `FileVersions` compares text with normalised folders: "/d/./img/a.png"
        // would not begin with "/d/img/".
        const std::string path = tidied(std::filesystem::path(folder) / name);
        if (startsWith(folder, "/")) {
            if (isOnDisk(path))
                return FileVersions::newest(path);
        } else if (Package::exists(path)) {
            return std::string(packagePrefix) + path;
        }
    }
    // The root of the package comes last, so a folder of the list can override a file there.
    return Package::exists(name) ? std::string(packagePrefix) + tidied(name) : std::string();
}

template <class Bytes>
bool readAsset(const std::string& name, Bytes& bytes)
{
    const auto asset = Package::open(name);
    if (!asset)
        return false;
    bytes.resize(size_t(asset->length()));
    size_t read = 0;
    // A read may deliver less than asked for; an end before the full length is a failure.
    while (read < bytes.size()) {
        const int64_t count = asset->read(bytes.data() + read, bytes.size() - read);
        if (count <= 0)
            return false;
        read += size_t(count);
    }
    return true;
}

template <class Bytes>
bool readDisk(const std::string& path, Bytes& bytes)
{
    const int descriptor = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0)
        return false;
    struct stat facts;
    // A folder can be opened for reading too, hence the check. Asking the descriptor and not the
    // path ties the size to the very file that is read.
    if (::fstat(descriptor, &facts) != 0 || !S_ISREG(facts.st_mode)) {
        ::close(descriptor);
        return false;
    }
    bytes.resize(size_t(facts.st_size));
    size_t read = 0;
    // Starts above zero, so that an empty file, for which the loop never reads, counts as read.
    ssize_t count = 1;
    while (read < bytes.size() && (count = ::read(descriptor, bytes.data() + read, bytes.size() - read)) > 0)
        read += size_t(count);
    ::close(descriptor);
    // The file may have shrunk since `fstat`: if 100 bytes were expected and 60 came, 60 remain
    // and the result still counts.
    bytes.resize(read);
    return count >= 0;
}

template <class Bytes>
Bytes whole(const std::string& name)
{
    Bytes bytes;
    const std::string path = Files::fullPath(name);
    if (path.empty())
        return bytes;
    const bool inPackage = startsWith(path, packagePrefix);
    if (inPackage ? readAsset(path.substr(packagePrefix.size()), bytes) : readDisk(path, bytes))
        return bytes;
    logError("Files: %s cannot be read", path.c_str());
    return {};
}

} // namespace

void Files::setSearchPaths(std::vector<std::string> paths)
{
    // Declared before the lock, so the old list, which the swap leaves here, is released after the
    // unlock.
    auto next = std::make_shared<SearchList>(std::move(paths));
    std::unique_lock lock(state().mutex);
    state().search.swap(next);
}

std::vector<std::string> Files::searchPaths()
{
    return searchList()->paths;
}

std::string Files::fullPath(const std::string& name)
{
    if (name.empty() || isFullPath(name))
        return name;

    const auto list = searchList();
    // Joining an absolute name to a folder would drop the folder, so "/img/a.png" becomes
    // "img/a.png". For slashes alone the search gives npos, which is cut to the size and leaves an
    // empty text.
    const std::string relative = name.substr(std::min(name.find_first_not_of('/'), name.size()));
    {
        std::shared_lock lock(list->mutex);
        const auto known = list->found.find(relative);
        // A hit holds while its file exists and the list stays, so a version that arrives later
        // elsewhere does not displace it.
        if (known != list->found.end() && isFullPath(known->second))
            return known->second;
    }

    std::string path = lookUp(list->paths, relative);
    // A miss is not remembered, so a file that arrives later is found.
    if (path.empty()) {
        if (state().missingFileNotice)
            logWarning("Files: %s was not found", name.c_str());
        return path;
    }
    // The search ran without this lock. Two threads may have looked for the same name, and then
    // the later result stands.
    std::unique_lock lock(list->mutex);
    return list->found[relative] = std::move(path);
}

std::string Files::readerPath(const std::string& name)
{
    const std::string path = fullPath(name);
    return startsWith(path, packagePrefix) ? path.substr(packagePrefix.size()) : path;
}

bool Files::exists(const std::string& name)
{
    if (name.empty() || isFullPath(name))
        return !name.empty();
    // Bypasses `fullPath`, so a miss logs nothing and a hit is not remembered.
    return !lookUp(searchList()->paths, name.substr(std::min(name.find_first_not_of('/'), name.size()))).empty();
}

std::vector<unsigned char> Files::bytes(const std::string& name)
{
    return whole<std::vector<unsigned char>>(name);
}

std::string Files::text(const std::string& name)
{
    return whole<std::string>(name);
}

std::string Files::packageBytes(const std::string& name)
{
    std::string bytes;
    if (readAsset(startsWith(name, packagePrefix) ? name.substr(packagePrefix.size()) : name, bytes))
        return bytes;
    logError("Files: the package has no %s", name.c_str());
    return {};
}

Value Files::properties(const std::string& name)
{
    const std::string bytes = text(name);
    // An empty or unreadable file ends here, without the line about a damaged list.
    if (bytes.empty())
        return {};
    auto value = readPropertyList(bytes);
    if (!value)
        logError("Files: %s is no sound property list", name.c_str());
    return value.value_or(Value());
}

bool Files::setWritableFolder(const std::string& absolutePath)
{
    // The word is refused anywhere, so "/data/myassets" fails too. The test for the slash also
    // keeps an empty path from `back()` below.
    if (!startsWith(absolutePath, "/") || absolutePath.find("assets") != std::string::npos) {
        logError("Files: %s cannot be the writable folder", absolutePath.c_str());
        return false;
    }
    std::error_code failure;
    std::filesystem::create_directories(absolutePath, failure);
    const std::string folder = absolutePath + (absolutePath.back() == '/' ? "" : "/");
    if (folder == writableFolder())
        return true;
    {
        // Released before the reload, which would block for good if it asked for `writableFolder`
        // under this lock.
        std::unique_lock lock(state().mutex);
        state().writableFolder = folder;
    }
    UserDefaults::reload();
    return true;
}

std::string Files::writableFolder()
{
    std::shared_lock lock(state().mutex);
    return state().writableFolder;
}

void Files::setMissingFileNotice(bool on)
{
    state().missingFileNotice = on;
}

bool Files::missingFileNotice()
{
    return state().missingFileNotice;
}

namespace {

/// What is written aside has one name for each file, so that a crash leaves one behind and not many. Hence each file
/// has one writer at a time.
struct Turns {
    std::mutex mutex;
    /// Why the last writer failed; empty when it did not.
    std::string failure;
};

Turns& turnsOf(const std::string& path)
{
    static auto* mutex = new std::mutex;
    static auto* turns = new std::unordered_map<std::string, Turns>;
    const std::lock_guard lock(*mutex);
    // References into an unordered_map survive later insertions, so the result stays valid after
    // the unlock. No entry is ever removed.
    return (*turns)[path];
}

} // namespace

bool replaceFile(const std::string& absolutePath, const std::string& bytes, int mode)
{
    Turns& turns = turnsOf(absolutePath);
    std::unique_lock turn(turns.mutex);
    const std::string aside = absolutePath + ".new";
    const int descriptor = ::open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode);
    // `open` applies the umask and leaves the mode of an existing file alone, so the mode is set
    // explicitly.
    bool written = descriptor >= 0 && ::fchmod(descriptor, mode_t(mode)) == 0;
    for (size_t done = 0; written && done < bytes.size();) {
        // A write may take only part of the bytes; the loop goes on from there.
        const ssize_t count = ::write(descriptor, bytes.data() + done, bytes.size() - done);
        written = count > 0;
        done += written ? size_t(count) : 0;
    }
    // Without this a power cut could leave the new name on an empty file.
    written = written && ::fsync(descriptor) == 0;
    // `close` stands before `written`, so that the descriptor is closed after a failed step too.
    written = descriptor >= 0 && ::close(descriptor) == 0 && written;
    // The side file lies in the same folder, so the rename swaps the name in one step.
    written = written && ::rename(aside.c_str(), absolutePath.c_str()) == 0;
    const std::string reason = written ? "" : std::strerror(errno);
    if (!written && descriptor >= 0)
        ::unlink(aside.c_str());
    // Stores this outcome and compares it with the last one: a disk that stays full is logged
    // once, and a success in between makes the next failure logged again.
    const bool isKnown = std::exchange(turns.failure, reason) == reason;
    turn.unlock();
    if (written || isKnown)
        return written;
    // Some files are named by an e-mail address, which stays out of the log.
    std::string shown = absolutePath;
    // Without a slash, npos + 1 wraps to 0 and the name starts at the beginning.
    const size_t name = shown.rfind('/') + 1;
    if (const size_t at = shown.find('@', name); at != std::string::npos)
        shown.replace(name, at - name, "***");
    logError("Files: %s cannot be written: %s", shown.c_str(), reason.c_str());
    return false;
}

void setAside(const std::string& absolutePath, const std::string& reason)
{
    logWarning("%s is damaged and set aside: %s", absolutePath.c_str(), reason.c_str());
    const std::string damaged = absolutePath + ".damaged";
    std::error_code ignored;
    // What it replaces may be a folder, or it may be one itself.
    std::filesystem::remove_all(damaged, ignored);
    std::filesystem::rename(absolutePath, damaged, ignored);
}

} // namespace pelio2d
