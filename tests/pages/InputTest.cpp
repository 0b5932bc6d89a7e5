/*
 * Sends touches, wheel turns, keys and typed text through the platform's dispatcher and keyboard,
 * and checks what arrives in the documents. The fixture's pages log the events of one box as text,
 * so a test can compare a whole sequence with its coordinates. Touches are given in document
 * coordinates and converted to the screen, which makes turned and scaled pages testable with the
 * same numbers. The later tests follow the focus: which field receives typed text, when it loses
 * it, and what happens to keys that belong to no field. Typing is followed by a frame before the
 * result is read.
 */
#include "PageFixture.h"

#include "document/elements/ElementInstancer.h"
#include "document/elements/Factory.h"
#include "document/elements/TextEntry.h"
#include "platform/engine/base/Application.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Keyboard.h"
#include "scripting/GILGuard.h"

#include <gmock/gmock.h>

namespace {

using namespace Folio::Core;
using pelio2d::TouchPhase;
using testing::HasSubstr;
using testing::Not;

class Input : public PageFixture {
protected:
    /// Logs every event of the box with its place in the document.
    static std::string box(const std::string& style)
    {
        std::string events;
        for (const char* event : {"mousedown", "mouseup", "click", "touchbegan", "touchmoved", "touchended",
                                  "touchcanceled", "dragstart", "dragend"})
            events += std::string(" on") + event + "='hear(event)'";
        return "<div id='box' style='" + style + "'" + events + "/>";
    }
    // Opens a page with one box whose events are logged as type and position, such as touchbegan
    // 10 10. Touch events carry one pair of coordinates and mouse events another, so the script
    // takes the names that are present.
    RML* listen(const std::string& style, float x = 0, float y = 0)
    {
        RML* page =
            open("<script>\nimport kavo\ndef hear(event):\n"
                 "    at = [event.parameters[name] for name in ('touch_abs_x', 'touch_abs_y', 'mouse_x', 'mouse_y')\n"
                 "          if name in event.parameters]\n"
                 "    kavo.log('%s', event.type + ' %d %d' % tuple(at))\n</script>",
                 box(style), x, y);
        host.frames(1);
        // Messages from loading and the first frame must not count as heard.
        log.clear();
        return page;
    }

    /// At a point of the page's document.
    void touch(TouchPhase phase, RML* page, float x, float y, int finger = 0)
    {
        // Documents count y from the top and nodes from the bottom, so y is turned over within the
        // page: 10 in a page 300 high becomes 290. The dispatcher again counts from the top of a
        // screen 768 high, hence the second reversal after the conversion to world coordinates.
        const pelio2d::Vec2 point = page->toWorld({x, page->getContentSize().height - y});
        director.events().touches(phase, {{finger, point.x, 768 - point.y}});
    }
    void tap(RML* page, float x, float y)
    {
        touch(TouchPhase::Began, page, x, y);
        touch(TouchPhase::Ended, page, x, y);
    }
    /// What was heard since the last time.
    std::string heard()
    {
        // Joins the logged lines with semicolons and empties the log, so two calls in a row never
        // return the same event. Lines with the marker below are left out.
        std::string events, line;
        std::istringstream lines(log.text());
        log.clear();
        while (std::getline(lines, line))
            if (line.find("ZAPIS") == line.npos)
                events += line + "; ";
        return events;
    }
};

TEST_F(Input, ReachesTurnedPagesWhereTheFingerIs)
{
    // The box covers 100 to 160 across and 100 to 120 down. The points at 158.5, 118.5 and 101.5,
    // 101.5 lie just inside opposite corners, where a small error in the conversion would miss it,
    // and 165 lies just outside.
    RML* plain = listen("left: 100px; top: 100px; width: 60px; height: 20px; background: #f00;", 20, 20);
    RML* turned = listen("left: 100px; top: 100px; width: 60px; height: 20px; background: #f00;", 700, 300);
    turned->setRotation(30);
    turned->setScale(1.5f);
    host.frames(1);
    save("turned");
    log.clear();
    for (RML* page : {plain, turned}) {
        touch(TouchPhase::Began, page, 158.5f, 118.5f);
        touch(TouchPhase::Ended, page, 101.5f, 101.5f);
        // Both pages must report the same numbers, without the fraction, although one is turned by
        // 30 degrees and enlarged.
        EXPECT_EQ(heard(),
                  "mousedown 158 118; touchbegan 158 118; mouseup 101 101; click 101 101; touchended 101 101; ");
        touch(TouchPhase::Began, page, 165, 110);
        touch(TouchPhase::Ended, page, 165, 110);
        EXPECT_EQ(heard(), "") << "beside the box";
    }
}

// While finger 0 is down, finger 1 causes touch events but no mouse events. A cancelled touch
// releases the mouse button without a click.
TEST_F(Input, GivesTheMouseToTheFirstFinger)
{
    RML* page = listen("width: 400px; height: 300px;");
    touch(TouchPhase::Began, page, 10, 10, 0);
    touch(TouchPhase::Began, page, 50, 60, 1);
    touch(TouchPhase::Moved, page, 51, 61, 1);
    touch(TouchPhase::Ended, page, 51, 61, 1);
    EXPECT_EQ(heard(), "mousedown 10 10; touchbegan 10 10; touchbegan 50 60; touchmoved 51 61; touchended 51 61; ");
    touch(TouchPhase::Cancelled, page, 10, 10);
    EXPECT_EQ(heard(), "mouseup 10 10; touchcanceled 10 10; ") << "no click";
}

TEST_F(Input, TheMouseWheelScrollsWhatIsUnderThePointer)
{
    RML* below = open("", "<div id='text' style='width: 200px; height: 100px; overflow: auto;'>"
                          "<div style='position: relative; height: 900px;'/></div>");
    host.frames(1);
    // These points are in node coordinates, counted from the bottom: 250 in a page 300 high is 50
    // from the top, inside the box, while 300 across is to the right of it.
    const pelio2d::Vec2 inside = below->toWorld({50, 250}), beside = below->toWorld({300, 50});
    // Turns the wheel and returns where the text is scrolled afterwards. Positive lines scroll
    // down.
    const auto turn = [&](const pelio2d::Vec2& point, int lines) {
        director.events().wheel(point.x, 768 - point.y, lines);
        return find(below, "text")->GetScrollTop();
    };
    EXPECT_EQ(turn(beside, 3), 0);
    const float scrolled = turn(inside, 3);
    EXPECT_GT(scrolled, 30);
    EXPECT_LT(turn(inside, -1), scrolled);
    const float place = find(below, "text")->GetScrollTop();
    // The new page lies over the first and has nothing to scroll, yet the wheel must not reach
    // through it.
    open("", "<div/>");
    host.frames(1);
    EXPECT_EQ(turn(inside, 3), place) << "another page covers it";

    RML* strip = open("", "<div id='strip' style='width: 200px; height: 100px; overflow-x: auto;'>"
                          "<div style='position: relative; width: 900px; height: 50px;'/></div>");
    host.frames(1);
    // The strip overflows to the side but not downwards, so the same turn of the wheel has to move
    // it sideways.
    turn(inside, 3);
    EXPECT_GT(find(strip, "strip")->GetScrollLeft(), 30);
}

// A page that stops taking touches in the middle of one must end it as cancelled, or its box would
// stay pressed for good.
TEST_F(Input, LetsGoOfWhatIsPressedWhenTouchesAreSwitchedOff)
{
    RML* page = listen("width: 400px; height: 300px;");
    // The first page lies exactly under the second and would hear any touch that falls through.
    RML* below = page;
    page = listen("width: 400px; height: 300px;");
    touch(TouchPhase::Began, page, 10, 10);
    heard();
    page->setTouchesEnabled(false);
    EXPECT_EQ(heard(), "mouseup 10 10; touchcanceled 10 10; ");
    EXPECT_FALSE(find(page, "box")->IsPseudoClassSet("active"));
    // The rest of the old touch, a new one and a simulated click all follow while the upper page
    // is switched off. None of them may show up in either page, since both write to the same log.
    touch(TouchPhase::Moved, page, 20, 20);
    touch(TouchPhase::Ended, page, 20, 20);
    touch(TouchPhase::Began, page, 10, 10);
    page->simulateClick(10, 10);
    touch(TouchPhase::Ended, page, 10, 10);
    EXPECT_THAT(heard(), Not(HasSubstr("touch"))) << "the page below heard it";
    EXPECT_TRUE(below->getTouchesEnabled());
}

// A simulated click uses node coordinates, so 200 from the bottom arrives as 100 from the top. It
// happens during the drag, and the drag must still end where the finger is lifted, at 60 60.
TEST_F(Input, AKeyThatClicksLeavesTheDragOfAFingerAlone)
{
    RML* page = listen("width: 400px; height: 300px; drag: clone;");
    touch(TouchPhase::Began, page, 10, 10);
    touch(TouchPhase::Moved, page, 60, 60);
    heard();
    page->simulateClick(300, 200);
    EXPECT_THAT(heard(), HasSubstr("300, 200; touchbegan 300 100; touchended 300 100; "));
    touch(TouchPhase::Ended, page, 60, 60);
    EXPECT_THAT(heard(), HasSubstr("dragend 60 60"));
}

// Takes the focus away in six different ways, for both kinds of field. After each, the field must
// neither look focused nor receive text: a cursor without a keyboard, or the reverse, would
// mislead the reader.
TEST_F(Input, AFieldHasItsCursorAsLongAsItGetsWhatIsTyped)
{
    RML* page = show("input, textarea { display: block; width: 200px; height: 30px; }",
                     "<div id='form'><input id='name'/><textarea id='wish'/></div>");
    host.frames(1);
    // A frame is drawn while the property is set, so that the change takes effect. It is then
    // removed, because the next round taps the same field again.
    const auto change = [&](const char* id, const char* property, const char* value) {
        find(page, id)->SetProperty(property, value);
        host.frames(1);
        find(page, id)->RemoveProperty(property);
    };
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"the keyboard is closed", [&] { pelio2d::Keyboard::setHeight(300, 0), pelio2d::Keyboard::setHeight(0, 0); }},
        {"a trip to the background",
         [] { pelio2d::Application::toBackground(), pelio2d::Application::toForeground(); }},
        {"the page stands still", [&] { page->setEnabled(false), page->setEnabled(true); }},
        {"the page leaves",
         [&] {
             // The scene may hold the last reference to the page, so this one keeps it alive until
             // it is added back.
             const Ref kept(page);
             page->removeFromParent();
             scene->addChild(page);
         }},
        {"its form is hidden", [&] { change("form", "display", "none"); }},
        {"its form can't have the focus", [&] { change("form", "focus", "none"); }}};
    for (const char* id : {"name", "wish"}) {
        Element* const field = find(page, id);
        String typed;
        for (const auto& [name, end] : ends) {
            tap(page, 100, field->GetAbsoluteTop() + 10);
            host.frames(1);
            EXPECT_TRUE(field->IsPseudoClassSet("focus")) << id << ": " << name;
            pelio2d::Keyboard::type("a");
            end();
            host.frames(2);
            // A receiver left behind would get the b typed next.
            EXPECT_EQ(pelio2d::Keyboard::receiver(), nullptr) << id << ": " << name;
            pelio2d::Keyboard::type("b");
            host.frames(1);
            // The expected text grows by one a for each round, so a stray b from an earlier round
            // would show here too.
            EXPECT_EQ(field->GetAttribute<String>("value", ""), typed += "a") << id << ": " << name;
            EXPECT_FALSE(field->IsPseudoClassSet("focus")) << id << ": " << name;
        }
    }
}

TEST_F(Input, AFieldGetsWhatIsTypedAlsoBehindItsScrollBarAndUnseen)
{
    RML* page = show("textarea { display: block; width: 200px; height: 50px; line-height: 20px; }"
                     "scrollbarvertical, slidertrack, sliderbar { width: 20px; } #unseen { visibility: hidden; }",
                     "<textarea id='wish'>a\nb\nc\nd\ne</textarea><input id='unseen'/>");
    host.frames(1);
    tap(page, 50, 10);
    host.frames(1);
    // Five lines of 20 need 100 pixels in a box of 50, so there is a scroll bar, from 180 to 200
    // across. A tap on it at 190 must leave the focus in the field.
    tap(page, 190, 25);
    host.frames(1);
    pelio2d::Keyboard::type("x");
    host.frames(1);
    EXPECT_THAT(find(page, "wish")->GetAttribute<String>("value", "").CString(), ::testing::HasSubstr("x"));
    page->setEnabled(false);
    EXPECT_FALSE(find(page, "wish")->IsPseudoClassSet("focus"));
    page->setEnabled(true);

    {
        const GILGuard guard;
        const CurrentNode current(page);
        // The field is invisible and can't be tapped, so it is focused by a call, with the
        // interpreter locked and the page as current node.
        find(page, "unseen")->Focus();
    }
    host.frames(2);
    pelio2d::Keyboard::type("y");
    host.frames(1);
    EXPECT_EQ(find(page, "unseen")->GetAttribute<String>("value", ""), "y");
}

TEST_F(Input, AFieldThatCannotHaveTheFocusLeavesTheKeysToThePage)
{
    RML* page = show("input { display: block; width: 200px; height: 30px; focus: none; }", "<input id='name'/>");
    host.frames(1);
    tap(page, 100, 10);
    host.frames(1);
    EXPECT_EQ(pelio2d::Keyboard::receiver(), nullptr);
}

// The change handler moves the focus while Enter is still being handled. If the line break went on
// to the newly focused field, the wish would hold a line break before its b.
TEST_F(Input, EnterThatMovesTheFocusTypesNoLineBreakThere)
{
    RML* page = open("<style>input, textarea { display: block; width: 200px; height: 30px; }</style>"
                     "<script>\ndef go(event):\n"
                     "    if event.parameters['linebreak']: document.GetElementById('wish').Focus()\n</script>",
                     "<input id='name' onchange='go(event)'/><textarea id='wish'/>");
    host.frames(1);
    tap(page, 100, 10);
    host.frames(1);
    for (const char* text : {"a", "\n", "b"}) {
        pelio2d::Keyboard::type(text);
        host.frames(1);
    }
    EXPECT_EQ(find(page, "name")->GetAttribute<String>("value", ""), "a");
    EXPECT_EQ(find(page, "wish")->GetAttribute<String>("value", ""), "b");
}

TEST_F(Input, ArrowsAndEnterBelongToTheFieldThatIsEdited)
{
    namespace KeyCode = pelio2d::KeyCode;
    RML* page = show("textarea { display: block; width: 200px; height: 90px; }", "<textarea id='wish'/>");
    host.frames(1);
    // The tap and all the typing fall within one frame, so their order must be kept without the
    // help of frames in between.
    touch(TouchPhase::Began, page, 100, 10);
    touch(TouchPhase::Ended, page, 100, 10);
    pelio2d::Keyboard::type("ad");
    // After these keys the cursor must stand between a and d. Then b, the line break and c go in
    // there one after the other, which leaves ab on the first line and cd on the second.
    for (const int code : {KeyCode::Left, KeyCode::Up, KeyCode::Right}) {
        director.events().key(code, true);
        director.events().key(code, false);
    }
    for (const char* text : {"b", "\n", "c"})
        pelio2d::Keyboard::type(text);
    host.frames(1);
    EXPECT_EQ(find(page, "wish")->GetAttribute<String>("value", ""), "ab\ncd");
}

/// One line of text with its cursor, as a text field has it.
class Line : public Element, public TextEntry {
public:
    explicit Line(const String& tag) : Element(tag) {}
    String GetValue() const override { return value; }
    int GetCursorIndex() const override { return cursor; }
    // Writes down what arrives, letters as they are and keys as their number in angle brackets.
    // The value is never changed here, so a test decides alone what the field holds.
    void ProcessEvent(Event& event) override
    {
        if (event == "textinput")
            keys += char(event.GetParameter<word>("data", 0));
        else if (event == "keydown")
            keys += "<" + std::to_string(event.GetParameter<int>("key_identifier", 0)) + ">";
        Element::ProcessEvent(event);
    }

    String value;
    int cursor = 0;
    std::string keys;
};

TEST_F(Input, TypesIntoTheFocusedElement)
{
    // The factory keeps using this pointer for later pages, so the instancer lives as long as the
    // process.
    static auto* const instancer = new ElementInstancerGeneric<Line>;
    Factory::RegisterElementInstancer("line", instancer);
    RML* page = show("line { display: block; width: 90px; height: 20px; }",
                     "<line id='name'/><line id='secret' type='password'/><div id='note'/>");
    host.frames(1);

    // Focuses an element and opens the keyboard as a script of the page would, with the page as
    // current node and the interpreter locked. The ids passed here must belong to line elements,
    // or the result is null.
    const auto focus = [&](const char* id) {
        const CurrentNode current(page);
        const GILGuard guard;
        find(page, id)->Focus();
        page->showKeyboard();
        return dynamic_cast<Line*>(find(page, id));
    };
    // One case: the text in the field, a mark for each deletion, the text typed after that, and
    // the record expected from the field.
    struct Case {
        const char *value, *deleted, *typed, *keys;
    };
    // The first case types into a field that was never filled. The last two marks of a deletion: everything at once, as
    // devices do it, and in an empty field.
    const Case cases[] = {{"", "", "Nur", "Nur"},
                          {"Nur", "", "a", "a"},
                          {"Nur", "<", "", "<69>"},
                          {"Nur", "<<", "on", "<69><69>on"},
                          {"Nur", "<<<<", "", "<69><69><69>"}};
    for (const char* id : {"name", "secret"}) {
        Line* line = focus(id);
        for (const Case& test : cases) {
            line->value = test.value;
            line->cursor = int(line->value.Length());
            // The page needs a frame to notice the value and cursor set by hand. The record is
            // cleared after it, so it holds nothing but the answer to this case.
            host.frames(1);
            line->keys.clear();
            for (const char* mark = test.deleted; *mark; ++mark)
                pelio2d::Keyboard::erase();
            pelio2d::Keyboard::type(test.typed);
            host.frames(1);
            // Four deletions against three letters give three keys, although the field still holds
            // its text: it is the page that counts how much is left.
            EXPECT_EQ(line->keys, test.keys) << id << " holds " << test.value;
        }
    }
    Line* secret = focus("secret");
    secret->value = "";
    secret->cursor = 0;
    host.frames(1);
    secret->keys.clear();
    // A single deletion in an empty field still arrives as a key.
    pelio2d::Keyboard::erase();
    host.frames(1);
    EXPECT_EQ(secret->keys, "<69>") << "an empty password";

    page->hideKeyboard();
    // With the keyboard hidden there is no receiver, so the record stays as it was.
    pelio2d::Keyboard::type("lost");
    host.frames(1);
    EXPECT_EQ(secret->keys, "<69>");
    // The word was also typed into the password field, so finding it here would mean that secrets
    // reach the log.
    EXPECT_THAT(log.text(), Not(HasSubstr("Nur"))) << "typed text is in the log";
}

} // namespace
