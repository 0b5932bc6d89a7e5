#pragma once

#include "ui/widgets/Label.h"
#include "ui/widgets/Mirroring.h"

/// What all views of the play-time limit have in common.
namespace zu {

inline Label* makeClockGlyph(float size)
{
    return makeLabel(std::string("\uF017"), fonts::icons, size, colours::white);
}

/// Inside the button, at the end where reading begins.
inline void addClockGlyph(pelio2d::Node& button, float size, float inset)
{
    placeAnchored(button, makeClockGlyph(size), mirroredAnchor({0, 0.5f}),
                  mirrored({inset, middleOf(button).y}, button.getContentSize().width));
}

} // namespace zu
