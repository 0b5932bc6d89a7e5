#pragma once

#include <GLES2/gl2.h>

namespace pelio2d {

/// What GL multiplies the new colour and the present one with. The pair (one, zero) is plain
/// overwriting, for which blending is switched off.
struct BlendFactors {
    GLenum source = GL_ONE;
    GLenum destination = GL_ZERO;

    static const BlendFactors premultiplied;
    static const BlendFactors straight;

    constexpr bool operator==(BlendFactors other) const
    {
        return source == other.source && destination == other.destination;
    }
    constexpr bool operator!=(BlendFactors other) const { return !(*this == other); }
};

inline constexpr BlendFactors BlendFactors::premultiplied{GL_ONE, GL_ONE_MINUS_SRC_ALPHA};
inline constexpr BlendFactors BlendFactors::straight{GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA};

} // namespace pelio2d
