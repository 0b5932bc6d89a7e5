#pragma once

#include "platform/engine/render/RenderTexture.h"
#include "platform/engine/render/ShaderProgram.h"
#include "platform/engine/scene/Sprite.h"

namespace zu {

/// Shows its children through a mask that the owner draws.
///
/// Every frame the children are drawn into a texture of a fixed size, whose lower left corner lies at the node's
/// origin. The program "zuGLP/MaskingNode.glp" combines it with the mask. The node is drawn even while it is hidden.
class MaskingNode : public pelio2d::Sprite {
public:
    /// In pixels. Null without the program, or when no texture of that size can be made.
    static MaskingNode* create(float width, float height);
    bool init(float width, float height);
    using Sprite::init;
    /// Shared by all masking nodes. Null when its file is missing or damaged.
    static pelio2d::ShaderProgram* getShader();

    /// What is drawn between the two is added to the mask. The mask is empty at first, and after a lost GL context.
    void maskBegin() { mask->begin(); }
    void maskEnd() { mask->end(); }

    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags) override;

private:
    inline static pelio2d::ShaderProgram* m_customProgram = nullptr;

    pelio2d::Ref<pelio2d::RenderTexture> content, mask;
    pelio2d::Quad rectangle{};
    pelio2d::QuadCommand command;
};

} // namespace zu
