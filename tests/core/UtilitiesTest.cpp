/*
 * Checks small helpers: text encodings, fonts per language, copying and deleting files, angles,
 * colours and timers. The tests are independent of each other; those that need a package, a
 * writable folder or a language use the Utilities fixture.
 */
#include "core/Utilities.h"
#include "ServicesFixture.h"
#include "core/StopWatch.h"
#include "core/TimestampTimer.h"

namespace zu {
namespace {

struct Utilities : ServicesFixture {};

TEST(Texts, DecodeAndEncode)
{
    const std::string text = "a\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80";
    EXPECT_EQ(decode(text, Decoding::Strict), L"a\u00E9\u20AC\U0001F600");
    EXPECT_EQ(encode(decode(text, Decoding::Strict)), text);
    // Encoding goes beyond Unicode's range: the highest 31-bit value takes six bytes and 0x200000
    // takes five.
    EXPECT_EQ(encode({wchar_t(0x7FFFFFFF), wchar_t(0x200000)}), "\xFD\xBF\xBF\xBF\xBF\xBF\xF8\x88\x80\x80\x80");
    // A lone continuation byte and a sequence cut short each become a single question mark, or an
    // exception when strict.
    for (const char* broken : {"\x80", "\xE2\x82"}) {
        EXPECT_EQ(decode(broken, Decoding::Lenient), L"?");
        EXPECT_THROW(decode(broken, Decoding::Strict), std::runtime_error);
    }
    EXPECT_EQ(urlEscape("a b~/\xC3\xA9"), "a+b~%2F%C3%A9");
}

TEST_F(Utilities, ChooseTheFontOfALanguage)
{
    const char* const display = "fonts/RADodOzed.ttf";
    EXPECT_EQ(getFont(display, "en"), display);
    EXPECT_STREQ(getFont(display, "zh"), "zufonts/DroidSansFallback.ttf");
    Shared::setLangString("en");
    EXPECT_STREQ(getFont(display, "vi"), "zufonts/NotoSans-Regular.ttf");
    EXPECT_STREQ(getFont("fonts/other.ttf", "vi"), "fonts/other.ttf");
}

TEST_F(Utilities, CopyAndDeleteFiles)
{
    putInPackage("folder/inner/text.txt", "abc");
    putInPackage("folder/last.txt", "");
    // A link to nothing cannot be copied. It must make the result false without stopping the copy
    // of the other entries.
    std::filesystem::create_symlink("nowhere", base + "/package/folder/broken");
    EXPECT_FALSE(fs::copyDir(base + "/package/folder", writable + "copy")) << "one entry could not be copied";
    EXPECT_EQ(getSha1Hash(writable + "copy/inner/text.txt"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_TRUE(std::filesystem::exists(writable + "copy/last.txt"));
    EXPECT_FALSE(fs::copyDir(base + "/package/folder", writable + "copy")) << "it is there already";

    EXPECT_TRUE(fs::deleteFile(writable + "copy/last.txt"));
    // A file that is already gone counts as deleted. A folder with content is an error instead.
    EXPECT_TRUE(fs::deleteFile(writable + "copy/last.txt"));
    EXPECT_THROW(fs::deleteFile(writable + "copy"), std::filesystem::filesystem_error);
}

TEST(Values, PointsAndColours)
{
    const pelio2d::Vec2 eye(10, 20);
    // Angles start at the top and grow clockwise, seen from the second point.
    EXPECT_FLOAT_EQ(getAngle({10, 25}, eye), 0);
    EXPECT_FLOAT_EQ(getAngle({15, 20}, eye), 90);
    const pelio2d::Vec2 place = getPointByAngleAndDistance(eye, 30, 5);
    // The arguments are swapped: seen from the new point, the eye is at 30 degrees. The point is
    // thus about (7.5, 15.7), below and left of the eye.
    EXPECT_NEAR(getAngle(eye, place), 30, 1e-3);
    EXPECT_NEAR(eye.distance(place), 5, 1e-5);

    const pelio2d::ByteColour colour(200, 10, 0, 255);
    // Channels wrap at 256: 2 * 200 = 400 becomes 144. Division cuts off the fraction, so 10 / 4
    // is 2.
    EXPECT_TRUE(colour * 2 == pelio2d::ByteColour(144, 20, 0, 254));
    EXPECT_TRUE(colour / 4 == pelio2d::ByteColour(50, 2, 0, 63));
    EXPECT_TRUE(uint32colorToPLC3(0xFF332211) == pelio2d::RgbColour(0x11, 0x22, 0x33));
}

TEST(Timers, KeepTheirFirstStart)
{
    EXPECT_EQ(TimestampTimer::getTimer("page", true), 0);
    TimestampTimer::setTimer("page");
    StopWatch watch;
    watch.start();
    while (watch.getTime() < 1100)
        ;
    // Setting a running timer again must not restart it, or the reading would stay below 1. After
    // a reading with true the timer is gone and gives 0.
    TimestampTimer::setTimer("page");
    EXPECT_GE(TimestampTimer::getTimer("page", true), 1);
    EXPECT_EQ(TimestampTimer::getTimer("page", true), 0);
}

} // namespace
} // namespace zu
