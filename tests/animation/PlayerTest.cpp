/*
 * Shows animations as sprites in the engine's running scene and checks them on the host's screen.
 * Players::show() places a sprite, host.frames() lets the engine run and draw, and seen() reads a
 * pixel back, so a change must be followed by a host frame before it can be seen. The tests cover
 * mirroring, trips to the background, a lost GL context, lifetime, play ranges and replicas that
 * share a player's film.
 */
#include "AnimationFixture.h"

#include "animation/Player.h"
#include "animation/PlayerReplicator.h"
#include "animation/dudAnimatedSprite.h"
#include "core/AppLifeController.h"
#include "platform/engine/base/Application.h"

namespace DUD {

namespace {

using pelio2d::ByteColour;
using pelio2d::Director;
using pelio2d::Ref;
using zu::AppLifeController;

constexpr uint32_t end = Core::ANIM_SEEK_END;
constexpr ByteColour green{0, 255, 0, 255}, black{0, 0, 0, 255};

/// The sprite's stage of 100 x 100 lies with its lower left corner at a point; places in it have y down.
class Players : public AnimationFixture {
protected:
    template <class Sprite>
    Sprite* show(Sprite* sprite, float x)
    {
        sprite->setAnchorPoint({0, 0});
        sprite->setPosition(x, 300);
        Director::shared().runningScene()->addChild(sprite);
        return sprite;
    }

    // Turns a place on the stage, with y down, into one on the screen, with y up. For a sprite at
    // 500, 300 the place 65, 60 is read at 565, 340. Alpha is set to 255 so that just the colour
    // is compared.
    ByteColour seen(const pelio2d::Node& sprite, float x, float y) const
    {
        ByteColour colour = host.colourAt(sprite.getPositionX() + x, sprite.getPositionY() + 100 - y);
        colour.a = 255;
        return colour;
    }
};

TEST_F(Players, ShowTheirFramesUprightAndMirrored)
{
    Player* player = show(Player::create("proof.dud", 1), 500);
    host.frames(1);
    EXPECT_EQ(seen(*player, 65, 60), green);
    EXPECT_EQ(seen(*player, 65, 90), black);
    EXPECT_EQ(seen(*player, 10, 10), ByteColour(255, 0, 0, 255));

    player->setFlippedX(true);
    host.frames(1);
    // Mirrored places are 100 minus the old ones: x = 65 is found at 35, and the red shape moves
    // from 10 to 90.
    EXPECT_EQ(seen(*player, 35, 55), green);
    EXPECT_EQ(seen(*player, 65, 55), black);
    EXPECT_EQ(seen(*player, 90, 10), ByteColour(255, 0, 0, 255));

    player->setFlippedX(false);
    player->setFlippedY(true);
    host.frames(1);
    EXPECT_EQ(seen(*player, 65, 40), green);
    EXPECT_EQ(seen(*player, 10, 90), ByteColour(255, 0, 0, 255));
}

TEST_F(Players, SurviveTheBackgroundWhileAnotherAnimationPlaysOn)
{
    // The other one stands for a page's own animations, which nobody tells of the background.
    auto other = open("proof.dud");
    other->play(0, end);
    Player* player = show(Player::create("proof.dud", 1), 500);
    player->seek(5);
    host.frames(1);
    // Counted after a host frame, so that what drawing creates is included.
    int before = glObjects();

    for (int round = 0; round < 2; ++round) {
        AppLifeController::applicationDidEnterBackground();
        EXPECT_LT(glObjects(), before);
        other->update(0.1f);
        EXPECT_EQ(colourAt(*other, 65, 60), green);
        AppLifeController::applicationWillEnterForeground();
        // The second call must change nothing; if it created the resources again, the count below
        // would be too high.
        AppLifeController::applicationWillEnterForeground();
        EXPECT_EQ(glObjects(), before);
        EXPECT_EQ(player->getCurrentFrame(), 5u);
        host.frames(1);
        EXPECT_EQ(seen(*player, 65, 60), green);
    }

    // A frame that somebody wants to see wakes the player up.
    AppLifeController::applicationDidEnterBackground();
    // Nobody announces the foreground here: play() alone has to bring the GL resources back.
    player->play(0, end);
    host.frames(1);
    EXPECT_EQ(seen(*player, 65, 60), green);
}

// Passes the loss and return of the GL context on to AppLifeController. The background hooks stay
// empty, so a test that needs them calls the controller itself.
class Life : public pelio2d::Application {
public:
    bool didLaunch() override { return true; }
    void didEnterBackground() override {}
    void willEnterForeground() override {}
    void glLost() override { AppLifeController::clearGLResource(); }
    void glRecreated() override { AppLifeController::reinitGLResource(); }
};

TEST_F(Players, SurviveALostContext)
{
    pelio2d::Application::setMaker([](JNIEnv*) { return new Life; });
    pelio2d::Application::start(host);
    Player* player = show(Player::create("proof.dud", 1), 500);
    player->setRepeat(true);
    player->play(3, end);
    host.loseContext();
    host.frames(30);
    EXPECT_EQ(seen(*player, 65, 60), green);
    EXPECT_TRUE(player->isPlaying());
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

TEST_F(Players, MayBeReleasedByTheirOwnCallback)
{
    Player* player = show(Player::create("proof.dud", 1), 500);
    int ends = 0;
    player->setCallback([&](pelio2d::Object* sender) {
        ++ends;
        EXPECT_EQ(sender, player);
        // The test holds no Ref, so leaving the scene and emptying the pool may end the player's
        // life while its own callback is running. That is why sender is compared before this, and
        // why player is not used after the frames.
        player->removeFromParent();
        Director::shared().runningScene()->removeAllChildren();
        pelio2d::Object::emptyPool();
    });
    player->play(10, end);
    host.frames(60);
    EXPECT_EQ(ends, 1);
}

TEST_F(Players, ArePausedWhenTheyLeaveTheScene)
{
    // The Ref keeps the player alive between leaving the scene and being shown again.
    Ref<Player> player = show(Player::create("proof.dud", 1), 500);
    player->play(0, end);
    player->removeFromParentAndCleanup(false);
    show(player.get(), 500);
    // Coming back does not start it again; resumeAnimation() must be called, and it goes on from
    // frame 0.
    EXPECT_FALSE(player->isPlaying());
    player->resumeAnimation();
    host.frames(7);
    EXPECT_EQ(player->getCurrentFrame(), 1u);
}

TEST_F(Players, AreNullWithoutASoundFile)
{
    int before = glObjects();
    EXPECT_EQ(Player::create("missing.dud", 1), nullptr);
    EXPECT_EQ(Player::create("zuGLP/GLMAA.glp", 1), nullptr);
    // Players that could not be made may still wait in the pool with their GL objects, so it is
    // emptied before counting.
    pelio2d::Object::emptyPool();
    EXPECT_EQ(glObjects(), before);
    EXPECT_THROW(dudAnimatedSprite::create("missing.dud", 0, 1, 0), Exception);
}

TEST_F(Players, PlayRangesThatEndBeforeTheirEnd)
{
    // Here the end of a range is not played: 2 to 6 shows 5 as its last frame, and 13 stands for
    // the whole film up to 12. An empty range, 3 to 3, still shows its first frame. The core is
    // stepped directly, without host frames; a hundred steps run through the loop many times, so a
    // stray frame 6 would be caught.
    dudAnimatedSprite* sprite = show(dudAnimatedSprite::create("proof.dud", 0, 1, 0), 500);
    auto lastFrame = [&] {
        uint32_t last = 0;
        for (int frame = 0; frame < 100; ++frame) {
            sprite->getCore()->update(0.1f);
            last = std::max(last, sprite->getCurrentFrame());
        }
        return last;
    };
    sprite->playLoop(2, 6);
    EXPECT_EQ(lastFrame(), 5u);
    sprite->play(0, 13);
    EXPECT_EQ(lastFrame(), 12u);
    EXPECT_TRUE(sprite->isPaused());
    sprite->play(3, 3);
    EXPECT_EQ(sprite->getCurrentFrame(), 3u);
    // A frequency that is not finite is ignored, and the film keeps its 10.
    sprite->setFrequency(INFINITY);
    EXPECT_FLOAT_EQ(sprite->getFrequency(), 10);
}

TEST_F(Players, AreShownASecondTimeLiveOrFrozen)
{
    Ref<Player> player = show(Player::create("proof.dud", 1), 500);
    PlayerReplicator* replica = show(PlayerReplicator::create(player), 700);
    player->seek(5);
    host.frames(1);
    EXPECT_EQ(seen(*replica, 65, 60), green);
    EXPECT_EQ(seen(*replica, 10, 10), black);

    // From now on the replica stays at frame 0 while the player stays at 5, though both show the
    // same film. The red shape at 10, 10 tells them apart, since it has moved away by frame 5.
    replica->setFrame(0);
    for (int round = 0; round < 3; ++round) {
        host.frames(1);
        EXPECT_EQ(seen(*replica, 10, 10), ByteColour(255, 0, 0, 255)) << round;
        EXPECT_EQ(seen(*replica, 65, 60), green) << round;
        EXPECT_EQ(seen(*player, 10, 10), black) << round;
        EXPECT_EQ(player->getCurrentFrame(), 5u);
        // The first round goes through the background, the later ones lose the context. What a
        // round does is checked by the next, so the last loss is not looked at.
        if (round == 0) {
            AppLifeController::applicationDidEnterBackground();
            AppLifeController::applicationWillEnterForeground();
        } else {
            AppLifeController::clearGLResource();
            host.loseContext();
            AppLifeController::reinitGLResource();
        }
    }
    EXPECT_NO_THROW(replica->setFrame(1000)) << "behind the end lies the last frame";
}

} // namespace

} // namespace DUD
