#pragma once

#include "platform/engine/base/Host.h"
#include "platform/engine/base/View.h"

#include <EGL/egl.h>
#include <GLES2/gl2.h>
#include <functional>

namespace desktop {

/// A framebuffer of the frame size in a context without a surface.
class HeadlessView : public pelio2d::View {
public:
    static std::unique_ptr<HeadlessView> open(int width, int height, const pelio2d::GlAttributes& attributes,
                                              std::function<void()> frameDrawn);
    ~HeadlessView() override;

    /// Replaces the context by a new one, in which nothing of the old one is left.
    bool renewContext();

    pelio2d::Size frameSize() const override { return _size; }
    void swapBuffers() override;

private:
    HeadlessView(int width, int height, const pelio2d::GlAttributes& attributes, std::function<void()> frameDrawn);
    bool makeContext();
    bool makeFramebuffer();
    void endContext();

    pelio2d::Size _size;
    pelio2d::GlAttributes _attributes;
    std::function<void()> _frameDrawn;
    EGLContext _context = EGL_NO_CONTEXT;
};

} // namespace desktop
