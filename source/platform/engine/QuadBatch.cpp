/*
 * Gathers quads from many commands and draws them with few GL calls. add() moves the corners into
 * place on the CPU, so quads with different transforms can share a draw; neighbours with equal
 * texture, state and blend form a run. flush() uploads everything once, draws run by run in the
 * order of adding, and empties the batch. Whoever changes GL state or draws otherwise must flush
 * first to keep that order.
 */
#include "platform/engine/QuadBatch.h"

#include "platform/engine/GlRecord.h"
#include "platform/engine/ProgramState.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace pelio2d {

namespace {

// Indices have 16 bits, so four corners a quad leave room for so many.
constexpr size_t most = 65536 / 4;

inline void place(Vertex& to, const Vertex& from, const float* m)
{
    const Vec3& p = from.position;
    // The matrix lies column by column, with the shift in m[12] to m[14]. The fourth coordinate is
    // not computed, so a perspective matrix would come out wrong.
    to.position = {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                   m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
    to.colour = from.colour;
    to.texCoord = from.texCoord;
}

} // namespace

QuadBatch::QuadBatch() : _quads(new Quad[most]) {}

QuadBatch::~QuadBatch()
{
    QuadBatch::dropGl();
}

void QuadBatch::add(const QuadCommand& command)
{
    const Quad* quads = command.quads();
    const float* matrix = command.transform().m;
    for (size_t left = command.count(); left;) {
        if (_count == most)
            flush();
        // A command may be split: with 16000 quads waiting, one of 1000 adds 384, flushes the full
        // 16384 and then adds 616.
        size_t now = std::min(left, most - _count);
        for (const Quad* end = quads + now; quads != end; ++quads) {
            Quad& quad = _quads[_count++];
            place(quad.topLeft, quads->topLeft, matrix);
            place(quad.bottomLeft, quads->bottomLeft, matrix);
            place(quad.topRight, quads->topRight, matrix);
            place(quad.bottomRight, quads->bottomRight, matrix);
        }
        left -= now;

        // Looked up only now, since a flush above empties the runs. A run stores just its end; it
        // begins where the one before ends.
        Run* last = _runs.empty() ? nullptr : &_runs.back();
        if (last && last->texture == command.texture() && last->state == command.state() &&
            last->blend == command.blend())
            last->end = _count;
        else
            _runs.push_back({command.texture(), command.state(), command.blend(), _count});
    }
}

void QuadBatch::flush()
{
    if (!_count)
        return;
    makeGl();

    GlRecord& record = GlRecord::shared();
    // Without this the bindings below would change whichever vertex array was bound last.
    record.bindVertexArray(0);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ARRAY_BUFFER, _count * sizeof(Quad), _quads.get(), GL_STREAM_DRAW);
    record.enableAttributes(0b111);
    auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    // Normalised: a byte of 255 reaches the shader as 1.0.
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, colour)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, texCoord)));

    size_t begin = 0;
    ProgramState* applied = nullptr;
    for (const Run& run : _runs) {
        // The identity, because add() has already transformed the corners. A state shared by
        // neighbouring runs is applied once.
        if (run.state && run.state != applied)
            run.state->apply(Mat4::identity);
        applied = run.state;
        record.bindTexture(run.texture);
        record.setBlend(run.blend);
        // Six indices of two bytes a quad: a run from quad 3 to 5 draws 12 indices from byte 36.
        glDrawElements(GL_TRIANGLES, (run.end - begin) * 6, GL_UNSIGNED_SHORT, at(begin * 6 * sizeof(uint16_t)));
        begin = run.end;
    }

    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    _count = 0;
    _runs.clear();
}

void QuadBatch::dropGl()
{
    // Names from a lost context are only forgotten, as the same numbers may mean other buffers in
    // the new one.
    if (_vertices && isInContext()) {
        glDeleteBuffers(1, &_vertices);
        glDeleteBuffers(1, &_indices);
    }
    _vertices = _indices = 0;
}

void QuadBatch::makeGl()
{
    if (_vertices)
        return;
    joinContext();
    glGenBuffers(1, &_vertices);
    glGenBuffers(1, &_indices);

    std::vector<std::array<uint16_t, 6>> indices(most);
    for (size_t quad = 0; quad < most; ++quad) {
        // Quad 1 gets 4, 5, 6 and 6, 5, 7: two triangles with a common edge. The last quad ends at
        // 65535, the highest index that fits. The corners in Quad must lie in this order.
        uint16_t corner = quad * 4;
        uint16_t topLeft = corner, bottomLeft = corner + 1, topRight = corner + 2, bottomRight = corner + 3;
        indices[quad] = {topLeft, bottomLeft, topRight, topRight, bottomLeft, bottomRight};
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof indices[0], indices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

} // namespace pelio2d
