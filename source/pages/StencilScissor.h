#pragma once

#include "platform/engine/render/Texture.h"

#include <GLES2/gl2.h>

/// Clips to a rectangle through the stencil buffer, so that the clip turns and grows with the node.
///
/// There is one rectangle at a time: a new one replaces it, and empties the stencil buffer. GL's state is kept by the
/// first `enable` and put back by `disable`.
class StencilScissor {
public:
    /// In the coordinates of the program that is current, which must be that of document nodes or draw as it does.
    static void enable(float x, float y, float width, float height);
    static void disable();

    /// One white pixel, kept for the life of the process.
    static pelio2d::Texture* dotTexture();

private:
    struct State {
        GLboolean test;
        GLint writeMask, function, reference, valueMask, fail, depthFail, depthPass;
    };

    static State currentState();

    inline static bool enabled = false;
    inline static State state;
};
