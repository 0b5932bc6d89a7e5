/*
 * Draws the children into one render texture and puts that on the screen as a single quad, with a
 * second render texture, the mask, bound to its program. `init` makes both textures, the quad and
 * the program state once. In each pass `visit` refills the content texture and then calls `draw`,
 * while the mask is filled separately by the owner.
 */
#include "ui/widgets/MaskingNode.h"

#include "animation/shaders/GLPFactory.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Renderer.h"

namespace zu {

using namespace pelio2d;

MaskingNode* MaskingNode::create(float width, float height)
{
    auto* node = pooled(new MaskingNode);
    return node->init(width, height) ? node : nullptr;
}

bool MaskingNode::init(float width, float height)
{
    if (!Sprite::init() || !getShader())
        return false;
    content = RenderTexture::create(int(width), int(height));
    mask = RenderTexture::create(int(width), int(height));
    if (!content || !mask)
        return false;

    // Position and texture coordinates run the same way: for 200 by 100, `corner(1, 0)` lies at
    // (200, 0) and reads the texture at (1, 0).
    const auto corner = [&](float u, float v) {
        return Vertex{{u * width, v * height, 0}, {255, 255, 255, 255}, {u, v}};
    };
    rectangle = {corner(0, 1), corner(0, 0), corner(1, 1), corner(1, 0)};
    setBlend(BlendFactors::premultiplied);
    setProgramState(ProgramState::create(getShader()));
    programState()->set("u_maskTexture", mask->texture());
    return true;
}

// A failed load leaves the pointer null, so the next call tries again. After a success the program
// is linked once and reused.
ShaderProgram* MaskingNode::getShader()
{
    // The engine binds the three standard attributes of every program.
    if (!m_customProgram && (m_customProgram = GLPFactory::createGLPPLProgram("zuGLP/MaskingNode.glp"))) {
        m_customProgram->link();
        m_customProgram->updateUniforms();
    }
    return m_customProgram;
}

void MaskingNode::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    pelio2d::Director& director = pelio2d::Director::shared();
    const uint32_t flags = transformFlags(parentTransform, parentFlags);
    director.pushMatrix();

    // With the identity here and as the parent transform, a child at (10, 20) lands at (10, 20) in
    // the texture, wherever the node itself stands.
    director.loadMatrix(Mat4::identity);
    content->begin({0, 0, 0, 0});
    // A copy: a child may leave in the middle.
    for (const auto& child : std::vector(getChildren()))
        child->visit(renderer, Mat4::identity, flags);
    content->end();

    director.loadMatrix(modelView());
    draw(renderer, modelView(), flags);
    director.popMatrix();
}

void MaskingNode::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    // The command is a member because the renderer is handed its address, which a local would not
    // outlive.
    command.init(getGlobalZ(), content->texture()->glName(), programState(), blend(), &rectangle, 1, transform, flags);
    renderer.add(&command);
}

} // namespace zu
