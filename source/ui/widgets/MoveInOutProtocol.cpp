/*
 * Slides a node to a target by running an engine action on it, if moving is enabled or forced.
 */
#include "ui/widgets/MoveInOutProtocol.h"

#include "core/Product.h"
#include "core/Report.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/scene/Node.h"

namespace zu {

using namespace pelio2d;

void MoveInOutProtocol::move(bool force, float seconds, const Vec2& target)
{
    if (enabled || force)
        runMoveAction(seconds, target);
}

void MoveInOutProtocol::runMoveAction(float seconds, const Vec2& target)
{
    // A cast sideways: this class is no node, but the object that it is a part of should be one.
    auto* node = dynamic_cast<Node*>(this);
    if (!node)
        return ZU_REPORT("MoveInOutProtocol can be applied to node-based classes only");
    // Plain moves take 0.2 seconds, whatever `seconds` says.
    if (Product::hasPlainMoves())
        node->runAction(MoveTo::create(0.2f, target));
    else
        node->runAction(Eased::create(MoveTo::create(seconds, target), BackInOut));
}

} // namespace zu
