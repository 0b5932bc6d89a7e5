/*
 * Carries what is known of GL between the engine's record and the player's cache. The way in fills
 * the cache from the record; the way out writes the cache's present values into the record and
 * then puts back part of the rest. A toAnimation needs its toEngine, or the record goes on
 * describing GL as it was before the player drew.
 */
#include "animation/gl/HandOver.h"

#include "animation/gl/GLState.h"
#include "platform/engine/render/GlRecord.h"

namespace DUD {

using pelio2d::GlRecord;

void HandOver::toAnimation()
{
    const GlRecord& engine = GlRecord::shared();
    constexpr uint32_t unknown = GLState::unknown;
    constexpr uint8_t unknownSwitch = GLState::unknownSwitch;
    uint32_t blend[] = {engine.blend.source, engine.blend.destination};
    // Unknown or null stands where nothing is taken from the record; the cache then asks GL at its
    // first change.
    GL::get()->setState(unknown, engine.vertexArray, unknown, unknown, engine.program, engine.attributes,
                        GLState::Colour, engine.textures.data(), engine.activeUnit, blend, nullptr, unknownSwitch,
                        unknown, unknownSwitch, unknown, unknown, unknown, unknown, unknown, unknown);
}

void HandOver::toEngine()
{
    GlRecord& engine = GlRecord::shared();
    // What the engine keeps no record of.
    uint32_t fbo, renderBuffer, vbo, attachment, blend[2], viewport[4], depthFunc, stencil[6];
    uint8_t depthTest, stencilTest;
    GL::get()->getState(fbo, engine.vertexArray, renderBuffer, vbo, engine.program, engine.attributes, attachment,
                        engine.textures.data(), engine.activeUnit, blend, viewport, depthTest, depthFunc, stencilTest,
                        stencil[0], stencil[1], stencil[2], stencil[3], stencil[4], stencil[5]);
    engine.blend = {blend[0], blend[1]};
    // Vertex array, program, attributes, textures, unit and blending stay as the player left them,
    // because the record has just taken over their values.
    GL::get()->returnState(true, false, true, true, false, false, true, false, false, false, true, true, true, false,
                           false, true);
}

} // namespace DUD
