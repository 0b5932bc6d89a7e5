#pragma once

#include <jni.h>
#include <map>
#include <string>

namespace pelio2d {

using SignalFunction = int (*)(int signal, void* info, void* context, int abortWhenUnknown);

/// A JVM of this process's own, found on the disk: nothing of the book links against one.
struct Jvm {
    JavaVM* vm = nullptr;
    SignalFunction handleSignal = nullptr;

    static Jvm start(const std::string& classPath, const std::map<std::string, std::string>& properties);
};

} // namespace pelio2d
