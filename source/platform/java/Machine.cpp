/*
 * Finds a Java installation on the disk, loads its JVM library at run time and creates a JVM in
 * this process. The search yields the path of one library; start opens it, looks up the creating
 * function by name and passes it the options and properties. Failure at any of these steps logs a
 * line and returns an empty result, so the caller has to test vm.
 */
#include "platform/java/Machine.h"

#include "platform/package/Log.h"

#include <cstdlib>
#include <dlfcn.h>
#include <filesystem>
#include <vector>

namespace fs = std::filesystem;

namespace pelio2d {
namespace {

/// The folder above bin/java, wherever the links of the distribution lead.
fs::path installationOnPath()
{
    const char* search = std::getenv("PATH");
    std::string folders = search ? search : "";
    for (size_t start = 0; start < folders.size();) {
        // The last folder has no colon after it; min turns npos into the length. In
        // "/usr/bin:/opt/bin" the first folder is 0 to 8 and the next starts at 9.
        const size_t end = std::min(folders.find(':', start), folders.size());
        std::error_code missing;
        // Resolves links, so a /usr/bin/java that points to /usr/lib/jvm/x/bin/java yields
        // /usr/lib/jvm/x. Where there is no such file, the error code is set and the search goes
        // on.
        const fs::path java = fs::canonical(fs::path(folders.substr(start, end - start)) / "java", missing);
        if (!missing)
            return java.parent_path().parent_path();
        start = end + 1;
    }
    return {};
}

std::string machineLibrary()
{
    // The order is the preference: JAVA_HOME, the system's default, the PATH, then whatever else
    // is installed.
    std::vector<fs::path> installations;
    if (const char* home = std::getenv("JAVA_HOME"))
        installations.emplace_back(home);
    installations.emplace_back("/usr/lib/jvm/default-java");
    installations.push_back(installationOnPath());
    std::error_code missing;
    // With the error code, a missing folder gives an empty loop instead of an exception.
    for (const auto& entry : fs::directory_iterator("/usr/lib/jvm", missing))
        installations.push_back(entry.path());

    for (const fs::path& installation : installations) {
        const fs::path library = installation / "lib/server/libjvm.so";
        // An empty entry, from a PATH without Java, would otherwise be tried relative to the
        // working directory.
        if (!installation.empty() && fs::exists(library, missing))
            return library;
    }
    return {};
}

} // namespace

Machine Machine::start(const std::string& classPath, const std::map<std::string, std::string>& properties)
{
    const std::string path = machineLibrary();
    void* library = path.empty() ? nullptr : ::dlopen(path.c_str(), RTLD_NOW);
    const auto create = library ? ::dlsym(library, "JNI_CreateJavaVM") : nullptr;
    if (!create) {
        logWarning("Java: no machine on this computer; the book runs without");
        return {};
    }

    // -Xrs leaves the signals that end a program to the host. A page turn must not wait for a large heap.
    std::vector<std::string> texts = {"-Djava.class.path=" + classPath,
                                      "-Xrs",
                                      "-Xmx256m",
                                      "-XX:+UseSerialGC",
                                      "-XX:TieredStopAtLevel=1",
                                      "-Xshare:auto",
                                      "--enable-native-access=ALL-UNNAMED"};
    for (const auto& property : properties)
        texts.push_back("-D" + property.first + "=" + property.second);
    // The options point into the strings of texts, so that vector must be complete before this and
    // outlive the creating call.
    std::vector<JavaVMOption> options;
    for (std::string& text : texts)
        options.push_back({text.data(), nullptr});

    // The closing JNI_TRUE has the JVM skip -X options it does not know rather than refuse to
    // start.
    JavaVMInitArgs arguments{JNI_VERSION_1_4, jint(options.size()), options.data(), JNI_TRUE};
    Machine machine;
    JNIEnv* environment = nullptr;
    // Success also leaves the calling thread attached to the JVM.
    if (reinterpret_cast<jint (*)(JavaVM**, JNIEnv**, void*)>(create)(&machine.vm, &environment, &arguments) !=
        JNI_OK) {
        logError("Java: the machine of %s does not start", path.c_str());
        return {};
    }
    // May be null if the library does not export it; the JVM is usable all the same.
    machine.handleSignal = reinterpret_cast<SignalFunction>(::dlsym(library, "JVM_handle_linux_signal"));
    return machine;
}

} // namespace pelio2d
