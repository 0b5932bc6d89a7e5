#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Mat4.h"
#include "platform/engine/render/Image.h"

#include <GLES2/gl2.h>
#include <array>

namespace pelio2d {

/// Where drawing goes: the framebuffer, with the viewport, projection and clip that belong to it.
class DrawTarget {
public:
    /// Begins to draw to the framebuffer that is bound: no clip, and no depth test.
    static void begin(const Rect& viewport, const Mat4& projection);
    /// Clears depth and stencil, and the picture unless it is to stay. Leaves all masks open.
    static void clear(const FloatColour* colourOrNull);
    static const Mat4& projection();
    /// What the bound framebuffer shows, from its lower left corner on, upright.
    static Image picture(int width, int height, bool premultiplied);

    /// Puts back at the end of its scope what was in force at the beginning.
    class Guard {
    public:
        Guard();
        ~Guard();
        Guard(const Guard&) = delete;
        Guard& operator=(const Guard&) = delete;

    private:
        struct Stencil {
            GLint function, reference, valueMask, fail, depthFail, depthPass, writeMask;
        };

        GLint _framebuffer;
        std::array<GLint, 4> _viewport, _scissor;
        std::array<GLboolean, 3> _tests;
        std::array<GLboolean, 4> _colourMask;
        GLboolean _depthMask;
        Stencil _front, _back;
        Mat4 _projection;
    };
};

} // namespace pelio2d
