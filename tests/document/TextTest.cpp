/*
 * Checks text on its way from font files to the quads that reach the screen. Tests of fonts ask
 * the database for a handle and let it place a string directly; tests of pages show a document and
 * read the quads that the canvas has collected. Font scale and resolution are global, so the
 * fixture puts them back after each test. A handle is reused for requests that it covers, so a
 * test that changes the resolution has to ask for a character outside the earlier charset to get a
 * font made under the new value. The canvas keeps collecting, so a test that draws twice clears
 * its quads in between.
 */
#include "Canvas.h"
#include "Host.h"

#include "document/elements/ElementText.h"
#include "document/render/Geometry.h"
#include "document/render/Texture.h"
#include "document/text/ConvolutionFilter.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontFaceHandle.h"
#include "document/text/Shape.h"
#include "document/values/FileInterfaceDefault.h"
#include "document/values/SharedReference.h"
#include "support/Fonts.h"

#include <gmock/gmock.h>

#include <fstream>
#include <list>
#include <optional>

namespace Folio::Core {
namespace {

using ::testing::ElementsAre;
using ::testing::SizeIs;

// Family names under which SetUp loads the files. The style sheets and GetFont calls below use
// these names, and the first file also serves as the "Book" family.
constexpr std::pair<const char*, const char*> fonts[] = {
    {"Sans", support::fonts::sans},
    {"Serif", "/usr/share/fonts/truetype/dejavu/DejaVuSerif.ttf"},
    {"Mono", "/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf"},
    {"Andika", "/usr/share/fonts/truetype/andika/Andika-Regular.ttf"},
    {"Amiri", support::fonts::arabic},
    {"Hei", support::fonts::chinese},
};

// Has no ligatures, so "file" keeps four glyphs with this charset. Tests that need a second handle
// of the same family and size ask for a character outside this range.
const char* const latin = "U+0020-007E";
// Shaping replaces Arabic letters by their joined forms in U+FE70-FEFF, so a handle needs these as
// well as the plain letters and marks of U+0600-06FF.
const char* const arabic = "U+0020-007E,U+0600-06FF,U+FE70-FEFF";

/// A page of 800 by 600 whose texts can be looked at.
class Text : public ShownPage {
protected:
    ~Text() noexcept override {}

    // The base is set up first because the context is used at the end. A font that fails to load
    // ends the set-up there, since ASSERT returns from the function.
    void SetUp() override
    {
        ShownPage::SetUp();
        for (const auto& [family, file] : fonts)
            ASSERT_TRUE(FontDatabase::LoadFontFace(file, family, Font::STYLE_NORMAL, Font::WEIGHT_NORMAL));
        context->SetRenderInterface(&canvas);
    }

    // Both factors are static and some tests change them. Left alone, they would alter the sizes
    // that the next test measures.
    void TearDown() override
    {
        ShownPage::TearDown();
        Font::scale = Font::resolution = 1;
    }

    // The size is in units of the page. The result is empty for a charset that can't be read, and
    // Place doesn't check for that. Tests compare the pointers inside two results to see whether
    // one handle served both requests.
    static SharedReference<FontFaceHandle> GetFont(const char* family, const char* charset, int size = 32)
    {
        return Adopt(FontDatabase::GetFontFaceHandle(family, charset, Font::STYLE_NORMAL, Font::WEIGHT_NORMAL, size));
    }

    /// The glyphs of a line that begins at (0, 0), in the order of the text. Blanks have none.
    static std::vector<DrawnFrame::Quad> Place(const SharedReference<FontFaceHandle>& font, const char* text,
                                               bool right_to_left = false)
    {
        // The string may be spread over several geometries, so the quads of all of them are
        // gathered into one list.
        std::vector<Geometry> geometry;
        // The text is shaped first, as GenerateString expects joined letters and ligatures to be
        // characters already. The line starts at y = 0, so the parts of letters above the baseline
        // have negative positions.
        font->GenerateString(geometry, fribidixx::shape(text), Vector2f(0, 0), Colourb(0, 0, 0, 255), 0, right_to_left);
        std::vector<DrawnFrame::Quad> quads;
        for (Geometry& part : geometry) {
            const auto& vertices = part.GetVertices();
            // Each glyph has four vertices, and the third lies diagonally across from the first.
            // Corners at (10, -12) and (18, 0) give the position (10, -12) and the size (8, 12).
            for (size_t i = 0; i < vertices.size(); i += 4)
                quads.push_back({vertices[i].position, vertices[i + 2].position - vertices[i].position, {}});
        }
        return quads;
    }

    Canvas canvas{800, 600};
};

// Faces

TEST_F(Text, WarningsSayWhereAndWhatAnAuthorHasToMend)
{
    // A family that is loaded without the wanted style and a family that isn't loaded give
    // different messages. An element is named with its id if it has one, as in 'p#it', and by its
    // tag alone otherwise.
    const struct {
        const char* body;
        const char* warning;
    } pages[] = {
        {"<p style='font-family: Andika; font-style: italic;'>a</p>",
         "No italic font face of the family 'Andika' is loaded."},
        {"<p style='font-family: Andica; font-style: italic;'>a</p>", "No font face of the family 'Andica' is loaded."},
        {"<p id='it' style='color: reed;'/>", "'color: reed;' in [document from memory], element 'p#it'"},
        {"<p><i style='left: 4oopx;'/></p>", "'left: 4oopx;' in [document from memory], element 'i'"},
    };
    for (const auto& [body, warning] : pages) {
        // A new keeper for each page, so that a warning of one page can't satisfy the check of the
        // next.
        LogKeeper log;
        Show("", body);
        EXPECT_THAT(log.Take(), ::testing::Contains(::testing::HasSubstr(warning)));
    }
}

// The same file is loaded for both weights, so the faces can't be told apart by their looks. The
// test compares handles instead.
TEST_F(Text, FamiliesGiveTheFaceThatIsNearestInWeightAndNeverAnotherStyle)
{
    const auto load = [](const char* family, Font::Style style, Font::Weight weight) {
        FontDatabase::LoadFontFace(fonts[0].second, family, style, weight);
    };
    // Weight and style vary while charset and size stay fixed, so a different handle can only come
    // from a different family or face.
    const auto find = [](const char* family, Font::Style style, Font::Weight weight) {
        return Adopt(FontDatabase::GetFontFaceHandle(family, latin, style, weight, 20));
    };
    // While bold is the only face, a request for the normal weight is answered with it. A request
    // for italics gets nothing even though the weight fits, and neither does "book", because names
    // are compared with their case.
    load("Book", Font::STYLE_NORMAL, Font::WEIGHT_BOLD);
    EXPECT_EQ(find("Book", Font::STYLE_ITALIC, Font::WEIGHT_BOLD).Get(), nullptr);
    EXPECT_EQ(find("book", Font::STYLE_NORMAL, Font::WEIGHT_BOLD).Get(), nullptr);
    // Held until the end of the test, so that its address can't be given to another handle and
    // make the comparisons below meaningless.
    const auto bold = find("Book", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
    ASSERT_TRUE(bold);

    // A nearer face that is loaded later wins from then on: the normal weight no longer gets the
    // bold handle, while requests for bold still do.
    load("Book", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
    EXPECT_NE(find("Book", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL).Get(), bold.Get());
    EXPECT_EQ(find("Book", Font::STYLE_NORMAL, Font::WEIGHT_BOLD).Get(), bold.Get());
}

// Every page that is opened names its fonts again.
TEST_F(Text, AFontFileIsReadOnceForEachFamily)
{
    // Counts the files that are opened and otherwise reads them as usual.
    struct CountedFiles : FileInterfaceDefault {
        FileHandle Open(const String& path) override { return ++opened, FileInterfaceDefault::Open(path); }
        int opened = 0;
    } files;
    SetFileInterface(&files);
    // Returns the number of files opened since the start of the test, not the number for this
    // page. An unchanged result therefore means that the page opened none. The page is unloaded at
    // once, so the next call has to declare its font again.
    const auto open_page = [&](const std::string& family) {
        context->UnloadDocument(
            Show("@font-face { src: " + std::string(support::fonts::mono) + "; " + family + " }", ""));
        return files.opened;
    };
    EXPECT_EQ(open_page(""), 1);
    EXPECT_EQ(open_page(""), 1);
    // Without a family in the rule the font goes by the name in its file, so naming that family
    // explicitly is the same registration and the count stays at 1. A new name, "Letters", reads
    // the file once more.
    EXPECT_EQ(open_page("font-family: DejaVu Sans Mono;"), 1);
    EXPECT_EQ(open_page("font-family: Letters;"), 2);
    EXPECT_EQ(open_page("font-family: Letters;"), 2);
    // The interface points to a local object and must be taken away before that ends. The checks
    // above are EXPECTs, which go on after a failure, so this line is still reached.
    SetFileInterface(nullptr);
}

TEST_F(Text, AHandleServesEveryRequestThatItCovers)
{
    // Covers U+0041 and U+0042, so a request for these two gets the same handle. The character
    // U+00E9 lies outside its range, and 33 is another size, so both of those need a new one.
    const auto letters = GetFont("Sans", latin);
    EXPECT_EQ(GetFont("Sans", "U+0041,U+0042").Get(), letters.Get());
    EXPECT_NE(GetFont("Sans", "U+0041,U+00E9").Get(), letters.Get());
    EXPECT_NE(GetFont("Sans", latin, 33).Get(), letters.Get());

    // Of the next family too, whichever handle would serve there.
    const auto ab = GetFont("Serif", "U+0041,U+0042"), ac = GetFont("Serif", "U+0041,U+0043");
    // Two Serif handles contain U+0041 by now and either could serve as the second family. Asking
    // again must still give the same handle, while another second family must give a different
    // one.
    const auto a = GetFont("Sans, Serif", "U+0041");
    EXPECT_EQ(GetFont("Sans, Serif", "U+0041").Get(), a.Get());
    EXPECT_NE(GetFont("Sans, Mono", "U+0041").Get(), a.Get());

    // Three kinds of bad input: a charset that isn't a list of ranges, a file that doesn't exist
    // and ten bytes that are no font. Each fails without a crash and says so in the log.
    EXPECT_EQ(GetFont("Sans", "letters").Get(), nullptr);
    EXPECT_FALSE(FontDatabase::LoadFontFace("missing.ttf"));
    EXPECT_FALSE(FontDatabase::LoadFontFace(reinterpret_cast<const byte*>("not a font"), 10));
    // Follows the order of the three calls above. The bytes from memory account for two lines, one
    // with the error of FreeType and one of the database.
    expected_log = "Invalid font charset 'letters'.\nFailed to load font face from missing.ttf.\n"
                   "FreeType error 85 while loading face from memory.\nFailed to load font face from byte stream.\n";
}

TEST(UnicodeRange, ListsAreReadAndNeighboursJoined)
{
    const std::pair<const char*, const char*> cases[] = {
        {"U+0041", "41-41"},       {"U+0020-007E, U+00E9", "20-7E E9-E9"},
        {"U+4??", "400-4FF"},      {"U+0041,U+0042,U+0044", "41-42 44-44"},
        {"U+41,U+20-7F", "20-7F"}, {"U+0-FFFFFFFFFF,", "0-FFFFFFFF"},
        {"U+7E-20", "invalid"},    {"u+41", "invalid"},
        {",U+41", "invalid"},      {"", "invalid"},
    };
    for (const auto& [text, expected] : cases) {
        // Ranges are printed only if the text could be read, because a rejected text may have left
        // some in the list.
        UnicodeRangeList list;
        std::string result = UnicodeRange::BuildList(list, text) ? "" : "invalid";
        for (size_t i = 0; i < list.size() && result != "invalid"; ++i)
            result += String(32, i ? " %X-%X" : "%X-%X", list[i].min_codepoint, list[i].max_codepoint).CString();
        EXPECT_EQ(result, expected) << text;
    }
}

// Characters above 16 bits would be written past the end of the glyphs.
TEST_F(Text, ACharsetWithoutLimitEndsWithTheCharactersThatTextsHave)
{
    // The charset runs to the largest 32-bit number, but the handle must keep fewer than 0x10000
    // glyphs. The bytes EF AC 81 are U+FB01, so a character near the upper end of 16 bits is still
    // measured.
    const auto everything = GetFont("Mono", "U+0-FFFFFFFF", 8);
    ASSERT_TRUE(everything);
    EXPECT_GT(everything->GetStringWidth("\xef\xac\x81"), 0);
    EXPECT_LT(everything->GetGlyphs().size(), 0x10000u);
}

// Measuring and placing

TEST_F(Text, LigaturesNeedAGlyphAndTheTextsConsent)
{
    // This charset has no ligatures, so each of the four letters of "file" keeps its own glyph.
    // "SMALL TEL" has nine characters, of which the blank has no glyph.
    const auto plain = GetFont("Sans", latin);
    EXPECT_THAT(Place(plain, "file"), SizeIs(4));
    EXPECT_THAT(Place(plain, "SMALL TEL"), SizeIs(8));

    // With ligatures "file" becomes fi, l, e; "office" becomes o, ffi, c, e; "off" becomes o, ff.
    // The signs U+2120 to U+2122 are available too, yet the SM and TEL in "SMALL TEL" must not
    // turn into them, so its eight glyphs remain.
    const auto joined = GetFont("Sans", "U+0020-007E,U+FB00-FB04,U+2120-2122");
    EXPECT_THAT(Place(joined, "file"), SizeIs(3));
    EXPECT_THAT(Place(joined, "office"), SizeIs(4));
    EXPECT_THAT(Place(joined, "off"), SizeIs(2));
    EXPECT_THAT(Place(joined, "SMALL TEL"), SizeIs(8));
}

TEST_F(Text, WidthsAgreeWithWhatIsDrawnInBothDirections)
{
    const auto font = GetFont("Sans", latin);
    const WString text = "AVATAR To";
    std::vector<Geometry> geometry;
    const int width = font->GetStringWidth(text);
    EXPECT_LT(width, font->GetStringWidth("AAT") + font->GetStringWidth("VA") + font->GetStringWidth("R To") +
                         font->GetStringWidth("A"));
    // GenerateString returns the width that it has filled. Lines are broken by measured widths, so
    // a difference between the two would let text run out of its box or leave gaps.
    EXPECT_EQ(font->GenerateString(geometry, text, Vector2f(0, 0), Colourb(), 0, false), width);

    // Glyphs stay in the order of the text, so from right to left the first one has the largest x.
    // The last one must still not stand left of 0, where the line begins.
    const auto backwards = Place(font, "abc", true);
    EXPECT_GT(backwards[0].position.x, backwards[1].position.x);
    EXPECT_GT(backwards[1].position.x, backwards[2].position.x);
    EXPECT_GE(backwards[2].position.x, 0);

    // Nothing to see still takes room, so that a missing font is noticed.
    EXPECT_GT(font->GetStringWidth("\xd7\x90"), 0);
}

TEST_F(Text, AccentsStandOverAndUnderTheirLetters)
{
    struct Case {
        const char* family;
        const char* charset;
        const char* text;
        bool is_above;
        bool right_to_left;
    };
    const char* const accents = "U+0020-007E,U+0300-036F";
    // U+0301 and U+064E stand above their letters, U+0323 and U+0650 below. The last case places
    // an Arabic letter from left to right: the mark has to stay with its letter whichever way the
    // line runs.
    const Case cases[] = {
        {"Sans", accents, "x\u0301", true, false},      {"Sans", accents, "x\u0323", false, false},
        {"Serif", accents, "x\u0301", true, false},     {"Andika", accents, "x\u0301", true, false},
        {"Andika", accents, "x\u0323", false, false},   {"Amiri", arabic, "\u062f\u064e", true, true},
        {"Amiri", arabic, "\u062f\u0650", false, true}, {"Amiri", arabic, "\u062f\u064e", true, false},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(std::string(expected.family) + " " + expected.text);
        const auto glyphs =
            Place(GetFont(expected.family, expected.charset, 64), expected.text, expected.right_to_left);
        // Stops before the indexing below if letter and mark have become one glyph or one of them
        // is missing.
        ASSERT_THAT(glyphs, SizeIs(2));
        const auto& letter = glyphs[0];
        const auto& mark = glyphs[1];
        const auto middle = [](const DrawnFrame::Quad& quad) { return quad.position.x + quad.size.x / 2; };
        // The centres may differ by a quarter of the letter's width, so a mark on a letter 32 wide
        // may be off by 8.
        EXPECT_NEAR(middle(mark), middle(letter), letter.size.x / 4);
        // y grows downwards. A mark above must end at most 3 below the top of the letter: with the
        // top at -35, its lower edge may reach -32. A mark below must start at most 3 above the
        // letter's lower edge.
        if (expected.is_above)
            EXPECT_LE(mark.position.y + mark.size.y, letter.position.y + 3);
        else
            EXPECT_GE(mark.position.y, letter.position.y + letter.size.y - 3);
    }
}

/// A font's layout tables, which can be changed. Numbers have 16 bits, the more significant ones first.
class FontTables {
public:
    // Reads the whole file as it is. ForEachMarkPlacement needs a font that has a GPOS table.
    explicit FontTables(const char* file)
    {
        std::ifstream stream(file, std::ios::binary);
        font.assign(std::istreambuf_iterator<char>(stream), {});
    }

    /// Calls `change` with the position of every subtable that places marks on letters.
    void ForEachMarkPlacement(const std::function<void(size_t)>& change) const
    {
        // The tag first occurs in the table directory at the start of the file. The table's 32-bit
        // position follows 8 bytes after it, in two halves: 0x0001 and 0x2C40 give 0x12C40.
        const size_t gpos = font.find("GPOS");
        const size_t table = Number(gpos + 8) << 16 | Number(gpos + 10);
        // At byte 8 of GPOS stands the offset of its list of lookups. The list starts with a
        // count, which is followed by one 16-bit offset for each lookup.
        const size_t lookups = Follow(table, 8);
        for (size_t i = 0; i < Number(lookups); ++i) {
            const size_t lookup = Follow(lookups, 2 + 2 * i);
            // A lookup holds its type, flags, number of subtables and then their offsets from byte
            // 6. Type 4 attaches marks to base letters; for other types the condition fails at
            // once and the lookup is passed over.
            for (size_t j = 0; Number(lookup) == 4 && j < Number(lookup + 4); ++j)
                change(Follow(lookup, 6 + 2 * j));
        }
    }

    // The conversion to byte comes before the shift, because a char may be signed and a value like
    // 0xF4 would otherwise fill the upper bits. The bytes 01 F4 give 500.
    size_t Number(size_t position) const { return byte(font[position]) << 8 | byte(font[position + 1]); }
    // Offsets count from the start of the table that contains them, not from the file or from the
    // field. If the table is at 1000 and its field holds 52, the result is 1052.
    size_t Follow(size_t table, size_t position) const { return table + Number(table + position); }
    // Overwrites two bytes in place. The length of the font stays the same, so the offsets to its
    // other tables remain valid.
    void Set(size_t position, int number)
    {
        font[position] = char(number >> 8);
        font[position + 1] = char(number);
    }

    // Must not be resized or reassigned once a face has been loaded from it, since the face reads
    // these bytes directly.
    std::string font;
};

// Keeps the changed fonts in a list because adding to one leaves earlier elements where they are.
// As a member it also outlasts TearDown, which variables of the test's body would not.
class ChangedFonts : public Text {
protected:
    /// The database reads them until it shuts down.
    std::list<FontTables> changed_fonts;
};

TEST_F(ChangedFonts, AMarkIsPlacedByItsShapeWhereTheFontsOwnIndicesLeadNowhere)
{
    using Change = std::function<void(FontTables&, size_t)>;
    // Each change breaks a different step on the way from a mark to its anchor. In a mark
    // placement, bytes 2, 8 and 10 hold the offsets of the marks' coverage, the marks' array and
    // the letters' array. A count of 0 in one of them makes the lookup of the glyph's index fail
    // there.
    const std::pair<const char*, Change> fonts_without_anchors[] = {
        {"no marks are covered", [](FontTables& tables, size_t place) { tables.Set(tables.Follow(place, 2) + 2, 0); }},
        {"no anchors for marks", [](FontTables& tables, size_t place) { tables.Set(tables.Follow(place, 8), 0); }},
        {"no anchors for letters", [](FontTables& tables, size_t place) { tables.Set(tables.Follow(place, 10), 0); }},
        {"marks of a class that letters don't have",
         [](FontTables& tables, size_t place) {
             // The array has a count and then 4 bytes for each mark, a class and the offset of its
             // anchor. Only the class is replaced, so the marks are still found but belong to a
             // class that no letter has an anchor for.
             const size_t marks = tables.Follow(place, 8);
             for (size_t i = 0; i < tables.Number(marks); ++i)
                 tables.Set(marks + 2 + 4 * i, 0xFFFF);
         }},
    };

    const char* const accents = "U+0020-007E,U+0300-036F";
    // Takes the second glyph, which is the mark; the first is the "x". The result is a pair so
    // that it can be compared with the optional below.
    const auto place_accent = [&](const char* family) {
        const Vector2f position = Place(GetFont(family, accents, 64), "x\u0323")[1].position;
        return std::pair(position.x, position.y);
    };
    // The first changed font sets the position and the others have to give the same, whichever
    // step was broken.
    std::optional<std::pair<float, float>> by_shape;
    for (const auto& [name, change] : fonts_without_anchors) {
        FontTables& tables = changed_fonts.emplace_back(support::fonts::sans);
        // `change` is a structured binding, which a lambda can't capture by default before C++20,
        // so it gets a reference of the same name.
        tables.ForEachMarkPlacement([&, &change = change](size_t place) { change(tables, place); });
        // The name of the case becomes the family. It must not contain a comma, since GetFont
        // takes a comma as the start of the next family.
        FontDatabase::LoadFontFace(reinterpret_cast<const byte*>(tables.font.data()), int(tables.font.size()), name,
                                   Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
        const auto position = place_accent(name);
        if (!by_shape)
            by_shape = position;
        EXPECT_EQ(position, by_shape) << name;
    }
    // The unchanged font uses its anchors and puts the mark elsewhere. If both positions agreed,
    // the changes above would have shown nothing.
    EXPECT_NE(place_accent("Sans"), by_shape);
}

TEST_F(Text, IsMeasuredInUnitsOfThePageWhateverTheScreen)
{
    const auto glyph = Place(GetFont("Sans", latin, 40), "H")[0];
    Font::scale = Font::resolution = 2;
    // U+00E9 isn't in `latin`, so the handle from the first line can't serve and a new one is made
    // with the doubled scale. Size and position must come out in units of the page again, give or
    // take 1 for rounding.
    const auto sharp_glyph = Place(GetFont("Sans", "U+0048,U+00E9", 40), "H")[0];
    EXPECT_NEAR(sharp_glyph.size.y, glyph.size.y, 1);
    EXPECT_NEAR(sharp_glyph.position.x, glyph.position.x, 1);
}

// A wide phone shows a page larger than its height alone would.
TEST_F(Text, IsDrawnInTheResolutionOfTheScreenWithoutMovingTheLayout)
{
    // Returns the numbers that the layout depends on and writes the bitmap size of "H" to
    // `picture`. The first must not change with the resolution, the second must.
    const auto measure = [](const char* charset, Vector2i& picture) {
        const auto font = GetFont("Sans", charset, 35);
        for (const FontGlyph& glyph : font->GetGlyphs())
            picture = glyph.character == 'H' ? glyph.bitmap_size : picture;
        std::vector<int> measures{font->GetLineHeight(), font->GetBaseline(), font->GetXHeight()};
        for (const char* text : {"H", "AVATAR To", "fluffy lanterns"})
            measures.push_back(font->GetStringWidth(text));
        return measures;
    };
    // The scale stays at 1080 / 768 = 1.406 for the whole test. Later only the resolution rises,
    // to 2400 / 1366 = 1.757, so the bitmaps should grow by 1.757 / 1.406 = 1.25.
    Font::scale = Font::resolution = 1080.0f / 768;
    Vector2i picture(0, 0), sharp_picture(0, 0);
    const auto measures = measure(latin, picture);
    const auto place = Place(GetFont("Sans", latin, 35), "To")[1];
    Font::resolution = 2400.0f / 1366;
    // U+007F is one more than `latin` has, which forces a new handle. The measures are compared
    // exactly, because a difference of one unit could already break a line elsewhere.
    EXPECT_EQ(measure("U+0020-007F", sharp_picture), measures);
    EXPECT_NEAR(float(sharp_picture.y) / float(picture.y), 1.25, 0.04);
    // The "o" is looked at because its place depends on the width of the "T" before it.
    const auto sharp_place = Place(GetFont("Sans", "U+0020-007F", 35), "To")[1];
    EXPECT_NEAR(sharp_place.position.x, place.position.x, 1);
    EXPECT_NEAR(sharp_place.size.y, place.size.y, 1);
}

TEST_F(Text, HasItsShadowAtOneDistanceFromAllLetters)
{
    Font::scale = Font::resolution = 1080.0f / 768;
    Show("body { font-family: Sans; font-size: 35px; deep-font-effect: shadow; deep-offset: 1px 2px; }", "Evening");
    // Seven letters give 14 quads: first the seven shadows, as they lie behind, then the letters
    // in the same order. So quad i is the shadow of quad i + 7.
    ASSERT_THAT(canvas.quads, SizeIs(14));
    for (int i = 0; i < 7; ++i) {
        // At a scale of 1.406 an offset of 1px is no whole number of screen pixels. Rounding
        // letter and shadow separately would make the distance differ from letter to letter, hence
        // the narrow tolerance.
        const Vector2f distance = canvas.quads[i].position - canvas.quads[i + 7].position;
        EXPECT_NEAR(distance.x, 1, 0.001);
        EXPECT_NEAR(distance.y, 2, 0.001);
    }
}

// Shaping

TEST(Shape, JoinsLettersAndMirrorsBracketsInReadingOrder)
{
    // The result stays in reading order; only the characters change. Letters get their initial,
    // middle, final or single form, and lam with alef becomes one character, behind which the
    // marks of both are gathered. Shadda moves before fatha. Brackets are mirrored in text that
    // runs from right to left, and Hebrew, which has no joined forms, stays as it is.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"Plain (text) \u00e9", "Plain (text) \u00e9"},
        {"\u0643\u062a\u0627\u0628", "\ufedb\ufe98\ufe8e\ufe8f"},
        {"\u0644\u0627", "\ufefb"},
        {"\u0628\u0644\u0627", "\ufe91\ufefc"},
        {"\u0633\u064e\u0644\u064e\u0627\u0645", "\ufeb3\u064e\ufefc\u064e\ufee1"},
        {"\u0644\u0651\u064e\u0623\u064f", "\ufef7\u0651\u064e\u064f"},
        {"\u0628\u064e\u0651", "\ufe8f\u0651\u064e"},
        {"\u0627 (\u0628) 12 \u062a", "\ufe8d )\ufe8f( 12 \ufe95"},
        {"\u05e9\u05dc\u05d5\u05dd", "\u05e9\u05dc\u05d5\u05dd"},
    };
    for (const auto& [text, expected] : cases) {
        String shaped;
        EXPECT_STREQ(fribidixx::shape(text).ToUTF8(shaped).CString(), expected);
    }
}

// Lines

class Lines : public Text {
protected:
    /// The lines of a text that is `columns` letters wide, with "|" between them.
    std::string Cut(const std::string& style, const std::string& text, int columns)
    {
        // The page starts empty and the text is added as a node, so no markup is parsed around it
        // and the white space arrives unchanged.
        ElementDocument* document = Show("body { font-family: Mono; font-size: 20px; " + style + " }", "");
        auto* element = dynamic_cast<ElementText*>(document->CreateTextNode(text.c_str()));
        document->AppendChild(element);
        // Gives up the reference from CreateTextNode. This comes after AppendChild, since by then
        // the document keeps the element alive for the calls below.
        element->RemoveReference();
        // Styles have to be applied before the element can tell its font.
        context->Update();

        // The font has one width for all letters, so the width of "m" times the columns is the
        // room for that many letters.
        const auto room = float(columns * element->GetFontFaceHandle()->GetStringWidth("m"));
        std::string lines;
        int begin = 0;
        // The limit ends the loop even if GenerateLine never reports a last line.
        for (int i = 0; i < 20; ++i) {
            WString line;
            String utf8;
            int length = 0;
            float width = 0;
            // `length` counts the characters consumed from the text, including blanks that the
            // line leaves out. The next line therefore starts at `begin + length`, not after the
            // length of the visible line.
            const bool is_last = element->GenerateLine(line, length, width, begin, room, 0, true);
            lines += line.ToUTF8(utf8).CString();
            begin += length;
            if (is_last)
                break;
            lines += "|";
        }
        // The lines together must use up the text exactly; otherwise characters were skipped or
        // shown twice.
        EXPECT_EQ(begin, int(element->GetText().Length()));
        context->UnloadDocument(document);
        return lines;
    }
};

TEST_F(Lines, BreakAndKeepSpaceAsWhiteSpaceSays)
{
    struct Case {
        const char* style;
        const char* text;
        const char* lines;
    };
    // The lines are 10 columns wide. "one two" fits and "three" moves on, while a longer word such
    // as "incomprehensible" overflows instead of being cut. A no-break space holds "two three"
    // together, which fits with its 9 columns. A line break that is kept stays at the end of its
    // line, before the "|". Entities are decoded once, so "&amp;copy;" ends as "&copy;", and
    // unknown or empty ones remain as text.
    const Case cases[] = {
        {"", "  hello \n  world  ", "hello|world "},
        {"", "one two three", "one two|three"},
        {"", "incomprehensible word", "incomprehensible|word"},
        {"", " \t ", " "},
        {"", "one two&nbsp;three", "one|two three"},
        {"white-space: nowrap;", "one  two\nthree", "one two three"},
        {"white-space: pre;", "one\ttwo  three\n four", "one two  three\n| four"},
        {"white-space: pre-wrap;", "one   two   three", "one   two|   three"},
        {"white-space: pre-line;", "one  two \n three  four", "one two\n|three four"},
        {"text-transform: uppercase;", "stra\u00dfe &lt;", "STRA\u00dfE <"},
        {"text-transform: lowercase;", "Big TOP", "big top"},
        // A numeric entity can be white space.
        {"", "a&#32;b&#9;c &#x41;&#X42;", "a b c AB"},
        {"white-space: pre;", "a&#32;b&#10;c", "a b\n|c"},
        {"", "&amp;copy; & &quot;", "&copy; & \""},
        {"", "&copy; &;", "&copy; &;"},
        {"", "&#70000;&#;", "?&#;"},
        {"", "&#xD800;", "?"},
    };
    for (const Case& expected : cases)
        EXPECT_EQ(Cut(expected.style, expected.text, 10), expected.lines) << expected.style << expected.text;
    // 70000 is more than 16 bits can hold, so the character is replaced by "?" and reported.
    EXPECT_THAT(host.log, ::testing::HasSubstr("Can't convert entity #70000 to unicode"));
    host.log.clear();
}

// Pages

TEST_F(Text, OfNeighboursStandsOneSpaceApart)
{
    Show("body { font-family: Mono; font-size: 20px; }", "ab <b>cd</b>\n <i>ef </i>");
    // The font has one width for all letters, so dividing a glyph's x by it and dropping the
    // fraction gives its column.
    const auto advance = float(GetFont("Mono", latin, 20)->GetStringWidth("m"));
    std::vector<int> columns;
    for (const DrawnFrame::Quad& glyph : canvas.quads)
        columns.push_back(int(glyph.position.x / advance));
    // Reads "ab cd ef" with columns 2 and 5 blank. The line break between the elements and the
    // blank in front of it count as one space.
    EXPECT_THAT(columns, ElementsAre(0, 1, 3, 4, 6, 7));
}

TEST_F(Text, OfAnotherDirectionStandsInAnElementOfItsOwn)
{
    Show("body { font-family: Mono; font-size: 20px; direction: rtl; } b { direction: ltr; }", "a<b>12</b>c");
    // One quad for each of a, 1, 2 and c in the order of the document. On the page they run c, 1,
    // 2, a: the line goes from right to left, but the digits inside their own element go from left
    // to right.
    ASSERT_THAT(canvas.quads, SizeIs(4));
    const auto x = [this](int glyph) { return canvas.quads[glyph].position.x; };
    EXPECT_TRUE(x(3) < x(1) && x(1) < x(2) && x(2) < x(0)) << "c12a";
}

// White space between blocks took a line until the page was laid out again.
TEST_F(Text, BetweenBlocksTakesNoRoomInAnyLayout)
{
    Show("body { font-family: Mono; font-size: 20px; } p { display: block; height: 20px; }",
         "<p></p>\n  <p></p>\n  <p id=\"last\"></p>");
    // Two blocks of 20 stand above the last one. Anything more would be the white space between
    // them.
    EXPECT_EQ(Find("last")->GetAbsoluteTop(), 40);
}

TEST_F(Text, WithItsOwnCharsetHasEveryCharacterThatItShows)
{
    Show("body { font-family: Sans; font-size: 20px; font-charset: auto; } #text { text-transform: uppercase; }",
         "<span id=\"text\">a&lt;b&nbsp;&#233;</span>");
    EXPECT_THAT(canvas.quads, SizeIs(4));

    // The new letters weren't in the first charset. If it weren't extended, some of the five would
    // be missing.
    dynamic_cast<ElementText*>(Find("text")->GetFirstChild())->SetText("other");
    canvas.quads.clear();
    NextFrame();
    EXPECT_THAT(canvas.quads, SizeIs(5));

    // Only the style changes here, not the text, yet the lower-case letters are new to the font as
    // well.
    Find("text")->SetProperty("text-transform", "lowercase");
    canvas.quads.clear();
    NextFrame();
    EXPECT_THAT(canvas.quads, SizeIs(5));
}

TEST_F(Text, LeavesOutLettersThatItsFontLacks)
{
    // The full-width exclamation mark and the Arabic and Chinese letters leave no quad at all, not
    // even a box as a substitute. "office" has four because ffi is joined.
    const std::pair<const char*, size_t> cases[] = {
        {"Lena\uff01", 4}, {"\u0646\u0648\u0631", 0}, {"\u5c0f\u660e", 0}, {"office", 4}};
    for (const auto& [text, letters] : cases) {
        canvas.quads.clear();
        // The page can go at once, as the canvas keeps the quads that were drawn while it was
        // shown.
        context->UnloadDocument(Show("body { font-family: Andika; font-size: 20px; font-charset: auto; }", text));
        EXPECT_THAT(canvas.quads, SizeIs(letters)) << text;
    }
}

TEST_F(Text, TakesLettersThatTheFirstFamilyLacksFromTheNext)
{
    // Returns the sizes of the glyphs and not their positions. Equal sizes in the same order show
    // that the same face drew them.
    const auto show = [this](const std::string& families, const char* text) {
        canvas.quads.clear();
        context->UnloadDocument(
            Show("body { font-size: 40px; font-charset: auto; font-family: " + families + "; }", text));
        std::vector<Vector2f> sizes;
        for (const DrawnFrame::Quad& quad : canvas.quads)
            sizes.push_back(quad.size);
        return sizes;
    };
    // Each text can be drawn by one of the three families, so the list must give the same glyphs
    // as that family alone. The missing blank before "Hei" is deliberate input for reading the
    // list.
    const std::pair<const char*, const char*> cases[] = {
        {"Andika", "Lena"}, {"Amiri", "\u0646\u0648\u0631"}, {"Hei", "\u5c0f\u660e\uff01"}};
    for (const auto& [family, text] : cases)
        EXPECT_EQ(show("Andika, Amiri,Hei", text), show(family, text)) << text;
    // A family that doesn't exist is passed over like one that lacks the letters.
    EXPECT_EQ(show("none, Amiri", "Lena"), show("Amiri", "Lena"));
    // Three families share one line: 4 Latin, 3 Arabic and 2 Chinese letters make 9.
    EXPECT_THAT(show("Andika, Amiri, Hei", "Lena \u0646\u0648\u0631 \u5c0f\u660e"), SizeIs(9));
}

TEST_F(Text, OfAReaderRunsWordByWordInItsOwnDirection)
{
    // Letters are known by their sizes, which both brackets share.
    const WString letters = "abf12(\u05d0\u05dc";
    const auto font = GetFont("Sans", "U+0020-007E,U+05D0-05EA", 40);
    // Turns the drawn quads back into text as it is seen from left to right. Sorting by x removes
    // the order in which they were drawn. Each quad is then compared with the glyphs of `letters`,
    // so a new letter in the cases has to be added there and must differ in size from the others.
    const auto read = [&] {
        std::sort(canvas.quads.begin(), canvas.quads.end(),
                  [](const auto& a, const auto& b) { return a.position.x < b.position.x; });
        String seen;
        for (const DrawnFrame::Quad& quad : canvas.quads) {
            for (WString::size_type i = 0; i < letters.Length(); ++i) {
                const WString letter(1, letters[i]);
                String text;
                if (Place(font, letter.ToUTF8(text).CString())[0].size == quad.size)
                    seen += text;
            }
        }
        return std::string(seen.CString());
    };
    const struct {
        const char *direction, *text, *seen;
    } cases[] = {
        {"rtl", "12", "12"},
        {"rtl", "ab", "ab"},
        {"ltr", "f", "f"},
        {"ltr", "\u05d0\u05dc 12", "12\u05dc\u05d0"},
        {"rtl", "ab \u05d0\u05dc 12", "ab12\u05dc\u05d0"},
        {"ltr", "\u05d0\u05dc ab 12", "ab12\u05dc\u05d0"},
        {"ltr", "ab \u05d0\u05dc (12)", "ab(12(\u05dc\u05d0"},
    };
    for (const auto& [direction, text, seen] : cases) {
        canvas.quads.clear();
        context->UnloadDocument(Show("body { font-family: Sans; font-size: 40px; font-charset: auto; unicode-bidi: "
                                     "plaintext; direction: " +
                                         std::string(direction) + "; }",
                                     text));
        EXPECT_EQ(read(), seen) << direction << " " << text;
    }
}

// A clock's digits made a new font each minute, and none was freed.
TEST_F(Text, ThatChangesForHoursKeepsFewTextures)
{
    // Draws nothing for textures but counts those that exist: one more when one is made, one fewer
    // when one is released.
    struct Screen : DrawnFrame {
        bool GenerateTexture(TextureHandle& handle, const unsigned char*, const Vector2i&) override
        {
            // The handle only has to differ from 0. It may repeat after a release, which doesn't
            // matter, as only the count is used.
            handle = ++living;
            return true;
        }
        void ReleaseTexture(TextureHandle) override { --living; }
        size_t living = 0;
    } screen;
    context->SetRenderInterface(&screen);
    Show("body { font-family: Sans; font-size: 20px; font-charset: auto; }", "<p id=\"clock\">0</p>");
    auto* text = dynamic_cast<ElementText*>(Find("clock")->GetFirstChild());
    // 26 times 26 pairs make 676 texts, each shown for one frame. With a font kept for each of
    // them the count would pass 50 early on.
    for (char first = 'A'; first <= 'Z'; ++first) {
        for (char second = 'a'; second <= 'z'; ++second) {
            text->SetText(std::string{first, second}.c_str());
            NextFrame();
            ASSERT_LT(screen.living, 50u);
        }
    }
    // `screen` is local, so the context goes back to the canvas of the fixture before it ends.
    context->SetRenderInterface(&canvas);
}

TEST_F(Text, WearsTheEffectsOfItsAncestorsBehindAndBeforeIt)
{
    // The three elements stand at the same place, so their letters can be compared directly. The
    // red parts 0, 1 and 2 tell letter, shadow and outline apart.
    Show("body { font-family: Sans; font-size: 40px; color: #000000; }"
         "#plain, #shadow, #outline { position: absolute; left: 100px; top: 100px; }"
         "#shadow { deep-font-effect: shadow; deep-offset: 2px 3px; deep-color: #010000; }"
         "#outline { rim-font-effect: outline; rim-width: 2px; rim-color: #020000; rim-z-index: 1; }"
         "#bare { deep-font-effect: none; }",
         "<div id=\"plain\">H</div><div id=\"shadow\">H<b id=\"bare\">H</b></div><div id=\"outline\">H</div>");
    // In order: the plain letter, a shadow and its letter, the bare letter, a letter and its
    // outline. The outline comes after its letter because its z-index is 1.
    ASSERT_THAT(canvas.quads, SizeIs(6));
    const DrawnFrame::Quad& plain = canvas.quads[0];
    struct Expected {
        int quad;
        int red;
        Vector2f shift;
        Vector2f growth;
    };
    // The shadow moves by its offset and keeps its size. The outline of 2px reaches 2 further on
    // each side, so it starts at -2 and is 4 larger. Quad 3 is left out because the bare letter
    // stands beside the others.
    const Expected expected[] = {
        {1, 1, {2, 3}, {0, 0}}, {2, 0, {0, 0}, {0, 0}}, {4, 0, {0, 0}, {0, 0}}, {5, 2, {-2, -2}, {4, 4}}};
    for (const Expected& glyph : expected) {
        SCOPED_TRACE(glyph.quad);
        const DrawnFrame::Quad& quad = canvas.quads[glyph.quad];
        EXPECT_EQ(quad.colour.red, glyph.red);
        EXPECT_EQ(quad.position, plain.position + glyph.shift);
        EXPECT_EQ(quad.size, plain.size + glyph.growth);
    }
}

TEST_F(Text, ChangesItsEffectsWithClassesAndPseudoClasses)
{
    Show("body { font-family: Sans; font-size: 40px; } div:hover b { color: red; }"
         ".deep { deep-font-effect: shadow; } div:hover { rim-font-effect: outline; }",
         "<div id=\"word\">H</div>");
    // Draws one more frame and counts its quads. With a single letter on the page that is one for
    // the letter and one for each effect.
    const auto layers = [this] {
        canvas.quads.clear();
        NextFrame();
        return canvas.quads.size();
    };
    Find("word")->SetClass("deep", true);
    EXPECT_EQ(layers(), 2u);
    Find("word")->SetPseudoClass("hover", true);
    EXPECT_EQ(layers(), 3u);
    Find("word")->SetClass("deep", false);
    EXPECT_EQ(layers(), 2u);
}

TEST(ConvolutionFilter, TakesTheMeanTheStrongestOrTheWeakestOfTheNeighbours)
{
    // Three rows of three. The kernel reaches past the edge for every pixel but the middle one,
    // and what lies outside counts as 0, which is why the minimum is 0 there.
    const byte source[] = {10, 20, 30, 40, 250, 60, 70, 80, 90};
    // For the first pixel the mean is (10 + 20 + 40 + 250 / 2) / 9 = 21, without the fraction. It
    // is divided by the 9 cells of the kernel, not by the sum of the weights. The maximum there is
    // 250 / 2 = 125, and the minimum in the middle is 10 / 2 = 5.
    const std::pair<ConvolutionFilter::FilterOperation, std::vector<int>> cases[] = {
        {ConvolutionFilter::MEAN, {21, 40, 26, 46, 61, 53, 35, 60, 39}},
        {ConvolutionFilter::MAXIMUM, {125, 250, 125, 250, 250, 250, 125, 250, 125}},
        {ConvolutionFilter::MINIMUM, {0, 0, 0, 0, 5, 0, 0, 0, 0}},
    };
    for (const auto& [operation, expected] : cases) {
        ConvolutionFilter filter;
        filter.Initialise(1, operation);
        // Corners weigh 0.5, the edges and the middle 1. The even indices are the corners, apart
        // from 4, which is the middle.
        for (int i = 0; i < 9; ++i)
            filter[i / 3][i % 3] = i % 2 || i == 4 ? 1 : 0.5f;
        byte pixels[9 * 4] = {};
        filter.Run(pixels, Vector2i(3, 3), 3 * 4, source, Vector2i(3, 3), Vector2i(0, 0));
        std::vector<int> alpha;
        // The filter's result is read from the fourth byte of each pixel, its alpha.
        for (int i = 0; i < 9; ++i)
            alpha.push_back(pixels[4 * i + 3]);
        EXPECT_EQ(alpha, expected) << operation;
    }
}

TEST_F(Text, FadesWithItsShadowAndOutline)
{
    // The effects have the alpha c8, which is 200, and the text has 255. An opacity of 0.5 gives
    // 100 and 127, as fractions are dropped. A transparent text colour hides only the letter: its
    // effects keep their own alpha.
    const struct {
        const char* style;
        int effect_alpha, text_alpha;
    } cases[] = {{"", 200, 255}, {"opacity: 0.5;", 100, 127}, {"opacity: 0;", 0, 0}, {"color: #ffffff00;", 200, 0}};
    for (const auto& [style, effect_alpha, text_alpha] : cases) {
        SCOPED_TRACE(style);
        canvas.quads.clear();
        ElementDocument* page = Show("body { font-family: Sans; font-size: 40px; color: white; }"
                                     "#page { deep-font-effect: shadow; deep-color: #a06040c8;"
                                     "  rim-font-effect: outline; rim-color: #a06040c8; }",
                                     std::string("<div style=\"") + style + "\">H</div>");
        // Three quads are expected even with an opacity of 0. Both effects come first, since
        // neither has a z-index that lifts it over the text.
        ASSERT_THAT(canvas.quads, SizeIs(3));
        for (const int effect : {0, 1})
            EXPECT_EQ(canvas.quads[effect].colour, Colourb(160, 96, 64, effect_alpha));
        EXPECT_EQ(canvas.quads[2].colour.alpha, text_alpha);
        context->UnloadDocument(page);
    }
}

// The largest of these letters fit into no texture in the screen's resolution.
TEST_F(Text, AndItsOutlineAreAsLargeOnEveryScreen)
{
    // The resolution is set before the page is shown, because the font is made for it then. One
    // more character in the charset, such as U+1005 for 0.5 and U+1010 for 1, keeps an earlier
    // resolution's font from being reused.
    const auto draw = [this](float resolution, const std::string& size) {
        Font::resolution = resolution;
        canvas.quads.clear();
        // Another set of characters makes another font.
        const std::string charset = "U+0048,U+0067,U+" + std::to_string(1000 + int(resolution * 10));
        ElementDocument* page = Show("body { font-family: Sans; font-size: " + size + "; font-charset: " + charset +
                                         "; rim-font-effect: outline; rim-width: 9px; rim-color: #ff9a3c; }",
                                     "Hg");
        context->UnloadDocument(page);
        // Their order depends on the textures.
        std::vector<DrawnFrame::Quad> quads = canvas.quads;
        std::sort(quads.begin(), quads.end(), [](const auto& a, const auto& b) { return a.position.x < b.position.x; });
        return quads;
    };
    for (const char* size : {"40px", "400px"}) {
        const auto expected = draw(1, size);
        for (const float resolution : {0.5f, 2.8f}) {
            SCOPED_TRACE(size + std::to_string(resolution));
            const auto quads = draw(resolution, size);
            ASSERT_THAT(expected, SizeIs(4));
            ASSERT_THAT(quads, SizeIs(4));
            // One screen pixel in units of the page, but at least 1. At a resolution of 0.5 it is
            // 2, which allows a difference of 6; at 2.8 it allows 3.
            const float pixel = std::max(1 / resolution, 1.0f);
            for (int i = 0; i < 4; ++i) {
                EXPECT_LT((quads[i].position - expected[i].position).Magnitude(), 3 * pixel);
                EXPECT_LT((quads[i].size - expected[i].size).Magnitude(), 3 * pixel);
            }
        }
    }
}

// A damaged font's glyph can be as large as the memory.
TEST_F(Text, RendersNoGlyphLargerThanATexture)
{
    // At this size the "H" would be higher than the limit of 510 rows. Its bitmap has to stay
    // within that, but the letter must still be drawn, so all three glyphs are expected.
    const auto font = GetFont("Sans", "U+002E,U+0048", 800);
    EXPECT_THAT(Place(font, "H.H"), SizeIs(3));
    for (const FontGlyph& glyph : font->GetGlyphs())
        EXPECT_LE(glyph.bitmap_size.y, 510);
}

// Such a name can stand in any page. It is no address, and it means nothing once its font is gone.
TEST_F(Text, TexturesAnswerToTheirNameOnlyWhileTheirFontLives)
{
    std::vector<Geometry> geometry;
    // The handle is a temporary and is given up at the end of this statement. The name must still
    // work after that, until the database shuts down.
    GetFont("Sans", latin)->GenerateString(geometry, "a", Vector2f(0, 0), Colourb(), 0, false);
    const String name = geometry[0].GetTexture()->GetSource();
    // Uses a new texture each time, so the answer comes from looking up the name and not from a
    // picture that was loaded earlier.
    const auto can_load = [&] {
        Texture texture;
        texture.Load(name);
        return texture.GetHandle(&canvas) != 0;
    };
    EXPECT_TRUE(can_load());
    FontDatabase::Shutdown();
    EXPECT_FALSE(can_load());
    expected_log = ("Failed to generate internal texture " + name + ".\n").CString();
}

TEST_F(Text, OfManyScriptsFillsAPage)
{
    Show("body { font-family: Andika; font-size: 22px; font-charset: auto; color: #203040; }"
         "p { display: block; margin: 8px; }"
         ".float { display: block; float: left; width: 120px; height: 70px; margin: 4px; background-color: #f0c060; }"
         ".right { float: right; }"
         "h1 { display: block; font-family: Serif; font-size: 44px; color: #ffffff; text-align: center;"
         "  rim-font-effect: outline; rim-width: 3px; rim-color: #804020;"
         "  deep-font-effect: shadow; deep-offset: 5px 5px; deep-color: #c0c0c0; deep-z-index: -2; }"
         "u { text-decoration: underline; } .rtl { direction: rtl; }",
         "<h1>The fluffy lantern</h1>"
         "<div style=\"position: static;\"><span class=\"float\"></span>"
         "<p>A story for the moon, told by a lantern that swings in the evening wind. <u>Every night</u> it offers "
         "five more minutes, and the officer of the stars finds that <u>entirely sufficient</u>. "
         "Voil\u00e0, fa\u00e7ade, x\u0301 x\u0323 Z\u030c\u0301.</p></div>"
         "<div style=\"position: static;\"><span class=\"float right\"></span>"
         "<p class=\"rtl\" style=\"font-family: Amiri; font-size: 30px;\">\u0627\u0644\u0633\u0651\u064e"
         "\u0644\u064e\u0627\u0645\u064f \u0639\u064e\u0644\u064e\u064a\u0652\u0643\u064f\u0645\u0652 "
         "\u064a\u064e\u0627 \u0623\u064e\u0635\u0652\u062f\u0650\u0642\u064e\u0627\u0621\u064f. "
         "\u0630\u064e\u0647\u064e\u0628\u064e \u0627\u0644\u062b\u0651\u064e\u0639\u0652\u0644\u064e\u0628"
         "\u064f \u0625\u0650\u0644\u064e\u0649 \u0627\u0644\u0628\u064e\u064a\u0652\u062a\u0650 "
         "\u0648\u0642\u0627\u0644 \u0644\u0644\u0642\u0645\u0631 \u0645\u0633\u0627\u0621 "
         "\u0627\u0644\u062e\u064a\u0631.</p></div>"
         "<p class=\"rtl\" style=\"font-family: Sans;\">\u05e9\u05c1\u05b8\u05dc\u05d5\u05b9\u05dd "
         "\u05dc\u05b0\u05db\u05bb\u05dc\u05bc\u05b8\u05dd, \u05d4\u05e4\u05e0\u05e1 \u05de\u05e1\u05e4\u05e8 "
         "\u05e1\u05d9\u05e4\u05d5\u05e8 \u05dc\u05d9\u05e8\u05d7.</p>"
         "<p style=\"font-family: Hei;\">\u4f60\u597d\uff0c\u6708\u4eae\uff01</p>");
    // Saves the page as a picture to look at, in the directory where the test runs. The count
    // below only notices when large parts of the text are missing; it doesn't check where anything
    // stands.
    canvas.Save("scripts.png");
    EXPECT_GT(canvas.quads.size(), 300u);
}

} // namespace
} // namespace Folio::Core
