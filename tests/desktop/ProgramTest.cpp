#include "desktop/Program.h"

#include <csignal>
#include <gmock/gmock.h>
#include <thread>

namespace {

const std::string folder = BOOK_TEST_OUTPUT;

/// Tests run side by side.
std::string errors()
{
    return folder + "/errors of " + testing::UnitTest::GetInstance()->current_test_info()->name();
}

pid_t start(std::vector<std::string> arguments)
{
    arguments.insert(arguments.begin(), {"--demonstration", "--no-java", "--writable", folder + "/writable"});
    return desktop::startProgram(arguments, errors());
}

using desktop::contentOf;
using desktop::end;

} // namespace

TEST(Program, twoRunsWithTheSameInputGiveTheSamePictures)
{
    std::ofstream(folder + "/input.txt") << "# wakes up\n0.1 tap 683 384\n0.3 background\n0.4 foreground\n0.5 renew\n";
    for (const char* run : {"/first", "/second"})
        ASSERT_EQ(end(start({"--input", folder + "/input.txt", "--frames", "40", "--pictures", "5,40", "--to",
                             folder + run})),
                  0);
    const std::string early = contentOf(folder + "/first/frame-5.png"),
                      late = contentOf(folder + "/first/frame-40.png");
    EXPECT_GT(late.size(), 1000u);
    EXPECT_NE(early, late) << "nothing moves";
    EXPECT_EQ(early, contentOf(folder + "/second/frame-5.png"));
    EXPECT_EQ(late, contentOf(folder + "/second/frame-40.png"));
}

TEST(Program, anInterruptEndsItCleanly)
{
    const std::string sign = folder + "/running/frame-1.png";
    std::remove(sign.c_str());
    pid_t child = start({"--pictures", "1", "--to", folder + "/running"});
    for (int wait = 0; wait < 1000 && contentOf(sign).empty(); ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    kill(child, SIGINT);
    EXPECT_EQ(end(child), 0);
}

TEST(Program, whatMakesNoSenseIsRefusedByName)
{
    std::ofstream(folder + "/bad.txt") << "0.1 tap 1 2\n0.2 tap 1\n";
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{"--size", "wide"}, "--size"},
        {{"--pictures", "1,,2"}, "--pictures"},
        {{"--frames"}, "--frames"},
        {{"--colour", "red"}, "--colour"},
        {{"--writable", folder + "/assets"}, "--writable"},
        {{"--input", folder + "/absent.txt"}, "absent.txt"},
        {{"--input", folder + "/bad.txt"}, "bad.txt:2"},
    };
    for (auto& [arguments, name] : cases) {
        EXPECT_EQ(end(start(arguments)), 2) << name;
        EXPECT_THAT(contentOf(errors()), testing::HasSubstr(name));
    }
}
