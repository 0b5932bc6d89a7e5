/*
 * Keeps a shadow of the GL state, so that drawing makes the calls that change something and the
 * host can have its own state back. An item holds `saved`, the value found at first, and
 * `current`, the value last set. A setter asks for a value it doesn't know yet, compares, and
 * calls GL on a difference; `returnState` then undoes the differences that the caller chooses. The
 * shadow holds while nobody changes these items behind its back: after foreign GL calls, `forgot`
 * or `setState` has to come before the next setter.
 */
#include "animation/gl/GLState.h"

#include "platform/engine/render/GlRecord.h"

#include <GLES2/gl2.h>
#include <algorithm>

namespace DUD {

using pelio2d::GlRecord;

GLState GL::state;

namespace {

// Factors one and zero give source * 1 + target * 0, the same picture as no blending, so this pair
// stands for the switched-off state.
constexpr std::array<uint32_t, 2> blendingOff{GL_ONE, GL_ZERO};

uint32_t ask(GLenum query)
{
    GLint value = 0;
    glGetIntegerv(query, &value);
    return uint32_t(value);
}

void bindFramebuffer(uint32_t name)
{
    glBindFramebuffer(GL_FRAMEBUFFER, name);
}

void bindRenderbuffer(uint32_t name)
{
    glBindRenderbuffer(GL_RENDERBUFFER, name);
}

void bindArrayBuffer(uint32_t name)
{
    glBindBuffer(GL_ARRAY_BUFFER, name);
}

/// The engine knows the entry point, and whether there is one.
void bindVertexArray(uint32_t name)
{
    GlRecord::shared().bindVertexArray(name);
}

void setCapability(GLenum capability, bool on)
{
    if (on)
        glEnable(capability);
    else
        glDisable(capability);
}

void setVertexAttrib(int index, bool on)
{
    if (on)
        glEnableVertexAttribArray(index);
    else
        glDisableVertexAttribArray(index);
}

template <size_t Count>
std::array<uint32_t, Count> filled(uint32_t value)
{
    std::array<uint32_t, Count> values;
    values.fill(value);
    return values;
}

template <size_t Count>
std::array<uint32_t, Count> copied(const uint32_t* from)
{
    // Without an array the values stay unknown, and the setters ask GL for them later.
    auto values = filled<Count>(GLState::unknown);
    if (from)
        std::copy_n(from, Count, values.begin());
    return values;
}

/// The values of one item are learnt together, and the later ones may look like the marker: stencil masks do.
template <size_t Count>
bool isKnown(const std::array<uint32_t, Count>& values)
{
    return values[0] != GLState::unknown;
}

} // namespace

void GLState::forgot()
{
    for (Binding* item :
         {&_fbo, &_vao, &_renderBuffer, &_vbo, &_program, &_vertexAttribs, &_attachment, &_activeTexture, &_depthFunc})
        item->set(unknown);
    _textures.set(filled<units>(unknown));
    _blend = {blendingOff, filled<2>(unknown)};
    _viewportKnown = false;
    _stencilFunc.set(filled<3>(unknown));
    _stencilOperation.set(filled<3>(unknown));
    _stencilTest.set(unknownSwitch);
    _depthTest.set(unknownSwitch);
}

template <class Call>
void GLState::change(Binding& item, uint32_t query, uint32_t value, Call call)
{
    // The value found is kept as `saved` before the first change, and is what `returnState` goes
    // back to.
    if (item.saved == unknown)
        item.set(ask(query));
    if (item.current == value)
        return;
    // Set before the call, because the call given by `bind` may put another name here.
    item.current = value;
    call(value);
}

template <class Call>
void GLState::bind(Binding& item, uint32_t query, uint32_t name, Call call)
{
    // Zero means the host's object, not none. With 5 saved and 7 bound, a wanted 0 differs from 7,
    // so 5 is bound and noted as current.
    change(item, query, name, [&](uint32_t wanted) {
        item.current = wanted ? wanted : item.saved;
        call(item.current);
    });
}

void GLState::useProgram(int program)
{
    // Goes through `change` and not `bind`, so 0 really leaves no program in use.
    change(_program, GL_CURRENT_PROGRAM, program, glUseProgram);
}

void GLState::bindVAO(int name)
{
    // The engine's record answers instead of GL, so the query of 0 below isn't used.
    if (_vao.saved == unknown)
        _vao.set(GlRecord::shared().vertexArray);
    bind(_vao, 0, name, bindVertexArray);
}

void GLState::bindVBO(int name)
{
    bind(_vbo, GL_ARRAY_BUFFER_BINDING, name, bindArrayBuffer);
}

void GLState::bindFBO(int name)
{
    bind(_fbo, GL_FRAMEBUFFER_BINDING, name, bindFramebuffer);
}

void GLState::bindRenderBuffer(int name)
{
    bind(_renderBuffer, GL_RENDERBUFFER_BINDING, name, bindRenderbuffer);
}

void GLState::bindPlainMemory()
{
    // For vertex data in plain memory no buffer may be bound. `bind` would take the 0 for the
    // saved buffer, hence `change`.
    change(_vbo, GL_ARRAY_BUFFER_BINDING, 0, bindArrayBuffer);
    if (_vao.saved == unknown)
        _vao.set(GlRecord::shared().vertexArray);
    if (_vao.current == 0)
        return;
    // Each vertex array has enabled attributes of its own.
    learnVertexAttribs();
    _vao.current = 0;
    bindVertexArray(0);
    // Array 0 brings its own mask, known from the engine's record. `saved` keeps the mask of the
    // earlier array, which is why it was learnt before the switch.
    _vertexAttribs.current = GlRecord::shared().attributes;
}

void GLState::activeTexture(int unit)
{
    // Takes the GL constant, GL_TEXTURE0 + n, while `bindTexture` takes the plain n.
    change(_activeTexture, GL_ACTIVE_TEXTURE, unit, glActiveTexture);
}

void GLState::bindTexture(int texture, int unit)
{
    // Comes first because both the question and the binding below concern the active unit. `unit`
    // indexes the arrays, so it must lie between 0 and `units` - 1.
    activeTexture(GL_TEXTURE0 + unit);
    if (_textures.saved[unit] == unknown)
        _textures.saved[unit] = _textures.current[unit] = ask(GL_TEXTURE_BINDING_2D);
    if (_textures.current[unit] == uint32_t(texture))
        return;
    _textures.current[unit] = texture;
    // A texture of -1 binds nothing but is noted, so the next real name is bound even if GL still
    // holds it.
    if (texture != -1)
        glBindTexture(GL_TEXTURE_2D, texture);
}

void GLState::depthFunc(uint32_t function)
{
    change(_depthFunc, GL_DEPTH_FUNC, function, glDepthFunc);
}

void GLState::blendFunc(int source, int destination)
{
    const std::array<uint32_t, 2> wanted{uint32_t(source), uint32_t(destination)};
    // The factors alone don't tell whether they are in use.
    if (!isKnown(_blend.current))
        _blend.set(glIsEnabled(GL_BLEND) ? std::array{ask(GL_BLEND_SRC_ALPHA), ask(GL_BLEND_DST_ALPHA)} : blendingOff);
    if (_blend.current == wanted)
        return;

    if (wanted == blendingOff) {
        glDisable(GL_BLEND);
    } else {
        // Going from one pair of factors to another needs no switch; coming from the off state
        // needs both calls.
        if (_blend.current == blendingOff)
            glEnable(GL_BLEND);
        glBlendFunc(source, destination);
    }
    _blend.current = wanted;
}

void GLState::learnVertexAttribs()
{
    if (_vertexAttribs.saved != unknown)
        return;
    // Bounded by 16 because the loops that set and restore the mask go no further. With attributes
    // 0 and 2 enabled the mask is 5.
    static const int count = int(std::min(ask(GL_MAX_VERTEX_ATTRIBS), 16u));
    uint32_t mask = 0;
    for (int index = 0; index < count; ++index) {
        GLint on = 0;
        glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &on);
        mask |= uint32_t(on != 0) << index;
    }
    _vertexAttribs.set(mask);
}

void GLState::enableVertexAttribs(uint32_t mask)
{
    learnVertexAttribs();
    // From mask 5 to mask 3 the bits differ in 6: attribute 1 is enabled, 2 is disabled and 0 is
    // left alone.
    for (int index = 0; index < 16; ++index)
        if ((mask ^ _vertexAttribs.current) >> index & 1)
            setVertexAttrib(index, mask >> index & 1);
    _vertexAttribs.current = mask;
}

// GL's clears obey these masks too, so a buffer must be made writable here before it can be
// cleared.
void GLState::setAttachment(uint32_t mask)
{
    if (_attachment.saved == unknown) {
        GLboolean colour[4], depth;
        glGetBooleanv(GL_COLOR_WRITEMASK, colour);
        glGetBooleanv(GL_DEPTH_WRITEMASK, &depth);
        // Colour counts as writable when all four channels are. Of the stencil mask the low 8 bits
        // decide, since GL may report more: 255 counts, 127 doesn't.
        _attachment.set((colour[0] && colour[1] && colour[2] && colour[3] ? Colour : 0) |
                        ((ask(GL_STENCIL_WRITEMASK) & 255) == 255 ? Stencil : 0) | (depth ? Depth : 0));
    }
    uint32_t differs = mask ^ _attachment.current;
    if (differs & Colour) {
        GLboolean on = (mask & Colour) != 0;
        glColorMask(on, on, on, on);
    }
    if (differs & Stencil)
        glStencilMask(mask & Stencil ? 255 : 0);
    if (differs & Depth)
        glDepthMask((mask & Depth) != 0);
    _attachment.current = mask;
}

void GLState::setViewport(int x, int y, int width, int height)
{
    if (!_viewportKnown) {
        GLint viewport[4];
        glGetIntegerv(GL_VIEWPORT, viewport);
        std::copy_n(viewport, 4, _viewport.saved.begin());
        _viewport.current = _viewport.saved;
        _viewportKnown = true;
    }
    // Kept unsigned, a negative corner survives: -5 becomes 4294967291 and turns back into -5 when
    // `returnState` hands it to GL.
    std::array<uint32_t, 4> wanted{uint32_t(x), uint32_t(y), uint32_t(width), uint32_t(height)};
    if (_viewport.current == wanted)
        return;
    _viewport.current = wanted;
    glViewport(x, y, width, height);
}

void GLState::enable(Item<uint8_t>& item, uint32_t capability, uint8_t on)
{
    if (item.saved == unknownSwitch)
        item.set(glIsEnabled(capability));
    // `on` should be 0 or 1, as GL's answer is; another true value would cost a needless call.
    if (item.current == on)
        return;
    item.current = on;
    setCapability(capability, on);
}

void GLState::enableDepthTest(uint8_t on)
{
    enable(_depthTest, GL_DEPTH_TEST, on);
}

void GLState::enableStencilTest(uint8_t on)
{
    enable(_stencilTest, GL_STENCIL_TEST, on);
}

void GLState::setStencilFunc(uint32_t function, int reference, uint32_t mask)
{
    if (!isKnown(_stencilFunc.saved))
        _stencilFunc.set({ask(GL_STENCIL_FUNC), ask(GL_STENCIL_REF), ask(GL_STENCIL_VALUE_MASK)});
    // One GL call sets all three, so a difference in one of them sends them together.
    Triple wanted{function, uint32_t(reference), mask};
    if (_stencilFunc.current == wanted)
        return;
    _stencilFunc.current = wanted;
    glStencilFunc(function, reference, mask);
}

void GLState::setStencilOperation(uint32_t fail, uint32_t depthFail, uint32_t depthPass)
{
    if (!isKnown(_stencilOperation.saved))
        _stencilOperation.set({ask(GL_STENCIL_FAIL), ask(GL_STENCIL_PASS_DEPTH_FAIL), ask(GL_STENCIL_PASS_DEPTH_PASS)});
    Triple wanted{fail, depthFail, depthPass};
    if (_stencilOperation.current == wanted)
        return;
    _stencilOperation.current = wanted;
    glStencilOp(fail, depthFail, depthPass);
}

void GLState::textureDeleted(uint32_t name)
{
    // GL unbinds a deleted texture and may give its name to a new one. Left here, the old name
    // would make `bindTexture` skip binding the new texture, and `returnState` bind a name that is
    // gone.
    for (auto* bound : {&_textures.current, &_textures.saved, &GlRecord::shared().textures})
        std::replace(bound->begin(), bound->end(), name, 0u);
}

void GLState::setState(uint32_t fbo, uint32_t vao, uint32_t renderBuffer, uint32_t vbo, uint32_t program,
                       uint32_t vertexAttribs, uint32_t attachment, const uint32_t* textures, uint32_t activeTexture,
                       const uint32_t* blend, const uint32_t* viewport, uint8_t depthTest, uint32_t depthFunc,
                       uint8_t stencilTest, uint32_t stencilFunc, uint32_t stencilReference, uint32_t stencilMask,
                       uint32_t stencilFail, uint32_t stencilDepthFail, uint32_t stencilDepthPass)
{
    // What the caller passes counts as both found and current, so it must be what GL really holds.
    // A marker or a null array leaves the item to be learnt later.
    _fbo.set(fbo);
    _vao.set(vao);
    _renderBuffer.set(renderBuffer);
    _vbo.set(vbo);
    _program.set(program);
    _vertexAttribs.set(vertexAttribs);
    _attachment.set(attachment);
    _textures.set(copied<units>(textures));
    _activeTexture.set(activeTexture);
    _blend.set(copied<2>(blend));
    _viewport.set(copied<4>(viewport));
    _viewportKnown = viewport != nullptr;
    _depthTest.set(depthTest);
    _depthFunc.set(depthFunc);
    _stencilTest.set(stencilTest);
    _stencilFunc.set({stencilFunc, stencilReference, stencilMask});
    _stencilOperation.set({stencilFail, stencilDepthFail, stencilDepthPass});
}

void GLState::getState(uint32_t& fbo, uint32_t& vao, uint32_t& renderBuffer, uint32_t& vbo, uint32_t& program,
                       uint32_t& vertexAttribs, uint32_t& attachment, uint32_t* textures, uint32_t& activeTexture,
                       uint32_t* blend, uint32_t* viewport, uint8_t& depthTest, uint32_t& depthFunc,
                       uint8_t& stencilTest, uint32_t& stencilFunc, uint32_t& stencilReference, uint32_t& stencilMask,
                       uint32_t& stencilFail, uint32_t& stencilDepthFail, uint32_t& stencilDepthPass) const
{
    // Answers from the shadow without asking GL, so items not learnt yet come out as the marker.
    // The arrays need room for `units`, 2 and 4 values.
    fbo = _fbo.current;
    vao = _vao.current;
    renderBuffer = _renderBuffer.current;
    vbo = _vbo.current;
    program = _program.current;
    vertexAttribs = _vertexAttribs.current;
    attachment = _attachment.current;
    std::copy(_textures.current.begin(), _textures.current.end(), textures);
    activeTexture = _activeTexture.current;
    std::copy(_blend.current.begin(), _blend.current.end(), blend);
    std::copy(_viewport.current.begin(), _viewport.current.end(), viewport);
    depthTest = _depthTest.current;
    depthFunc = _depthFunc.current;
    stencilTest = _stencilTest.current;
    stencilFunc = _stencilFunc.current[0];
    stencilReference = _stencilFunc.current[1];
    stencilMask = _stencilFunc.current[2];
    stencilFail = _stencilOperation.current[0];
    stencilDepthFail = _stencilOperation.current[1];
    stencilDepthPass = _stencilOperation.current[2];
}

// GL is changed here, but `current` is not brought back in line with it, so `forgot` or `setState`
// has to follow before the setters are used again.
void GLState::returnState(bool fbo, bool vao, bool renderBuffer, bool vbo, bool program, bool vertexAttribs,
                          bool attachment, bool textures, bool activeTexture, bool blend, bool viewport, bool depthTest,
                          bool depthFunc, bool stencilTest, bool stencilFunc, bool stencilOperation)
{
    // An item not yet learnt has no value to go back to and is left alone.
    auto due = [](bool chosen, const Binding& item) { return chosen && item.saved != unknown && item.changed(); };
    auto switchDue = [](bool chosen, const Item<uint8_t>& item) {
        return chosen && item.saved != unknownSwitch && item.changed();
    };

    if (due(fbo, _fbo))
        bindFramebuffer(_fbo.saved);
    if (due(vao, _vao))
        bindVertexArray(_vao.saved);
    if (due(renderBuffer, _renderBuffer))
        bindRenderbuffer(_renderBuffer.saved);
    if (due(vbo, _vbo))
        bindArrayBuffer(_vbo.saved);
    if (due(program, _program))
        glUseProgram(_program.saved);
    // After the vertex array, since enabled attributes belong to the bound one.
    if (due(vertexAttribs, _vertexAttribs))
        for (int index = 0; index < 16; ++index)
            if ((_vertexAttribs.saved ^ _vertexAttribs.current) >> index & 1)
                setVertexAttrib(index, _vertexAttribs.saved >> index & 1);
    if (due(attachment, _attachment)) {
        GLboolean on = (_attachment.saved & Colour) != 0;
        glColorMask(on, on, on, on);
        glStencilMask(0);
        glDepthMask(GL_FALSE);
    }
    for (int unit = 0; textures && unit < units; ++unit)
        if (_textures.saved[unit] != unknown && _textures.saved[unit] != _textures.current[unit]) {
            glActiveTexture(GL_TEXTURE0 + unit);
            glBindTexture(GL_TEXTURE_2D, _textures.saved[unit]);
            // The loop has moved the active unit behind the item's back. The marker makes the
            // check below see a change and restore the unit, so that check must follow the loop.
            _activeTexture.current = unknown;
        }
    if (due(activeTexture, _activeTexture))
        glActiveTexture(_activeTexture.saved);
    if (blend && isKnown(_blend.saved) && _blend.changed()) {
        setCapability(GL_BLEND, _blend.saved != blendingOff);
        if (_blend.saved != blendingOff)
            glBlendFunc(_blend.saved[0], _blend.saved[1]);
    }
    if (viewport && _viewportKnown && _viewport.changed())
        glViewport(_viewport.saved[0], _viewport.saved[1], _viewport.saved[2], _viewport.saved[3]);
    if (switchDue(depthTest, _depthTest))
        setCapability(GL_DEPTH_TEST, _depthTest.saved);
    if (due(depthFunc, _depthFunc))
        glDepthFunc(_depthFunc.saved);
    if (switchDue(stencilTest, _stencilTest))
        setCapability(GL_STENCIL_TEST, _stencilTest.saved);
    if (stencilFunc && isKnown(_stencilFunc.saved) && _stencilFunc.changed())
        glStencilFunc(_stencilFunc.saved[0], int(_stencilFunc.saved[1]), _stencilFunc.saved[2]);
    if (stencilOperation && isKnown(_stencilOperation.saved) && _stencilOperation.changed())
        glStencilOp(_stencilOperation.saved[0], _stencilOperation.saved[1], _stencilOperation.saved[2]);
}

} // namespace DUD
