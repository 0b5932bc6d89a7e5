/*
 * Collects dots, lines and polygons as coloured triangles in one vertex list and draws them with a
 * single GL call. The `draw...` methods only append vertices; `draw` queues a command whose
 * function runs `drawNow`, which uploads new vertices and draws the whole list. Shapes therefore
 * stay until `clear`.
 */
#include "platform/engine/scene/ShapeNode.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Renderer.h"

#include <algorithm>
#include <cstddef>

namespace pelio2d {

namespace {

// The texture coordinate holds the offset from the shape's centre in radii, so discarding lengths
// above 1 cuts round edges out of quads. Vertex colours aren't premultiplied, so the
// multiplication by alpha happens here.
const char* const hardEdge = R"(
varying lowp vec4 v_fragmentColor;
varying PELIO_HIGH vec2 v_texCoord;
void main()
{
    if (length(v_texCoord) > 1.0)
        discard;
    gl_FragColor = vec4(v_fragmentColor.rgb * v_fragmentColor.a, v_fragmentColor.a);
}
)";

ProgramState* sharedState()
{
    // Kept for the life of the process.
    static const auto& state = *new Ref<ProgramState>(ProgramState::create(
        ShaderProgram::create(ShaderProgram::vertexText(ShaderProgram::Standard::Textured), hardEdge)));
    return state;
}

// Rounds to the nearest byte: 0.5 becomes 127.5 and then 128.
ByteColour bytesOf(const FloatColour& colour)
{
    const auto byte = [](float part) { return uint8_t(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
    return {byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
}

} // namespace

// A square around the circle. Its corners have offsets of length 1.41, which the shader discards.
void ShapeNode::drawDot(const Vec2& centre, float radius, const FloatColour& colour)
{
    const auto corner = [&, bytes = bytesOf(colour)](float x, float y) {
        return ShapeVertex{centre + Vec2(x, y) * radius, bytes, {x, y}};
    };
    addQuad(corner(-1, -1), corner(-1, 1), corner(1, -1), corner(1, 1));
}

void ShapeNode::drawSegment(const Vec2& from, const Vec2& to, float radius, const FloatColour& colour)
{
    const float length = from.distance(to);
    if (length < 1e-6f)
        return drawDot(from, radius, colour);

    // For a line from (0, 0) to (10, 0) with radius 2, along is (2, 0) and across is (0, 2). The
    // quads below cover x from -2 to 0, 0 to 10 and 10 to 12. The outer two are rounded off; the
    // middle one has x offset 0 throughout, so nothing is cut from it.
    const Vec2 along = (to - from) * (radius / length), across(-along.y, along.x);
    const auto corner = [&, bytes = bytesOf(colour)](const Vec2& end, float x, float y) {
        return ShapeVertex{end + along * x + across * y, bytes, {x, y}};
    };
    addQuad(corner(from, -1, -1), corner(from, -1, 1), corner(from, 0, -1), corner(from, 0, 1));
    addQuad(corner(from, 0, -1), corner(from, 0, 1), corner(to, 0, -1), corner(to, 0, 1));
    addQuad(corner(to, 0, -1), corner(to, 0, 1), corner(to, 1, -1), corner(to, 1, 1));
}

// Fans out from the first point, which suits convex outlines: five points give the triangles 0 1
// 2, 0 2 3 and 0 3 4. Fewer than three points add nothing. The zero offsets keep the shader from
// discarding.
void ShapeNode::drawPolygon(const std::vector<Vec2>& points, const FloatColour& colour)
{
    const ByteColour bytes = bytesOf(colour);
    for (size_t index = 2; index < points.size(); ++index)
        for (const Vec2& point : {points[0], points[index - 1], points[index]})
            _vertices.push_back({point, bytes, {}});
}

void ShapeNode::drawSolidRect(const Vec2& from, const Vec2& to, const FloatColour& colour)
{
    drawPolygon({from, {to.x, from.y}, to, {from.x, to.y}}, colour);
}

void ShapeNode::drawRect(const Vec2& from, const Vec2& to, const FloatColour& colour)
{
    const auto [left, right] = std::minmax(from.x, to.x);
    const auto [bottom, top] = std::minmax(from.y, to.y);
    const float half = _lineWidth / 2;
    for (const float y : {bottom, top})
        drawSolidRect({left - half, y - half}, {right + half, y + half}, colour);
    // The upright bars stop where the level ones begin, so a translucent colour isn't laid twice
    // at the corners. With a line width of 4 and y from 0 to 50, they run from 2 to 48.
    for (const float x : {left, right})
        drawSolidRect({x - half, bottom + half}, {x + half, top - half}, colour);
}

void ShapeNode::clear()
{
    _vertices.clear();
    _uploaded = 0;
}

// The second triangle shares the edge from b to c, so a and d must be opposite corners.
void ShapeNode::addQuad(const ShapeVertex& a, const ShapeVertex& b, const ShapeVertex& c, const ShapeVertex& d)
{
    _vertices.insert(_vertices.end(), {a, b, c, c, b, d});
}

void ShapeNode::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    if (_vertices.empty())
        return;
    const uint64_t frame = Director::shared().frameNumber();
    // Commands of an earlier frame are dropped at the first draw of a new one. Further draws in
    // the same frame add commands, each with its own transform.
    if (std::exchange(_frameOfCommands, frame) != frame)
        _commands.clear();

    FunctionCommand& command = _commands.emplace_back();
    command.init(getGlobalZ(), transform, flags);
    // The function and the renderer are given the command's address, so `_commands` must not move
    // its elements as it grows.
    command.function = [this, &command] { drawNow(command.transform()); };
    renderer.add(&command);
}

// Needs `_buffer` bound. Sends only the vertices added since the last upload: with 12 of 18 there,
// it writes the last 6.
void ShapeNode::upload()
{
    if (_buffer.size() < _vertices.size() * sizeof(ShapeVertex)) {
        // Sized by the vector's capacity, so the buffer isn't reallocated for each small addition.
        // The new storage is empty, so everything is sent again.
        _buffer.allocate(_vertices.capacity() * sizeof(ShapeVertex), nullptr, GL_STREAM_DRAW);
        _uploaded = 0;
    }
    if (_uploaded < _vertices.size())
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(_uploaded * sizeof(ShapeVertex)),
                        GLsizeiptr((_vertices.size() - _uploaded) * sizeof(ShapeVertex)), &_vertices[_uploaded]);
    _uploaded = _vertices.size();
}

void ShapeNode::drawNow(const Mat4& transform)
{
    ProgramState* state = programState() ? programState() : sharedState();
    if (!state)
        return;
    state->apply(transform);
    _buffer.bind();
    upload();

    GlRecord::shared().setBlend(_blend);
    GlRecord::shared().enableAttributes(0b111);
    constexpr GLsizei stride = sizeof(ShapeVertex);
    // These calls take the buffer bound at the moment, and the last arguments are offsets into it,
    // so `bind` must come first. The colour's bytes are normalised from 0..255 to 0..1.
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, stride, VertexBuffer::at(offsetof(ShapeVertex, position)));
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride, VertexBuffer::at(offsetof(ShapeVertex, colour)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, stride, VertexBuffer::at(offsetof(ShapeVertex, offset)));
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(_vertices.size()));
    VertexBuffer::unbind();
}

} // namespace pelio2d
