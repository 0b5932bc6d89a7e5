/*
 * Puts sprites, sheet frames and particles on the screen and compares sampled points with letters
 * for colours. Small pictures are made from rows of such letters, so each expected string can be
 * read off the picture after the change under test. Some are saved to the output folder first,
 * because sheets, particles and the texture cache load them by name. Damaged or absent input has
 * to give null or false, and several tests count the lines it leaves in the log.
 */
#include "GlFixture.h"

#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/engine/scene/ParticleSystem.h"
#include "platform/engine/scene/SpriteSheets.h"

#include <GLES2/gl2.h>
#include <thread>

using namespace pelio2d;

namespace {

class SpriteTest : public GlFixture {
protected:
    /// The four quarters of a sprite of 80 x 40 in the middle of the screen: upper left, upper right, lower left,
    /// lower right.
    std::string quarters() { return colours({{660, 395}, {700, 395}, {660, 375}, {700, 375}}); }

    // The card shows red and green above blue and yellow, each 40 x 40, so a turn or a flip gives
    // a different string for the four points.
    Sprite* addCard() { return add(Sprite::create(texture({"rg", "by"}, 40), Rect(0, 0, 80, 80)), 683, 384); }
};

TEST_F(SpriteTest, aPictureLiesWhereItIsPutAndTurned)
{
    struct Case {
        const char* name;
        std::function<void(Sprite&)> change;
        const char* quarters;
    };
    const Case cases[] = {
        {"plain", [](Sprite&) {}, "rgby"},
        {"flipped in x", [](Sprite& sprite) { sprite.setFlippedX(true); }, "gryb"},
        {"flipped in y", [](Sprite& sprite) { sprite.setFlippedY(true); }, "byrg"},
        {"turned clockwise", [](Sprite& sprite) { sprite.setRotation(90); }, "bryg"},
        {"mirrored", [](Sprite& sprite) { sprite.setScaleX(-1); }, "gryb"},
        {"moved by its anchor",
         [](Sprite& sprite) {
             // With the anchor in the lower left corner the card covers x from 683 and y from 384
             // upwards. Only the upper right point, (700, 395), is still on it, in the blue lower
             // left part.
             sprite.setAnchorPoint({0, 0});
         },
         "k"
         "b"
         "k"
         "k"},
        {"one half of the picture", [](Sprite& sprite) { sprite.setTextureRect(Rect(40, 0, 40, 80)); }, "kgky"},
    };
    // Each card is removed after its check, or it would show through where the next case expects
    // black. For the half picture, 40 wide, that is x = 660, as it only spans 663 to 703.
    for (const Case& each : cases) {
        Sprite* sprite = addCard();
        each.change(*sprite);
        host.frames(1);
        EXPECT_EQ(quarters(), each.quarters) << each.name;
        sprite->removeFromParent();
    }
}

TEST_F(SpriteTest, colourOpacityAndBlendingMixAsTheTextureNeeds)
{
    const unsigned char white[] = {255, 255, 255, 255}, veil[] = {255, 255, 255, 128};
    auto sprite = [&](const unsigned char* pixel, bool straight, float x) {
        auto* texture = pooled(new Texture);
        Image image;
        image.setPixels(pixel, 1, 1, false);
        // The same pixel reaches the texture either as raw bytes or through an image. Blending has
        // to suit each kind, so both rounds expect the same colours.
        if (straight)
            texture->initWithData(pixel, PixelFormat::Rgba8888, 1, 1, {1, 1});
        else
            texture->initWithImage(image);
        Sprite* made = add(Sprite::create(texture), x, 100);
        made->setScale(20);
        return made;
    };
    for (bool straight : {false, true}) {
        sprite(white, straight, 100)->setColor({255, 0, 0});
        sprite(white, straight, 200)->setOpacity(128);
        sprite(veil, straight, 300);
        sprite(white, straight, 400)->setVisible(false);
        // Zero times the source plus one times what is there: the sprite is drawn but changes
        // nothing.
        sprite(white, straight, 500)->setBlend({GL_ZERO, GL_ONE});
        host.frames(1);
        // An opacity of 128 on white and a white texel with alpha 128 both give half grey over
        // black.
        EXPECT_EQ(colours({{100, 100}, {200, 100}, {300, 100}, {400, 100}, {500, 100}}), "rhhkk") << straight;
        scene->removeAllChildren();
    }
}

TEST_F(SpriteTest, framesOfASheetAreShownUprightAndDamagedSheetsAreRefused)
{
    // The second frame lies turned clockwise: upright it has red above green.
    picture({"rg  ", "by  ", "  gr", "  gr"}, 20).save(BOOK_TEST_OUTPUT "/sheet.png");
    const std::string frames = R"(<key>frames</key><dict>
        <key>upright</key><dict><key>x</key><integer>0</integer><key>y</key><integer>0</integer>
            <key>width</key><integer>40</integer><key>height</key><integer>40</integer></dict>
        <key>lying</key><dict><key>x</key><integer>40</integer><key>y</key><integer>40</integer>
            <key>width</key><integer>40</integer><key>height</key><integer>40</integer><key>rotated</key><true/></dict>
        </dict>)";
    // Wraps the content in a property list and writes it to a file, so the sheets below differ
    // only in their picture entry.
    auto sheet = [&](const char* name, const std::string& content) {
        return write(name, "<plist version=\"1.0\"><dict>" + content + "</dict></plist>");
    };
    SpriteSheets::add(sheet("sheet.plist", "<key>picture</key><string>sheet.png</string>" + frames));
    add(Sprite::createWithFrameName("upright"), 100, 100);
    Sprite* lying = add(Sprite::createWithFrameName("lying"), 200, 100);
    host.frames(1);
    EXPECT_EQ(colours({{90, 110}, {110, 110}, {90, 90}, {110, 90}}), "rgby");
    EXPECT_EQ(colours({{190, 110}, {210, 110}, {190, 90}, {210, 90}}), "rrgg");
    // The size is that of the upright frame, not of the way it lies in the sheet.
    EXPECT_EQ(lying->getContentSize().width, 40);
    EXPECT_TRUE(log.lines().empty());

    // One sheet names no picture and the other names one that does not exist. Each is refused with
    // one line in the log.
    SpriteSheets::add(sheet("other.plist", frames));
    SpriteSheets::add(sheet("third.plist", "<key>picture</key><string>nowhere.png</string>" + frames));
    EXPECT_EQ(log.lines().size(), 2u);
    EXPECT_EQ(Sprite::createWithFrameName("unknown"), nullptr);
}

TEST_F(SpriteTest, particlesFlyAndDieAsTheirDescriptionSays)
{
    picture({"w"}, 8).save(BOOK_TEST_OUTPUT "/spark.png");
    // With at most one particle alive, the next can only start when the first has died. It moves
    // 60 units a second along x and is 20 wide.
    const std::string spark = R"("picture": "spark.png", "most": 1, "rate": 60, "direction": [0, 0], "speed": [60, 0],
        "size": [20, 0], "colour": "ff0000ff", "glow": true)";
    Node* system = ParticleSystem::create(write("sparks.json", "{" + spark + "}"));
    system->setPosition(100, 100);
    add(Sprite::create(texture({"g"}, 40)), 140, 100);
    // Added after the green sprite, so that the particle's light falls on it.
    scene->addChild(system);
    const std::vector<Vec2> way{{100, 100}, {140, 100}, {170, 100}};
    host.frames(1);
    EXPECT_EQ(colours(way), "rgk");
    // After 41 frames the particle is near 140, above the green sprite, where red and green add up
    // to yellow, and 100 is dark again.
    host.frames(40);
    EXPECT_EQ(colours(way), "kyk") << "light adds to what is behind it";
    host.frames(22);
    EXPECT_EQ(colours(way), "rgk") << "after a second the next one begins";

    EXPECT_TRUE(log.lines().empty());
    // Broken text, a list in place of an object, no entries at all and a missing picture: each
    // gives null and one line in the log.
    for (const char* damaged : {"{", "[]", "{}", R"({"picture": "absent.png"})"})
        EXPECT_EQ(ParticleSystem::create(write("damaged.json", damaged)), nullptr);
    EXPECT_EQ(log.lines().size(), 4u);
}

TEST_F(SpriteTest, higherGlobalZLiesOnTop)
{
    // The red sprite is added first, so without its global z the green one would cover it.
    add(Sprite::create(texture({"r"}, 40)), 100, 100)->setGlobalZ(1);
    add(Sprite::create(texture({"g"}, 40)), 100, 100);
    add(Sprite::create(texture({"b"}, 40)), 120, 100);
    host.frames(1);
    EXPECT_EQ(colours({{100, 100}, {130, 100}}), "rb");
}

TEST_F(SpriteTest, aProgramOfTheBookGetsItsValuesAndTextures)
{
    // The fragment text uses pelio_texture without declaring it: that sampler comes from the
    // engine, while u_mask and the other values come from the state.
    ShaderProgram* program = ShaderProgram::create(ShaderProgram::vertexText(ShaderProgram::Standard::Quad), R"(
        uniform sampler2D u_mask;
        uniform vec4 u_tint;
        uniform float u_share;
        varying vec2 v_texCoord;
        void main() { gl_FragColor = texture2D(pelio_texture, v_texCoord) * texture2D(u_mask, v_texCoord) * u_tint * u_share; })");
    ASSERT_TRUE(program);
    ProgramState* state = ProgramState::create(program);
    state->set("u_mask", texture({"rw"}, 20));
    state->set("u_tint", 1, 1, 0, 1);
    state->set("u_share", 1.f);
    // The program has no such uniform. Setting it must neither stop the drawing nor write to the
    // log, whose only line comes from the broken program below.
    state->set("u_unknown", 5.f);
    add(Sprite::create(texture({"ww"}, 20)), 100, 100)->setProgramState(state);
    host.frames(1);
    // White times the red half of the mask stays red under the yellow tint, and white times the
    // white half becomes yellow.
    EXPECT_EQ(colours({{90, 100}, {110, 100}}), "ry");

    EXPECT_EQ(ShaderProgram::create("void main() { nonsense }", "void main() {}"), nullptr);
    EXPECT_EQ(log.lines().size(), 1u);
}

TEST_F(SpriteTest, picturesLoadOnAWorkerWithOneAnswerEach)
{
    picture({"r"}, 8).save(BOOK_TEST_OUTPUT "/worker.png");
    std::vector<Texture*> answers;
    // Only the addresses matter: they tell the two askers apart when one of them cancels.
    int owner = 0, other = 0;
    auto answer = [&](Texture* texture) { answers.push_back(texture); };
    for (const char* name : {"worker.png", "worker.png", "missing.png"})
        TextureCache::load(name, &owner, answer);
    TextureCache::load("worker.png", &other, [&](Texture*) { ADD_FAILURE() << "was cancelled"; });
    TextureCache::cancel(&other);
    // Even a quick worker must not answer inside load; the answers arrive with the frames below.
    EXPECT_TRUE(answers.empty());

    // Waits for at most 500 * 10 ms = 5 seconds. The frames are needed as well as the sleep, since
    // they deliver the answers.
    for (int wait = 0; wait < 500 && answers.size() < 3; ++wait) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        host.frames(1);
    }
    Texture* loaded = TextureCache::add("worker.png");
    // Both requests for one name get the same texture, which is also the one in the cache, and the
    // missing file is answered with null. The order is left open.
    EXPECT_THAT(answers, testing::UnorderedElementsAre(loaded, loaded, nullptr));

    add(Sprite::create(loaded), 100, 100);
    // Reloading has to fill the existing texture, because the sprite made before it must turn
    // green without being touched.
    picture({"g"}, 8).save(BOOK_TEST_OUTPUT "/worker.png");
    EXPECT_TRUE(TextureCache::reload("worker.png"));
    EXPECT_FALSE(TextureCache::reload("missing.png"));
    host.frames(1);
    EXPECT_EQ(colours({{100, 100}}), "g");
}

} // namespace
