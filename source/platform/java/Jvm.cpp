#include "platform/java/Jvm.h"

#include "platform/package/Log.h"

#include <cstdlib>
#include <dlfcn.h>
#include <filesystem>
#include <vector>

namespace fs = std::filesystem;

namespace pelio2d {
namespace {

const char* const fixedOptions[] = {
    // Leaves the signals that end a program to the host.
    "-Xrs",
    // A page turn must not wait for a large heap.
    "-Xms16m",
    "-Xmx256m",
    // Only with this collector does Java 17 take its module graph from the archive of classes, rather than build it.
    "-XX:+UseG1GC",
    "-XX:ParallelGCThreads=1",
    // The Java side does little, so a quick start counts more than fast code or access for monitoring tools.
    "-XX:TieredStopAtLevel=1",
    "-XX:CICompilerCount=1",
    "-XX:-UsePerfData",
    "-XX:+DisableAttachMechanism",
    // The archive of the JDK's classes is mapped where it was made for; elsewhere all its pages must be rewritten.
    "-Xshare:auto",
    "-XX:+UnlockDiagnosticVMOptions",
    "-XX:ArchiveRelocationMode=0",
};

/// The folder above bin/java, wherever the links of the distribution lead.
fs::path installationOnPath()
{
    const char* search = std::getenv("PATH");
    std::string folders = search ? search : "";
    for (size_t start = 0; start < folders.size();) {
        const size_t end = std::min(folders.find(':', start), folders.size());
        std::error_code missing;
        const fs::path java = fs::canonical(fs::path(folders.substr(start, end - start)) / "java", missing);
        if (!missing)
            return java.parent_path().parent_path();
        start = end + 1;
    }
    return {};
}

std::string jvmLibrary()
{
    std::vector<fs::path> installations;
    if (const char* home = std::getenv("JAVA_HOME"))
        installations.emplace_back(home);
    installations.emplace_back("/usr/lib/jvm/default-java");
    installations.push_back(installationOnPath());
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator("/usr/lib/jvm", missing))
        installations.push_back(entry.path());

    for (const fs::path& installation : installations) {
        const fs::path library = installation / "lib/server/libjvm.so";
        if (!installation.empty() && fs::exists(library, missing))
            return library;
    }
    return {};
}

/// Since Java 24, loading a native library without permission prints a warning.
bool restrictsNativeAccess(void* library)
{
    constexpr jint jniOfJava24 = 0x00180000;
    const auto getDefaults = reinterpret_cast<jint (*)(void*)>(::dlsym(library, "JNI_GetDefaultJavaVMInitArgs"));
    JavaVMInitArgs arguments{jniOfJava24, 0, nullptr, JNI_TRUE};
    return getDefaults && getDefaults(&arguments) == JNI_OK;
}

} // namespace

Jvm Jvm::start(const std::string& classPath, const std::map<std::string, std::string>& properties)
{
    const std::string path = jvmLibrary();
    void* library = path.empty() ? nullptr : ::dlopen(path.c_str(), RTLD_NOW);
    const auto create = library ? ::dlsym(library, "JNI_CreateJavaVM") : nullptr;
    if (!create) {
        logWarning("Java: no JVM on this computer; the book runs without");
        return {};
    }

    std::vector<std::string> texts(std::begin(fixedOptions), std::end(fixedOptions));
    texts.push_back("-Djava.class.path=" + classPath);
    // Only where it is needed: any option about modules keeps the JVM from using its archived module graph.
    if (restrictsNativeAccess(library))
        texts.push_back("--enable-native-access=ALL-UNNAMED");
    for (const auto& property : properties)
        texts.push_back("-D" + property.first + "=" + property.second);
    std::vector<JavaVMOption> options;
    for (std::string& text : texts)
        options.push_back({text.data(), nullptr});

    JavaVMInitArgs arguments{JNI_VERSION_1_4, jint(options.size()), options.data(), JNI_TRUE};
    Jvm jvm;
    JNIEnv* environment = nullptr;
    if (reinterpret_cast<jint (*)(JavaVM**, JNIEnv**, void*)>(create)(&jvm.vm, &environment, &arguments) != JNI_OK) {
        logError("Java: the JVM of %s does not start", path.c_str());
        return {};
    }
    jvm.handleSignal = reinterpret_cast<SignalFunction>(::dlsym(library, "JVM_handle_linux_signal"));
    return jvm;
}

} // namespace pelio2d
