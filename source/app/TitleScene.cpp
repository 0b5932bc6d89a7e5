/*
 * Builds the title screen: a background picture, three swinging lanterns that light up in turn,
 * and the book's name. Positions are given as distances from the side where lines begin, and
 * `place` mirrors them for right-to-left languages. A picture or label that cannot be made is left
 * out, and the scene still appears.
 */
#include "app/TitleScene.h"

#include "core/Shared.h"
#include "core/Translator.h"
#include "core/Utilities.h"
#include "platform/engine/Actions.h"
#include "platform/engine/Director.h"
#include "platform/engine/Sprite.h"
#include "platform/engine/TextLabel.h"

namespace zu {

using namespace pelio2d;

TitleScene* TitleScene::create()
{
    auto* scene = pooled(new TitleScene);
    return scene->init() ? scene : nullptr;
}

bool TitleScene::init()
{
    if (!Scene::init())
        return false;
    const Size stage = getContentSize();
    Sprite* village = Sprite::create("scenery/menu.png");
    // The picture is mirrored as well, so that the gate stays under the lanterns.
    if (village)
        village->setFlippedX(Shared::isRtlActive());
    place(village, stage.width / 2, stage.height / 2);

    // From the lintel of the gate.
    hang(540, 560, 0.55f, 0.4f);
    // The delays of 0.4, 0.9 and 1.4 seconds light the lanterns half a second apart.
    hang(683, 572, 0.8f, 0.9f);
    hang(826, 560, 0.55f, 1.4f);

    constexpr float margin = 190, size = 92;
    const std::string name = tr["MAINPAGE_TITLE"].getText();
    TextLabel* title = TextLabel::create(name, getFont("zufonts/RADodOzed-Bold.ttf"), size);
    if (title) {
        title->setFillColor({255, 222, 150, 255});
        title->setShadow({0, -4}, 0.6f, 6);
        // The anchor is the edge where the text begins, so a long name grows away from the margin.
        title->setAnchorPoint({Shared::isRtlActive() ? 1.f : 0.f, 0.5f});
    }
    // Wide screens cut the upper edge.
    place(title, margin, pelio2d::Director::shared().visibleArea().getMaxY() - 100);
    return true;
}

void TitleScene::place(Node* node, float fromStart, float y)
{
    if (!node)
        return;
    // In a stage 1000 wide, a distance of 190 gives x = 190, or 1000 - 190 = 810 from right to
    // left.
    node->setPosition(Shared::isRtlActive() ? getContentSize().width - fromStart : fromStart, y);
    addChild(node);
}

void TitleScene::hang(float fromStart, float y, float scale, float seconds)
{
    Sprite* lantern = Sprite::create("things/lantern_dark.png");
    Sprite* light = Sprite::create("things/lantern.png");
    if (!lantern || !light)
        return;
    const float swing = Shared::isRtlActive() ? -5 : 5;
    // Close to the top edge, so that the lantern swings from where it hangs.
    lantern->setAnchorPoint({0.5f, 0.94f});
    lantern->setScale(scale);
    // Starts at -5 degrees, turns by 10 to +5 and then back by 10. Each round ends where it began,
    // so the repetition does not jump.
    lantern->setRotation(-swing);
    lantern->runAction(
        RepeatForever::create(Sequence::create({Eased::create(RotateBy::create(2, 2 * swing), SineOut),
                                                Eased::create(RotateBy::create(2, -2 * swing), SineOut)})));
    light->setPosition(lantern->getContentSize().width / 2, lantern->getContentSize().height / 2);
    light->setOpacity(0);
    light->runAction(Sequence::create({Delay::create(seconds), FadeIn::create(0.6f)}));
    // As a child, the light takes on the lantern's scale and swing.
    lantern->addChild(light);
    place(lantern, fromStart, y);
}

} // namespace zu
