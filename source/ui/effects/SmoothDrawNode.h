#pragma once

#include "platform/engine/render/ProgramState.h"
#include "platform/engine/scene/ShapeNode.h"

#include <string>

/// The shader texts of the plain strokes, and of the textured ones.
extern const char *const zuPositionColorLengthTexture_vert, *const zuPositionColorLengthTexture_frag;
extern const char *const zuPositionColorLengthTexture_vertex, *const zuPositionColorLengthTexture_fragment;

namespace zu {

/// A shape node for free drawing: the outer fifth of every dot and segment fades out. Its users handle the touches.
class SmoothDrawNode : public pelio2d::ShapeNode {
public:
    static SmoothDrawNode* create(int lineWidth);
    /// Runs again when the GL context was made anew. What was drawn stays.
    bool init() override;

protected:
    explicit SmoothDrawNode(int lineWidth) : ShapeNode(float(lineWidth)) {}
    /// False without a state.
    bool initWithState(pelio2d::ProgramState* state);

private:
    bool listensForNewContext = false;
};

/// Fills its strokes with a repeating brush picture instead of their colour. The pattern is fixed to the screen, so
/// strokes that overlap join without a seam. Most devices repeat only pictures whose sides are powers of two.
class SmoothDrawNodeWithTexture : public SmoothDrawNode {
public:
    /// Null, with a log line, without the picture.
    static SmoothDrawNodeWithTexture* create(const std::string& brushPath, int lineWidth);
    bool init() override;

private:
    SmoothDrawNodeWithTexture(std::string brushPath, int lineWidth)
        : SmoothDrawNode(lineWidth), brushPath(std::move(brushPath))
    {
    }

    std::string brushPath;
};

} // namespace zu
