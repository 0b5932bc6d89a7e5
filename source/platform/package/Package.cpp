/*
 * Opens and finds regular files below one folder, which is kept behind a shared mutex. `open` and
 * `exists` both send the name through `pathOf`, which answers with an empty path for a refused
 * name and while no folder is set, so nothing is found before `setFolder`.
 */
#include "platform/package/Package.h"

#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <shared_mutex>
#include <sys/stat.h>
#include <unistd.h>

namespace pelio2d {
namespace {

struct Root {
    std::shared_mutex mutex;
    std::string folder;
};

Root& root()
{
    static auto* instance = new Root;
    return *instance;
}

/// The path on disk; empty for a name that leaves the package.
std::string pathOf(const std::string& name)
{
    const std::string folder = Package::folder();
    const std::string inside = std::filesystem::path(name).lexically_normal().string();
    // Tested after normalising: "a/../b.png" becomes "b.png" and passes, "a/../../b.png" becomes
    // "../b.png" and is refused.
    const bool leaves = inside.empty() || inside[0] == '/' || inside == ".." || inside.compare(0, 3, "../") == 0;
    // A zero byte would end the path early at `c_str()`, so another file than the one named would
    // be opened.
    return leaves || folder.empty() || inside.find('\0') != std::string::npos ? std::string() : folder + inside;
}

} // namespace

void Package::setFolder(const std::string& absolutePath)
{
    std::unique_lock lock(root().mutex);
    root().folder = absolutePath;
    if (!absolutePath.empty() && absolutePath.back() != '/')
        root().folder += '/';
}

std::string Package::folder()
{
    std::shared_lock lock(root().mutex);
    return root().folder;
}

std::unique_ptr<Asset> Package::open(const std::string& name)
{
    const std::string path = pathOf(name);
    const int descriptor = path.empty() ? -1 : ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0)
        return nullptr;
    // Folders open as well, so the kind is checked. From here the descriptor is closed by hand on
    // failure and by the `Asset` on success.
    struct stat facts;
    if (::fstat(descriptor, &facts) != 0 || !S_ISREG(facts.st_mode)) {
        ::close(descriptor);
        return nullptr;
    }
    return std::make_unique<Asset>(descriptor, facts.st_size);
}

bool Package::exists(const std::string& name)
{
    const std::string path = pathOf(name);
    struct stat facts;
    return !path.empty() && ::stat(path.c_str(), &facts) == 0 && S_ISREG(facts.st_mode);
}

} // namespace pelio2d
