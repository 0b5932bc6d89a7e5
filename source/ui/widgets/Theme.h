#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/scene/Node.h"

/// What the framework's widgets and dialogs have in common.
namespace zu {

namespace colours {
constexpr pelio2d::RgbColour teal{0, 167, 181}, grey{153, 153, 153}, text{85, 85, 85}, white{255, 255, 255};
/// Progress and its buttons; play time; a service that failed.
constexpr pelio2d::RgbColour green{100, 167, 11}, orange{255, 130, 0}, darkRed{120, 0, 0};
} // namespace colours

/// All but `icons` go through `getFont`.
namespace fonts {
constexpr auto display = "zufonts/RADodOzed-Bold.ttf", displayRegular = "zufonts/RADodOzed-Regular.ttf";
constexpr auto body = "zufonts/NotoSans-Regular.ttf", bodyBold = "zufonts/NotoSans-Bold.ttf";
constexpr auto icons = "zufonts/fontawesome-webfont.ttf";
} // namespace fonts

/// Receives the item or node that was touched.
using SenderCallback = std::function<void(pelio2d::Object* sender)>;
/// Skips an empty callback. The callback may replace itself, and the sender lives until it has returned.
void callBack(SenderCallback callback, pelio2d::Object* sender);

void playClick();

bool isPhone();
template <class T>
T phoneOrTablet(T phone, T tablet)
{
    return isPhone() ? phone : tablet;
}

/// In the node's own space.
pelio2d::Vec2 middleOf(const pelio2d::Node& node);

/// Adds the child at that position and returns it. A null child, whose picture or font is missing, is left out.
template <class T>
T* place(pelio2d::Node& parent, T* child, const pelio2d::Vec2& position, int z = 0)
{
    if (child) {
        child->setPosition(position);
        parent.addChild(child, z);
    }
    return child;
}

} // namespace zu
