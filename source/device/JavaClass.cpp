/*
 * Calls static Java methods by name, deriving the JNI signature from the C++ types of arguments
 * and answer. `JavaArgument` holds a value with its type code; `callWith` joins the codes, has
 * `find` look up the class and method, makes the call and clears a pending exception. A failure on
 * the way gives a default answer such as false, 0 or an empty string, which callers can't tell
 * from a real one. A float comes as an optional, which stays empty instead.
 */
#include "device/JavaClass.h"

#include "platform/java/Java.h"
#include "platform/package/Log.h"

#include <type_traits>
#include <vector>

namespace zu {

using namespace pelio2d;

namespace {

// Returns `nullopt` so that a caller can log and leave with one `return`. A class without a log
// tag stays silent.
template <class... Values>
std::nullopt_t missing(const JavaClass& type, const char* format, Values... values)
{
    if (!type.logTag)
        return std::nullopt;
    if constexpr (sizeof...(values) == 0)
        logTagged(LogPriority::Debug, type.logTag, "%s", format);
    else
        logTagged(LogPriority::Debug, type.logTag, format, values...);
    return std::nullopt;
}

std::nullopt_t missingEnvironment(const JavaClass& type)
{
    JavaVM* vm = Java::vm();
    if (!vm)
        return missing(type, "Java VM is not available");
    void* environment = nullptr;
    const jint error = vm->GetEnv(&environment, JNI_VERSION_1_4);
    if (error == JNI_EDETACHED)
        return missing(type, "Failed to get the environment using AttachCurrentThread()");
    // This case logs two lines, its own and the general one below.
    if (error == JNI_EVERSION)
        missing(type, "JNI interface version 1.4 not supported");
    return missing(type, "Failed to get the environment using GetEnv()");
}

std::optional<JavaMethod> find(const JavaClass& type, const char* name, const std::string& signature)
{
    JNIEnv* env = Java::env();
    if (!env)
        return missingEnvironment(type);
    jclass found = Java::findClass(type.path);
    if (!found)
        return missing(type, "Failed to find class of %s", type.path);
    jmethodID id = env->GetStaticMethodID(found, name, signature.c_str());
    // The exception is cleared before `id` is looked at, since a missing method raises one and it
    // must not stay pending for later JNI calls. On success the class reference goes into the
    // `JavaMethod`; otherwise it is deleted below.
    if (!Java::clearException(name) && id)
        return std::optional<JavaMethod>(std::in_place, env, found, id);
    env->DeleteLocalRef(found);
    return missing(type, "Failed to find static method id of %s", name);
}

// The last case is meant for `std::string`. An unlisted type would get that code too, so a new
// answer type needs its own case here.
template <class Answer>
constexpr const char* typeOf()
{
    return std::is_void_v<Answer>                         ? "V"
           : std::is_same_v<Answer, bool>                 ? "Z"
           : std::is_same_v<Answer, int>                  ? "I"
           : std::is_same_v<Answer, double>               ? "D"
           : std::is_same_v<Answer, std::optional<float>> ? "F"
                                                          : "Ljava/lang/String;";
}

// Texts aren't handled here, since their answer is a local reference that `callWith` must release
// after the conversion.
template <class Answer>
Answer call(const JavaMethod& method, const jvalue* values)
{
    JNIEnv* env = method.env;
    if constexpr (std::is_void_v<Answer>)
        env->CallStaticVoidMethodA(method.classId, method.methodId, values);
    else if constexpr (std::is_same_v<Answer, bool>)
        return env->CallStaticBooleanMethodA(method.classId, method.methodId, values);
    else if constexpr (std::is_same_v<Answer, int>)
        return env->CallStaticIntMethodA(method.classId, method.methodId, values);
    else if constexpr (std::is_same_v<Answer, std::optional<float>>)
        return env->CallStaticFloatMethodA(method.classId, method.methodId, values);
    else
        return env->CallStaticDoubleMethodA(method.classId, method.methodId, values);
}

} // namespace

JavaArgument::JavaArgument(const std::string& text) : type("Ljava/lang/String;"), isObject(true)
{
    value.l = Java::toJava(text);
}

JavaArgument::JavaArgument(const std::map<std::string, std::string>& texts) : type("Ljava/util/Map;"), isObject(true)
{
    value.l = Java::toJavaMap(texts);
}

JavaArgument::~JavaArgument()
{
    // A local reference otherwise lasts until the native code returns to Java, which may be late
    // on a long-running thread.
    if (isObject && value.l)
        Java::env()->DeleteLocalRef(value.l);
}

template <class Answer>
Answer JavaClass::callWith(const char* method, const JavaArgument* arguments, size_t count) const
{
    // A text and an `int` without an answer give `(Ljava/lang/String;I)V`. The values are copied
    // handles: the arguments own the references and must live until the call is over.
    std::string signature = "(";
    std::vector<jvalue> values;
    for (size_t i = 0; i < count; i++) {
        signature += arguments[i].type;
        values.push_back(arguments[i].value);
    }
    const auto found = find(*this, method, signature + ")" + typeOf<Answer>());
    if (!found)
        return Answer();

    if constexpr (std::is_void_v<Answer>) {
        // Qualified, as the class's own `call` would hide the function above.
        zu::call<void>(*found, values.data());
        Java::clearException(method);
    } else if constexpr (std::is_same_v<Answer, std::string>) {
        auto text =
            static_cast<jstring>(found->env->CallStaticObjectMethodA(found->classId, found->methodId, values.data()));
        if (Java::clearException(method) || !text)
            return {};
        std::string answer = Java::toText(text);
        found->env->DeleteLocalRef(text);
        return answer;
    } else {
        const Answer answer = zu::call<Answer>(*found, values.data());
        return Java::clearException(method) ? Answer() : answer;
    }
}

// The template is defined in this file, so other files can link only with the answer types listed
// here.
template void JavaClass::callWith(const char*, const JavaArgument*, size_t) const;
template bool JavaClass::callWith(const char*, const JavaArgument*, size_t) const;
template int JavaClass::callWith(const char*, const JavaArgument*, size_t) const;
template double JavaClass::callWith(const char*, const JavaArgument*, size_t) const;
template std::optional<float> JavaClass::callWith(const char*, const JavaArgument*, size_t) const;
template std::string JavaClass::callWith(const char*, const JavaArgument*, size_t) const;

} // namespace zu
