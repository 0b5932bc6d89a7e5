#pragma once

#include "ui/widgets/Button9png.h"

namespace zu {

/// The round button of the dialogs, in its phone or tablet form, around a label. Null without its picture.
Button9png* makeTextButton(pelio2d::TextLabel* label, const pelio2d::RgbColour& colour, const pelio2d::Vec2& margin,
                           SenderCallback callback, const pelio2d::Vec2& labelOffset = {});

} // namespace zu
