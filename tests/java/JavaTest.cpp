/*
 * Checks the bridge to Java, first without a JVM, where its calls answer with null or false, and
 * then with a real one if the device jar is built in. The tests look methods up through Java, call
 * them through the JNI environment they get back, and read the effect from a returned text, the
 * files in their folder or the captured log.
 */
#include "platform/java/Java.h"
#include "platform/package/Log.h"
#include "support/CapturedLog.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <thread>
#include <unistd.h>

using namespace pelio2d;

namespace {

TEST(JavaWithoutJvm, AnswersDefaults)
{
    // A process cannot go back to having no JVM, so this can be checked only where none has been
    // started before.
    if (Java::vm())
        GTEST_SKIP() << "a JVM is running";
    EXPECT_EQ(Java::env(), nullptr);
    EXPECT_EQ(Java::findClass("java/lang/String"), nullptr);
    EXPECT_FALSE(Java::findStatic("java/lang/System", "gc", "()V"));
    EXPECT_EQ(Java::toJava("text"), nullptr);
    EXPECT_EQ(Java::toJavaMap({{"a", "b"}}), nullptr);
    EXPECT_FALSE(Java::clearException("nothing"));
    EXPECT_FALSE(Java::handlesSignal(SIGSEGV, nullptr, nullptr));
}

#ifdef BOOK_DEVICE_JAR

std::string answerOf(const char* className, const char* method)
{
    const auto found = Java::findStatic(className, method, "()Ljava/lang/String;");
    if (!found)
        return "not found";
    auto text = static_cast<jstring>(found->env->CallStaticObjectMethod(found->classId, found->methodId));
    // The exception is cleared before the text is read, because few JNI calls are allowed while
    // one is pending.
    return Java::clearException(method) ? "thrown" : Java::toText(text);
}

/// One JVM for all tests: a process can have only one in its life.
class JavaTest : public testing::Test {
protected:
    void SetUp() override
    {
        std::filesystem::create_directories(folder);
        // The temporary stream closes at the end of this line, so the settings are complete before
        // the JVM starts.
        std::ofstream(folder + "/device.properties") << "language = pt_BR\n";
        if (!Java::start(BOOK_DEVICE_JAR, {{"book.folder", folder}, {"java.awt.headless", "true"}}))
            GTEST_SKIP() << "no JVM";
    }

    // Tests run side by side, each in a process and so in a folder of its own.
    static inline const std::string folder = BOOK_TEST_OUTPUT "/device-" + std::to_string(getpid());
};

TEST_F(JavaTest, FindsOurClassesFromEveryThreadAndTheirSettings)
{
    std::string answer;
    // A thread that Java did not start must be attached first, and a plain FindClass on it sees
    // only the system class loader.
    std::thread([&] { answer = answerOf(javaHelperClass, "getLanguage"); }).join();
    EXPECT_EQ(answer, "pt_BR");
}

TEST_F(JavaTest, TextsReachJavaWithoutLoss)
{
    // The four-byte UTF-8 sequence is the hard case: JNI's modified UTF-8 has no such form and
    // uses two sequences of three bytes instead.
    const std::string text = "\xF0\x9F\x98\x80 \xC3\xA9";
    const std::map<std::string, std::string> texts = {{"key", text}};
    const auto method = Java::findStatic("com/brightmoss/localytics/LocalyticsBridge", "tagEvent",
                                         "(Ljava/lang/String;Ljava/util/Map;)V");
    ASSERT_TRUE(method);
    method->env->CallStaticVoidMethod(method->classId, method->methodId, Java::toJava(text), Java::toJavaMap(texts));
    EXPECT_EQ(answerOf("com/brightmoss/util/Device", "takeCalls"),
              "LocalyticsBridge.tagEvent(" + text + ", {key=" + text + "})\n");
}

TEST_F(JavaTest, TheLogOfCallsStaysSmallAndKeepsTheLastOnes)
{
    constexpr size_t most = 1 << 20;
    const auto method =
        Java::findStatic("com/brightmoss/localytics/LocalyticsBridge", "screenFlow", "(Ljava/lang/String;)V");
    ASSERT_TRUE(method);
    // Ten texts of 349525 bytes are over three times the limit, more than both files may hold, so
    // old calls must go while the last one stays.
    for (char call = 'a'; call <= 'j'; ++call)
        method->env->CallStaticVoidMethod(method->classId, method->methodId, Java::toJava(std::string(most / 3, call)));
    EXPECT_LE(std::filesystem::file_size(folder + "/device.log"), most);
    EXPECT_LE(std::filesystem::file_size(folder + "/device.log.1"), most);
    EXPECT_THAT(answerOf("com/brightmoss/util/Device", "takeCalls"), testing::HasSubstr("jjj"));
}

TEST_F(JavaTest, AFailureIsLoggedAndLeavesNothingPending)
{
    const support::CapturedLog log;
    // Both failed lookups must clear their own exceptions, or the calls after them would run with
    // one pending. Three failures give exactly three lines.
    EXPECT_EQ(Java::findClass("com/brightmoss/Missing"), nullptr);
    EXPECT_FALSE(Java::findStatic(javaHelperClass, "missing", "()V"));
    const auto method = Java::findStatic("java/lang/Integer", "parseInt", "(Ljava/lang/String;)I");
    method->env->CallStaticIntMethod(method->classId, method->methodId, Java::toJava("no number"));
    EXPECT_TRUE(Java::clearException("parseInt"));
    EXPECT_FALSE(method->env->ExceptionCheck());
    EXPECT_THAT(log.lines(), testing::ElementsAre(testing::HasSubstr("Missing"), testing::HasSubstr("missing"),
                                                  testing::HasSubstr("no number")));
}

TEST_F(JavaTest, AHandlerOfOursLeavesTheFaultsOfTheJvmToIt)
{
    // The handler has to be a plain function pointer, so the lambda captures nothing and counts in
    // a static.
    static volatile int faults = 0;
    struct sigaction before, ours = {};
    ours.sa_flags = SA_SIGINFO | SA_ONSTACK;
    ours.sa_sigaction = [](int signal, siginfo_t* info, void* context) {
        faults = faults + 1;
        // Returning from a fault that nobody handled would run the same instruction again, without
        // end.
        if (!Java::handlesSignal(signal, info, context))
            _exit(signal);
    };
    // This replaces the handler in place since the JVM started, which is kept in before and
    // restored at the end.
    sigaction(SIGSEGV, &ours, &before);
    // The JVM finds a null reference by running into it.
    const auto compare = Java::findMethod("java/lang/String", "compareTo", "(Ljava/lang/String;)I");
    ASSERT_TRUE(compare);
    compare->env->CallIntMethod(Java::toJava("a"), compare->methodId, nullptr);
    EXPECT_TRUE(Java::clearException("compareTo"));
    EXPECT_GT(faults, 0);
    sigaction(SIGSEGV, &before, nullptr);
}

#endif

} // namespace
