/*
 * Tests keys, menus, toggles, labels, buttons and clipping through the same fixture. Menu items,
 * key handlers and toggles append to one string, whose order tells who was called and when. What
 * is drawn is checked by reading single pixels, which needs a frame to run after the last change.
 */
#include "core/KeyController.h"
#include "core/KeyDelegate.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/ProgressRing.h"
#include "support/BookFixture.h"
#include "ui/widgets/BackKeyController.h"
#include "ui/widgets/Button9png.h"
#include "ui/widgets/MenuItemText.h"
#include "ui/widgets/MenuItemToggle.h"
#include "ui/widgets/ScissorNode.h"

namespace zu {
namespace {

using namespace pelio2d;
// Also read as raw bytes, as the one pixel of an RGBA texture further down, so the order of the
// channels matters.
constexpr ByteColour red{255, 0, 0, 255};

struct Widgets : support::BookFixture {
    void SetUp() override { start("en", support::smallTablet); }

    /// Items of 100 x 100 that note their names, from this place to the right.
    MMenu* addMenu(const std::string& names, Vec2 at)
    {
        MMenu* menu = place(*scene, MMenu::create(), {});
        for (const char name : names) {
            // One node serves as both looks of the item. Items are 100 wide and 200 apart, which
            // leaves a gap of 100 between them.
            Node* look = ColourLayer::create(red, {100, 100});
            place(*menu, MenuItemSprite::create(look, look, [this, name](Object*) { heard += name; }), at);
            at.x += 200;
        }
        return menu;
    }
    // Looks at the red channel alone, so white would pass too.
    bool isRed(float x, float y) { return host->colourAt(x, y).r > 200; }

    std::string heard;
};

TEST_F(Widgets, TheBackKeyGoesDownTheChainAndNeverToTheKeyRouter)
{
    struct Handler final : BackKeyDelegate, KeyDelegate {
        Handler(std::string& heard, char name, bool handles) : heard(heard), name(name), handles(handles) {}
        // The comma notes the name first and then returns whether the key counts as handled, which
        // decides if the next delegate is asked.
        bool backPressed() override { return heard += name, handles; }
        bool keyPressed(int) override { return heard += '!', true; }
        std::string& heard;
        char name;
        bool handles;
    } low(heard, 'l', true), first(heard, '1', false), second(heard, '2', false), off(heard, 'o', true);
    KeyController::shared().addDelegate(&low, 0);
    // Higher priorities come first and equal ones in the order they were added: "1" and "2"
    // decline, then "l" takes the key. The disabled "o" would have led. If the key also went on to
    // the router, a second "!" would be heard.
    for (const auto& [handler, priority] : {std::pair(&low, 0), {&first, 5}, {&second, 5}, {&off, 9}})
        BackKeyController::shared().addDelegate(handler, priority);
    off.setBackKeyEnabled(false);
    key(KeyCode::Back);
    key(KeyCode::Left);
    EXPECT_EQ(heard, "12l!");
    // The shared controller outlives this local handler, so it must not keep the pointer.
    KeyController::shared().removeDelegate(&low);
}

TEST_F(Widgets, ATouchMenuClicksOnlyForOneDeliberateFinger)
{
    addMenu("ab", {200, 200});
    touch(TouchPhase::Began, {200, 200});
    touch(TouchPhase::Moved, {400, 200});
    touch(TouchPhase::Ended, {400, 200});
    EXPECT_EQ(heard, "") << "a press doesn't move on";

    // This finger lands on empty ground but still counts as the first, so the one on the item is
    // ignored.
    touch(TouchPhase::Began, {900, 600});
    touch(TouchPhase::Began, {200, 200}, 1);
    touch(TouchPhase::Ended, {200, 200}, 1);
    touch(TouchPhase::Ended, {900, 600});
    EXPECT_EQ(heard, "") << "the second finger doesn't count";

    tap(Vec2(200, 200));
    // This comes right after the click on "a", while clicks are still locked; the same item
    // answers after 0.3 seconds.
    touch(TouchPhase::Began, {400, 200});
    touch(TouchPhase::Ended, {400, 200});
    EXPECT_EQ(heard, "a") << "clicks are locked for a moment";
    seconds(0.3);
    tap(Vec2(400, 200));
    EXPECT_EQ(heard, "ab");
}

TEST_F(Widgets, AMenuThatLeavesDuringAPressBlocksNoOther)
{
    // The reference keeps the menu alive after it leaves, so its unfinished press must be given up
    // without the help of a destructor.
    const Ref<MMenu> kept = addMenu("a", {200, 200});
    MMenu* other = addMenu("b", {200, 500});
    touch(TouchPhase::Began, {200, 200});
    kept->removeFromParent();
    touch(TouchPhase::Ended, {200, 200});
    // The callback before the click takes the whole menu out of the scene, yet the item's own
    // callback must still run.
    static_cast<MenuItemSprite&>(*other->getChildren()[0]).setPreCallback([&] { other->removeFromParent(); });
    tap(Vec2(200, 500));
    EXPECT_EQ(heard, "b") << "also though its own click destroyed it";
}

TEST_F(Widgets, ATogglesCallbackSeesTheNewIndexAndASliderItsPlaces)
{
    const auto word = [](const std::string& text) {
        return MenuItemText::create(text, {}, 40, colours::white, fonts::body);
    };
    const auto note = [this](Object* sender) {
        heard += std::to_string(static_cast<MenuItemToggle*>(sender)->selectedIndex());
    };
    // The null pointer ends the list of items. The index changes before the callback runs, so the
    // tap on "on" notes 1 and the tap on "off" notes 0.
    auto* toggle = MenuItemToggleInOut::createWithTarget(note, word("on"), word("off"), nullptr);
    scene->addChild(Menu::create({toggle}));
    tap("on");
    tap("off");
    EXPECT_EQ(heard, "10");

    toggle->setMovedInPos({100, 0});
    toggle->setMovedOutPos({-900, 0});
    toggle->setMoveDuration(0.5f);
    // With moves disabled, moveOut must not pull the toggle to -900. The second that follows is
    // twice the move's duration, so a move that had started would be over.
    toggle->setMoveEnabled(false);
    toggle->moveIn(true);
    toggle->moveOut();
    seconds(1);
    EXPECT_FLOAT_EQ(toggle->getPositionX(), 100);
}

TEST_F(Widgets, ALabelTakesItsLayoutFromTheTranslation)
{
    const Label* translated = Label::create(tr["LABEL_ATTENTION"], fonts::body, 20);
    EXPECT_FLOAT_EQ(translated->getScale(), 0.9f);
    EXPECT_FLOAT_EQ(Label::create(std::string("Attention"), fonts::body, 20)->getScale(), 1);
    // Letters are counted as characters, not bytes: "Pré" takes four bytes in UTF-8 but gives
    // three children.
    EXPECT_EQ(SingleLetterLabel::create("Pré", fonts::body, 20, 1)->getChildren().size(), 3u);
}

TEST_F(Widgets, AButtonFitsItsLabelKeepsItsRoundEndsAndDarkensWhenPressed)
{
    constexpr auto picture = "images/settings/button_tablet.png";
    EXPECT_EQ(Button9png::create(picture, "nowhere.png", {}, Rect(), Rect()), nullptr);
    Button9png* button = Button9png::create(picture, picture, Size(9, 9), {}, 32.5f, 32.5f);
    Label* label = makeLabel(std::string("I"), fonts::body, 40, colours::white);
    button->setLabel(label, 150, 20, true);
    // The padding of 150 is added on both sides of the label.
    EXPECT_FLOAT_EQ(button->getContentSize().width, label->getContentSize().width + 300);
    button->setNormalColor({255, 0, 0});
    button->setAnchorPoint({0, 0});
    place(*scene, button, {100, 100});
    frames(1);
    // The point lies 40 from the left edge, past the round end of 32.5, so the picture reaches
    // almost to the bottom there. In the corner, 4 from both edges, the rounding leaves it empty.
    EXPECT_TRUE(isRed(140, 104));
    EXPECT_FALSE(isRed(104, 104));
    button->selected();
    frames(1);
    // Pressing halves the colour, 255 to about 127. The label starts 150 from the edge, so it
    // doesn't cover this point.
    EXPECT_NEAR(host->colourAt(140, 140).r, 127, 2);
}

TEST_F(Widgets, AScissorClipsItsChildrenAndARingFillsClockwise)
{
    ScissorNode* clip = place(*scene, ScissorNode::create(), {100, 100});
    clip->setContentSize({100, 100});
    // The start point scales with the node: x begins at 100 + 50 * 2 = 200 and ends 100 * 2
    // further at 400, while y runs from 100 to 300.
    clip->setScissorStartPoint({50, 0});
    clip->setScale(2);
    clip->addChild(ColourLayer::create(red));
    auto* texture = pooled(new Texture);
    texture->initWithData(&red, PixelFormat::Rgba8888, 1, 1, {200, 200});
    place(*scene, ProgressRing::create(Sprite::create(texture)), {800, 400})->setPercentage(37.5f);
    frames(1);
    // The ring is centred on (800, 400), and 37.5 percent is 135 degrees clockwise from the top.
    // (890, 490) lies at 45 degrees and (890, 340) at about 124, so both show; (840, 320) at about
    // 153 and (790, 490) at about 354 don't.
    const std::pair<Vec2, bool> points[] = {{{210, 110}, true},  {{390, 290}, true}, {{190, 110}, false},
                                            {{410, 200}, false}, {{890, 490}, true}, {{890, 340}, true},
                                            {{840, 320}, false}, {{790, 490}, false}};
    for (const auto& [point, shown] : points)
        EXPECT_EQ(isRed(point.x, point.y), shown) << point.x << " " << point.y;
}

} // namespace
} // namespace zu
