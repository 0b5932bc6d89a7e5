/*
 * Drives text fields and text areas with keys, fingers and script, then checks the value, the
 * notes of listeners and the quads that were drawn. Enter turns a short string into key presses
 * and typed characters, and Cursor looks for the cursor among the quads, so a test can compare
 * what was edited with where it shows. The positions count on letters 12 wide in the default font
 * and on a cursor 1 wide and 24 high. Time is host.time, which a test moves forward by hand to
 * reach the dark half of the cursor's blinking.
 */
#include "controls/ControlsPage.h"
#include "controls/text/Clipboard.h"
#include "document/elements/ElementText.h"

#include <optional>

namespace Folio::Core {

void PrintTo(const Vector2f& point, std::ostream* stream)
{
    *stream << point.x << "," << point.y;
}

namespace {

using namespace Input;

class TextField : public ControlsPage {
protected:
    /// Types the characters; a few stand for keys: < > ^ _ the arrows, { } the first two with Shift, [ ] Home and End,
    /// # Backspace, ~ Delete, and C, X, V those keys with Ctrl.
    void Enter(const char* keys)
    {
        // Characters listed here can't be typed as text through Enter; a test that needs them in a
        // value sets it in markup or script.
        static const std::map<word, std::pair<KeyIdentifier, int>> special = {
            {'<', {KI_LEFT, 0}},        {'>', {KI_RIGHT, 0}},        {'^', {KI_UP, 0}},      {'_', {KI_DOWN, 0}},
            {'{', {KI_LEFT, KM_SHIFT}}, {'}', {KI_RIGHT, KM_SHIFT}}, {'[', {KI_NUMPAD7, 0}}, {']', {KI_END, 0}},
            {'#', {KI_BACK, 0}},        {'~', {KI_DELETE, 0}},       {'C', {KI_C, KM_CTRL}}, {'X', {KI_X, KM_CTRL}},
            {'V', {KI_V, KM_CTRL}}};
        const WString characters(keys);
        // Goes by 16-bit units, not bytes, so an Arabic letter arrives as one character although
        // it takes two bytes in the source.
        for (unsigned int i = 0; i < characters.Length(); ++i) {
            if (const auto key = special.find(characters[i]); key != special.end())
                Press(key->second.first, key->second.second);
            else
                context->ProcessTextInput(characters[i]);
        }
    }

    // Draws a frame first, so the answer reflects the latest edit. The cursor is known by its size
    // alone; the result is empty while it is blinked off or the field has no focus.
    std::optional<Vector2f> Cursor()
    {
        NextFrame();
        for (const DrawnFrame::Quad& quad : frame.quads) {
            if (quad.size == Vector2f(1, 24))
                return quad.position;
        }
        return std::nullopt;
    }
};

// Each case starts at the front of the value. In the first, "ac<b" makes abc, "]d" adds d at the
// end, and "[#~" goes home, where Backspace finds nothing and Delete takes the a: bcd.
TEST_F(TextField, EditsItsValue)
{
    // Eight columns break this into "one two", "three" and "four". So "__}}#x" goes down to
    // "four", selects and deletes "fo", and types x: "xur". Up on the first line goes to its
    // start.
    const char* const wrapping = "<textarea id='it' cols='8' rows='5'>one two three four</textarea>";
    const struct {
        const char *markup, *keys, *value;
    } cases[] = {
        {"<input id='it'/>", "ac<b]d[#~", "bcd"},
        {"<input id='it' value='abcd'/>", "}}X]VV", "cdabab"},
        {"<input id='it' value='abcd'/>", ">}}<x", "abxcd"},
        {"<input id='it' value='abcd'/>", "]{{x", "abx"},
        {"<input id='it' value='a\nb'/>", "]\n\tc", "abc"},
        {"<input id='it' maxlength='3' value='abcde'/>", "x}CV]V", "abc"},
        {"<input id='it' maxlength='3' value='abc'/>", "}x", "xbc"},
        {"<input id='it' maxlength='-7'/>", "abc", "abc"},
        {"<input id='it' help='Your name'/>", ">>a", "a"},
        {"<input id='it'/>", "&lt;b<<x", "&ltx;b"},
        {"<input id='it' style='font-family: Arabic;'/>", "سلام]<#", "سلم"},
        {"<input id='it' style='font-family: none;'/>", "ac<b", "abc"},
        {"<textarea id='it'/>", "ab\ncd^x__y", "abx\ncdy"},
        {wrapping, "_x", "one two xthree four"},
        {wrapping, "_]>x", "one two three xfour"},
        {wrapping, "__}}#x", "one two three xur"},
        {wrapping, ">>^x", "xone two three four"},
    };
    for (const auto& test : cases) {
        Open(test.markup);
        Find("it")->Focus();
        Enter(test.keys);
        NextFrame();
        EXPECT_EQ(value("it.value"), test.value) << test.markup << " after " << test.keys;
    }
    host.log.clear(); // the missing font
}

TEST_F(TextField, AnnouncesEditsAndKeepsKeysToItself)
{
    Open("<input id='it' value='ac'/>");
    Run("listen('change', lambda p: (p['value'], int(p['linebreak'])))\n"
        "listen('keydown', lambda p: p['key_identifier'])\n"
        "it.Focus()");
    // Neither this byte order mark nor the lone half of a surrogate pair below may enter the value
    // or cause a change event.
    context->ProcessTextInput(word(0xFEFF));
    Enter(">b");
    context->ProcessTextInput(word(0xD83D));
    Press(KI_RETURN);
    Press(KI_TAB);
    // One change for the b and one with linebreak set for Return. The 70 is the Tab, which is let
    // through to the listener; the right arrow and Return are not.
    EXPECT_EQ(TakeNotes(), "[('abc', 0), ('abc', 1), 70]");
}

TEST_F(TextField, APasswordIsNeitherShownNorCopied)
{
    Open("<input id='it' type='password' value='abc'/>");
    Controls::Clipboard::Set("x");
    Find("it")->Focus();
    // Selects two characters, then tries to copy and to cut them. The x put on the clipboard
    // beforehand proves that neither touched it.
    Enter("}}CX");
    EXPECT_EQ(value("it.value"), "abc");
    EXPECT_TRUE(Controls::Clipboard::Get() == "x");
    EXPECT_TRUE(Part("text")->AsText()->GetText() == "***");
}

TEST_F(TextField, CloningNeverParsesTypedText)
{
    Open("<form id='form'><textarea id='it'/></form>");
    // The quotes and the tag would end an attribute or add an element if the value were pasted
    // into markup. A parsed <b/> would show as a child of the copy or as a second child of the
    // form.
    Run(R"(it.value = 'a\'"/><b/>')");
    EXPECT_EQ(value("it.Clone().value == it.value, len(it.Clone().child_nodes)"), "(True, 0)");
    EXPECT_EQ(value("len(find('form').Clone().child_nodes)"), "1");
}

TEST_F(TextField, TheCursorFollowsFingerAndClockAndTheKeyboardTheFocus)
{
    Open("<input id='it' size='10' help='Name'/>", "input { width: 120px; height: 40px; }");
    EXPECT_TRUE(Part("text")->IsPseudoClassSet("help"));
    EXPECT_FALSE(Cursor() || host.keyboard_open);

    Run("it.value = 'abcdef'");
    // The nearest gap between letters to x 26 is at 24, after two letters.
    Tap(26, 10);
    EXPECT_EQ(Cursor(), Vector2f(24, 2));
    EXPECT_TRUE(host.keyboard_open);
    // Far enough into the blink for the cursor to be off, though the field still has the focus.
    host.time += 0.8f;
    EXPECT_FALSE(Cursor());

    // From the gap at 12 to the one at 48 the drag selects "bcd", which the x replaces, leaving
    // the cursor after "ax" at 24.
    Down(12, 10);
    Move(30, 10);
    Up(47, 10);
    Type("x");
    EXPECT_EQ(value("it.value"), "axef");
    EXPECT_EQ(Cursor(), Vector2f(24, 2));

    // The text is now wider than the field, and the cursor is held at the last place where it
    // fits: 120 less its own width of 1.
    Type("a long text");
    EXPECT_EQ(Cursor(), Vector2f(119, 2)) << "scrolled into view";
    // The text now starts at the right edge, so the cursor after two letters stands 24 to the left
    // of 119.
    Run("it.value = 'ab'\nit.style.direction = 'rtl'");
    EXPECT_EQ(Cursor(), Vector2f(119 - 24, 2));

    Run("it.disabled = True");
    EXPECT_FALSE(Cursor() || host.keyboard_open);
}

TEST_F(TextField, EachWordAndNumberReadsAsTypedAndIsEditedWhereItStands)
{
    // The digits stand to the left of the letter.
    const std::string value = "\u062f123";
    // The letter covers 108 to 120, and the digits 1, 2 and 3 follow from 72 to 108, read from
    // left to right. A tap at 95 therefore falls between 2 and 3, while one at 71, left of the 1,
    // means the end of the value.
    const std::pair<int, const char*> taps[] = {
        {119, "x\u062f123"}, {107, "\u062fx123"}, {95, "\u062f12x3"}, {83, "\u062f1x23"}, {71, "\u062f123x"}};
    for (const auto& [x, edited] : taps) {
        Open("<input id='it'/>", "input { width: 120px; height: 40px; direction: rtl; }");
        Run("it.value = '" + value + "'");
        Tap(x, 10);
        Type("x");
        EXPECT_EQ(this->value("it.value"), edited) << x;
    }

    Run("it.value = '" + value + "'");
    // Three steps from the start select the letter, the 1 and the 2.
    Enter("[}}}");
    frame.quads.clear();
    NextFrame();
    std::vector<std::pair<float, float>> highlights;
    for (const DrawnFrame::Quad& quad : frame.quads) {
        // The height of a line, 30, tells the highlights from the letters and the cursor.
        if (quad.size.y == 30)
            highlights.emplace_back(quad.position.x, quad.size.x);
    }
    // The selection is one stretch of the value but two on the screen, since the unselected 3
    // stands between the letter and the other digits.
    EXPECT_THAT(highlights, ::testing::ElementsAre(std::pair(108, 12), std::pair(72, 24)));
}

TEST_F(TextField, ASelectionMaySplitALigature)
{
    Open("<input id='it' value='ffi'/>", "input { width: 120px; height: 40px; font-family: Arabic; }");
    Find("it")->Focus();
    // Selects the first f alone, so the selection ends inside what the font could join into one
    // glyph. Three quads for the text mean the letters are drawn apart.
    Enter("}");
    NextFrame();
    EXPECT_THAT(frame.quads, ::testing::SizeIs(3 + 2)) << "the letters, the highlight and the cursor";
}

TEST_F(TextField, TheLineThatIsTypedIsInSightDownToItsLowestLetter)
{
    Open("<textarea id='it'/>", "textarea { width: 120px; height: 50px; line-height: 20px; }");
    Find("it")->Focus();
    // Four lines of 20 need 80, more than the 50 of the box, so the last one is seen only after
    // scrolling.
    Enter("\n\n\ng");
    host.time += 0.8f; // without the cursor
    NextFrame();
    // With the cursor blinked off, the g is the one thing drawn; the next line relies on there
    // being a quad.
    ASSERT_THAT(frame.quads, ::testing::SizeIs(1));
    EXPECT_LE(frame.quads[0].position.y + frame.quads[0].size.y, 50);
}

TEST_F(TextField, AFingerOnACutLineStaysOnIt)
{
    Open("<textarea id='it'>a\nb\nc\nd</textarea>",
         "textarea { width: 120px; height: 50px; line-height: 28px; font-family: Arabic; }");
    // The second line covers 28 to 56 and is cut off at 50. A finger at 49 that trembles by one
    // pixel must not scroll on to the third line, so the x lands after the b.
    Down(30, 49);
    Move(31, 49);
    Move(30, 49);
    Up(30, 49);
    Enter("x");
    EXPECT_EQ(value("it.value"), "a\nbx\nc\nd");
}

TEST_F(TextField, ATextAreaTakesItsContentAsValueAndScrollsToTheCursor)
{
    Open("<textarea id='it' cols='10' rows='2'><b>one</b></textarea>");
    EXPECT_EQ(value("it.value, it.inner_rml, len(it.child_nodes), it.offset_width, it.offset_height"),
              "('one', 'one', 0, 120.0, 60.0)");
    Find("it")->Focus();
    // Typed before "one", these put the cursor on the fourth line, whose top is at 90. The cursor
    // starts 2 below that and is 24 high, so it ends at 116, which is 56 more than the box of 60
    // shows.
    Enter("\n\n\n");
    NextFrame();
    EXPECT_EQ(value("it.scroll_top"), "56.0");
    // No rows become one row, and the limit of 4 also cuts the value already there: three line
    // breaks and the o remain.
    Run("it.rows = 0\nit.wordwrap = False\nit.maxlength = 4");
    EXPECT_EQ(value("it.rows, it.style.white_space, it.value"), R"((1, 'pre', '\n\n\no'))");
}

} // namespace
} // namespace Folio::Core
