#pragma once

#include "platform/engine/actions/Action.h"
#include "platform/engine/base/Geometry.h"

class GridNode;

/// Turns a `GridNode` like a page, with the sound of paper: from the right edge, or from the left one in a
/// right-to-left language. The page wraps around a cone whose apex lies below the spine; the cone narrows and its apex
/// moves away.
class PageTurn : public pelio2d::IntervalAction {
public:
    /// Of every page turn of the book.
    static constexpr float standardSeconds = 1.5f;

    static PageTurn* create(float seconds);
    Action* clone() const override { return create(duration()); }
    Action* reverse() const override;

    /// Both raise `std::runtime_error` for a target that is no grid.
    void startWithTarget(pelio2d::Node* target) override;
    void update(float progress) override;
    /// At progress 1 the grid shows nothing.
    static void update(GridNode& grid, float progress);

    /// A grid of the size of the visible area, lying on it, fine enough to curl.
    static GridNode* makeGrid(const pelio2d::Vec2& offset);
};
