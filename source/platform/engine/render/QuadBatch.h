#pragma once

#include "platform/engine/base/Ref.h"
#include "platform/engine/render/GlResource.h"
#include "platform/engine/render/RenderCommand.h"

#include <vector>

namespace pelio2d {

/// Gathers quads that follow each other, and draws them with as few GL calls as their looks allow.
///
/// All vertices go up to GL at once, even when the looks between them change: many small uploads are what phones are
/// slow at.
class QuadBatch : private GlResource {
public:
    QuadBatch();
    ~QuadBatch() override;

    /// Quads in world space.
    void add(const QuadLook& look, const Quad* quads, size_t count);
    /// Draws what was gathered. Leaves no buffer bound.
    void flush();

private:
    /// A run of quads that look alike.
    struct Run {
        QuadLook look;
        size_t end;
    };

    void dropGl() override;
    void makeGl() override;

    std::vector<Quad> _quads;
    std::vector<Run> _runs;
    GLuint _vertices = 0, _indices = 0;
};

} // namespace pelio2d
