/*
 * Drives text fields inside a running scene with taps, typed keys and changes of the keyboard's
 * height, then checks the text, the focus and the drawn pixels. The fixture starts the scene that
 * the tests put their fields into. Focus and keyboard are shared through static members, so typing
 * reaches a field once it has taken the focus.
 */
#include "ui/widgets/TextField.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/input/Keyboard.h"
#include "support/BookFixture.h"
#include "ui/widgets/Theme.h"

namespace zu {
namespace {

using namespace pelio2d;

struct TextFields : support::BookFixture {
    void SetUp() override { start("en", support::smallTablet); }
    TextField* add(float y, bool overflows = false, float width = 400)
    {
        TextField* field = place(*scene, TextField::create("", fonts::bodyBold, 40, overflows), {600, y});
        field->setSize({width, 50});
        field->setPlaceHolder("Name");
        return field;
    }
};

TEST_F(TextFields, TypedTextIsTrimmedByWholeCharacters)
{
    // The length limit counts bytes, yet whole characters go: "äöü" takes six bytes in UTF-8, so a
    // limit of 5 costs both bytes of "ü". Every removed character reports a change: "abcdefg"
    // gives one for the insertion and two for the removals. An overflowing field ignores both
    // limits.
    const struct {
        const char *typed, *kept;
        int maxLength;
        float width;
        bool overflows;
        int changes;
    } cases[] = {
        {"abcdefg", "ABCDE", 5, 400, false, 3}, {"äöü", "äö", 5, 400, false, 2},  {"ab", "", -1, 0, false, 3},
        {"abcdefg", "ABCDEFG", 5, 10, true, 1}, {"a\nb", "A", -1, 400, false, 1},
    };
    for (const auto& one : cases) {
        TextField* field = add(300, one.overflows, one.width);
        int changes = 0;
        field->setTextChangedCallback([&](TextField*) { ++changes; });
        field->setUppercase(true);
        field->setMaxLength(one.maxLength);
        field->focus();
        Keyboard::type(one.typed);
        EXPECT_EQ(field->getString(), one.kept);
        EXPECT_EQ(changes, one.changes) << one.typed;
    }
    EXPECT_FALSE(TextField::currentFocused) << "the return key ends the input";
}

TEST_F(TextFields, AVetoOnDeletionsEndsTheTrimming)
{
    struct Keeper : InputDelegate {
        bool allowsDeletion(EditableLabel&, const std::string&) override { return false; }
    } keeper;
    TextField* field = add(300, false, 10);
    field->setInputDelegate(&keeper);
    // The text is wider than 10, so the field wants to delete; after the refusal it must stop, as
    // the text can't get shorter.
    field->insertText("long", 4);
    EXPECT_EQ(field->getString(), "long");
}

TEST_F(TextFields, TheFocusMovesWithTheSceneAndEndsWhenTheFieldLeaves)
{
    TextField *lower = add(100), *upper = add(200);
    scene->runAction(Delay::create(100));
    tap(Vec2(100, 700));
    EXPECT_EQ(scene->runningActionCount(), 1) << "fields without the focus leave the scene alone";

    for (TextField* field : {upper, lower}) {
        tap(desktop::centreOf(*field));
        EXPECT_TRUE(field->isAttached());
        Keyboard::setHeight(150, 0);
        seconds(0.3);
        // The scene rises by 376 for the field at 200 and by 476 in all for the one at 100.
        EXPECT_NEAR(desktop::centreOf(*field).y, 576, 1);
    }
    // This reference keeps the field alive, so leaving the scene must end the input, not
    // destruction.
    const Ref<TextField> kept(lower);
    lower->removeFromParent();
    EXPECT_FALSE(Keyboard::receiver());
    EXPECT_EQ(scene->getPositionY(), 0);
}

TEST_F(TextFields, OnlyAKeyboardThatWasOpenEndsTheEditingWhenItIsGone)
{
    const TextField* field = add(300);
    Keyboard::setHeight(0, 0);
    tap(desktop::centreOf(*field));
    // The 0 comes before the keyboard has opened and must not end the editing; the later fall from
    // 150 to 0 does.
    for (const float height : {0, 150}) {
        Keyboard::setHeight(height, 0);
        frames(1);
        EXPECT_TRUE(field->isAttached()) << height;
    }
    Keyboard::setHeight(0, 0);
    EXPECT_FALSE(field->isAttached());
}

TEST_F(TextFields, ALongTextIsCutToTheFieldWithItsEndInView)
{
    TextField* field = add(300, true, 200);
    field->setTextColor(colours::white);
    field->setString("██████████          ██");
    frames(1);
    // The field covers x 500 to 700: 680 shows the last blocks, 600 the gap of spaces, and the
    // other points lie outside.
    EXPECT_GT(host->colourAt(680, 300).r, 200);
    for (const float x : {400.f, 450.f, 490.f, 600.f, 720.f})
        EXPECT_EQ(host->colourAt(x, 300).r, 0) << x;
}

} // namespace
} // namespace zu
