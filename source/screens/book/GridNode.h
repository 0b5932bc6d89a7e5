#pragma once

#include "platform/engine/render/RenderTexture.h"
#include "platform/engine/scene/Node.h"
#include "ui/effects/RenderCommands.h"

#include <vector>

/// Draws a target node, or else its own children, into a render texture, and shows that picture on a mesh whose
/// vertices can be moved. The back of the mesh is white, like the back of a page.
///
/// Grids nest: a transition's grid captures a scene that holds a page's grid. The mesh is drawn from plain memory,
/// since it has a few hundred vertices and then needs no care after a lost GL context.
class GridNode : public pelio2d::Node {
public:
    /// The grid size counts vertices, from 2 to 256 a side. The offset is the point of the target that lands in the
    /// lower left corner. Raises `std::runtime_error` for another grid size, or when there is no render texture to be
    /// had.
    static GridNode* create(const pelio2d::Size& areaSize, const pelio2d::Size& gridSize, const pelio2d::Vec2& offset);

    void setTarget(pelio2d::Node* node) { target = node; }
    /// On, the last picture stays.
    void setStaticImage(bool on) { staticImage = on; }

    unsigned getWidth() const { return columns; }
    unsigned getHeight() const { return rows; }
    /// By column and row from the lower left. Both raise `std::runtime_error` outside the grid.
    pelio2d::Vec3 getOriginalVertex(const pelio2d::Vec2& position) const;
    void setVertex(const pelio2d::Vec2& position, const pelio2d::Vec3& vertex);
    void flatten();
    /// Flat for good: `setVertex` is ignored from now on.
    void stop();

    /// Into the device's photo library. Raises `std::runtime_error` when there is no picture.
    void saveScreenshot();
    static void screenshotSaved(bool saved);

    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;

private:
    struct Vertex {
        pelio2d::Vec3 position;
        pelio2d::Vec2 texCoord;
    };

    GridNode(const pelio2d::Size& areaSize, const pelio2d::Size& gridSize, const pelio2d::Vec2& offset);
    void makeMesh();
    size_t indexOf(const pelio2d::Vec2& position) const;
    pelio2d::Vec3 flat(const Vertex& vertex) const;
    void capture(pelio2d::Renderer& renderer, uint32_t flags);
    void render();

    const pelio2d::Size areaSize;
    const unsigned columns, rows;
    const pelio2d::Vec2 offset;
    /// Pixels of the texture per design unit.
    const float pixelScale;
    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;
    pelio2d::Ref<pelio2d::RenderTexture> renderTexture;
    pelio2d::Ref<pelio2d::Node> target;
    zu::CallbackRenderCommand drawCommand;
    bool stopped = false, staticImage = false, hasPicture = false;
};
