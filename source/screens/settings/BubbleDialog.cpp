#include "screens/settings/BubbleDialog.h"

#include "platform/engine/scene/NinePatch.h"
#include "platform/engine/scene/Sprite.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

void BubbleDialog::openAt(const Node& button)
{
    setPosition(button.getParent()->toWorld(button.getPosition()));
    open();
}

void BubbleDialog::onTouchEnded(Touch& touch, Event&)
{
    if (!bubble->getBoundingBox().containsPoint(toNode(touch.location())))
        close();
}

void BubbleDialog::addBubble(const Size& size, const Vec2& anchor, const Vec2& position)
{
    bubble = NinePatch::create("images/settings/bubble_text.png", {}, {15, 15, 152, 152});
    if (!bubble)
        bubble = Node::create();
    bubble->setName("bubble");
    bubble->setContentSize(size);
    placeAnchored(*this, bubble.get(), mirroredAnchor(anchor), mirrored(position));
}

void BubbleDialog::addArrow(const Vec2& position, float rotation)
{
    if (Sprite* arrow = placeAnchored(*bubble, Sprite::create("images/settings/bubble_arrow.png"), {0.5f, 1}, position))
        arrow->setRotation(rotation);
}

} // namespace zu
