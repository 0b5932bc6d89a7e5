/*
 * Checks text from its layout to its pixels. The layout tests call layOutText directly and compare
 * glyph counts, glyph indices and widths; the others make labels and look at their size or at the
 * drawn colours. Labels show a full block where colours are read, so that a point is either well
 * inside the letter or well outside it.
 */
#include "GlFixture.h"

#include "platform/engine/text/TextLabel.h"
#include "platform/engine/text/TextLines.h"
#include "support/Fonts.h"

using namespace pelio2d;

namespace {

const char* const font = support::fonts::sans;
/// A full block, as wide as high letters are.
const char* const block = "\u2588";

class LabelTest : public GlFixture {
protected:
    // Hides the fixture's add for sprites. The anchor in the lower left corner makes x and y the
    // corner of the label, from which the points in the tests are counted.
    TextLabel* add(TextLabel* label, float x, float y)
    {
        label->setPosition(x, y);
        label->setAnchorPoint({0, 0});
        scene->addChild(label);
        return label;
    }
};

TEST_F(LabelTest, linesBreakWhereAReaderExpectsIt)
{
    struct Case {
        const char* text;
        /// In letter heights.
        float width;
        /// Glyphs of each line.
        std::vector<size_t> lines;
    };
    // A width of 0 sets no limit. In "one two three" the space at the break is dropped, leaving 7
    // and 5 of 13 glyphs. A word that is too long is cut where it has to be. The Chinese full stop
    // may not begin a line, so it takes the character before it along, which gives 3 and 2. Each
    // invalid byte becomes one glyph.
    const Case cases[] = {
        {"one two three", 0, {13}},         {"one\ntwo\n\nfour", 0, {3, 3, 0, 4}}, {"one two three", 4.5f, {7, 5}},
        {"unbreakable", 2, {3, 3, 3, 2}},   {"灯笼灯笼。", 4.1f, {3, 2}},          {"“灯笼”灯笼", 3.2f, {4, 2}},
        {"broken \xff\xe7 bytes", 0, {15}},
    };
    Font* chain = Font::load("");
    chain->setSize(20);
    for (const Case& each : cases) {
        std::vector<size_t> glyphs;
        // Widths are given in letter heights, and the font is set to 20, so 4.5 becomes 90.
        for (const TextLine& line : layOutText(*chain, each.text, each.width * 20))
            glyphs.push_back(line.glyphs.size());
        EXPECT_EQ(glyphs, each.lines) << each.text;
    }
}

TEST_F(LabelTest, thePackagesFontHasTheLettersThatTheSystemLacks)
{
    constexpr char32_t lantern = 0xF0EB;
    // FreeType gives index 0 for a letter that the font lacks, so the index serves as a yes or no.
    // This makes sure that the package's font is really needed.
    ASSERT_FALSE(FT_Get_Char_Index(Font::load(support::fonts::chinese)->faceFor(lantern), lantern));
    const support::TempPackage files(BOOK_TEST_OUTPUT);
    files.put("zufonts/DroidSansFallback.ttf", support::readFile(support::fonts::symbols));
    EXPECT_TRUE(FT_Get_Char_Index(Font::load("")->faceFor(lantern), lantern));
}

TEST_F(LabelTest, arabicAndHebrewRunFromTheRightAndJoin)
{
    Font* file = Font::load(font);
    file->setSize(20);
    auto lineOf = [&](const char* text) { return layOutText(*file, text, 0).at(0).glyphs; };
    unsigned alef = FT_Get_Char_Index(file->faceFor(U'א'), U'א'), beh = FT_Get_Char_Index(file->faceFor(U'ب'), U'ب');

    auto hebrew = lineOf("אב 12 a");
    // Glyphs are listed from left to right as they are seen, so the first letter of a Hebrew line
    // is the last in the list.
    EXPECT_EQ(hebrew.back().index, alef) << "the first letter stands at the right";
    auto arabic = lineOf("ببب");
    ASSERT_EQ(arabic.size(), 3u);
    EXPECT_NE(arabic[1].index, beh) << "a letter between two others has a form of its own";
    EXPECT_EQ(lineOf("ب")[0].index, beh);
}

TEST_F(LabelTest, vowelMarksStandOnTheirLettersAndHaveRoom)
{
    Font* file = Font::load("/usr/share/fonts/opentype/lemonada/Lemonada-Regular.otf");
    file->setSize(20);
    // Marks sit on their letters and must not widen the line.
    EXPECT_EQ(layOutText(*file, "بَّب", 0)[0].width, layOutText(*file, "بب", 0)[0].width);
    auto heightOf = [](const char* text) { return TextLabel::create(text, font, 40)->getContentSize().height; };
    EXPECT_GT(heightOf("بَّب\nبَّب"), 1.2f * heightOf("بب\nبب"));
}

TEST_F(LabelTest, theSizeIsRightAfterEverySetter)
{
    Ref<TextLabel> label = TextLabel::create("lantern", font, 30);
    const Size one = label->getContentSize();
    label->setString("lantern lantern");
    EXPECT_GT(label->getContentSize().width, 2 * one.width);
    label->setBox({one.width + 1, 0});
    // The box holds one word but not two, so the text breaks into two lines. At a line height of
    // 1.5 these are as tall as three.
    EXPECT_FLOAT_EQ(label->getContentSize().width, one.width + 1);
    EXPECT_FLOAT_EQ(label->getContentSize().height, 2 * one.height);
    label->setLineHeight(1.5f);
    EXPECT_FLOAT_EQ(label->getContentSize().height, 3 * one.height);
    label->setBox({300, 200});
    // A height given by the box wins over that of the text.
    EXPECT_EQ(label->getContentSize().height, 200);
    label->setBox({});
    label->setLineHeight(1);
    label->setFontSize(60);
    // Without a box the text is a single line again, and size 60 is twice the 30 it began with.
    EXPECT_NEAR(label->getContentSize().height, 2 * one.height, 0.1f);
    EXPECT_FALSE(label->setFont("absent.ttf"));
    EXPECT_EQ(label->getString(), "lantern lantern");
}

TEST_F(LabelTest, lettersStandWhereTheyAreAlignedAndInTheirColours)
{
    add(TextLabel::create(block, font, 40, {200, 100}), 0, 0);
    add(TextLabel::create(block, font, 40, {200, 100}, HorizontalAlignment::Right, VerticalAlignment::Bottom), 200, 0);
    TextLabel* centred = add(
        TextLabel::create(block, font, 40, {200, 100}, HorizontalAlignment::Centre, VerticalAlignment::Centre), 400, 0);
    centred->setFillColor({255, 255, 0, 255});
    // The tint multiplies the fill: yellow times magenta leaves only red.
    centred->setColor({255, 0, 255});
    TextLabel* outlined = add(TextLabel::create(block, font, 40), 700, 20);
    outlined->setStroke({0, 255, 0, 255}, 6);
    outlined->setFillColor({0, 0, 255, 255});
    host.frames(1);
    // Heights count from the bottom, so 80 is near the top of a box that is 100 high. By default
    // the letter stands at the top left.
    EXPECT_EQ(colours({{15, 80}, {15, 20}, {185, 80}}), "wkk");
    EXPECT_EQ(colours({{385, 20}, {385, 80}, {215, 20}}), "wkk");
    EXPECT_EQ(colours({{500, 50}, {450, 50}}), "rk");
    // The points at 697 and 690 lie 3 and 10 to the left of the label's x; the stroke reaches the
    // first but not the second.
    EXPECT_EQ(colours({{715, 40}, {697, 40}, {690, 40}}), "bgk");
}

} // namespace
