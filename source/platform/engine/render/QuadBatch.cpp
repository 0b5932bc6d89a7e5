/*
 * Collects quads in one array and draws them in flush, with one vertex upload and one
 * glDrawElements call for each run of equal looks. While adding, quads extend the last run or
 * start a new one, and a full array is flushed on the way. The GL buffers are made by the first
 * flush that has quads, and again after dropGl has forgotten them. Callers must flush before they
 * draw anything that has to lie over the gathered quads.
 */
#include "platform/engine/render/QuadBatch.h"

#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/ProgramState.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace pelio2d {

namespace {

// Indices have 16 bits, so four corners a quad leave room for so many.
constexpr size_t most = 65536 / 4;

} // namespace

QuadBatch::QuadBatch()
{
    _quads.reserve(most);
}

QuadBatch::~QuadBatch()
{
    QuadBatch::dropGl();
}

void QuadBatch::add(const QuadLook& look, const Quad* quads, size_t count)
{
    // One call may span several batches: with 16000 quads gathered, 1000 more become 384, a flush,
    // and 616 in a new run.
    while (count) {
        if (_quads.size() == most)
            flush();
        size_t now = std::min(count, most - _quads.size());
        _quads.insert(_quads.end(), quads, quads + now);
        quads += now;
        count -= now;

        if (!_runs.empty() && _runs.back().look == look)
            _runs.back().end = _quads.size();
        else
            _runs.push_back({look, _quads.size()});
    }
}

void QuadBatch::flush()
{
    if (_quads.empty())
        return;
    makeGl();

    GlRecord& record = GlRecord::shared();
    record.bindVertexArray(0);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ARRAY_BUFFER, _quads.size() * sizeof(Quad), _quads.data(), GL_STREAM_DRAW);
    record.enableAttributes(0b111);
    auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, colour)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, texCoord)));

    size_t begin = 0;
    ProgramState* applied = nullptr;
    for (const auto& [look, end] : _runs) {
        // Neighbouring runs that differ just in texture or blending share one apply. Without a
        // state the current program stays.
        if (look.state && look.state != applied)
            look.state->apply(Mat4::identity);
        applied = look.state;
        record.bindTexture(look.texture);
        record.setBlend(look.blend);
        // Six indices of 2 bytes a quad: a run of quads 10 to 12 draws 18 indices from byte 120
        // on.
        glDrawElements(GL_TRIANGLES, (end - begin) * 6, GL_UNSIGNED_SHORT, at(begin * 6 * sizeof(uint16_t)));
        begin = end;
    }

    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    _quads.clear();
    _runs.clear();
}

void QuadBatch::dropGl()
{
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
    // Quad 1 gets 4, 5, 6 and 6, 5, 7. The last corner of the last quad is 65535, the highest that
    // 16 bits hold.
    for (size_t quad = 0; quad < most; ++quad) {
        uint16_t corner = quad * 4;
        uint16_t topLeft = corner, bottomLeft = corner + 1, topRight = corner + 2, bottomRight = corner + 3;
        indices[quad] = {topLeft, bottomLeft, topRight, topRight, bottomLeft, bottomRight};
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof indices[0], indices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

} // namespace pelio2d
