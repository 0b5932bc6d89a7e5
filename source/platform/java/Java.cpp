/*
 * Gives native code access to a JVM, whether a Java host handed it over or start created it. Both
 * ways end in setVm, which publishes the JVM and then saves the application's class loader, so
 * that later lookups work from any thread. Nearly every other function begins with env, which
 * attaches the calling thread on first use; a thread-local object undoes that when the thread
 * ends. Lookups clear and log their exceptions before they return, because few JNI calls are
 * allowed while one is pending.
 */
#include "platform/java/Java.h"

#include "platform/java/Jvm.h"
#include "platform/package/Log.h"
#include "platform/package/Unicode.h"

#include <algorithm>
#include <atomic>
#include <clocale>

namespace pelio2d {

const char* const javaHelperClass = "com/brightmoss/pelio2d/Pelio2dHelper";

namespace {

std::atomic<JavaVM*> currentVm{nullptr};
std::atomic<SignalFunction> signalFunction{nullptr};
/// Sees the application's classes also from threads that Java did not start. Kept as long as the process.
std::atomic<jobject> classLoader{nullptr};

/// Detaches a thread that we attached, when it ends; the JVM would keep its record for ever.
struct Attachment {
    // Set only where this code attached the thread. One that Java attached belongs to Java and
    // must not be detached here.
    bool ours = false;
    ~Attachment()
    {
        if (JavaVM* vm = ours ? currentVm.load() : nullptr)
            vm->DetachCurrentThread();
    }
};
thread_local Attachment attachment;

// Has to run where FindClass sees the application's classes, as it does inside JNI_OnLoad. If the
// helper is missing, the loader stays null and findClass keeps to plain FindClass.
void keepClassLoader()
{
    JNIEnv* env = Java::env();
    jclass helper = env ? env->FindClass(javaHelperClass) : nullptr;
    if (!env || Java::clearException(javaHelperClass) || !helper)
        return;
    jclass type = env->GetObjectClass(helper);
    jmethodID getter = env->GetMethodID(type, "getClassLoader", "()Ljava/lang/ClassLoader;");
    // The local reference would not outlive this call or serve other threads, hence a global one.
    if (jobject loader = env->CallObjectMethod(helper, getter); loader && !Java::clearException("getClassLoader"))
        classLoader = env->NewGlobalRef(loader);
}

jclass loadClass(JNIEnv* env, std::string name)
{
    // ClassLoader.loadClass wants dots where JNI has slashes: java/util/HashMap becomes
    // java.util.HashMap.
    std::replace(name.begin(), name.end(), '/', '.');
    jclass type = env->FindClass("java/lang/ClassLoader");
    jmethodID load = env->GetMethodID(type, "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
    jstring text = Java::toJava(name);
    // An exception for an unknown class stays pending for findClass to clear. Deleting local
    // references is allowed meanwhile.
    auto found = static_cast<jclass>(env->CallObjectMethod(classLoader, load, text));
    env->DeleteLocalRef(text);
    env->DeleteLocalRef(type);
    return found;
}

// The member pointer chooses between static and object methods; the rest is the same for both. On
// success the class reference passes to the JavaMethod, otherwise it is deleted here.
std::optional<JavaMethod> find(const char* className, const char* name, const char* signature,
                               jmethodID (JNIEnv::*lookUp)(jclass, const char*, const char*))
{
    JNIEnv* env = Java::env();
    jclass type = Java::findClass(className);
    if (!type)
        return std::nullopt;
    jmethodID id = (env->*lookUp)(type, name, signature);
    if (!Java::clearException(name) && id)
        return JavaMethod(env, type, id);
    env->DeleteLocalRef(type);
    return std::nullopt;
}

} // namespace

JavaMethod::JavaMethod(JavaMethod&& other) noexcept : env(other.env), classId(other.classId), methodId(other.methodId)
{
    // Leaves one owner, so the reference is deleted once.
    other.classId = nullptr;
}

JavaMethod::~JavaMethod()
{
    // Local references and environments belong to one thread, so a JavaMethod must end on the
    // thread that found it.
    if (classId)
        env->DeleteLocalRef(classId);
}

void Java::setVm(JavaVM* vm)
{
    // A starting JVM takes the locale from the environment, but files and scripts write numbers with a point.
    if (vm)
        std::setlocale(LC_NUMERIC, "C");
    // The JVM is stored first, because keepClassLoader reaches it through env. Setting the same
    // one again skips the lookup.
    if (currentVm.exchange(vm) != vm && vm)
        keepClassLoader();
}

JavaVM* Java::vm()
{
    return currentVm;
}

bool Java::start(const std::string& classPath, const std::map<std::string, std::string>& properties)
{
    // A JVM that is there already counts as success, and the arguments are then ignored.
    if (currentVm)
        return true;
    const Jvm started = Jvm::start(classPath, properties);
    signalFunction = started.handleSignal;
    // Creating the JVM has attached this thread.
    attachment.ours = started.vm;
    setVm(started.vm);
    return started.vm;
}

JNIEnv* Java::env()
{
    JavaVM* vm = currentVm;
    void* env = nullptr;
    // Without a JVM the null falls through. A thread that is attached already gets its environment
    // here and is not marked as ours.
    if (!vm || vm->GetEnv(&env, JNI_VERSION_1_4) == JNI_OK)
        return static_cast<JNIEnv*>(env);
    JNIEnv* attached = nullptr;
    // As a daemon, the thread does not hold up the end of the JVM.
    if (vm->AttachCurrentThreadAsDaemon(&attached, nullptr) != JNI_OK)
        return nullptr;
    attachment.ours = true;
    return attached;
}

std::optional<JavaMethod> Java::findStatic(const char* className, const char* name, const char* signature)
{
    return find(className, name, signature, &JNIEnv::GetStaticMethodID);
}

std::optional<JavaMethod> Java::findMethod(const char* className, const char* name, const char* signature)
{
    return find(className, name, signature, &JNIEnv::GetMethodID);
}

jclass Java::findClass(const char* className)
{
    JNIEnv* env = Java::env();
    if (!env)
        return nullptr;
    jclass found = classLoader ? loadClass(env, className) : env->FindClass(className);
    return clearException(className) ? nullptr : found;
}

jstring Java::toJava(const std::string& text)
{
    JNIEnv* env = Java::env();
    const std::u16string units = toUtf16(text);
    // The length counts UTF-16 units, so a character beyond U+FFFF counts as two, and a zero
    // inside the text does not end it.
    return env ? env->NewString(reinterpret_cast<const jchar*>(units.data()), jsize(units.size())) : nullptr;
}

std::string Java::toText(jstring text)
{
    JNIEnv* env = text ? Java::env() : nullptr;
    if (!env)
        return {};
    const jchar* units = env->GetStringChars(text, nullptr);
    if (!units)
        return {};
    // The units need not end in a zero, so the length is asked for separately.
    std::string converted = toUtf8(reinterpret_cast<const char16_t*>(units), size_t(env->GetStringLength(text)));
    env->ReleaseStringChars(text, units);
    return converted;
}

jobject Java::toJavaMap(const std::map<std::string, std::string>& texts)
{
    const auto make = findMethod("java/util/HashMap", "<init>", "()V");
    if (!make)
        return nullptr;
    JNIEnv* env = make->env;
    jobject map = env->NewObject(make->classId, make->methodId);
    jmethodID put = env->GetMethodID(make->classId, "put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;");
    for (const auto& entry : texts) {
        jstring key = toJava(entry.first);
        jstring value = toJava(entry.second);
        // The result needs no deleting: the map is new and each key comes once, so put returns
        // null.
        env->CallObjectMethod(map, put, key, value);
        // On a native thread, local references pile up until they are deleted or the thread
        // detaches, so each round frees its own.
        env->DeleteLocalRef(key);
        env->DeleteLocalRef(value);
    }
    return map;
}

bool Java::handlesSignal(int signal, void* info, void* context)
{
    // Where the JVM chains to handlers that were there before it, it would come back to us and we to it.
    // The variable must be there already: a signal handler cannot have memory made for it.
    static thread_local bool asking __attribute__((tls_model("initial-exec"))) = false;
    // Null unless start created the JVM and its library has the function. The signal then counts
    // as not handled.
    const SignalFunction handle = signalFunction;
    if (!handle || asking)
        return false;
    asking = true;
    // The last argument asks the JVM to return on a signal it does not know, rather than abort.
    const bool handled = handle(signal, info, context, false);
    asking = false;
    return handled;
}

bool Java::clearException(const char* what)
{
    JNIEnv* env = Java::env();
    jthrowable thrown = env ? env->ExceptionOccurred() : nullptr;
    if (!thrown)
        return false;
    // Must come before the calls below, which are not allowed with an exception pending.
    env->ExceptionClear();
    jclass type = env->GetObjectClass(thrown);
    jmethodID describe = env->GetMethodID(type, "toString", "()Ljava/lang/String;");
    auto text = static_cast<jstring>(env->CallObjectMethod(thrown, describe));
    // toString may throw as well; the text is then null and is logged as empty.
    env->ExceptionClear();
    logTagged(LogPriority::Warning, "Java", "%s: %s", what, toText(text).c_str());
    env->DeleteLocalRef(text);
    env->DeleteLocalRef(type);
    env->DeleteLocalRef(thrown);
    return true;
}

} // namespace pelio2d

/// A Java program that loads the book, and our own classes when the book is already in the process.
extern "C" JNIEXPORT jint JNI_OnLoad(JavaVM* vm, void*)
{
    pelio2d::Java::setVm(vm);
    return JNI_VERSION_1_4;
}

extern "C" JNIEXPORT jint JNI_OnLoad_book(JavaVM*, void*)
{
    // For a library linked into the program, the JVM accepts this entry point only if it asks for
    // JNI 1.8 or later.
    constexpr jint neededForLinkedLibraries = 0x00010008;
    return neededForLinkedLibraries;
}
