#pragma once

#include "platform/engine/actions/Actions.h"

namespace zu {

/// One beat of a button that asks for attention: a tenth larger than this scale, and back.
inline pelio2d::Action* pulseAround(float scale)
{
    constexpr float seconds = 0.4f;
    return pelio2d::Sequence::create(
        {pelio2d::ScaleTo::create(seconds, 1.1f * scale), pelio2d::ScaleTo::create(seconds, scale)});
}

} // namespace zu
