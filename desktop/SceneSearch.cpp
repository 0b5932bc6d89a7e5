/*
 * Walks the tree of the running scene depth first, from the last child to the first and with
 * children ahead of their parent, so the first match is the topmost one. The search by text is
 * just a test handed to the general search.
 */
#include "desktop/SceneSearch.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/text/TextLabel.h"

namespace desktop {

using namespace pelio2d;

namespace {

Node* findBelow(Node& node, const std::function<bool(Node&)>& test)
{
    // Leaves out the whole branch: a visible child of a hidden parent is not found.
    if (!node.isVisible())
        return nullptr;
    // The backward walk takes the last child for the topmost, which holds only once they are
    // sorted.
    node.sortChildren();
    const auto& children = node.getChildren();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (Node* found = findBelow(**child, test))
            return found;
    return test(node) ? &node : nullptr;
}

} // namespace

Node* findNode(const std::function<bool(Node&)>& test)
{
    Scene* scene = Director::shared().runningScene();
    return scene ? findBelow(*scene, test) : nullptr;
}

Node* findNode(const std::string& nameOrText)
{
    return findNode([&](Node& node) {
        const auto* label = dynamic_cast<TextLabel*>(&node);
        // Only the whole string matches, not a part of it.
        return node.getName() == nameOrText || (label && label->getString() == nameOrText);
    });
}

Vec2 centreOf(const Node& node)
{
    return node.toWorld({node.getContentSize().width / 2, node.getContentSize().height / 2});
}

} // namespace desktop
