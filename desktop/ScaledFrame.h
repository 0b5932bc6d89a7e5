#pragma once

#include "platform/engine/base/Geometry.h"

#include <GLES2/gl2.h>

namespace desktop {

/// A framebuffer of a fixed size that is shown in a window of any size, in its own proportions between black bars.
///
/// The book lays itself out once, as a phone's screen never changes; so a resized window must not change the frame.
/// Its GL objects end with the context.
class ScaledFrame {
public:
    /// Makes the framebuffer and binds it.
    explicit ScaledFrame(const pelio2d::Size& size);

    /// Draws the frame into the window's framebuffer, and binds its own again.
    void present(const pelio2d::Size& window) const;
    /// Where the frame lies in a window of this size. It keeps its size where it nearly fills the window, since a
    /// picture that is stretched by a few pixels is blurred for nothing.
    static pelio2d::Rect placeIn(const pelio2d::Size& window, const pelio2d::Size& frame);
    /// The largest size of this shape in a window.
    static pelio2d::Size fitInto(const pelio2d::Size& window, const pelio2d::Size& shape);

private:
    pelio2d::Size _size;
    GLuint _framebuffer = 0, _texture = 0, _program = 0;
};

} // namespace desktop
