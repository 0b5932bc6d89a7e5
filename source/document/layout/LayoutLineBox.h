#pragma once

#include "document/layout/Box.h"
#include "document/layout/LayoutObject.h"
#include "document/values/Vector2.h"

#include <boost/container/small_vector.hpp>

#include <memory>
#include <vector>

namespace Folio::Core {

class LayoutBlockBox;
class LayoutInlineBox;

/// One line of inline content.
///
/// A line collects inline boxes from left to right until one does not fit. It is placed (asks
/// the floats for its position and width) with its first box of known width. When it closes it
/// finds the common baseline, aligns the boxes and writes positions and sizes into the
/// elements. What is still open then, and what did not fit, goes on in the next line, which the
/// block box starts.
class LayoutLineBox : public LayoutObject {
public:
    explicit LayoutLineBox(LayoutBlockBox* block_box) : block_box(block_box) {}
    LayoutLineBox(const LayoutLineBox&) = delete;
    LayoutLineBox& operator=(const LayoutLineBox&) = delete;
    ~LayoutLineBox();

    /// Adds a box and flows its content; returns what does not fit, perhaps the box itself.
    std::unique_ptr<LayoutInlineBox> AddBox(std::unique_ptr<LayoutInlineBox> box);
    /// Continues an open box of an earlier line, and everything around it, on this one.
    void AddChainedBox(LayoutInlineBox* chained_box);
    void CloseInlineBox(LayoutInlineBox* inline_box);
    void Close();

    const Vector2f& GetPosition() const { return position; }
    /// Relative to the offset parent of the line's block box.
    Vector2f GetRelativePosition() const;
    /// The height is negative until the line is placed.
    const Vector2f& GetDimensions() const { return dimensions; }
    /// The innermost box that is still open, or null.
    LayoutInlineBox* GetOpenInlineBox() const { return open_inline_box; }
    LayoutBlockBox* GetBlockBox() const { return block_box; }

private:
    void AppendBox(std::unique_ptr<LayoutInlineBox> box);
    void PlaceFor(const LayoutInlineBox& box, float right_spacing);
    bool HasRoomFor(const LayoutInlineBox& box, float right_spacing) const;
    float GetRightSpacing(const LayoutInlineBox& box) const;
    void AlignVertically();
    void AlignHorizontally();

    LayoutBlockBox* block_box;
    Vector2f position{-1, -1};
    bool placed = false;
    Vector2f dimensions{-1, -1};
    bool wrap_content = false;
    float total = 0;
    boost::container::small_vector<std::unique_ptr<LayoutInlineBox>, 8> inline_boxes;
    LayoutInlineBox* open_inline_box = nullptr;
};

} // namespace Folio::Core
