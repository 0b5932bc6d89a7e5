#pragma once

#include "animation/math/Matrices.h"
#include "platform/engine/render/RenderTexture.h"
#include "platform/engine/render/VertexBuffer.h"
#include "platform/engine/scene/Node.h"
#include "ui/effects/RenderCommands.h"
#include "ui/widgets/Label.h"

namespace zu {

/// A capsule that grows over a fixed pattern, with the percentage below it.
///
/// One end of a static mesh is moved in the vertex shader. The capsule is drawn into a render texture of twice its
/// size, which smooths its edge.
class UpdaterProgressBar : public pelio2d::Node {
public:
    /// Mirrored, it grows from the right.
    static UpdaterProgressBar* create(bool mirror);
    using Node::init;
    bool init(bool mirror);

    /// From 0 to 1; not clamped.
    void setProgress(float fraction);
    /// Stops its updates and actions. It stays visible.
    void close();

    void onEnter() override;
    void onExit() override;
    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;

private:
    void initCapsule();
    void drawProgressBar();

    bool mirror = false;
    /// How often the pattern fits into the render texture.
    pelio2d::Vec2 ratio;
    /// Of the fixed and of the moving end.
    DUD::mat4 baseMatrix, progressMatrix;
    pelio2d::VertexBuffer vertexBuffer;
    ::CustomRenderCommand drawCommand;
    pelio2d::Ref<pelio2d::Texture> patternTexture;
    /// Null when the capsule cannot be drawn.
    pelio2d::Ref<pelio2d::RenderTexture> renderTexture;
    pelio2d::Ref<Label> label;
};

} // namespace zu
