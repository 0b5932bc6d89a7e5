/*
 * Shows the engine's basics in one scene: a title, a postcard drawn through two nested render
 * textures, and two lanterns in a menu. `makeScene` runs when the entry is opened, and measures
 * title and lanterns from the upper edge of the visible area. The postcard's lantern and those in
 * the menu share one endless swaying action. `Postcard` draws its own parts in `visit`, in a fixed
 * order: lantern into picture, picture and words into card, card onto the screen.
 */
#include "desktop/gallery/Gallery.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/RenderTexture.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/engine/widgets/Menu.h"
#include "platform/engine/widgets/SpriteMenuItem.h"
#include "platform/engine/widgets/ToggleMenuItem.h"

#include <vector>

using namespace pelio2d;

namespace {

void forever(Node& node, std::vector<Ref<Action>> steps)
{
    node.runAction(RepeatForever::create(Sequence::create(std::move(steps))));
}

/// Hangs from its upper end and sways.
void sway(Node& node)
{
    node.setAnchorPoint({0.5f, 1});
    // The swing goes from -6 to 6 degrees and back. The two turns cancel out, 12 - 12 = 0, so the
    // endless repeat doesn't drift.
    node.setRotation(-6);
    forever(node,
            {Eased::create(RotateBy::create(1.5f, 12), SineOut), Eased::create(RotateBy::create(1.5f, -12), SineOut)});
}

/// A card with a picture on it: what moves in the picture is drawn into one texture, and that into the card's.
class Postcard : public Node {
public:
    Postcard() : _picture(RenderTexture::create(180, 180)), _card(RenderTexture::create(300, 200))
    {
        _lantern = Sprite::create("things/lantern.png");
        _lantern->setPosition(90, 180);
        _lantern->setScale(0.5f);
        sway(*_lantern);
        // Only the lantern becomes a child. The other parts are held by their `Ref`s and are drawn
        // through `visit` alone.
        addChild(_lantern);

        _shownPicture = Sprite::create(_picture->texture());
        // Centred at 100, the 180-wide picture covers 10 to 190 of the card.
        _shownPicture->setPosition(100, 100);
        _shownCard = Sprite::create(_card->texture());
        // The rows of a render texture run upwards, so a plain sprite shows it upside down.
        _shownPicture->setFlippedY(true);
        _shownCard->setFlippedY(true);
        _words = TextLabel::create("Good\nnight", "", 30, {100, 0}, HorizontalAlignment::Centre);
        _words->setFillColor({90, 50, 40, 255});
        _words->setPosition(245, 100);
    }

    // Takes the place of the inherited drawing, which would put the lantern straight on the
    // screen. Parts inside the textures use the identity matrix, as their positions count from the
    // texture's own corner. The node's position and tilt enter once, through `modelView()`, with
    // the finished card.
    void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) override
    {
        uint32_t flags = transformFlags(parentTransform, parentFlags);
        _card->begin({1, 0.96f, 0.86f, 1});
        // Opened while the card is still the target; after its `end()` drawing goes to the card
        // again.
        _picture->begin({0.2f, 0.17f, 0.4f, 1});
        _lantern->visit(renderer, Mat4::identity, flags);
        _picture->end();
        _shownPicture->visit(renderer, Mat4::identity, flags);
        _words->visit(renderer, Mat4::identity, flags);
        _card->end();
        _shownCard->visit(renderer, modelView(), flags);
    }

private:
    Ref<RenderTexture> _picture, _card;
    Ref<Sprite> _lantern, _shownPicture, _shownCard;
    Ref<TextLabel> _words;
};

/// A tap lights it or puts it out.
MenuItem* makeLantern(float x, float y)
{
    auto look = [&](const char* file) -> Ref<MenuItem> {
        return SpriteMenuItem::create(Sprite::create(file), nullptr, nullptr, {});
    };
    MenuItem* lantern = ToggleMenuItem::create({look("things/lantern.png"), look("things/lantern_dark.png")}, {});
    lantern->setScale(0.7f);
    lantern->setPosition(x, y);
    sway(*lantern);
    return lantern;
}

Scene* makeScene()
{
    Scene* scene = gallery::sceneWith();
    // Wide screens cut the upper edge.
    const float top = Director::shared().visibleArea().getMaxY();

    auto* title = TextLabel::create("Lanterns · الفَوانيس · 灯笼", "", 48);
    title->setPosition(683, top - 55);
    title->setFillColor({255, 226, 170, 255});
    title->setShadow({3, -2}, 0.8f, 2);
    scene->addChild(title, 2);

    auto* card = pooled(new Postcard);
    card->setPosition(360, 480);
    card->setRotation(-5);
    scene->addChild(card);

    scene->addChild(Menu::create({makeLantern(0, top - 500), makeLantern(190, top - 500)}), 1);
    return scene;
}

const gallery::Entry entry("engine", "Sprites, actions, labels and nested render textures; tap a lantern", makeScene);

} // namespace
