/*
 * Turns a node's queued operations into GL draws. `begin` sets up the matrices, `draw` takes the
 * operations in order, and `end` draws what is left. Small geometries gather in `vertices` and
 * `indices` until a change of texture, transform or clip, or a drawing of another kind, makes
 * `flush` draw them. The stencil clip is set lazily: `setClip` just notes what is wanted, and
 * `clipTo` draws it before the next triangles if it differs from what the stencil holds.
 */
#include "pages/Painter.h"

#include "pages/DudInstance.h"
#include "pages/StencilScissor.h"
#include "platform/engine/render/GlRecord.h"

#include <cmath>
#include <cstddef>

using pelio2d::BlendFactors;
using pelio2d::GlRecord;
using pelio2d::Mat4;
using pelio2d::ProgramState;
using pelio2d::Rect;
using pelio2d::Ref;
using pelio2d::ShaderProgram;
using pelio2d::Vec2;

namespace {

// The translation is added before the transform, so it moves the geometry within the transformed
// space. Joined geometries have it in their vertices already and pass zero here.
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
    gl_FragColor = vec4(v_fragmentColor.rgb * v_fragmentColor.a, v_fragmentColor.a) * texture2D(PICTURE, v_texCoord);
}
)";

// A phone's camera fills a texture of a kind of its own.
constexpr char cameraTexture[] = R"(#extension GL_OES_EGL_image_external : require
uniform samplerExternalOES camera;
#define PICTURE camera
)";

/// Shared by all document nodes.
ShaderProgram* nodeProgram()
{
    static const Ref<ShaderProgram> program =
        ShaderProgram::create(vertexText, std::string("#define PICTURE pelio_texture") + fragmentText);
    return program;
}

/// Null where the driver has no such textures.
ShaderProgram* cameraProgram()
{
    static const Ref<ShaderProgram> program =
        ShaderProgram::create(vertexText, std::string(cameraTexture) + fragmentText);
    return program;
}

/// Copying more than this every frame costs more than a draw call of its own.
constexpr size_t mostJoinedVertices = 256;
// Indices have 16 bits and reach 65535, so a joined batch can address 65536 vertices at most.
constexpr size_t mostVertices = 0x10000;

// The values serve both as attribute locations and as bit positions in the mask below, which comes
// to 1 + 2 + 4 = 7.
enum Attribute : GLuint { Position, Colour, TextureCoordinate };
constexpr uint32_t allAttributes = 1 << Position | 1 << Colour | 1 << TextureCoordinate;

} // namespace

RML::Painter::Painter() : state(ProgramState::create(nodeProgram())) {}

void RML::Painter::begin(const Mat4& nodeModelView, const pelio2d::Size& nodeSize)
{
    modelView = nodeModelView;
    size = nodeSize;
    // Documents count y downwards from the top and nodes upwards from the bottom. In a node 768
    // high, document y 100 becomes 768 - 100 = 668.
    flippedModelView = modelView * Mat4::translation(0, size.height) * Mat4::scaling(1, -1);
    scissorEnabled = false;
    resume();
}

void RML::Painter::end()
{
    // Must come before the stencil is disabled, or the last batch would be drawn without its clip.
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
    // Others may have changed the stencil meanwhile. With the clip forgotten, the next drawing
    // sets it again even if the rectangle is the same.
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
        // Converts the top edge of the region to the lower left corner that the node's space
        // needs: at height 768, a region at y 100 and 50 high starts at 618. Switching the scissor
        // on or off keeps the region, so the two commands may come in either order.
        setClip(Rect(operation.scissorX, std::trunc(size.height - operation.scissorY - operation.scissorHeight),
                     operation.scissorWidth, operation.scissorHeight),
                scissorEnabled);
        break;
    case RenderOperation::OP_GEOMETRY:
        addGeometry(operation);
        break;
    case RenderOperation::OP_SPINE:
        drawSkeleton(operation);
        break;
    case RenderOperation::OP_NODE_RETURN:
        break;
    }
}

void RML::Painter::setClip(const Rect& region, bool enabled)
{
    // What is gathered so far belongs to the old clip and has to be drawn before the fields
    // change.
    flush();
    scissorRegion = region;
    scissorEnabled = enabled;
}

void RML::Painter::applyClip()
{
    clipTo(scissorEnabled ? scissorRegion : Rect({0, 0}, size));
}

void RML::Painter::clipTo(const Rect& wanted)
{
    if (clip && clip->equals(wanted))
        return;
    clip = wanted;
    // The rectangle is already in the node's space, so this takes the plain matrix and not the
    // flipped one. It overwrites the matrices of `state`, which is why callers set the clip first
    // and apply their own matrices afterwards.
    apply(*state, modelView, Mat4::identity, {});
    StencilScissor::enable(wanted.origin.x, wanted.origin.y, wanted.size.width, wanted.size.height);
}

void RML::Painter::addGeometry(const RenderOperation& operation)
{
    const Geometry& geometry = *operation.geometry;
    const bool isAnimated = geometry.texture && geometry.texture->isDud;
    const bool isCamera = geometry.texture && geometry.texture->getTarget() != GL_TEXTURE_2D;
    const bool isLarge = geometry.vertices.size() > mostJoinedVertices;
    // The kinds that are drawn at once flush first too, or they would land beneath triangles that
    // were queued before them.
    if (isAnimated || isCamera || isLarge || !joins(operation))
        flush();
    if (isAnimated)
        return drawAnimation(operation);
    if (isCamera)
        return drawCamera(operation);
    if (isLarge)
        return drawAlone(operation);

    // Here the batch is either empty or has this same texture and transform. Translations may
    // differ within it, since they are added to the copied vertices.
    texture = geometry.texture;
    transform = operation.transform;
    const size_t firstVertex = vertices.size();
    for (Vertex vertex : geometry.vertices) {
        vertex.position.x += operation.translation.x;
        vertex.position.y += operation.translation.y;
        vertices.push_back(vertex);
    }
    // Indices count from the geometry's own first vertex. With 4 vertices gathered before, index 2
    // becomes 6.
    for (uint16_t index : geometry.indices)
        indices.push_back(uint16_t(firstVertex + index));
}

// Transforms are compared by pointer, so equal matrices in separate objects do not join. The sum
// of vertices keeps shifted indices within 16 bits.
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
    apply(*state, flippedModelView, *transform, {});
    bindTexture(texture);
    drawTriangles(vertices.data(), indices.data(), indices.size());
    // Clearing keeps the capacity for the next batch, while the texture's reference is given back.
    vertices.clear();
    indices.clear();
    texture = nullptr;
}

// Draws from the geometry's own buffers, so its vertices are not copied and the translation goes
// in as a uniform instead.
void RML::Painter::drawAlone(const RenderOperation& operation)
{
    applyClip();
    apply(*state, flippedModelView, *operation.transform, operation.translation);
    bindTexture(operation.geometry->texture);
    operation.geometry->bindBuffers();
    drawTriangles(nullptr, nullptr, operation.geometry->indices.size());
    // With a buffer still bound, GL would take the memory addresses of later draws for offsets
    // into it.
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
    // The animation brings its own program state, which is not given the two RML uniforms. The
    // whole placement therefore goes into the one matrix.
    geometry.texture->animation->programState()->apply(
        flippedModelView * *operation.transform * Mat4::translation(operation.translation.x, operation.translation.y));
    bindTexture(geometry.texture);
    drawTriangles(geometry.vertices.data(), geometry.indices.data(), geometry.indices.size());
}

void RML::Painter::drawCamera(const RenderOperation& operation)
{
    // Made at the first camera picture. Without a state the picture is left out, and the next one
    // tries again.
    if (!externalProgramState)
        externalProgramState = ProgramState::create(cameraProgram());
    if (!externalProgramState)
        return;
    const Geometry& geometry = *operation.geometry;
    applyClip();
    apply(*externalProgramState, flippedModelView, *operation.transform, operation.translation);
    // The record knows no textures of other kinds, only the unit.
    GlRecord::shared().activeUnit = GL_TEXTURE0;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(geometry.texture->getTarget(), geometry.texture->getName());
    drawTriangles(geometry.vertices.data(), geometry.indices.data(), geometry.indices.size());
}

void RML::Painter::drawSkeleton(const RenderOperation& operation)
{
    flush();
    const Vec2 centre = operation.translation;
    const pelio2d::Size box = operation.spineSize;
    // The skeleton is clipped to its own box around the centre, in place of the scissor region.
    // With centre (100, 200), a box of 40 by 60 and a height of 768, the lower left corner is (80,
    // 538). The next triangles bring the document's clip back.
    clipTo({{centre.x - box.width / 2, size.height - centre.y - box.height / 2}, box});
    operation.spineRenderer->setBlend(BlendFactors::premultiplied);
    // The second flip undoes the one in `flippedModelView`, so that the skeleton's y axis points
    // up again.
    operation.spineRenderer->draw(
        flippedModelView * *operation.transform * Mat4::translation(centre.x, centre.y) * Mat4::scaling(1, -1), 0);
}

void RML::Painter::apply(ProgramState& program, const Mat4& place, const Mat4& transformation, const Vec2& translation)
{
    GlRecord::shared().setBlend(BlendFactors::premultiplied);
    program.set("RMLTransformation", transformation);
    program.set("RMLTranslation", translation);
    program.apply(place);
}

void RML::Painter::bindTexture(const TextureRef* texture)
{
    // Geometry without a texture gets the dot texture, so the same program can draw it.
    GlRecord::shared().bindTexture(texture ? texture->getName() : StencilScissor::dotTexture()->glName());
}

/// Null stands for the buffers that are bound.
void RML::Painter::drawTriangles(const Vertex* vertices, const uint16_t* indices, size_t indexCount)
{
    GlRecord& record = GlRecord::shared();
    // No vertex array object may be bound, or the pointers set below would be recorded in it.
    record.bindVertexArray(0);
    record.enableAttributes(allAttributes);
    // With null vertices the sums below become plain byte offsets into the bound buffer, otherwise
    // addresses in memory. Colour bytes are normalised, so 255 reaches the shader as 1.0.
    const auto* begin = reinterpret_cast<const char*>(vertices);
    glVertexAttribPointer(Position, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), begin + offsetof(Vertex, position));
    glVertexAttribPointer(Colour, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), begin + offsetof(Vertex, colour));
    glVertexAttribPointer(TextureCoordinate, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                          begin + offsetof(Vertex, tex_coord));
    glDrawElements(GL_TRIANGLES, GLsizei(indexCount), GL_UNSIGNED_SHORT, indices);
}
