#pragma once

#include "animation/math/Matrices.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace DUD {

/// Collects polygons until they have to be drawn.
///
/// All of them become one triangle strip. Every vertex carries its colour, its depth and the number of its matrix, so
/// shapes that differ in these alone share one draw call. The arrays are reserved once.
class DrawBuffer {
public:
    /// 12 bytes, as GL reads them from plain memory.
    struct Vertex_ {
        int16_t x, y;
        /// GL reads both as signed; the programs put the depth right.
        uint16_t depth, matrix;
        uint8_t r, g, b, a;
    };
    static_assert(sizeof(Vertex_) == 12);

    /// Stands for the buffer's own depth, which then goes down by one.
    static constexpr uint16_t nextDepth = 0xFFFF;

    /// The function draws what is there and calls `reset`.
    DrawBuffer(std::function<void()> render, uint32_t vertexCapacity, uint32_t matrixBufferSize);

    /// Points in the order of a triangle strip. More than the buffer can ever hold throw.
    void pushVertexData(const sVec2* points, const RGBA& colour, uint32_t count, uint16_t depth);
    /// For the polygons that follow. A full buffer is drawn first.
    void pushMatrix(const mat4& matrix);
    /// Empties the buffer, but keeps the last matrix, which is still in force.
    void reset();

    void bindVertexData(bool withColour) const;
    /// These three do nothing: the vertices lie in plain memory.
    void lock() {}
    void unlock() {}
    void prepare() {}
    void render() { _render(); }

    bool isEmpty() const { return _vertexCount == 0; }
    uint32_t getVertexCount() const { return _vertexCount; }
    uint32_t getMatrixCount() const { return _matrixCount; }
    uint32_t getMatrixBufferSize() const { return uint32_t(_matrices.size()); }
    mat4* getMatrixData() { return _matrices.data(); }
    const mat4& getLastMatrix() const { return _matrices[_matrixCount - 1]; }
    const Vertex_* getVertexData() const { return _vertices.get(); }

    void newFrame() { _depth = 0; }
    /// Lowers the depth by one, and doesn't raise it.
    void incrementDepth() { --_depth; }
    void setDepth(uint16_t depth) { _depth = depth; }
    uint16_t getDepth() const { return _depth; }

private:
    // Never touched as a whole: most animations need a small part of it.
    std::unique_ptr<Vertex_[]> _vertices;
    std::vector<mat4> _matrices;
    uint32_t _vertexCount = 0, _matrixCount = 0, _vertexCapacity;
    std::function<void()> _render;
    uint16_t _depth = 0;
};

} // namespace DUD
