/*
 * Converts between frame pixels and design units, using one scale and an equal cut on opposite
 * sides. The scale is computed from the current frame size at each call, so a resized frame needs
 * no update here.
 */
#include "platform/engine/base/View.h"

#include <GLES2/gl2.h>
#include <string_view>

namespace pelio2d {

namespace {
GlAttributes contextAttributes;
}

void View::setAttributes(const GlAttributes& attributes)
{
    contextAttributes = attributes;
}

std::unique_ptr<View> View::create(const std::string& title)
{
    Host* host = Host::current();
    return host ? host->openView(title, contextAttributes) : nullptr;
}

float View::scaleX() const
{
    const Size frame = frameSize();
    // The larger ratio covers the frame. For a design of 1366 x 768 on 2048 x 1536 pixels it is 2,
    // so 1024 x 768 units are visible from x = 171, and the viewport starts at pixel -342.
    return std::max(frame.width / design.width, frame.height / design.height);
}

Rect View::visibleArea() const
{
    const Size visible = frameSize() / scaleX();
    const Size cut = design - visible;
    return {{cut.width / 2, cut.height / 2}, visible};
}

Rect View::viewport() const
{
    const Size whole = design * scaleX();
    const Size cut = whole - frameSize();
    return {{-cut.width / 2, -cut.height / 2}, whole};
}

void View::setScissor(const Rect& area) const
{
    // Edges are rounded, not sizes, so that areas that touch neither overlap nor leave a gap.
    const float scale = scaleX();
    const Vec2 corner = viewport().origin;
    const auto left = std::lround(corner.x + area.getMinX() * scale);
    const auto right = std::lround(corner.x + area.getMaxX() * scale);
    const auto bottom = std::lround(corner.y + area.getMinY() * scale);
    const auto top = std::lround(corner.y + area.getMaxY() * scale);
    // OpenGL rejects negative sizes, so an inverted area becomes an empty one.
    glScissor(GLint(left), GLint(bottom), GLsizei(std::max(right - left, 0l)), GLsizei(std::max(top - bottom, 0l)));
}

Vec2 View::toWorld(const Vec2& viewLocation) const
{
    return {viewLocation.x, design.height - viewLocation.y};
}

Vec2 View::toViewLocation(const Vec2& framePixel) const
{
    // The cut is the same at top and bottom, so this corner serves for y down as well.
    const Vec2 corner = viewport().origin;
    return (framePixel - corner) * (1 / scaleX());
}

namespace {

bool hasExtension(std::string_view name)
{
    const auto* all = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    std::string_view rest = all ? all : "";
    while (!rest.empty()) {
        const size_t end = std::min(rest.find(' '), rest.size());
        // Whole names are compared, since one extension's name may be the beginning of another's.
        if (rest.substr(0, end) == name)
            return true;
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return false;
}

} // namespace

bool View::hasAnyTextureSize() const
{
    return hasExtension("GL_OES_texture_npot");
}

} // namespace pelio2d
