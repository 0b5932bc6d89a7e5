/*
 * Queues a command before and after the subtree's own drawing, so that GL's scissor test is on for
 * what lies between them.
 */
#include "ui/widgets/ScissorNode.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"

#include <GLES2/gl2.h>

namespace zu {

using namespace pelio2d;

ScissorNode* ScissorNode::create()
{
    auto* node = pooled(new ScissorNode);
    return node->init() ? node : nullptr;
}

bool ScissorNode::init()
{
    beginCommand.init([this](auto* command) { enableScissorTest(command); });
    endCommand.init([this](auto* command) { disableScissorTest(command); });
    return true;
}

void ScissorNode::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    renderer.add(&beginCommand);
    Node::visit(renderer, parentTransform, parentFlags);
    renderer.add(&endCommand);
}

void ScissorNode::enableScissorTest(CallbackRenderCommand*)
{
    glEnable(GL_SCISSOR_TEST);
    // The rectangle is worked out inside the callback, so it follows the node's transform and
    // content size at the time when the command runs.
    pelio2d::Director::shared().view()->setScissor(nodeToWorld().transform(Rect(startPoint, getContentSize())));
}

void ScissorNode::disableScissorTest(CallbackRenderCommand*)
{
    glDisable(GL_SCISSOR_TEST);
}

} // namespace zu
