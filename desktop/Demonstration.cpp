/*
 * Shows a small scene of swaying lanterns whose pictures are computed and not loaded. makeScene()
 * builds it from sprites with endless actions, a node that draws through two render textures, and
 * a menu that acts on the large lantern. Demonstration sets a view if there is none, starts the
 * scene and the loop, and afterwards only stops and restarts the loop as the app goes to the
 * background and returns.
 */
#include "desktop/Demonstration.h"

#include "platform/engine/Actions.h"
#include "platform/engine/ColourLayer.h"
#include "platform/engine/Director.h"
#include "platform/engine/LabelMenuItem.h"
#include "platform/engine/Menu.h"
#include "platform/engine/RenderTexture.h"
#include "platform/engine/Renderer.h"
#include "platform/engine/Scene.h"
#include "platform/engine/Sprite.h"
#include "platform/engine/TextLabel.h"
#include "platform/engine/View.h"

#include <cmath>
#include <vector>

namespace desktop {

using namespace pelio2d;

namespace {

constexpr FloatColour candle{1, 0.8f, 0.45f, 1}, dusk{0.07f, 0.09f, 0.2f, 1};

/// A picture from a function of the place, -1 to 1 in both directions with y up, to a straight colour.
template <class Paint>
Texture* paint(int side, Paint colourAt)
{
    std::vector<unsigned char> pixels;
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column) {
            // Takes the middle of each pixel: with a side of 256, column 0 gives -0.996 and column
            // 255 gives 0.996. Row 0 is the top, so its y is 0.996.
            FloatColour colour = colourAt(2 * (column + 0.5f) / side - 1, 1 - 2 * (row + 0.5f) / side);
            // The painters may return values above 1, and converting a float that doesn't fit into
            // the byte would be undefined.
            for (float part : {colour.r, colour.g, colour.b, colour.a})
                pixels.push_back(std::clamp(part, 0.f, 1.f) * 255);
        }
    Image image;
    image.setPixels(pixels.data(), side, side, false);
    auto* texture = pooled(new Texture);
    texture->initWithImage(image);
    return texture;
}

Texture* glowPicture()
{
    return paint(256, [](float x, float y) {
        // Fades from 1 in the middle to 0 at the distance 1, and is squared for a soft rim:
        // halfway out, the alpha is 0.25. The corners lie beyond 1 and are held at 0.
        float near = std::max(0.f, 1 - std::hypot(x, y));
        return FloatColour(candle.r, candle.g, candle.b, near * near);
    });
}

Texture* lanternPicture()
{
    return paint(256, [](float x, float y) -> FloatColour {
        // Half the width of the body at this height, an ellipse: 0.75 in the middle, and 0 from
        // about 0.71 up or down, where the root would otherwise be of a negative number.
        float edge = 0.75f * std::sqrt(std::max(0.f, 1 - y * y / 0.5f));
        // Taking the absolute value of y twice gives two bands, around 0.68 and -0.68, for the top
        // and the bottom.
        bool cap = std::abs(std::abs(y) - 0.68f) < 0.06f && std::abs(x) < 0.32f;
        bool string = y > 0.7f && std::abs(x) < 0.02f;
        if (cap || string)
            return {0.35f, 0.18f, 0.1f, 1};
        // The alpha rises from 0 to 1 within a sixtieth of the unit, about two pixels here, which
        // smooths the outline.
        float inside = std::clamp((edge - std::abs(x)) * 60, 0.f, 1.f);
        // Dividing by the edge makes the ribs narrow together with the body. The lower limit
        // prevents a division by zero at its tips.
        float rib = 0.85f + 0.15f * std::cos(x / std::max(edge, 0.01f) * 9);
        float light = rib * (1.1f - 0.5f * std::hypot(x, y));
        return {candle.r * light, candle.g * 0.62f * light, candle.b * 0.4f * light, inside};
    });
}

void forever(Node& node, std::vector<Ref<Action>> steps)
{
    node.runAction(RepeatForever::create(Sequence::create(std::move(steps))));
}

/// A lantern that sways in its light.
Node* makeLantern()
{
    auto* lantern = Sprite::create(lanternPicture());
    auto* glow = Sprite::create(glowPicture());
    glow->setPosition(128, 118);
    glow->setScale(2.4f);
    glow->setBlend({GL_ONE, GL_ONE});
    // The menu's "Light" finds the glow by this name.
    lantern->addChild(glow, 1, "glow");
    // Hung by the middle of its upper edge, so that it swings around the end of its string.
    lantern->setAnchorPoint({0.5f, 1});
    lantern->setRotation(-8);
    // Starting at -8, the turn of 16 leads to 8 and the next one back, so the endless repetition
    // doesn't drift.
    forever(*lantern, {RotateBy::create(1.5f, 16), RotateBy::create(1.5f, -16)});
    forever(*glow, {FadeTo::create(0.7f, 170), FadeTo::create(0.9f, 255)});
    return lantern;
}

/// A picture that holds a picture: its child is drawn into one texture, and that one twice into another.
class PictureInPicture : public Node {
public:
    explicit PictureInPicture(Node* child)
        : _inner(RenderTexture::create(side, side)), _outer(RenderTexture::create(2 * side, side)),
          _near(Sprite::create(_inner->texture())), _far(Sprite::create(_inner->texture())),
          _shown(Sprite::create(_outer->texture()))
    {
        // Render textures stand on their heads.
        for (Sprite* sprite : {_near.get(), _far.get(), _shown.get()})
            sprite->setFlippedY(true);
        // The outer texture is 400 by 200, so the centres are at 100 and 300, one in each half.
        _near->setPosition(side / 2, side / 2);
        _far->setPosition(side * 3 / 2, side / 2);
        _far->setScale(0.6f);
        addChild(child);
    }

    void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) override
    {
        uint32_t flags = transformFlags(parentTransform, parentFlags);
        // The inner picture has to be ended before the two sprites that show it are drawn, and
        // these before the outer one ends.
        _outer->begin(dusk);
        _inner->begin({0.16f, 0.2f, 0.38f, 1});
        // Children are drawn only here, from the texture's own origin; the node's place on the
        // screen counts just for the last sprite.
        for (const Ref<Node>& child : getChildren())
            child->visit(renderer, Mat4::identity, flags);
        _inner->end();
        _near->visit(renderer, Mat4::identity, flags);
        _far->visit(renderer, Mat4::identity, flags);
        _outer->end();
        _shown->visit(renderer, modelView(), flags);
    }

private:
    static constexpr int side = 200;
    // Declared before the sprites, because members are initialised in this order and the sprites
    // take the textures.
    Ref<RenderTexture> _inner, _outer;
    Ref<Sprite> _near, _far, _shown;
};

Menu* makeMenu(Node* lantern)
{
    auto item = [](const char* text, MenuItem::Action action) {
        return LabelMenuItem::create(TextLabel::create(text, "", 36), std::move(action));
    };
    // Keeps a plain pointer, so the lantern has to live as long as the menu; makeScene() puts both
    // into one scene.
    Ref<MenuItem> light = item("Light", [lantern](Object*) {
        Node* glow = lantern->getChildByName("glow");
        glow->setVisible(!glow->isVisible());
    });
    Ref<MenuItem> wind = item("Wind", [lantern](Object*) {
        // The two turns cancel out, so a gust leaves no lasting tilt however often it is chosen.
        lantern->runAction(Sequence::create({Eased::create(RotateBy::create(0.4f, 15), SineOut),
                                             Eased::create(RotateBy::create(1.6f, -15), ElasticOut(0.3f))}));
    });
    light->setPosition(-120, -330);
    wind->setPosition(120, -330);
    return Menu::create({light, wind});
}

Scene* makeScene()
{
    Scene* scene = Scene::create();
    scene->addChild(ColourLayer::create({18, 22, 50, 255}));

    auto* title = TextLabel::create("Lanterns · الفَوانيس · 灯笼", "", 56);
    title->setPosition(683, 690);
    title->setFillColor({255, 226, 170, 255});
    title->setShadow({3, -2}, 0.8f, 2);
    scene->addChild(title, 2);

    Node* lantern = makeLantern();
    lantern->setPosition(683, 620);
    lantern->setScale(1.5f);
    scene->addChild(lantern, 1);

    Node* small = makeLantern();
    // Placed for the 200 by 200 picture and not for the screen: it hangs from just below the upper
    // edge, in the middle.
    small->setPosition(100, 190);
    small->setScale(0.6f);
    auto* pictures = new PictureInPicture(small);
    pictures->setPosition(380, 240);
    scene->addChild(pooled(pictures));

    scene->addChild(makeMenu(lantern), 3);
    return scene;
}

} // namespace

bool Demonstration::didLaunch()
{
    Director& director = Director::shared();
    if (!director.view())
        director.setView(View::create("Lanterns"));
    // Asked again because creating the view can fail; then the launch is reported as failed before
    // a scene is built.
    if (!director.view())
        return false;
    director.runWithScene(makeScene());
    director.startLoop();
    return true;
}

void Demonstration::didEnterBackground()
{
    Director::shared().stopLoop();
}

void Demonstration::willEnterForeground()
{
    Director::shared().startLoop();
}

} // namespace desktop
