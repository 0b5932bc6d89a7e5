/*
 * Turns a layer into a touch area by switching the layer's own touch handling on at entrance and
 * off at exit. Began and ended touches run through the base class, whose static holder is shared
 * by the nodes of this class but not with other widget classes.
 */
#include "ui/widgets/TouchableNode.h"

#include "platform/engine/scene/ColourLayer.h"
#include "platform/package/Log.h"

namespace zu {

using namespace pelio2d;

TouchableNode* TouchableNode::create(SenderCallback begin, SenderCallback end)
{
    auto* node = pooled(new TouchableNode(std::move(begin), std::move(end)));
    return node->init() ? node : nullptr;
}

Rect TouchableNode::rect() const
{
    const Vec2 extent(getContentSize().width * getScaleX(), getContentSize().height * getScaleY());
    return {getPosition() - extent * 0.5f, extent};
}

void TouchableNode::showArea(bool show)
{
    if (!show)
        return;
    logLine("visit arrea");
    // A layer lies with its corner at its position, the touched area with its centre.
    const Vec2 corner = (ignoresAnchor() ? Vec2() : getAnchorPointInPoints()) - middleOf(*this);
    // With content of 100 by 60 and the anchor at the lower left, the corner is (-50, -30).
    place(*this, ColourLayer::create({125, 0, 0, 150}, getContentSize()), corner);
}

void TouchableNode::onEnter()
{
    Layer::onEnter();
    touchDisabled = nullptr;
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
}

void TouchableNode::onExit()
{
    Layer::onExit();
    setTouchEnabled(false);
    // Clears the hold only if it is this node's, so another node's touch goes on.
    releaseTouch();
}

} // namespace zu
