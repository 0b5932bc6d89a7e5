/*
 * Collects polygons, matrices and fills and turns them into GL draws, using the stencil buffer for
 * nested masks. A frame runs from begin to end, or to abandon when it breaks off. The setters for
 * fill and mode call renderBuffer before they change what the waiting polygons depend on, and
 * renderBuffer sets the GL state from _attachment, _stencilDepth, _texture and _program. The order
 * inside those setters therefore matters: a value changed before the flush would be applied to
 * polygons pushed earlier.
 */
#include "animation/Renderer.h"

#include "animation/Exception.h"
#include "animation/gl/GlError.h"
#include "animation/programs/ShaderCache.h"

#include <GLES2/gl2.h>

namespace DUD {

namespace {

constexpr uint32_t vertexCapacity = 255 * 255, matrixBufferSize = 20;

std::unique_ptr<ShaderState> stateOf(const char* file, bool withColour)
{
    std::shared_ptr<GLP::Shader> program = GLP::ShaderCache::getInstance().getProgram(file);
    if (!program->getLinked()) {
        // Locations take effect only on linking, so they are bound first. The shared program is
        // linked once, by whoever asks for it first.
        program->bindAttribLocation(0, "a_position");
        if (withColour)
            program->bindAttribLocation(1, "a_color");
        program->link();
    }
    return std::make_unique<ShaderState>(std::move(program), 0);
}

} // namespace

int32_t Renderer::m_fillVbo = -1;

Renderer::Renderer(float width, float height)
    : _width(width), _height(height), _renderTexture(std::make_unique<RenderTexture>(width, height)),
      _buffer([this] { renderBuffer(); }, vertexCapacity, matrixBufferSize)
{
    initializeShaders();
}

void Renderer::initializeShaders()
{
    _textureState = stateOf("zuGLP/DUDTextureGLMAA.glp", true);
    _mainState = stateOf("zuGLP/DUDMainGLMAA.glp", true);
    _stencilState = stateOf("zuGLP/DUDStencilGLMAA.glp", false);
    _fillState = stateOf("zuGLP/DUDFillGLMAA.glp", false);
    checkGl("initializeShaders");

    // The states get addresses, not values: a later change to _texturePart or to the matrices
    // needs only invalidateUniform, as in useProgram. u_projection isn't set here, so
    // setProjectionMatrix has to follow.
    _textureState->setIntV("u_texture", &_unit, 1);
    _textureState->setFloatV("u_textureMatrix", _texturePart.data(), uint8_t(_texturePart.size()));
    for (ShaderState* state : {_textureState.get(), _mainState.get(), _stencilState.get()})
        state->setMat4V("u_matrix", _buffer.getMatrixData(), matrixBufferSize);
    checkGl("initializeShaders");
}

void Renderer::initializeGLResources()
{
    GL::get()->forgot();
    _renderTexture = std::make_unique<RenderTexture>(_width, _height);
    GL::get()->returnState(true, true, true, true, true, true, true, true, true, true, true, true, true, true, true,
                           true);
    checkGl("initializeGLResources");
    initializeShaders();
}

void Renderer::clearGLResources()
{
    _program = nullptr;
    _texture = nullptr;
    _renderTexture = nullptr;
    for (auto* state : {&_textureState, &_mainState, &_stencilState, &_fillState})
        *state = nullptr;
}

void Renderer::begin()
{
    if (!_renderTexture)
        throw Exception(Exception::Missing);
    // Matches neither mode, so the setAttachment below can't return early and leave _program null.
    _attachment = ~0u;
    _program = nullptr;
    checkGl("begin");
    _renderTexture->begin();
    GL::get()->bindPlainMemory();
    _buffer.bindVertexData(true);
    _renderTexture->clear(0);
    setAttachment(contentMode);
    // For colours already multiplied by their alpha: white at half opacity arrives as 0.5 in all
    // four channels.
    GL::get()->blendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // At equal depth the later polygon passes and covers the earlier.
    GL::get()->depthFunc(GL_GEQUAL);
    checkGl("begin");
    _buffer.newFrame();
    // The first picture of the frame is bound in any case.
    GL::get()->bindTexture(-1, textureUnit);
}

void Renderer::end()
{
    renderBuffer();
    leaveTexture();
}

void Renderer::abandon()
{
    _buffer.reset();
    _stencilDepth = 0;
    GL::get()->enableStencilTest(0);
    leaveTexture();
}

void Renderer::leaveTexture()
{
    _renderTexture->end();
    checkGl("end");
    GL::get()->enableDepthTest(0);
    GL::get()->setAttachment(GLState::Colour);
}

void Renderer::setProjectionMatrix(const mat4& projection)
{
    _projection = projection;
    for (ShaderState* state : {_textureState.get(), _mainState.get(), _stencilState.get()})
        if (state)
            state->setMat4V("u_projection", std::addressof(_projection), 1);
}

void Renderer::setTexture(Texture* texture)
{
    if (texture != _texture)
        renderBuffer();
    _texture = texture;
    _program = _textureState.get();
}

void Renderer::setTexturePartMatrix(const TexturePart& part)
{
    if (part != _texturePart)
        renderBuffer();
    _texturePart = part;
}

void Renderer::setColor()
{
    // Plain colours travel in the vertices, so a change from one to another needs no draw.
    if (_texture)
        renderBuffer();
    _texture = nullptr;
    _program = _mainState.get();
}

void Renderer::setAttachment(uint32_t attachment)
{
    if (attachment == _attachment)
        return;
    renderBuffer();
    _attachment = attachment;
    if (attachment != maskMode)
        useContentProgram();
}

void Renderer::useContentProgram()
{
    _program = (_texture ? _textureState : _mainState).get();
}

void Renderer::maskBegin()
{
    // What waits belongs to the old depth, which renderBuffer reads from _stencilDepth.
    renderBuffer();
    incStencilDepth();
}

void Renderer::maskEnd()
{
    renderBuffer();
    decStencilDepth();
}

void Renderer::incStencilDepth()
{
    if (_stencilDepth++ == 0)
        GL::get()->enableStencilTest(1);
}

void Renderer::decStencilDepth()
{
    if (_stencilDepth == 0)
        throw Exception(Exception::Missing);
    GLState& gl = *GL::get();
    gl.setAttachment(GLState::Stencil);
    gl.enableDepthTest(0);
    // Takes the old depth: when the second of two masks closes, pixels at 2 drop to 1 and the rest
    // keep their count.
    gl.setStencilFunc(GL_EQUAL, int(_stencilDepth), 255);
    --_stencilDepth;
    gl.setStencilOperation(GL_KEEP, GL_KEEP, GL_DECR);

    // Every pixel of the closed level returns to the one below.
    bindFillQuad();
    gl.enableVertexAttribs(1);
    if (_fillState->apply()) {
        glVertexAttribPointer(0, 4, GL_BYTE, GL_FALSE, 0, nullptr);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    }
    // The quad has changed attribute 0 and the bound buffer, so the draw buffer's own data is
    // bound again.
    gl.bindPlainMemory();
    _buffer.bindVertexData(false);
    if (_stencilDepth == 0)
        gl.enableStencilTest(0);
}

void Renderer::bindFillQuad()
{
    static auto& context = *new ContextMark;
    // A buffer name means nothing in another context, so the quad is made anew when the context
    // has changed.
    if (m_fillVbo != -1 && context.isCurrent())
        return GL::get()->bindVBO(m_fillVbo);

    // Four vertices of x, y, z and w, which cover the whole viewport without a matrix.
    static constexpr int8_t quad[] = {-1, -1, 0, 1, -1, 1, 0, 1, 1, -1, 0, 1, 1, 1, 0, 1};
    GLuint name;
    glGenBuffers(1, &name);
    context.set();
    m_fillVbo = int32_t(name);
    checkGl("decStencilDepth");
    GL::get()->bindVBO(m_fillVbo);
    glBufferData(GL_ARRAY_BUFFER, sizeof(quad), quad, GL_STATIC_DRAW);
    checkGl("decStencilDepth");
}

bool Renderer::useProgram()
{
    ShaderState& state = _attachment == maskMode ? *_stencilState : *_program;
    state.getUniform("u_matrix").setCount(uint8_t(_buffer.getMatrixCount()));
    state.invalidateUniform("u_matrix");
    if (_attachment != maskMode && _texture)
        state.invalidateUniform("u_textureMatrix");
    return state.apply();
}

void Renderer::renderBuffer()
{
    // Matrices alone must go too: a frame may bring any number of them between two polygons.
    if (_buffer.isEmpty())
        return _buffer.reset();

    GLState& gl = *GL::get();
    bool ready = useProgram();
    // Set for each draw, since decStencilDepth changes it in GL without touching _attachment.
    gl.setAttachment(_attachment);
    if (_attachment == maskMode) {
        gl.enableVertexAttribs(1);
        // The first mask, at depth 1, draws where the stencil is 0 and raises it to 1; where its
        // shapes overlap, the second one fails the test, so a pixel is counted once. A mask inside
        // it draws only where the count is 1.
        gl.setStencilFunc(GL_EQUAL, int(_stencilDepth) - 1, 255);
        gl.setStencilOperation(GL_KEEP, GL_KEEP, GL_INCR);
        gl.enableDepthTest(0);
    } else {
        if (_texture)
            _texture->bind(textureUnit);
        gl.enableVertexAttribs(3);
        gl.setStencilFunc(GL_EQUAL, int(_stencilDepth), 255);
        gl.setStencilOperation(GL_KEEP, GL_KEEP, GL_KEEP);
        gl.enableDepthTest(1);
    }
    _buffer.prepare();
    if (ready)
        glDrawArrays(GL_TRIANGLE_STRIP, 0, GLsizei(_buffer.getVertexCount()));
    _buffer.reset();
}

} // namespace DUD
