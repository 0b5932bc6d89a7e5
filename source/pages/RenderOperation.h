#pragma once

#include "document/values/Vertex.h"
#include "pages/RML.h"
#include "platform/engine/base/Object.h"
#include "platform/engine/render/GlResource.h"
#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/render/Texture.h"
#include "platform/skeleton/Skeleton.h"

#include <cstdint>

// What documents draw with, and the queue of one node. The document engine knows textures and compiled geometries by
// pointers to them; each pointer carries one reference.

/// What stands behind a texture handle of the document engine.
class RML::TextureRef : public pelio2d::Object {
public:
    /// Both made for the caller, who holds the one reference.
    static TextureRef* fromPelio(pelio2d::Ref<pelio2d::Texture> texture);
    static TextureRef* fromRaw(GLuint name, GLenum target);

    GLuint getName() const { return engineTexture ? engineTexture->glName() : glName; }
    GLenum getTarget() const { return target; }

    bool isDud = false;
    /// Draws into the texture; null once it was released.
    DudInstance* animation = nullptr;

private:
    pelio2d::Ref<pelio2d::Texture> engineTexture;
    GLuint glName = ~0u;
    GLenum target = GL_TEXTURE_2D;
};

/// Triangles with their texture.
///
/// The vertices stay here: small geometries are drawn together with their neighbours, and large ones, which go into
/// buffers at their first drawing, get new buffers after a lost context.
class RML::Geometry : public pelio2d::Object, private pelio2d::GlResource {
public:
    using Vertex = Folio::Core::Vertex;

    Geometry(const Vertex* vertices, int vertexCount, const unsigned short* indices, int indexCount,
             TextureRef* texture);
    ~Geometry() override;

    void bindBuffers();

    const std::vector<Vertex> vertices;
    const std::vector<uint16_t> indices;
    const pelio2d::Ref<TextureRef> texture;

private:
    void dropGl() override;
    void makeGl() override {}

    GLuint buffers[2] = {};
};

/// One step of a document's drawing. It stays right whatever happens to its maker before the frame is drawn.
struct RML::RenderOperation {
    enum Type : uint8_t {
        OP_SCISSOR_OFF = 0,
        OP_SCISSOR_ON = 1,
        OP_SCISSOR_REGION = 2,
        OP_GEOMETRY = 3,
        OP_SPINE = 4,
        /// After a hosted node has queued its own commands.
        OP_NODE_RETURN = 5,
    };

    Type type = OP_GEOMETRY;
    /// In the document: from its top left. The origin may be negative.
    int scissorX = 0, scissorY = 0, scissorWidth = 0, scissorHeight = 0;
    pelio2d::Ref<Geometry> geometry;
    pelio2d::Vec2 translation;
    std::shared_ptr<const pelio2d::Mat4> transform;
    /// With the size of its element, whose centre is the translation.
    pelio2d::Ref<skeleton::Skeleton> spineRenderer;
    pelio2d::Size spineSize;
};

/// Operations that no foreign command interrupts.
struct RML::RenderRun {
    pelio2d::FunctionCommand command;
    std::vector<RenderOperation> operations;
    pelio2d::Size size;
    bool first = false, last = false;
    /// Until it has been drawn. Afterwards it may be filled again.
    bool queued = false;
};
