#pragma once

#include "document/layout/LayoutObject.h"
#include "document/values/Vector2.h"

#include <vector>

namespace Folio::Core {

class Element;
class LayoutBlockBox;

/// The room that floats take inside one block box.
///
/// It says where the next float goes, where a line may start and how wide it may be, and how
/// far content must move down to clear the floats. Floats of the boxes around it are seen too,
/// but only its own count for the extent, which makes the block box tall enough to hold them.
class LayoutBlockBoxSpace : public LayoutObject {
public:
    explicit LayoutBlockBoxSpace(LayoutBlockBox* parent) : parent(parent) {}

    /// From now on the floats of the other space, which must outlive this one, take room here.
    void ImportSpace(const LayoutBlockBoxSpace& other);

    /// Places a float at or below the cursor; returns the bottom of its margin area.
    float PositionBox(float cursor, Element* element);
    /// Finds the place of a line of at least those dimensions; returns its position and width.
    void PositionBox(Vector2f& box_position, float& box_width, float cursor, const Vector2f& dimensions) const;
    /// The cursor, moved below the floats that a `clear` value names.
    float ClearBoxes(float cursor, int clear_property) const;

    /// Whether a float of another box comes down past y.
    bool IsReachedFromOutside(float y) const;

    /// Top-left corner and size of the extent of this space's own floats, from the content area.
    const Vector2f& GetOffset() const { return offset; }
    Vector2f GetDimensions() const { return dimensions - offset; }

private:
    enum Side { LEFT, RIGHT, NUM_SIDES };

    /// The margin area of a float.
    struct SpaceBox {
        float Left() const { return offset.x; }
        float Top() const { return offset.y; }
        float Right() const { return offset.x + dimensions.x; }
        float Bottom() const { return offset.y + dimensions.y; }

        Vector2f offset;
        Vector2f dimensions;
        /// The lowest bottom among this box and those before it: a search can start behind all
        /// boxes that ended higher up.
        float lowest_bottom;
    };

    float PositionBox(Vector2f& box_position, float cursor, const Vector2f& dimensions, Side side) const;
    /// False, with the cursor below a float, when one was in the way.
    bool TryPosition(Vector2f& position, float& width, float& cursor, const Vector2f& dimensions, Side side) const;

    /// Goes through the floats that may reach below y, the oldest first, until one passes the test.
    template <typename Test>
    bool AnyBoxBelow(float y, Side side, const Test& test) const;
    float GetTopOfLastBox(Side side) const;
    float GetLowestBottom(Side side) const;

    LayoutBlockBox* parent;
    const LayoutBlockBoxSpace* surrounding = nullptr;
    std::vector<SpaceBox> boxes[NUM_SIDES];
    Vector2f offset{0, 0};
    Vector2f dimensions{0, 0};
};

} // namespace Folio::Core
