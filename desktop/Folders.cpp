#include "desktop/Folders.h"

#include <cstdlib>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace desktop::Folders {
namespace {

/// Empty unless the variable holds an absolute path.
std::string pathIn(const char* variable)
{
    const char* value = std::getenv(variable);
    return value && value[0] == '/' ? value : "";
}

bool isPrivateFolder(const std::string& path)
{
    struct stat status;
    return lstat(path.c_str(), &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == geteuid() &&
           (status.st_mode & (S_IRWXG | S_IRWXO)) == 0;
}

/// The same at every start, unless somebody else has taken its name. Empty when none can be made.
std::string temporaryHome()
{
    const std::string top = pathIn("TMPDIR");
    std::string folder = (top.empty() ? "/tmp" : top) + "/lanterns-" + std::to_string(geteuid());
    mkdir(folder.c_str(), S_IRWXU);
    if (isPrivateFolder(folder))
        return folder;
    folder += "-XXXXXX";
    return mkdtemp(folder.data()) ? folder : "";
}

} // namespace

std::string installed(const std::string& name)
{
    std::error_code missing;
    const fs::path top = fs::canonical("/proc/self/exe", missing).parent_path().parent_path();
    for (const fs::path& path : {top / "share/lanterns" / name, top / name})
        if (fs::exists(path, missing))
            return path;
    return {};
}

void ensureHome()
{
    if (access(pathIn("HOME").c_str(), W_OK) == 0)
        return;
    const std::string home = temporaryHome();
    if (home.empty())
        return;
    setenv("HOME", home.c_str(), true);
    // Mesa ignores HOME and asks the user database.
    setenv("XDG_CACHE_HOME", (home + "/.cache").c_str(), false);
}

std::string writable()
{
    const std::string data = pathIn("XDG_DATA_HOME");
    return (data.empty() ? pathIn("HOME") + "/.local/share" : data) + "/lanterns";
}

} // namespace desktop::Folders
