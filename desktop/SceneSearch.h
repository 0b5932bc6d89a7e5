#pragma once

#include "platform/engine/scene/Node.h"

#include <functional>
#include <string>

/// Finds things on the screen by name, so that recorded input and tests need no coordinates.
namespace desktop {

/// The visible node of the running scene that satisfies the test and is drawn last; null when there is none.
pelio2d::Node* findNode(const std::function<bool(pelio2d::Node&)>& test);
/// By the node's name, or by the text of a label.
pelio2d::Node* findNode(const std::string& nameOrText);
/// In world space.
pelio2d::Vec2 centreOf(const pelio2d::Node& node);

} // namespace desktop
