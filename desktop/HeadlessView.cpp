/*
 * Draws into a framebuffer object in an OpenGL ES 2.0 context that has no surface. open builds the
 * view and calls makeContext, which picks a config, makes the context current and only then goes
 * on to makeFramebuffer, since GL calls need a current context. endContext serves both the
 * destructor and renewContext.
 */
#include "desktop/HeadlessView.h"

#include "platform/engine/render/GlResource.h"
#include "platform/package/Log.h"

#include <EGL/eglext.h>
#include <GLES2/gl2ext.h>

namespace desktop {

using namespace pelio2d;

namespace {

EGLDisplay openDisplay()
{
    auto getDisplay = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    // The surfaceless platform needs no display server; without the extension function the default
    // display has to do.
    EGLDisplay display = getDisplay ? getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr)
                                    : eglGetDisplay(EGL_DEFAULT_DISPLAY);
    return eglInitialize(display, nullptr, nullptr) ? display : EGL_NO_DISPLAY;
}

// Opened once; the driver frees it with the process.
EGLDisplay display()
{
    static const EGLDisplay display = openDisplay();
    return display;
}

// Works on the framebuffer bound at the time. One buffer may serve several attachments.
GLuint attachRenderbuffer(GLenum format, std::initializer_list<GLenum> attachments, const Size& size)
{
    GLuint name = 0;
    glGenRenderbuffers(1, &name);
    glBindRenderbuffer(GL_RENDERBUFFER, name);
    glRenderbufferStorage(GL_RENDERBUFFER, format, size.width, size.height);
    for (GLenum attachment : attachments)
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, name);
    glBindRenderbuffer(GL_RENDERBUFFER, 0);
    return name;
}

} // namespace

std::unique_ptr<HeadlessView> HeadlessView::open(int width, int height, const GlAttributes& attributes,
                                                 std::function<void()> frameDrawn)
{
    std::unique_ptr<HeadlessView> view(new HeadlessView(width, height, attributes, std::move(frameDrawn)));
    if (view->makeContext())
        return view;
    // The view is still alive here, so its destructor has made no EGL calls yet that would replace
    // the error code.
    logError("This machine has no OpenGL ES 2.0 without a window (EGL error 0x%x)", eglGetError());
    return nullptr;
}

HeadlessView::HeadlessView(int width, int height, const GlAttributes& attributes, std::function<void()> frameDrawn)
    : _size(width, height), _attributes(attributes), _frameDrawn(std::move(frameDrawn))
{
}

HeadlessView::~HeadlessView()
{
    endContext();
}

bool HeadlessView::renewContext()
{
    endContext();
    return makeContext();
}

void HeadlessView::swapBuffers()
{
    _frameDrawn();
    // No screen takes the frame, so without this the driver would queue the drawing of all frames, without bound.
    glFinish();
}

bool HeadlessView::makeContext()
{
    // EGL_SURFACE_TYPE defaults to windows, which would rule out configs that can only draw off
    // screen.
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT, EGL_SURFACE_TYPE, EGL_DONT_CARE, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint found = 0;
    if (!eglBindAPI(EGL_OPENGL_ES_API) || !eglChooseConfig(display(), wanted, &config, 1, &found) || !found)
        return false;
    _context = eglCreateContext(display(), config, EGL_NO_CONTEXT, version);
    return _context != EGL_NO_CONTEXT && eglMakeCurrent(display(), EGL_NO_SURFACE, EGL_NO_SURFACE, _context) &&
           makeFramebuffer();
}

bool HeadlessView::makeFramebuffer()
{
    GlResource::contextMade();
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    attachRenderbuffer(GL_RGBA8_OES, {GL_COLOR_ATTACHMENT0}, _size);
    // Depth and stencil share one packed buffer, so asking for either brings both.
    if (_attributes.depth || _attributes.stencil)
        attachRenderbuffer(GL_DEPTH24_STENCIL8_OES, {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT}, _size);
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

void HeadlessView::endContext()
{
    // There is nothing to end when no context was made or it has ended already.
    if (_context == EGL_NO_CONTEXT)
        return;
    GlResource::contextEnds();
    // A context that is still current would not be destroyed until it is released. The framebuffer
    // and its renderbuffers are not deleted one by one, as they go with the context.
    eglMakeCurrent(display(), EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(display(), _context);
    _context = EGL_NO_CONTEXT;
}

} // namespace desktop
