/*
 * Bends a flat grid into a turning page. Each update computes every vertex afresh from its
 * original position through curled(), so no frame depends on the one before and the same code
 * serves a reversed turn. The static update() needs no running action, which lets a transition
 * shape its grid before the first frame.
 */
#include "screens/book/PageTurn.h"

#include "core/Shared.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "screens/book/GridNode.h"
#include "sound/SoundsController.h"

#include <algorithm>
#include <stdexcept>

using namespace pelio2d;

namespace {

GridNode& gridOf(Node* target)
{
    if (auto* grid = dynamic_cast<GridNode*>(target))
        return *grid;
    throw std::runtime_error("PageTurn target must be GridNode");
}

Vec3 curled(const Vec3& flat, float progress)
{
    // By now the page has shrunk to its spine, and at 1 the cone has no width to divide by.
    if (progress > 0.95f)
        return {};
    // The apex stays at -100 up to progress 0.25 and then sinks: at 0.5 it is -100 - 0.0625 * 500
    // = -131.25. Being below the page, it keeps fromApex above zero for y from 0 up.
    const float late = std::max(progress - 0.25f, 0.f), apex = -100 - late * late * 500;
    // At progress 0 the sine is 1 and the formulas give back the flat x and y. At 0.25 the angle
    // has halved to 45 degrees.
    const float opening = float(M_PI_2) * (1 - std::sqrt(progress)), sine = std::sin(opening);

    const float fromApex = std::hypot(flat.x, flat.y - apex), radius = fromApex * sine;
    const float aroundCone = std::asin(flat.x / fromApex) / sine, lift = (1 - std::cos(aroundCone)) * radius;
    // Falls from 1 at progress 0.9 to 0 at 0.95, where the early return takes over, so the page
    // closes without a jump in x.
    const float shrink = progress > 0.9f ? 1 - (progress - 0.9f) * 20 : 1;
    return {aroundCone <= M_PI ? radius * std::sin(aroundCone) * shrink : 0, fromApex + apex - lift * sine,
            std::max(lift * std::cos(opening) / 7, 0.5f)};
}

} // namespace

PageTurn* PageTurn::create(float seconds)
{
    auto* turn = pooled(new PageTurn);
    return turn->initWithDuration(seconds) ? turn : nullptr;
}

Action* PageTurn::reverse() const
{
    return Reversed::create(create(duration()));
}

void PageTurn::startWithTarget(Node* target)
{
    zu::SoundsController::shared()->playEffect("sounds/sfx/page_turning.mp3", {}, 128, false);
    IntervalAction::startWithTarget(target);
    // Called for its check alone: a wrong target fails here and not in the first update.
    gridOf(target);
}

void PageTurn::update(float progress)
{
    update(gridOf(target()), progress);
}

void PageTurn::update(GridNode& grid, float progress)
{
    const bool mirrored = zu::Shared::isRtlActive();
    for (unsigned column = 0; column < grid.getWidth(); ++column) {
        for (unsigned row = 0; row < grid.getHeight(); ++row) {
            // A progress below 0 would make the square root in curled() not a number.
            Vec3 vertex = curled(grid.getOriginalVertex(Vec2(column, row)), std::max(progress, 0.f));
            if (mirrored)
                vertex.x = grid.getContentSize().width - vertex.x;
            // The column is mirrored together with x. With x alone, the picture on the page would
            // be flipped.
            grid.setVertex(Vec2(mirrored ? grid.getWidth() - 1 - column : column, row), vertex);
        }
    }
}

GridNode* PageTurn::makeGrid(const Vec2& offset)
{
    const Rect area = Director::shared().visibleArea();
    GridNode* grid = GridNode::create(area.size, {16, 16}, offset);
    grid->setAnchorPoint({0.5f, 0.5f});
    grid->setPosition(area.centre());
    return grid;
}
