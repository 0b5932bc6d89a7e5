/*
 * Runs the real program as a child process and judges it from outside: by its exit code, its error
 * stream, its logs, pictures and recorded sound. start() puts default arguments before those of a
 * test, desktop::end() waits for the child, and contentOf() reads what it left. The exit codes
 * told apart are 0 for success, 1 for a failure while running and 2 for arguments or input that
 * make no sense. Output is named after the test where runs could meet, but a test that starts the
 * program twice reuses its own writable folder and error file.
 */
#include "desktop/Program.h"
#include "audio/Sounds.h"
#include "support/TempPackage.h"
#include "support/Waiting.h"

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <functional>
#include <gmock/gmock.h>
#include <thread>

namespace {

const std::string folder = BOOK_TEST_OUTPUT;

/// Tests run side by side.
std::string errors()
{
    return folder + "/errors of " + testing::UnitTest::GetInstance()->current_test_info()->name();
}

// One folder per test, because a second program is refused while another uses the same one.
std::string writable()
{
    return folder + "/" + support::testName() + "/writable";
}

/// Later arguments override these.
pid_t start(std::vector<std::string> arguments)
{
    arguments.insert(arguments.begin(),
                     {"--gallery", "engine", "--no-java", "--package", BOOK_SAMPLE_PACKAGE, "--writable", writable()});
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
    // The size rules out an empty file, and the difference between early and late rules out a
    // still picture. Without both, two equally broken runs would pass as equal.
    EXPECT_GT(late.size(), 1000u);
    EXPECT_NE(early, late) << "nothing moves";
    EXPECT_EQ(early, contentOf(folder + "/second/frame-5.png"));
    EXPECT_EQ(late, contentOf(folder + "/second/frame-40.png"));
}

TEST(Program, recordsWhatIsHeard)
{
    using namespace sounds;
    const support::TempPackage files(folder);
    files.linkFrom(BOOK_SAMPLE_PACKAGE);
    // The linked sounds are taken out so that generated ones, whose samples are known, can stand
    // in their place.
    files.remove("sounds");
    const std::string package = files.package;
    for (const char* inside : {"/sounds/sfx/", "/sounds/voice/en/"})
        std::filesystem::create_directories(package + inside);
    const Wave voice = noise(0.2), high = tone(1, 8000, 0.3), bells[] = {noise(0.1), tone(0.1, 500), tone(0.1, 700)};
    Wave wind = tone(1, 300, 0.3);
    // The wind holds a low tone of 300 and a high one of 8000, each with strength 0.3, so muffling
    // shows up as the loss of the high one alone.
    std::transform(wind.begin(), wind.end(), high.begin(), wind.begin(), std::plus<>());
    write(package + "/sounds/voice/en/p1-1.mp3", voice);
    write(package + "/sounds/sfx/wind.ogg", wind);
    for (int i = 0; i < 3; i++)
        write(package + "/sounds/sfx/bell" + std::to_string(i + 1) + ".mp3", bells[i]);
    // The keys 2, 5 and three times 4: a chord, a reversed voice, and wind that is muffled and freed again.
    std::ofstream(folder + "/keys.txt") << "0.1 press 78\n0.5 press 81\n1 press 80\n2 press 80\n3 press 80\n";
    ASSERT_EQ(end(start({"--gallery", "sounds", "--size", "342x192", "--package", package, "--input",
                         folder + "/keys.txt", "--frames", "240", "--record-audio", folder + "/heard.wav"})),
              0);

    const Wave heard = read(folder + "/heard.wav");
    // 240 frames at 60 a second make 4 seconds of sound, give or take a twentieth of a second.
    ASSERT_NEAR(heard.size(), 4 * rate, rate / 20);
    // The reversed voice leaves out its last rate / 1000 - 1 samples, about a millisecond, which
    // the expected wave must leave out too.
    Wave chord = bells[0], mirror(voice.rbegin() + rate / 1000 - 1, voice.rend());
    for (size_t i = 0; i < chord.size(); i++)
        chord[i] = (bells[0][i] + bells[1][i] + bells[2][i]) / 2;
    EXPECT_LT(difference(part(heard, beginning(heard), chord.size()), chord), 1e-6);
    // The voice is started at 0.5 seconds and the wind at 1, so this half second holds the voice
    // alone.
    const Wave later = part(heard, rate / 2, rate / 2);
    EXPECT_EQ(difference(part(later, beginning(later), mirror.size()), mirror), 0);
    const auto loudness = [&](double second, double frequency) {
        return strength(part(heard, size_t(second * rate), rate / 2), frequency);
    };
    // The three presses fall at 1, 2 and 3 seconds, and each is measured 0.2 seconds later: both
    // tones, then the low one alone, then the high one again.
    EXPECT_NEAR(loudness(1.2, 8000), 0.3, 0.01);
    EXPECT_LT(loudness(2.2, 8000), 0.01);
    EXPECT_NEAR(loudness(2.2, 300), 0.3, 0.01);
    EXPECT_NEAR(loudness(3.2, 8000), 0.3, 0.01);
}

TEST(Program, anInterruptEndsItCleanly)
{
    const std::string sign = folder + "/running/frame-1.png";
    // A picture left by an earlier run would end the wait below before the program is up.
    std::remove(sign.c_str());
    // The second picture is so far off that the program is still running when the signal comes.
    pid_t child = start({"--pictures", "1,1000000", "--to", folder + "/running"});
    EXPECT_TRUE(support::waitUntil([&] { return !contentOf(sign).empty(); }));
    kill(child, SIGINT);
    EXPECT_EQ(end(child), 0);
}

TEST(Program, aFolderBelongsToOneRunningProgram)
{
    const std::string sign = folder + "/first/frame-1.png";
    std::remove(sign.c_str());
    const pid_t first = start({"--pictures", "1,1000000", "--to", folder + "/first"});
    EXPECT_TRUE(support::waitUntil([&] { return !contentOf(sign).empty(); }));
    // Read before the second start. The first program may go on writing, so the later log has to
    // begin with this text, not equal it.
    const std::string log = contentOf(writable() + "/book.log");
    EXPECT_EQ(end(start({"--frames", "1"})), 1);
    EXPECT_THAT(contentOf(errors()), testing::HasSubstr("The book is open already"));
    EXPECT_THAT(contentOf(writable() + "/book.log"), testing::StartsWith(log)) << "the second one began a new log";

    kill(first, SIGKILL);
    // Waiting for the killed program makes sure that it is gone, and its lock with it, before the
    // next start.
    end(first);
    EXPECT_EQ(end(start({"--frames", "1"})), 0) << "the lock of a killed program holds";
}

TEST(Program, saysOnceThatItsFolderCannotBeWritten)
{
    // A plain file takes this name, so no folder can be made inside it.
    std::ofstream(folder + "/no folder");
    EXPECT_EQ(end(start({"--writable", folder + "/no folder/inside"})), 1);
    EXPECT_THAT(contentOf(errors()), testing::MatchesRegex("error: The book cannot write its settings to .*\n"));
}

#ifdef BOOK_DEVICE_JAR
TEST(Program, javaAndGlStartSideBySideAndEitherMayFail)
{
    const struct {
        const char *variable, *value, *message;
        int exitCode;
        bool callsJava;
    } cases[] = {
        {"NOTHING_IS_BROKEN", "1", "", 0, true},
        {"JAVA_TOOL_OPTIONS", "-XX:MaxRAM=nonsense", "does not start", 0, false},
        {"__EGL_VENDOR_LIBRARY_FILENAMES", "absent.json", "no OpenGL ES 2.0", 1, false},
    };
    for (const auto& [variable, value, message, exitCode, callsJava] : cases) {
        SCOPED_TRACE(variable);
        // A device.log from the previous row would make it look as if Java had been called.
        std::filesystem::remove_all(writable());
        setenv(variable, value, 1);
        const pid_t child = start({"--java", BOOK_DEVICE_JAR, "--frames", "1"});
        // The child already has its copy of the environment, so the variable is removed at once
        // and does not reach later starts.
        unsetenv(variable);
        EXPECT_EQ(end(child), exitCode);
        EXPECT_THAT(contentOf(errors()), testing::HasSubstr(message));
        // An early call of the start: it would be lost if the book didn't wait for the JVM.
        EXPECT_EQ(contentOf(writable() + "/device.log").find("canOpenUrl") != std::string::npos, callsJava);
    }
}
#endif

#ifdef BOOK_DEVICE_JAR
TEST(Program, takesItsLanguageFromAnEnvironmentWhoseLocaleIsMissing)
{
    // The folder's name has a letter outside ASCII and is used both for the jar and as the
    // writable folder, so both paths are put to the test.
    const std::string place = writable() + "/Bücher";
    std::filesystem::create_directories(place);
    std::filesystem::copy_file(BOOK_DEVICE_JAR, place + "/device.jar",
                               std::filesystem::copy_options::overwrite_existing);
    const char* const variables[] = {"LC_ALL", "LC_MESSAGES", "LANG"};
    for (const char* variable : variables)
        setenv(variable, "zh_CN", 1);
    const pid_t child = start({"--java", place + "/device.jar", "--writable", place, "--frames", "1"});
    for (const char* variable : variables)
        unsetenv(variable);
    EXPECT_EQ(end(child), 0);
    // In that locale Java would decode paths as ASCII, and find neither its classes nor the folder.
    EXPECT_THAT(contentOf(place + "/device.log"), testing::HasSubstr("setDimension(zh, 7)"));
}
#endif

#ifdef BOOK_DEVICE_JAR
TEST(Program, speaksTheNamedLanguageOrElseTheOneChosenInTheSettings)
{
    // Settings from an earlier run must not count; the file written below is the only source of
    // "zh".
    std::filesystem::remove_all(writable());
    std::filesystem::create_directories(writable());
    std::ofstream(writable() + "/defaults.plist")
        << "<plist version=\"1.0\"><dict><key>set-0</key><string>zh</string></dict></plist>";
    // The named language comes first, so the second run also shows that naming one does not
    // replace the choice in the settings.
    const std::pair<std::vector<std::string>, const char*> cases[] = {{{"--language", "ar"}, "ar"}, {{}, "zh"}};
    for (const auto& [named, language] : cases) {
        std::vector<std::string> arguments{"--java", BOOK_DEVICE_JAR, "--frames", "1"};
        arguments.insert(arguments.end(), named.begin(), named.end());
        EXPECT_EQ(end(start(arguments)), 0);
        EXPECT_THAT(contentOf(writable() + "/device.log"),
                    testing::HasSubstr(std::string("setDimension(") + language + ", 7)"));
    }
}
#endif

TEST(Program, endsAlsoInTheFrameThatSendsItToTheBackground)
{
    std::ofstream(folder + "/away.txt") << "0.5 background\n";
    // At 60 frames a second, 0.5 seconds is frame 30. The program must end both in that frame and
    // in the one after it.
    for (const char* last : {"30", "31"})
        EXPECT_EQ(end(start({"--input", folder + "/away.txt", "--frames", last})), 0);
}

TEST(Program, failsAtOnceWhenItAwaitsATargetInTheBackground)
{
    // The input's clock stands still during an await, so the foreground line at 0.3 would not be
    // reached. Without giving up, the program would wait for a node that cannot appear.
    std::ofstream(folder + "/asleep.txt") << "0.1 background\n0.2 await node lamp\n0.3 foreground\n";
    EXPECT_EQ(end(start({"--input", folder + "/asleep.txt"})), 1);
    EXPECT_THAT(contentOf(errors()),
                testing::HasSubstr("asleep.txt:2 waited in vain in the background: await node lamp"));
}

TEST(Program, whatMakesNoSenseIsRefusedByName)
{
    // The second tap lacks a coordinate; the message has to name the file and that line.
    std::ofstream(folder + "/bad.txt") << "0.1 tap 1 2\n0.2 tap 1\n";
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{"--size", "wide"}, "--size"},
        {{"--pictures", "1,,2"}, "--pictures"},
        {{"--frames"}, "--frames"},
        {{"--colour", "red"}, "--colour"},
        {{"--writable", folder + "/assets"}, "--writable"},
        {{"--input", folder + "/absent.txt"}, "absent.txt"},
        {{"--input", folder + "/bad.txt"}, "bad.txt:2"},
        {{"--input", folder}, "cannot be read"},
        {{"--gallery", "nothing"}, "no entry nothing"},
    };
    for (auto& [arguments, name] : cases) {
        EXPECT_EQ(end(start(arguments)), 2) << name;
        EXPECT_THAT(contentOf(errors()), testing::HasSubstr(name));
    }
}

TEST(Program, endsByItselfAndIsQuietUnlessSomethingFails)
{
    std::ofstream(folder + "/short.txt") << "0.2 tap 683 384\n";
    // No number of frames is given: the program ends once the input and the pictures are done.
    EXPECT_EQ(end(start({"--input", folder + "/short.txt", "--pictures", "2,3", "--to", folder + "/quiet"})), 0);
    EXPECT_EQ(contentOf(errors()), "");
    const std::string log = writable() + "/book.log";
    EXPECT_THAT(contentOf(log), testing::StartsWith("Initializing Python interpreter"));
    using std::filesystem::perms;
    // The log may be read and written by its owner alone.
    EXPECT_EQ(std::filesystem::status(log).permissions(), perms::owner_read | perms::owner_write);

    // The target lies inside a plain file, so the folder for the pictures cannot be made.
    EXPECT_EQ(end(start({"--pictures", "1", "--to", folder + "/short.txt/pictures"})), 1);
    EXPECT_THAT(contentOf(errors()), testing::HasSubstr("error: Pictures cannot be written"));
}
