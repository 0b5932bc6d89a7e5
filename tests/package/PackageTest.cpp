/*
 * Checks file lookup, text conversion, settings and background writing, mostly against real files
 * in a temporary folder. Each fixture test starts with a small package, an empty writable folder
 * and a captured log, then compares results, file contents and log lines. The FileWriter works in
 * the background, so a test calls finish or waits before it looks at what was written. The last
 * tests hold the writer up with a pipe, folders in its way and promises, to fix the order of
 * events.
 */
#include "platform/package/Package.h"
#include "platform/package/FileWriter.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/PropertyList.h"
#include "platform/package/Unicode.h"
#include "platform/package/UserDefaults.h"
#include "support/CapturedLog.h"
#include "support/TempPackage.h"
#include "support/Waiting.h"

#include <filesystem>
#include <fstream>
#include <future>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <thread>

namespace fs = std::filesystem;
using namespace pelio2d;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {

using support::writeFile;

/// A package with a few files, an empty writable folder, and the log lines of the test.
class PackageTest : public testing::Test {
protected:
    PackageTest()
    {
        writeFile(package / "SD/images/focus.png", "small focus");
        writeFile(package / "images/root.png", "root");
        writeFile(package / "secret.pem", "from the package");
        writeFile(base / "outside.txt", "outside");
    }

    const support::TempPackage files{BOOK_TEST_OUTPUT};
    const fs::path base = files.folder, package = base / "package";
    const std::string writable = files.writable;
    support::CapturedLog log;
};

TEST_F(PackageTest, OpensNothingOutsideThePackage)
{
    // The fixture puts outside.txt one level above the package, so the first two names fail
    // because they climb out, not because nothing is there. A folder, the empty name and a name in
    // the wrong case are refused too.
    for (const char* name :
         {"../outside.txt", "images/../../outside.txt", "/etc/hostname", "images", "", "IMAGES/root.png"})
        EXPECT_FALSE(Package::open(name)) << name;

    const auto asset = Package::open("SD/../images/root.png");
    ASSERT_TRUE(asset);
    char end[3] = "";
    // The file holds the four bytes "root", so two back from the end is 2. Nine back from there
    // lies before the start: the seek returns -1 and leaves the position, and the read gets the
    // last two bytes.
    EXPECT_EQ(asset->seek(-2, 2), 2);
    EXPECT_EQ(asset->seek(-9, 1), -1);
    EXPECT_EQ(asset->read(end, 9), 2);
    EXPECT_STREQ(end, "ot");
}

TEST_F(PackageTest, FindsTheFirstHitAlongTheListAndThePackageRootLast)
{
    writeFile(writable + "new/images/focus.png", "downloaded");
    const std::string downloaded = writable + "new/images/focus.png";

    EXPECT_EQ(Files::fullPath("images/root.png"), "assets/images/root.png");
    EXPECT_EQ(Files::fullPath("images/focus.png"), "");
    // The writable folder's path already ends in a slash, so this entry has two in a row. The
    // results must still have one, as in downloaded.
    Files::setSearchPaths({writable + "/new", "SD"});
    EXPECT_EQ(Files::fullPath("images/focus.png"), downloaded);
    EXPECT_EQ(Files::fullPath("/images/focus.png"), downloaded);
    EXPECT_EQ(Files::fullPath(downloaded), downloaded);
    EXPECT_EQ(Files::text("images/focus.png"), "downloaded");

    fs::remove(downloaded);
    // The lookup must notice that the file is gone and move on to SD, so an earlier hit may not be
    // given out unchecked.
    EXPECT_EQ(Files::fullPath("images/focus.png"), "assets/SD/images/focus.png");
    EXPECT_EQ(Files::fullPath("assets/SD/images/focus.png"), "assets/SD/images/focus.png");

    writeFile(writable + "new/secret.pem", "from the network");
    EXPECT_EQ(Files::text("secret.pem"), "from the network");
    EXPECT_EQ(Files::packageBytes("secret.pem"), "from the package");
    EXPECT_FALSE(Files::setWritableFolder(base / "assets"));
}

TEST_F(PackageTest, OnlyNoticedMissesAreLogged)
{
    Files::setMissingFileNotice(false);
    Files::fullPath("quiet.png");
    Files::setMissingFileNotice(true);
    Files::fullPath("loud.png");
    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("loud.png")));
}

TEST_F(PackageTest, LooksUpWhileTheListIsReplaced)
{
    writeFile(writable + "a/name.txt", "a");
    writeFile(writable + "b/name.txt", "b");
    // A list is set before the readers start, and each later one names a folder that has name.txt,
    // so a miss means that a reader saw a list half replaced.
    Files::setSearchPaths({writable + "b"});
    std::atomic<bool> done{false};
    std::atomic<int> misses{0};
    std::vector<std::thread> readers;
    for (int i = 0; i < 3; i++)
        readers.emplace_back([&] {
            while (!done)
                misses += Files::fullPath("name.txt").empty();
        });
    for (int i = 0; i < 500; i++) {
        const std::string folder = writable + (i % 2 ? "b" : "a");
        Files::setSearchPaths({folder});
        ASSERT_EQ(Files::fullPath("name.txt"), folder + "/name.txt");
    }
    done = true;
    for (auto& reader : readers)
        reader.join();
    EXPECT_EQ(misses, 0);
}

TEST_F(PackageTest, DamagedPropertyListsAreEmptyAndNamedInTheLog)
{
    const std::string head = "<?xml version=\"1.0\"?><plist version=\"1.0\">";
    std::string deep = head;
    for (int i = 0; i < 200000; i++)
        deep += "<array>";
    const auto repeated = [](const std::string& part, int count) {
        std::string text;
        while (count--)
            text += part;
        return text;
    };
    writeFile(writable + "wide.plist", head + "<array>" + repeated("<dict/>", 300) + "</array></plist>");
    EXPECT_EQ(Files::properties(writable + "wide.plist").size(), 300u);
    // In the last two texts the closing tag stands in a comment or in the quotes of an attribute
    // and closes nothing. A check of the depth that counted it would see one open array where
    // there are 200000. The 300 dicts above lie side by side and must not count as deep.
    for (const std::string& text :
         {std::string("no list"), head + "<dict><key>a</key><string>x", deep, head + "<",
          head + repeated("<array><!--</array>-->", 200000), head + repeated("<array a=\"></array>\">", 200000)}) {
        writeFile(writable + "damaged.plist", text);
        log.clear();
        EXPECT_EQ(Files::properties(writable + "damaged.plist").kind(), Value::Kind::None);
        EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("damaged.plist")));
    }
}

TEST(Unicode, KeepsEveryCharacterAndSurvivesBrokenBytes)
{
    const std::string replaced = "\xEF\xBF\xBD";
    // Each byte of a cut or forbidden sequence gives one replacement character: E2 82 before z
    // gives two, the overlong C0 80 two, the encoded surrogate ED A0 80 three. What follows is
    // kept. A zero byte is a character like others and does not end the text.
    const std::pair<std::string, std::string> rows[] = {
        {"a\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80", "a\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80"},
        {std::string("\0x", 2), std::string("\0x", 2)},
        {"\xC3", replaced},
        {"\xE2\x82z", replaced + replaced + "z"},
        {"\xC0\x80", replaced + replaced},
        {"\xED\xA0\x80", replaced + replaced + replaced},
        {"\xF8z", replaced + "z"},
    };
    for (const auto& [text, expected] : rows) {
        const std::u16string units = toUtf16(text);
        EXPECT_EQ(toUtf8(units.data(), units.size()), expected);
    }
    EXPECT_EQ(toUtf8(u"\xD83D", 1), replaced);
}

TEST(Value, ConvertsBothWaysAndForgives)
{
    // A text counts as a number only as a whole, so "12 apples" is false and 0, while "2.5" gives
    // 2 as an integer. "true" is true but 0 as a number. 1e300 is held at 9.2e18, as converting a
    // double beyond the range of int64_t is undefined.
    const struct {
        Value value;
        bool asBool;
        int64_t asInt;
        double asFloat;
        std::string asText;
    } rows[] = {
        {Value(), false, 0, 0, ""},
        {true, true, 1, 1, "1"},
        {-7, true, -7, -7, "-7"},
        {0.1, true, 0, 0.1, "0.1"},
        {"12", true, 12, 12, "12"},
        {"2.5", true, 2, 2.5, "2.5"},
        {"true", true, 0, 0, "true"},
        {"12 apples", false, 0, 0, "12 apples"},
        {1e300, true, int64_t(9.2e18), 1e300, "1e+300"},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(row.value.asBool(), row.asBool) << row.asText;
        EXPECT_EQ(row.value.asInt(), row.asInt) << row.asText;
        EXPECT_EQ(row.value.asFloat(), row.asFloat) << row.asText;
        EXPECT_EQ(row.value.asText(), row.asText);
    }
    EXPECT_EQ(Value("text")["key"][3].kind(), Value::Kind::None);
}

TEST_F(PackageTest, SettingsSurviveARestartWithEveryByte)
{
    std::string bytes;
    for (int i = 0; i < 256; i++)
        bytes += char(i);
    UserDefaults::setText("reader@example.org<&\xc3\xa9", bytes);
    UserDefaults::setText("spaces", "  ");
    UserDefaults::setText("name", "نور \xF0\x9F\x8F\xAE & 小光");
    UserDefaults::setInt("runs", -3);
    UserDefaults::setFloat("volume", 0.1);
    UserDefaults::setBool("sound", true);
    UserDefaults::flush();
    // Set after the flush, so the reload must drop the 5 and bring back -3.
    UserDefaults::setInt("runs", 5);
    UserDefaults::reload();

    EXPECT_EQ(UserDefaults::getText("reader@example.org<&\xc3\xa9"), bytes);
    EXPECT_EQ(UserDefaults::getText("spaces"), "  ");
    EXPECT_EQ(UserDefaults::getText("name"), "نور \xF0\x9F\x8F\xAE & 小光");
    EXPECT_THAT(Files::text(writable + "defaults.plist"), HasSubstr("نور"));
    EXPECT_EQ(UserDefaults::getInt("runs", 9), -3);
    EXPECT_EQ(UserDefaults::getFloat("volume"), 0.1);
    EXPECT_EQ(UserDefaults::getText("sound"), "1");
    EXPECT_EQ(UserDefaults::getInt("missing", 9), 9);

    struct stat facts;
    ASSERT_EQ(stat((writable + "defaults.plist").c_str(), &facts), 0);
    EXPECT_EQ(facts.st_mode & 0777, 0600u);
}

TEST_F(PackageTest, ASettingsFileCutShortGivesDefaultsAndIsSetAside)
{
    UserDefaults::setInt("runs", 4);
    UserDefaults::flush();
    const std::string path = writable + "defaults.plist";
    // Half a file is no longer a whole property list. Its bytes must be kept under the name with
    // ".damaged", and the next flush must write a file that can be read again.
    fs::resize_file(path, fs::file_size(path) / 2);
    const std::string damaged = support::readFile(path);

    UserDefaults::reload();
    EXPECT_EQ(UserDefaults::getInt("runs", 1), 1);
    EXPECT_EQ(support::readFile(path + ".damaged"), damaged);
    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("set aside")));
    UserDefaults::setInt("runs", 2);
    UserDefaults::flush();
    UserDefaults::reload();
    EXPECT_EQ(UserDefaults::getInt("runs", 1), 2);
}

TEST_F(PackageTest, AFailedWriteKeepsTheOldFileAndTheChange)
{
    writeFile(writable + "there.txt", "old");
    EXPECT_FALSE(replaceFile(writable + "missing/there.txt", "new"));
    fs::create_directories(writable + "defaults.plist/in the way");
    UserDefaults::setInt("runs", 4);
    UserDefaults::flush();
    FileWriter::finish();
    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("there.txt"), HasSubstr("defaults.plist")));
    // The two entries are there.txt and the folder in the way; a temporary file left by a failed
    // write would be a third.
    EXPECT_EQ(std::distance(fs::directory_iterator(writable), {}), 2) << "nothing is left aside";

    fs::remove_all(writable + "defaults.plist");
    // Nothing was set since the failed flush, so the 4 can only arrive if that change still counts
    // as unsaved.
    UserDefaults::flush();
    UserDefaults::reload();
    EXPECT_EQ(UserDefaults::getInt("runs"), 4);
}

TEST_F(PackageTest, TheFileWriterKeepsTheOrderAndNobodyWaiting)
{
    const std::string one = writable + "one", slow = writable + "slow";
    // Whoever opens a pipe for writing waits for a reader, as on a disk that hangs.
    ASSERT_EQ(mkfifo((slow + ".new").c_str(), 0600), 0);
    FileWriter::replace(one, "first");
    FileWriter::replace(slow, "held up");
    FileWriter::replace(one, "second");
    FileWriter::replace(one, "third");
    // All four calls have returned although the writer gets stuck at the pipe slow.new, so only
    // "first", which was queued before it, can have reached the disk.
    EXPECT_TRUE(support::waitUntil([&] { return support::readFile(one) == "first"; }));

    // Reading the pipe frees the writer and has to come before finish, which would otherwise wait
    // without end.
    EXPECT_EQ(support::readFile(slow + ".new"), "held up");
    FileWriter::finish();
    EXPECT_EQ(support::readFile(one), "third");
}

TEST_F(PackageTest, WhatAFullDiskRefusesIsWrittenOnceThereIsRoom)
{
    // A folder in its way keeps a file from being written, too.
    const std::string lanterns = writable + "lanterns", other = writable + "other",
                      settings = writable + "defaults.plist";
    for (const std::string& path : {lanterns, settings})
        fs::create_directories(path + ".new");
    FileWriter::replace(lanterns, "6");
    FileWriter::replace(other, "written");
    FileWriter::replace(lanterns, "7");
    UserDefaults::setInt("points", 50);
    UserDefaults::flush();
    FileWriter::finish();
    EXPECT_EQ(support::readFile(other), "written");
    EXPECT_THAT(log.lines(), UnorderedElementsAre(HasSubstr("lanterns"), HasSubstr("defaults")))
        << "a failure that lasts is logged once";

    for (const std::string& path : {lanterns, settings})
        fs::remove(path + ".new");
    // No new write is asked for here: the writer has to try again by itself, and with the later
    // text 7, not with 6.
    EXPECT_TRUE(support::waitUntil([&] { return support::readFile(lanterns) == "7" && fs::exists(settings); }));
}

TEST_F(PackageTest, ARefusedTextNeverReplacesANewerOne)
{
    std::string text;
    std::promise<void> newerWaits, newerIsWritten, otherWaits;
    const std::shared_future<void> isNewerWaiting(newerWaits.get_future());
    bool hasRefused = false;
    // Waits until the newer job is queued behind it. The first call is refused, as exchange
    // returns the old false; a second call would be accepted and would put "older" back.
    FileWriter::run("text", [&] {
        isNewerWaiting.wait();
        text = "older";
        return std::exchange(hasRefused, true);
    });
    FileWriter::run("other", [] { return true; });
    // Still busy when "other" is queued, which is the moment a retry of the older job could be let
    // in behind it. This job may run only once, as set_value and get_future throw on a second
    // call.
    FileWriter::run("text", [&] {
        newerIsWritten.set_value();
        otherWaits.get_future().wait();
        text = "newer";
        return true;
    });
    newerWaits.set_value();
    newerIsWritten.get_future().wait();
    // With each file that comes, the writer tries again what was refused.
    FileWriter::run("other", [] { return true; });
    otherWaits.set_value();
    // The jobs refer to the locals above, so they have to be done before the test returns.
    FileWriter::finish();
    EXPECT_EQ(text, "newer");
}

} // namespace
