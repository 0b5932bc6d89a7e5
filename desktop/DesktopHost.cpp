/*
 * Turns the option paths into absolute ones and hands them to Package and Files as the host is
 * made. picture reads from the view Director holds at that moment, so one must be set by then.
 */
#include "desktop/DesktopHost.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/DrawTarget.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace desktop {

using namespace pelio2d;

namespace {

std::string absoluteFolder(const std::string& folder)
{
    // An empty path has to stay empty, because HostOptions uses it for none.
    return folder.empty() ? folder : std::filesystem::weakly_canonical(std::filesystem::absolute(folder)).string();
}

} // namespace

DesktopHost::DesktopHost(HostOptions options) : _options(std::move(options))
{
    _options.package = absoluteFolder(_options.package);
    _options.writableFolder = absoluteFolder(_options.writableFolder);
    if (!_options.package.empty())
        Package::setFolder(_options.package);
    if (!_options.writableFolder.empty()) {
        std::error_code failure;
        std::filesystem::create_directories(_options.writableFolder, failure);
        Files::setWritableFolder(_options.writableFolder);
    }
}

Image DesktopHost::picture()
{
    Size size = Director::shared().view()->frameSize();
    // The screen shows its colours whatever their alpha is.
    return DrawTarget::picture(size.width, size.height, false);
}

bool DesktopHost::openUrl(const std::string& address)
{
    static constexpr std::array<const char*, 3> schemes{"https://", "http://", "mailto:"};
    if (std::none_of(schemes.begin(), schemes.end(), [&](auto* scheme) { return address.rfind(scheme, 0) == 0; }))
        return false;

    std::string program = "xdg-open", argument = address;
    // The address goes over as one argument with no shell between, so characters such as & in it
    // keep their plain meaning.
    char* arguments[] = {program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
        logWarning("No program opens URLs here");
        return false;
    }
    // A child nobody waits for stays behind as a zombie. A thread of its own does the waiting, so
    // the caller isn't held up while xdg-open runs.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

} // namespace desktop
