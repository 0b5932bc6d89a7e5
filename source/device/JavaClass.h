#pragma once

#include <array>
#include <cstdint>
#include <jni.h>
#include <map>
#include <optional>
#include <string>

namespace pelio2d {
class JavaMethod;
}

namespace zu {

/// An argument of a JNI call. It knows its type signature, and deletes its local reference.
class JavaArgument {
public:
    JavaArgument(bool value) : type("Z") { this->value.z = value; }
    JavaArgument(int32_t value) : type("I") { this->value.i = value; }
    JavaArgument(int64_t value) : type("J") { this->value.j = value; }
    JavaArgument(float value) : type("F") { this->value.f = value; }
    JavaArgument(double value) : type("D") { this->value.d = value; }
    JavaArgument(const std::string& text);
    JavaArgument(const char* text) : JavaArgument(std::string(text)) {}
    JavaArgument(const std::map<std::string, std::string>& texts);
    JavaArgument(const JavaArgument&) = delete;
    JavaArgument& operator=(const JavaArgument&) = delete;
    ~JavaArgument();

    const char* const type;
    jvalue value{};

private:
    bool isObject = false;
};

/// A Java class whose static methods the book calls, each in one line: the arguments and the answer make the signature.
///
/// Without Java, without the class or the method, or when the method throws, the result is false, 0 or empty.
struct JavaClass {
    const char* path;
    /// What is missing is logged under this tag; without one nothing is.
    const char* logTag = nullptr;

    /// Answers void, bool, int, double, std::string, or a float that may be missing.
    template <class Answer = void, class... Arguments>
    Answer call(const char* method, const Arguments&... arguments) const
    {
        const std::array<JavaArgument, sizeof...(Arguments)> list{{JavaArgument(arguments)...}};
        return callWith<Answer>(method, list.data(), list.size());
    }

private:
    template <class Answer>
    Answer callWith(const char* method, const JavaArgument* arguments, size_t count) const;
};

} // namespace zu
