#pragma once

#include <jni.h>
#include <map>
#include <optional>
#include <string>

namespace pelio2d {

/// The platform's own helper class on the Java side.
extern const char* const javaHelperClass;

/// A static or object method that was found, valid for one call. It deletes its class reference.
class JavaMethod {
public:
    JavaMethod(JNIEnv* environment, jclass owner, jmethodID id) : env(environment), classId(owner), methodId(id) {}
    JavaMethod(JavaMethod&& other) noexcept;
    JavaMethod& operator=(JavaMethod&&) = delete;
    ~JavaMethod();

    JNIEnv* const env;
    jclass classId;
    jmethodID const methodId;
};

/// Calls into Java through JNI. Thread-safe.
///
/// The process may have no JVM at all; then everything returns its default. Nothing here links against
/// one: a desktop host finds it on the disk when it starts.
class Java {
public:
    /// A Java host sets its JVM when it loads the library.
    static void setVm(JavaVM* vm);
    /// Null without a JVM.
    static JavaVM* vm();
    /// Starts a JVM in this process, for hosts that are no Java program. The properties reach the Java side as
    /// system properties. False, with a log line, without a usable Java installation.
    ///
    /// Any one thread may do it, and may end afterwards. The JVM installs signal handlers and sets the locale, so a
    /// crash handler must wait until this has returned.
    static bool start(const std::string& classPath, const std::map<std::string, std::string>& properties = {});

    /// The environment of the calling thread, attached when needed; null without a JVM.
    static JNIEnv* env();

    static std::optional<JavaMethod> findStatic(const char* className, const char* name, const char* signature);
    static std::optional<JavaMethod> findMethod(const char* className, const char* name, const char* signature);
    /// A local reference or null. Application classes are found from native threads too.
    static jclass findClass(const char* className);

    /// Through UTF-16, so no character is lost and broken bytes do no harm. The caller deletes the local reference.
    static jstring toJava(const std::string& text);
    static std::string toText(jstring text);
    /// A `java/util/HashMap`, filled in key order.
    static jobject toJavaMap(const std::map<std::string, std::string>& texts);

    /// For crash handlers: whether a signal belonged to the JVM, which uses memory faults in normal work, and is
    /// dealt with. Safe inside a signal handler.
    static bool handlesSignal(int signal, void* info, void* context);

    /// Logs a pending exception under the name of what was tried, and clears it. Whether there was one.
    static bool clearException(const char* what);
};

} // namespace pelio2d
