#pragma once

#include "platform/engine/scene/Node.h"
#include "ui/effects/RenderCommands.h"

namespace zu {

/// Clips its subtree to the upright bounding box of a rectangle of its content size.
///
/// Scissor nodes don't nest: the end of an inner one switches the clipping off.
class ScissorNode : public pelio2d::Node {
public:
    static ScissorNode* create();
    bool init() override;

    /// The lower left corner of the rectangle, in the node's space.
    void setScissorStartPoint(const pelio2d::Vec2& point) { startPoint = point; }
    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;

    void enableScissorTest(CallbackRenderCommand*);
    void disableScissorTest(CallbackRenderCommand*);

private:
    pelio2d::Vec2 startPoint;
    CallbackRenderCommand beginCommand, endCommand;
};

} // namespace zu
