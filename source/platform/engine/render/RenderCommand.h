#pragma once

#include "platform/engine/base/Mat4.h"
#include "platform/engine/render/BlendFactors.h"
#include "platform/engine/render/Quad.h"

#include <GLES2/gl2.h>
#include <cstdint>
#include <functional>

namespace pelio2d {

class ProgramState;

/// One entry of the renderer's queue. Commands are members of their owners, which live until the frame is drawn.
class RenderCommand {
public:
    enum class Kind : uint8_t { Quads, Function };

    Kind kind() const { return _kind; }
    float globalZ() const { return _globalZ; }
    const Mat4& transform() const { return _transform; }
    uint32_t flags() const { return _flags; }

protected:
    explicit RenderCommand(Kind kind) : _kind(kind) {}
    void init(float globalZ, const Mat4& transform, uint32_t flags)
    {
        _globalZ = globalZ;
        _transform = transform;
        _flags = flags;
    }

private:
    Mat4 _transform;
    float _globalZ = 0;
    uint32_t _flags = 0;
    Kind _kind;
};

/// A function that runs when its turn comes, after all that was queued before it has been drawn.
///
/// It may draw with GL at once. A stencil, scissor or viewport that it sets holds for the commands after it: this
/// is how documents clip the nodes that they host.
class FunctionCommand : public RenderCommand {
public:
    FunctionCommand() : RenderCommand(Kind::Function) {}
    void init(float globalZ, const Mat4& transform, uint32_t flags) { RenderCommand::init(globalZ, transform, flags); }

    std::function<void()> function;
};

/// What quads have in common that are drawn together.
struct QuadLook {
    GLuint texture = 0;
    ProgramState* state = nullptr;
    BlendFactors blend;

    bool operator==(const QuadLook& other) const
    {
        return texture == other.texture && state == other.state && blend == other.blend;
    }
};

/// Textured quads. Their vertices are multiplied by the transform on the CPU, so that neighbours with the same
/// texture, state and blending are drawn together whatever their transforms are; programs for quads apply only the
/// projection.
class QuadCommand : public RenderCommand {
public:
    QuadCommand() : RenderCommand(Kind::Quads) {}
    /// The quads are read when the command is queued, the values of the state when it runs.
    void init(float globalZ, GLuint texture, ProgramState* state, const BlendFactors& blend, const Quad* quads,
              size_t count, const Mat4& transform, uint32_t flags)
    {
        RenderCommand::init(globalZ, transform, flags);
        _look = {texture, state, blend};
        _quads = quads;
        _count = count;
    }

    const QuadLook& look() const { return _look; }
    const Quad* quads() const { return _quads; }
    size_t count() const { return _count; }

private:
    const Quad* _quads = nullptr;
    size_t _count = 0;
    QuadLook _look;
};

} // namespace pelio2d
