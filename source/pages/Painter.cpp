#include "pages/Painter.h"

#include "pages/DudInstance.h"
#include "pages/StencilScissor.h"
#include "platform/engine/GlRecord.h"

#include <cmath>
#include <cstddef>

using pelio2d::BlendFactors;
using pelio2d::GlRecord;
using pelio2d::Mat4;
using pelio2d::Rect;
using pelio2d::ShaderProgram;
using pelio2d::Vec2;

namespace {

constexpr char vertexText[] = R"(
uniform mat4 RMLTransformation;
uniform vec2 RMLTranslation;
attribute vec4 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
varying lowp vec4 v_fragmentColor;
varying mediump vec2 v_texCoord;
void main()
{
    gl_Position = pelio_modelViewProjection * RMLTransformation * (a_position + vec4(RMLTranslation, 0.0, 0.0));
    v_fragmentColor = a_color;
    v_texCoord = a_texCoord;
}
)";

constexpr char fragmentText[] = R"(
varying lowp vec4 v_fragmentColor;
varying mediump vec2 v_texCoord;
void main()
{
    gl_FragColor = vec4(v_fragmentColor.rgb * v_fragmentColor.a, v_fragmentColor.a) * texture2D(pelio_texture, v_texCoord);
}
)";

/// Shared by all document nodes.
ShaderProgram* nodeProgram()
{
    static const pelio2d::Ref<ShaderProgram> program = ShaderProgram::create(vertexText, fragmentText);
    return program;
}

/// Copying more than this every frame costs more than a draw call of its own.
constexpr size_t mostJoinedVertices = 256;
constexpr size_t mostVertices = 0x10000;

enum Attribute : GLuint { Position, Colour, TextureCoordinate };
constexpr uint32_t allAttributes = 1 << Position | 1 << Colour | 1 << TextureCoordinate;

} // namespace

RML::Painter::Painter() : state(pelio2d::ProgramState::create(nodeProgram())) {}

void RML::Painter::begin(const Mat4& nodeModelView, const pelio2d::Size& nodeSize)
{
    modelView = nodeModelView;
    size = nodeSize;
    flippedModelView = modelView * Mat4::translation(0, size.height) * Mat4::scaling(1, -1);
    scissorEnabled = false;
    resume();
}

void RML::Painter::end()
{
    flush();
    StencilScissor::disable();
}

// Whoever draws next is clipped as the document is.
void RML::Painter::pause()
{
    flush();
    applyClip();
}

void RML::Painter::resume()
{
    clip.reset();
}

void RML::Painter::draw(const RenderOperation& operation)
{
    switch (operation.type) {
    case RenderOperation::OP_SCISSOR_OFF:
        setClip(scissorRegion, false);
        break;
    case RenderOperation::OP_SCISSOR_ON:
        setClip(scissorRegion, true);
        break;
    case RenderOperation::OP_SCISSOR_REGION:
        setClip(Rect(operation.scissorX, std::trunc(size.height - operation.scissorY - operation.scissorHeight),
                     operation.scissorWidth, operation.scissorHeight),
                scissorEnabled);
        break;
    case RenderOperation::OP_GEOMETRY:
        addGeometry(operation);
        break;
    case RenderOperation::OP_NODE_RETURN:
        break;
    }
}

void RML::Painter::setClip(const Rect& region, bool enabled)
{
    flush();
    scissorRegion = region;
    scissorEnabled = enabled;
}

void RML::Painter::applyClip()
{
    const Rect wanted = scissorEnabled ? scissorRegion : Rect({0, 0}, size);
    if (clip && clip->equals(wanted))
        return;
    clip = wanted;
    apply(modelView, Mat4::identity, {});
    StencilScissor::enable(wanted.origin.x, wanted.origin.y, wanted.size.width, wanted.size.height);
}

void RML::Painter::addGeometry(const RenderOperation& operation)
{
    const Geometry& geometry = *operation.geometry;
    const bool isAnimated = geometry.texture && geometry.texture->isDud;
    const bool isLarge = geometry.vertices.size() > mostJoinedVertices;
    if (isAnimated || isLarge || !joins(operation))
        flush();
    if (isAnimated)
        return drawAnimation(operation);
    if (isLarge)
        return drawAlone(operation);

    texture = geometry.texture;
    transform = operation.transform;
    const size_t firstVertex = vertices.size();
    for (Vertex vertex : geometry.vertices) {
        vertex.position.x += operation.translation.x;
        vertex.position.y += operation.translation.y;
        vertices.push_back(vertex);
    }
    for (uint16_t index : geometry.indices)
        indices.push_back(uint16_t(firstVertex + index));
}

bool RML::Painter::joins(const RenderOperation& operation) const
{
    return operation.geometry->texture == texture && operation.transform == transform &&
           vertices.size() + operation.geometry->vertices.size() <= mostVertices;
}

void RML::Painter::flush()
{
    if (vertices.empty())
        return;
    applyClip();
    apply(flippedModelView, *transform, {});
    bindTexture(texture);
    drawTriangles(vertices.data(), indices.data(), indices.size());
    vertices.clear();
    indices.clear();
    texture = nullptr;
}

void RML::Painter::drawAlone(const RenderOperation& operation)
{
    applyClip();
    apply(flippedModelView, *operation.transform, operation.translation);
    bindTexture(operation.geometry->texture);
    operation.geometry->bindBuffers();
    drawTriangles(nullptr, nullptr, operation.geometry->indices.size());
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

void RML::Painter::drawAnimation(const RenderOperation& operation)
{
    const Geometry& geometry = *operation.geometry;
    // It may have been released since it was queued.
    if (!geometry.texture->animation)
        return;
    applyClip();
    GlRecord::shared().setBlend(BlendFactors::premultiplied);
    geometry.texture->animation->programState()->apply(
        flippedModelView * *operation.transform * Mat4::translation(operation.translation.x, operation.translation.y));
    bindTexture(geometry.texture);
    drawTriangles(geometry.vertices.data(), geometry.indices.data(), geometry.indices.size());
}

void RML::Painter::apply(const Mat4& place, const Mat4& transformation, const Vec2& translation)
{
    GlRecord::shared().setBlend(BlendFactors::premultiplied);
    state->set("RMLTransformation", transformation);
    state->set("RMLTranslation", translation);
    state->apply(place);
}

void RML::Painter::bindTexture(const TextureRef* texture)
{
    GlRecord& record = GlRecord::shared();
    const GLuint name = texture ? texture->getName() : StencilScissor::dotTexture()->glName();
    if (!texture || texture->getTarget() == GL_TEXTURE_2D)
        return record.bindTexture(name);
    // The record knows no other targets, only the unit.
    record.activeUnit = GL_TEXTURE0;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(texture->getTarget(), name);
}

/// Null stands for the buffers that are bound.
void RML::Painter::drawTriangles(const Vertex* vertices, const uint16_t* indices, size_t indexCount)
{
    GlRecord& record = GlRecord::shared();
    record.bindVertexArray(0);
    record.enableAttributes(allAttributes);
    const auto* begin = reinterpret_cast<const char*>(vertices);
    glVertexAttribPointer(Position, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), begin + offsetof(Vertex, position));
    glVertexAttribPointer(Colour, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), begin + offsetof(Vertex, colour));
    glVertexAttribPointer(TextureCoordinate, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                          begin + offsetof(Vertex, tex_coord));
    glDrawElements(GL_TRIANGLES, GLsizei(indexCount), GL_UNSIGNED_SHORT, indices);
}
