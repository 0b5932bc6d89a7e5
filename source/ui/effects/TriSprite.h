#pragma once

#include "platform/engine/render/ShaderProgram.h"
#include "platform/engine/render/Texture.h"
#include "platform/engine/render/VertexBuffer.h"
#include "platform/engine/scene/Node.h"
#include "ui/effects/MathOperations.h"
#include "ui/effects/RenderCommands.h"

#include <array>
#include <string>
#include <vector>

/// A flat shape from a triangle-mesh file, with a soft fringe along its outline, and hit tests against that outline.
///
/// The file's y axis points down, so a hill on the ground runs from -height to 0. All its values have 32 bits and are
/// little-endian; a block is a count of bytes, then those bytes:
///
///     block      the outline: x and y of each point, clockwise, so that the fringe lies outside
///     block      x and y of each vertex; three make a triangle
///     block      the style of each vertex: texture u and v, place in the gradient, and how far it has faded
///     3 floats   the gradient's angle in radians, offset and length; the angle 0 means one colour, the second
///     4 floats   the textures' origin and scale, each x and y
///     twice:     4 floats of colour; a texture's width, height and channels (4, or else RGB); a block of its pixels,
///                from the row at v = 0 on, which is empty where the colour is used instead
///
/// The seven floats are what the styles were computed from: the fringe's vertices need them too.
class TriSprite : public zu::CustomDrawInterface, public pelio2d::Node {
public:
    /// Null, with a log line, for a file that is missing, cut short or at odds with itself.
    static TriSprite* create(const std::string& file, float scale);

    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags) override;
    void customDraw(const pelio2d::Mat4& transform) override;
    /// Fades only a mesh of one colour.
    void setOpacity(uint8_t opacity) override;

    /// The point is in the node's own space. The outline counts as inside.
    bool isInside(const pelio2d::Vec2& point) const;
    /// Appends where the segment crosses the outline, in the parent's space; nothing when both ends lie outside the
    /// outline's bounds. The ends count from the sprite's position. It knows the scale of `create`, and no rotation.
    void updateCollisionPoints(std::vector<MathOperations::Collision>& collisions, pelio2d::Vec2 a, pelio2d::Vec2 b);
    /// A point of the outline plus the sprite's position, not scaled. The index wraps around.
    pelio2d::Vec2 getPointWithIndexGlobal(size_t index) const;

private:
    class Reader;
    struct Mapping;
    using Style = std::array<float, 4>;
    struct Paint {
        MathOperations::RGBA colour{};
        pelio2d::Ref<pelio2d::Texture> texture;
    };

    TriSprite() = default;
    using Node::init;
    bool init(const std::string& file, float scale);
    bool parseFile(const std::string& file);
    void readMesh(Reader& reader);
    static pelio2d::Ref<pelio2d::Texture> readAndGenTriTexture(Reader& reader);
    void addFringe(const Mapping& mapping);
    void findBounds();
    void initRender();
    void updateShader();
    pelio2d::Vec2 outlinePoint(size_t index) const;

    /// Shared by all sprites for the life of the process.
    static pelio2d::ShaderProgram *m_customProgram, *m_customProgram_simplyfied;

    /// All positions, then all styles.
    pelio2d::VertexBuffer buffer;
    std::vector<MathOperations::XY> outline, positions;
    std::vector<Style> styles;
    /// The outline's bounds, in the file's coordinates.
    pelio2d::Vec2 least, most;
    Paint first, second;
    float meshScale = 1;
};
