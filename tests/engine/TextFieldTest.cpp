/*
 * Types into text fields through the keyboard and checks which field receives the text and what it
 * reports. Taps go through the event dispatcher in view coordinates, and each field notes its
 * events under a letter in one shared string, so the order across two fields can be read from it.
 * The last test attaches a label directly, with a delegate that refuses some changes.
 */
#include "GlFixture.h"

#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/text/EditableLabel.h"
#include "platform/engine/widgets/TextField.h"

using namespace pelio2d;

namespace {

class TextFieldTest : public GlFixture {
protected:
    /// Its events are noted in `events` as its name and one of "+-id": attached, detached, inserted, deleted.
    TextField* addField(char name, float y)
    {
        TextField* field = TextField::create("placeholder", "", 20);
        field->setFixedSize({200, 40});
        field->setPosition(683, y);
        // The event's value is the index into "+-id", so this depends on the order attached,
        // detached, inserted, deleted.
        field->onEvent([this, name](Object*, TextField::EventType event) { events += {name, "+-id"[int(event)]}; });
        scene->addChild(field);
        director.runFrame();
        return field;
    }

    void tap(float y)
    {
        const View& view = *director.view();
        const Rect visible = view.visibleArea();
        for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended})
            director.events().touches(
                phase, {{0, (683 - visible.getMinX()) * view.scaleX(), (visible.getMaxY() - y) * view.scaleY()}});
    }

    std::string events;
};

TEST_F(TextFieldTest, theKeyboardFollowsTapsReturnAndRemoval)
{
    TextField *upper = addField('U', 500), *lower = addField('L', 300);
    tap(500);
    Keyboard::type("a灯");
    Keyboard::erase();
    tap(300);
    Keyboard::type("b\n");
    Keyboard::type("lost");
    // Two typed characters make one "Ui". The return detaches the lower field before its insertion
    // is reported, hence "L-Li", and what is typed after that reaches nobody.
    EXPECT_EQ(std::exchange(events, ""), "U+UiUdU-L+L-Li");
    EXPECT_EQ(upper->getString() + lower->getString(), "ab");

    tap(500);
    // Between the two fields, so it hits neither and only takes the keyboard from the upper one.
    tap(400);
    tap(300);
    // Removing a field that is still attached must detach it, or the keyboard would keep a
    // receiver that is gone.
    lower->removeFromParent();
    EXPECT_EQ(events, "U+U-L+L-");
    EXPECT_FALSE(Keyboard::receiver());
}

TEST_F(TextFieldTest, aLongPasswordStaysInItsFieldAsBullets)
{
    TextField* field = addField('P', 400);
    field->setPassword(true);
    field->attach();
    Keyboard::type(std::string(300, 'x'));
    EXPECT_EQ(field->getString().size(), 300u);
    const auto& shown = dynamic_cast<EditableLabel&>(*field->getChildren().front());
    // The qualified call skips the override in EditableLabel and reads the text that is drawn:
    // bullets only, while the field still returns the 300 typed characters.
    EXPECT_THAT(shown.TextLabel::getString(), testing::MatchesRegex("(\u2022)+"));
    // Between 180 and 200, so the visible part nearly fills the field's width of 200 without
    // leaving it.
    EXPECT_NEAR(shown.getContentSize().width, 190, 10);
}

TEST_F(TextFieldTest, aDelegateVetoesChangesOfALabel)
{
    struct : InputDelegate {
        bool allowsInsertion(EditableLabel&, const std::string& text) override { return text != "x"; }
        bool allowsDeletion(EditableLabel&, const std::string& text) override { return text != "é"; }
    } delegate;
    EditableLabel* label = EditableLabel::create("é", "", 20);
    label->setInputDelegate(&delegate);
    label->attach();
    for (const char* typed : {"x", "y"})
        Keyboard::type(typed);
    // The "x" is refused and the "y" accepted; é counts as one character despite its two bytes.
    EXPECT_EQ(label->characterCount(), 2u);
    Keyboard::erase();
    // The first erase takes the "y". This one would take the é, which the delegate forbids.
    Keyboard::erase();
    EXPECT_EQ(label->getString(), "é");
}

} // namespace
