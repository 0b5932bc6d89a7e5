/*
 * Clips through two queued commands, so the scissor changes when the frame is drawn and not during
 * the visit. apply saves the GL state that restore puts back, and the object must live until both
 * have run.
 */
#include "platform/engine/render/ScissorClip.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/Renderer.h"

#include <algorithm>

namespace pelio2d {

ScissorClip::ScissorClip()
{
    _begin.function = [this] { apply(); };
    _end.function = [this] { restore(); };
}

void ScissorClip::begin(Renderer& renderer, const Rect& area)
{
    _area = area;
    renderer.add(&_begin);
}

void ScissorClip::end(Renderer& renderer)
{
    renderer.add(&_end);
}

void ScissorClip::apply()
{
    _wasClipping = glIsEnabled(GL_SCISSOR_TEST);
    glGetIntegerv(GL_SCISSOR_BOX, _outer.data());
    glEnable(GL_SCISSOR_TEST);
    Director::shared().view()->setScissor(_area);
    if (!_wasClipping)
        return;
    Box own;
    glGetIntegerv(GL_SCISSOR_BOX, own.data());
    // An outer box of 0, 0, 100, 100 and an own one of 80, 20, 50, 50 leave 80, 20, 20, 50. Boxes
    // that do not meet get size 0, as GL refuses a negative one.
    const GLint left = std::max(own[0], _outer[0]), right = std::min(own[0] + own[2], _outer[0] + _outer[2]);
    const GLint bottom = std::max(own[1], _outer[1]), top = std::min(own[1] + own[3], _outer[1] + _outer[3]);
    glScissor(left, bottom, std::max(right - left, 0), std::max(top - bottom, 0));
}

void ScissorClip::restore()
{
    glScissor(_outer[0], _outer[1], _outer[2], _outer[3]);
    if (!_wasClipping)
        glDisable(GL_SCISSOR_TEST);
}

} // namespace pelio2d
