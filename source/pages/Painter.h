#pragma once

#include "pages/RenderOperation.h"
#include "platform/engine/render/ProgramState.h"

#include <optional>

/// Draws the operations of one node, with GL and at once.
///
/// Neighbours with the same texture and transform are drawn together, as most texts and frames of a page are. The clip
/// is drawn into the stencil buffer, and only when something is to be drawn under it.
class RML::Painter {
public:
    Painter();

    /// What the node itself is drawn with.
    pelio2d::ProgramState* programState() const { return state; }

    /// Between the two others may draw if they are let in by `pause`, and ended by `resume`.
    void begin(const pelio2d::Mat4& modelView, const pelio2d::Size& size);
    void end();
    void pause();
    void resume();

    void draw(const RenderOperation& operation);

private:
    using Vertex = Folio::Core::Vertex;

    void setClip(const pelio2d::Rect& region, bool enabled);
    void applyClip();
    void clipTo(const pelio2d::Rect& region);
    void addGeometry(const RenderOperation& operation);
    bool joins(const RenderOperation& operation) const;
    void flush();
    void drawAlone(const RenderOperation& operation);
    void drawAnimation(const RenderOperation& operation);
    void drawCamera(const RenderOperation& operation);
    void drawSkeleton(const RenderOperation& operation);
    static void apply(pelio2d::ProgramState& program, const pelio2d::Mat4& place, const pelio2d::Mat4& transformation,
                      const pelio2d::Vec2& translation);
    static void bindTexture(const TextureRef* texture);
    static void drawTriangles(const Vertex* vertices, const uint16_t* indices, size_t indexCount);

    const pelio2d::Ref<pelio2d::ProgramState> state;
    /// For the camera's pictures, once one was drawn.
    pelio2d::Ref<pelio2d::ProgramState> externalProgramState;
    pelio2d::Mat4 modelView, flippedModelView;
    pelio2d::Size size;

    pelio2d::Rect scissorRegion;
    bool scissorEnabled = false;
    /// What the stencil buffer holds, when that is known.
    std::optional<pelio2d::Rect> clip;

    // What will be drawn together.
    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;
    pelio2d::Ref<TextureRef> texture;
    std::shared_ptr<const pelio2d::Mat4> transform;
};
