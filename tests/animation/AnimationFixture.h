/*
 * Sets up a headless host with a running scene for animation tests, opens animations from the test
 * package, and reads back what they drew. Tests call open(), let the animation render, and then
 * ask colourAt() for a place on the stage, which pixel() reads from the animation's texture.
 * glObjects() taken before and after shows whether GL objects were left behind.
 */
#pragma once

#include "animation/Core.h"
#include "animation/gl/HandOver.h"
#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Package.h"

#include <gtest/gtest.h>
#include <memory>
#include <ostream>
#include <string>

namespace pelio2d {
inline std::ostream& operator<<(std::ostream& out, const ByteColour& colour)
{
    // Without int() the bytes would be printed as characters. The operator has to live in the
    // colour's namespace for gtest to find it.
    return out << int(colour.r) << ' ' << int(colour.g) << ' ' << int(colour.b) << ' ' << int(colour.a);
}
} // namespace pelio2d

namespace DUD {

/// Real GL, the package that the content's tools have made, and a look at what animations draw.
class AnimationFixture : public testing::Test {
protected:
    AnimationFixture()
    {
        pelio2d::Package::setFolder(BOOK_TEST_PACKAGE "/");
        pelio2d::Director::shared().setView(pelio2d::View::create("animations"));
        pelio2d::Director::shared().runWithScene(pelio2d::Scene::create());
        host.frames(1);
    }

    static std::unique_ptr<Core> open(const std::string& name, float scale = 2)
    {
        // Stays in scope until the return, so it spans both the making of the animation and the
        // setting of its callbacks.
        HandOver gl;
        auto core = std::make_unique<Core>(name, scale);
        core->setRenderCallbacks(HandOver::toAnimation, HandOver::toEngine);
        return core;
    }

    /// The colour at a place of the stage, in the frame on show.
    static pelio2d::ByteColour colourAt(Core& core, float x, float y)
    {
        const vec2& offset = core.getDaoHandler()->getBoundingOffset(core.getRealLastRenderedFrame() - 1);
        float scale = core.getMultisamplesCount();
        // The texture covers only the frame's bounding box, enlarged by the scale: stage x 30 with
        // an offset of 10 and a scale of 2 is pixel 40.
        return pixel(GLuint(core.getTexture()->getName()), int((x - offset.x) * scale), int((y - offset.y) * scale));
    }

    static pelio2d::ByteColour pixel(GLuint texture, int x, int y)
    {
        GLint outer;
        GLuint framebuffer;
        uint8_t colour[4] = {};
        // The caller's framebuffer is bound again at the end, or later drawing would go to the
        // deleted one.
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &outer);
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, colour);
        glBindFramebuffer(GL_FRAMEBUFFER, GLuint(outer));
        glDeleteFramebuffers(1, &framebuffer);
        return {colour[0], colour[1], colour[2], colour[3]};
    }

    /// Textures, framebuffers, renderbuffers and buffers that exist.
    static int glObjects()
    {
        int count = 0;
        // Each kind has its own names, so one number can count up to four times. Names from 300 on
        // are not seen.
        for (GLuint name = 1; name < 300; ++name)
            count += glIsTexture(name) + glIsFramebuffer(name) + glIsRenderbuffer(name) + glIsBuffer(name);
        return count;
    }

    // Members are built before the constructor's body runs, so the host already stands when the
    // view and scene are made.
    desktop::HeadlessHost host;
};

} // namespace DUD
