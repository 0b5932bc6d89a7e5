/*
 * Loads a triangle mesh with an outline and two paints from a binary file, adds a soft fringe
 * along the outline, and draws it all with a single call. Loading runs in a fixed order: the
 * shared programs, the file, the fringe and bounds, the uniforms, and last the vertex buffer.
 * Later, draw only queues a command, and customDraw makes the GL calls. The outline stays in the
 * file's coordinates, whose y axis is opposite to that of the points callers pass, so the hit
 * tests and collision queries negate y on the way in or out.
 */
#include "ui/effects/TriSprite.h"

#include "animation/shaders/GLPFactory.h"
#include "device/FileReader.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <stdexcept>

using namespace pelio2d;
using MathOperations::Collision;
using MathOperations::XY;

namespace {

// Used both to bind a_style before linking and to point at the styles in customDraw, so the two
// always agree.
constexpr GLuint styleAttribute = 6;
// Measured after the node's scale: addFringe divides it by the mesh scale.
constexpr float fringeWidth = 2;

// Carries a complaint from any depth of reading up to parseFile, which logs it and returns false.
struct DamagedMesh : std::runtime_error {
    using runtime_error::runtime_error;
};

void require(bool condition, const char* complaint)
{
    if (!condition)
        throw DamagedMesh(complaint);
}

// The program is a reference to one of the static members, so the first sprite creates it and
// later ones find it. After a failure it stays null, and the next sprite tries again.
bool makeOnce(ShaderProgram*& program, const char* file)
{
    if (!program && (program = GLPFactory::createGLPPLProgram(file))) {
        // Has to precede link(), which is what puts the location into effect.
        program->bindAttribLocation(styleAttribute, "a_style");
        program->link();
    }
    if (!program)
        logError("Meshes cannot be drawn without %s", file);
    return program != nullptr;
}

} // namespace

/// Throws when the file has fewer bytes than are asked for, before any memory is spent on them.
class TriSprite::Reader {
public:
    explicit Reader(zu::FileReader& file) : file(file)
    {
        file.seekToEnd();
        // A negative position, which signals an error, counts as an empty file, so the first read
        // then throws.
        left = size_t(std::max(file.tellg(), 0));
        file.seekg(0, 0);
    }

    // Copies the bytes straight into the value, so the file must match the memory layout and byte
    // order of the type.
    template <class Value>
    Value read()
    {
        Value value;
        take(&value, sizeof value);
        return value;
    }

    /// As many whole values as so many bytes hold; the rest is skipped.
    template <class Value>
    std::vector<Value> readArray(uint32_t size)
    {
        // Tested before the vector is made, so a damaged size cannot cause a huge allocation. For
        // values of 8 bytes, a size of 20 gives two values, and the last 4 bytes are read into
        // `rest` to keep the next read aligned with the file.
        require(size <= left, "it ends early");
        std::vector<Value> values(size / sizeof(Value));
        take(values.data(), values.size() * sizeof(Value));
        Value rest;
        take(&rest, size % sizeof(Value));
        return values;
    }

private:
    void take(void* bytes, size_t size)
    {
        // A size of 0 never reaches the file, which matters for empty vectors, whose data pointer
        // may be null.
        require(size <= left && (size == 0 || file.read(bytes, uint32_t(size)) == int32_t(size)), "it ends early");
        left -= size;
    }

    zu::FileReader& file;
    size_t left;
};

/// How a style follows from a position.
struct TriSprite::Mapping {
    // Read from the file in one piece, so the order and types of these seven floats are part of
    // the format.
    float angle, offset, length;
    XY origin, scale;

    Style styleAt(const XY& point, float faded) const
    {
        // Projects the point on the gradient's direction. With angle 0, offset 10 and length 100,
        // a point at x = 40 lies at 0.5.
        const double along = offset + point.x * std::cos(double(angle)) + point.y * std::sin(double(angle));
        return {(point.x - origin.x) / scale.x, (-origin.y - point.y) / scale.y, float(along / length), faded};
    }
};

ShaderProgram* TriSprite::m_customProgram = nullptr;
ShaderProgram* TriSprite::m_customProgram_simplyfied = nullptr;

TriSprite* TriSprite::create(const std::string& file, float scale)
{
    auto* sprite = pooled(new TriSprite);
    return sprite->init(file, scale) ? sprite : nullptr;
}

bool TriSprite::init(const std::string& file, float scale)
{
    if (!Node::init())
        return false;
    setScale(scale);
    // Must be set before parseFile, since the fringe's width depends on it. Later calls of
    // setScale do not change it.
    meshScale = scale;
    // The programs come first because readMesh makes its program state from one of them.
    if (!makeOnce(m_customProgram, "zuGLP/TriFull.glp") ||
        !makeOnce(m_customProgram_simplyfied, "zuGLP/TriSimply.glp") || !parseFile(file))
        return false;
    // Only now do the positions and styles include the fringe.
    initRender();
    return true;
}

bool TriSprite::parseFile(const std::string& file)
{
    const std::string path = Files::readerPath(file);
    zu::FileReader source(path);
    if (!source.opened()) {
        logError("cannot open file %s!", (path.empty() ? file : path).c_str());
        return false;
    }
    try {
        Reader reader(source);
        readMesh(reader);
    } catch (const DamagedMesh& damage) {
        logError("The mesh %s is damaged: %s", path.c_str(), damage.what());
        return false;
    }
    // Needs the program state, colours and textures that readMesh has just set.
    updateShader();
    return true;
}

void TriSprite::readMesh(Reader& reader)
{
    // Each array is preceded by its size in bytes, not by a count of elements.
    outline = reader.readArray<XY>(reader.read<uint32_t>());
    // outlinePoint takes its index modulo the number of points, which must therefore not be 0.
    require(!outline.empty(), "it has no outline");
    positions = reader.readArray<XY>(reader.read<uint32_t>());
    require(positions.size() % 3 == 0, "its last triangle is incomplete");
    styles = reader.readArray<Style>(reader.read<uint32_t>());
    require(styles.size() == positions.size(), "it has not one style for each vertex");

    // The read copies raw bytes, so padding would shift every field after it.
    static_assert(sizeof(Mapping) == 7 * sizeof(float));
    const auto mapping = reader.read<Mapping>();
    for (Paint* paint : {&first, &second}) {
        paint->colour = reader.read<MathOperations::RGBA>();
        paint->texture = readAndGenTriTexture(reader);
    }

    // An angle of exactly 0 selects the simplified program, to which updateShader passes only the
    // second paint. The first is read all the same, because the file holds both.
    setProgramState(ProgramState::create(mapping.angle == 0 ? m_customProgram_simplyfied : m_customProgram));
    // Follows the check that styles and positions match, and adds equally many of each, so they
    // still match afterwards.
    addFringe(mapping);
    findBounds();
}

Ref<Texture> TriSprite::readAndGenTriTexture(Reader& reader)
{
    const auto [width, height, channels, size] = reader.read<std::array<int32_t, 4>>();
    // A paint without a texture has a size below 1 and no pixel bytes after its header. The null
    // makes updateShader choose the colour.
    if (size < 1)
        return nullptr;
    const PixelFormat format = channels == 4 ? PixelFormat::Rgba8888 : PixelFormat::Rgb888;
    // The product is taken in 64 bits, as two large sides would overflow 32. An RGB picture of 100
    // by 50 needs 5000 pixels, which 15000 bytes just provide.
    require(width > 0 && height > 0 && int64_t(width) * height <= size / bytesPerPixel(format),
            "a texture lacks pixels");
    const auto pixels = reader.readArray<uint8_t>(uint32_t(size));

    const auto texture = Ref<Texture>::adopt(new Texture);
    require(texture->initWithData(pixels.data(), format, width, height, Size(float(width), float(height))),
            "a texture is too large");
    texture->setParameters(GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_EDGE);
    return texture;
}

// Puts a strip of two triangles outside each segment, with faded 0 on the outline and 1 at the
// outer edge. From (0, 0) to (10, 0) at scale 0.5 the inward vector is (0, 4), so the outer edge
// lies at y = -4. The outline must run in the direction that has the inside on that side. Four
// points give three strips, or 18 vertices.
void TriSprite::addFringe(const Mapping& mapping)
{
    for (size_t index = 1; index < outline.size(); ++index) {
        const XY &previous = outline[index - 1], &current = outline[index];
        XY inwards(previous.y - current.y, current.x - previous.x);
        MathOperations::Vector::multiply(MathOperations::Vector::normalize(&inwards), fringeWidth / meshScale);

        const std::pair<XY, float> vertices[] = {{current, 0}, {current, 1},  {previous, 0},
                                                 {current, 1}, {previous, 0}, {previous, 1}};
        for (const auto& [point, faded] : vertices) {
            positions.push_back(faded != 0 ? XY(point.x - inwards.x, point.y - inwards.y) : point);
            // The style comes from the moved point, so texture and gradient continue into the
            // fringe.
            styles.push_back(mapping.styleAt(positions.back(), faded));
        }
    }
}

void TriSprite::findBounds()
{
    // Starts from a real point, since starting from zero would stretch the bounds of a mesh that
    // lies away from the origin. The fringe is not included.
    least = most = outlinePoint(0);
    for (const XY& point : outline) {
        least = {std::min(least.x, point.x), std::min(least.y, point.y)};
        most = {std::max(most.x, point.x), std::max(most.y, point.y)};
    }
}

// One buffer holds all positions and then all styles. customDraw computes the start of the styles
// in the same way, so both must change together.
void TriSprite::initRender()
{
    const size_t positionBytes = positions.size() * sizeof(XY), styleBytes = styles.size() * sizeof(Style);
    buffer.bind();
    buffer.allocate(positionBytes + styleBytes, nullptr, GL_STATIC_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(positionBytes), positions.data());
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(positionBytes), GLsizeiptr(styleBytes), styles.data());
    VertexBuffer::unbind();
}

void TriSprite::updateShader()
{
    ProgramState* state = programState();
    // Also covers a change of opacity before a mesh has been read.
    if (!state)
        return;
    const float textured1 = first.texture ? 1 : 0, textured2 = second.texture ? 1 : 0;
    const auto &colour1 = first.colour, &colour2 = second.colour;
    if (state->program() == m_customProgram) {
        state->set("u_gradiColor1", colour1.r, colour1.g, colour1.b, colour1.a);
        state->set("u_gradiColor2", colour2.r, colour2.g, colour2.b, colour2.a);
        state->set("u_texture1", first.texture.get());
        state->set("u_texture2", second.texture.get());
        // Each pair is a weight for the texture and one for the colour, of which exactly one is 1.
        state->set("u_useTex", textured1, 1 - textured1, textured2, 1 - textured2);
    } else if (state->program() == m_customProgram_simplyfied) {
        // The colour is sent premultiplied, to suit the blending in customDraw. Colour (1, 0.5, 0,
        // 0.5) at opacity 102 has alpha 0.5 * 0.4 = 0.2 and goes out as (0.2, 0.1, 0, 0.2).
        const float alpha = colour2.a * (float(getOpacity()) / 255);
        state->set("u_gradiColor", colour2.r * alpha, colour2.g * alpha, colour2.b * alpha, alpha);
        state->set("u_texture", second.texture.get());
        state->set("u_useTex", Vec2(textured2, 1 - textured2));
    }
}

void TriSprite::setOpacity(uint8_t opacity)
{
    Node::setOpacity(opacity);
    updateShader();
}

void TriSprite::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    CustomDrawInterface::draw(renderer, transform, flags);
}

// The vertex arrays stay in memory after the upload because this may have to fill the buffer
// again.
void TriSprite::customDraw(const Mat4& transform)
{
    if (!programState())
        return;
    // The context was lost.
    if (buffer.size() == 0)
        initRender();

    programState()->apply(transform);
    buffer.bind();
    GlRecord& record = GlRecord::shared();
    record.setBlend(BlendFactors::premultiplied);
    // The argument is a bit mask: bit 0 for positions and bit 6 for styles, 65 in all.
    record.enableAttributes(1 | 1 << styleAttribute);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
    glVertexAttribPointer(styleAttribute, 4, GL_FLOAT, GL_FALSE, 0, VertexBuffer::at(positions.size() * sizeof(XY)));
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(positions.size()));
    // A buffer left bound would make later drawing from client memory take its pointers for
    // offsets into it.
    VertexBuffer::unbind();
    record.enableAttributes(1);
}

// Indices wrap round: with 5 points, index 5 is the first one again. The result is unscaled and
// keeps the file's y axis.
Vec2 TriSprite::outlinePoint(size_t index) const
{
    const XY& point = outline[index % outline.size()];
    return {point.x, point.y};
}

// Takes a point in the mesh's unscaled units. The bounds are compared first, which spares the walk
// round the polygon for points far away.
bool TriSprite::isInside(const Vec2& point) const
{
    const Vec2 inFile(point.x, -point.y);
    return MathOperations::isInRect(inFile, least, most, 0) && MathOperations::isInPolygon(inFile, outline);
}

// Takes a and b relative to the node's position with the mesh scale applied, and adds crossings to
// the list without clearing it. At least one end has to lie within the bounds for the sides to be
// tested.
void TriSprite::updateCollisionPoints(std::vector<Collision>& collisions, Vec2 a, Vec2 b)
{
    a.y = -a.y;
    b.y = -b.y;
    const auto inBounds = [&](const Vec2& end) {
        return MathOperations::isInRect(end, least * meshScale, most * meshScale, 0);
    };
    if (!inBounds(a) && !inBounds(b))
        return;

    for (size_t index = 0; index < outline.size(); ++index) {
        // The last point pairs with index 0, so the closing side is tested too.
        const size_t next = (index + 1) % outline.size();
        const Vec2 point =
            MathOperations::getLineIntersection(a, b, outlinePoint(index) * meshScale, outlinePoint(next) * meshScale)
                .point;
        // A side that is not crossed is marked by noCrossing in x. For a real crossing, y is
        // turned back and the node's position added, which puts it in the parent's coordinates.
        if (point.x != Collision::noCrossing)
            collisions.push_back({Vec2(point.x, -point.y) + getPosition(), int(index), int(next), this});
    }
}

Vec2 TriSprite::getPointWithIndexGlobal(size_t index) const
{
    const Vec2 point = outlinePoint(index);
    return Vec2(point.x, -point.y) + getPosition();
}
