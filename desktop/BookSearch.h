#pragma once

#include "platform/engine/base/Geometry.h"

#include <optional>
#include <string>

namespace desktop {

/// The centre, in world space, of what recorded input calls a target: "#id" is an element of a page; anything else is
/// the name of a node, or the text or translation key of a label. Nothing while it is hidden, outside the screen, a
/// disabled button or on a page that takes no touches.
///
/// "*7" is for random input: number 7 of all buttons, named nodes and elements with an id or an "onclick", counted
/// from the topmost, and round again when there are fewer. "#*7" counts only the elements.
std::optional<pelio2d::Vec2> locateInBook(const std::string& target);

/// Whether the keyboard writes into a field that is hidden, below a dialog, or on a page that takes no touches.
bool isTypingHidden();

} // namespace desktop
