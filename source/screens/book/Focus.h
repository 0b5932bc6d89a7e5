#pragma once

#include "platform/engine/actions/Actions.h"
#include "platform/engine/scene/Node.h"

/// Slides the marker of the keys onto a target, and fits it to the target's size.
inline void moveFocus(pelio2d::Node& focus, const pelio2d::Vec2& position, const pelio2d::Size& size)
{
    constexpr float seconds = 0.1f, margin = 10;
    focus.runAction(pelio2d::MoveTo::create(seconds, position));
    focus.setScale((size.width + margin) / focus.getContentSize().width,
                   (size.height + margin) / focus.getContentSize().height);
}
