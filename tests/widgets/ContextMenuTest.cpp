/*
 * Opens and closes a ContextMenu with taps, keys and direct calls, and checks what this does to
 * the game behind it. The fixture keeps a node moving under the scene, so a changed position tells
 * that the game runs, and collects the type number of each pressed button in one string. Opening
 * and closing take time, so the tests wait between steps wherever the menu must have settled.
 */
#include "ui/widgets/ContextMenu.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/widgets/TextField.h"
#include "platform/package/UserDefaults.h"
#include "sound/SoundsController.h"
#include "support/BookFixture.h"

namespace zu {
namespace {

using namespace pelio2d;
using Type = ContextMenu::Type;
constexpr Vec2 centre{600, 600};

struct ContextMenus : support::BookFixture {
    void SetUp() override
    {
        // One unit a second for 1000 seconds: the move outlasts the tests, so a node that stands
        // still means a paused game.
        start("en", support::smallTablet);
        (game = place(*scene, Node::create(), {}))->runAction(MoveBy::create(1000, {1000, 0}));
    }
    void TearDown() override
    {
        menu = nullptr;
        BookFixture::TearDown();
    }

    // The numbers are joined without a separator, so Pause and then Home read as "62".
    void add(std::initializer_list<Type> types)
    {
        scene->addChild(menu = ContextMenu::create());
        menu->setPosition(centre);
        for (const Type type : types)
            menu->addButton(type, [this, type](Object*) { heard += std::to_string(type); });
    }
    // The position already includes the menu's own, which is why tests can tap it as a point of
    // the scene.
    Vec2 placeOf(Type type) { return menu->getMenu()->getChildByTag(type)->getPosition(); }
    void tapAndWait(const Vec2 point)
    {
        tap(point);
        seconds(0.9);
    }
    bool gameRuns()
    {
        const float before = game->getPositionX();
        frames(2);
        return game->getPositionX() != before;
    }

    Node* game = nullptr;
    Ref<ContextMenu> menu;
    std::string heard;
};

TEST_F(ContextMenus, TheGameStandsStillWhileItIsOpenHoweverItCloses)
{
    add({Type::Help});
    // Removal comes last because it takes the menu out of the scene, and each round begins by
    // tapping it open.
    const std::function<void()> closings[] = {[&] { tap(centre); }, [&] { tap(Vec2(100, 100)); },
                                              [&] { key(KeyCode::Back); }, [&] { tap(placeOf(Type::Help)); },
                                              [&] { menu->removeFromParent(); }};
    for (const auto& close : closings) {
        tapAndWait(centre);
        EXPECT_FALSE(gameRuns());
        close();
        EXPECT_TRUE(gameRuns());
        seconds(0.6);
    }
    EXPECT_EQ(heard, "5");
}

TEST_F(ContextMenus, EndsTheEditingOfWhatItCovers)
{
    add({Type::Help});
    pelio2d::TextField* field = place(*scene, pelio2d::TextField::create("", "", 20), {300, 600});
    field->attach();
    menu->showMenu();
    EXPECT_FALSE(Keyboard::receiver());
}

TEST_F(ContextMenus, ClosedWhileItOpensItPausesNothing)
{
    add({Type::Help});
    menu->showMenu();
    menu->hideMenu();
    // Longer than an opening takes, so a pause left over from the cancelled one would show by now.
    seconds(1.2);
    EXPECT_TRUE(gameRuns());
    EXPECT_TRUE(menu->getMenu()->isEnabled());
}

TEST_F(ContextMenus, ButtonsFanOutClockwiseAndCloseRanks)
{
    add({Type::Help, Type::Repeat, Type::Sound});
    // Steps of 30 degrees on a radius of 187: 187 * cos 30 = 161.9 and 187 * sin 30 = 93.5. The
    // order is Repeat, Sound, Help, whatever the order of adding, so hiding Sound moves Help from
    // the third place to the second.
    const Vec2 places[] = {centre + Vec2(187, 0), centre + Vec2(161.9f, -93.5f), centre + Vec2(93.5f, -161.9f)};
    tapAndWait(centre);
    EXPECT_LT(placeOf(Type::Repeat).distance(places[0]), 0.1);
    EXPECT_LT(placeOf(Type::Help).distance(places[2]), 0.1);
    menu->setButtonEnabled(Type::Sound, false);
    EXPECT_LT(placeOf(Type::Help).distance(places[1]), 0.1);
    EXPECT_FALSE(menu->getMenu()->getChildByTag(Type::Sound)->isVisible());
    tap(centre);
    EXPECT_TRUE(gameRuns());
}

TEST_F(ContextMenus, PauseKeepsItUsableAndHomeActsLateAndDisablesIt)
{
    add({Type::Home, Type::Pause});
    tapAndWait(centre);
    tapAndWait(placeOf(Type::Pause));
    EXPECT_FALSE(gameRuns());
    tap(placeOf(Type::Home));
    EXPECT_EQ(heard, "6");
    seconds(0.9);
    EXPECT_EQ(heard, "62");
    // If this tap still opened the menu, the game would stand still.
    tapAndWait(centre);
    EXPECT_TRUE(gameRuns());
}

TEST_F(ContextMenus, UnmutingRestoresTheMusicAndLeavesTheEffectsAlone)
{
    SoundsController& sounds = *SoundsController::shared();
    sounds.setEffectsVolume(0.2f, true);
    sounds.setBackgroundMusicVolume(0, true);
    add({Type::Sound});
    const auto toggle = [&] {
        tapAndWait(centre);
        tapAndWait(placeOf(Type::Sound));
        return sounds.getBackgroundMusicVolume();
    };
    EXPECT_EQ(toggle(), 1) << "silent music counts as muted, with no volume to come back to";
    sounds.setBackgroundMusicVolume(0.4f, true);
    EXPECT_EQ(toggle(), 0);
    // The default is true, so false proves that muting has stored the setting.
    EXPECT_FALSE(UserDefaults::getBool(keys::soundEnabled, true));
    EXPECT_FLOAT_EQ(toggle(), 0.4f);
    EXPECT_FLOAT_EQ(sounds.getEffectsVolume(), 0.2f);
}

} // namespace
} // namespace zu
