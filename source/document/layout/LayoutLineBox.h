#pragma once

#include "document/layout/Box.h"
#include "document/values/Vector2.h"

#include <cstddef>
#include <vector>

namespace Folio::Core {

class Element;
class LayoutBlockBox;
class LayoutInlineBox;

/// One line of inline content.
///
/// A line collects inline boxes from left to right until one does not fit. It is placed (asks
/// the floats for its position and width) with its first box of known width. When it closes it
/// finds the common baseline, aligns the boxes and writes positions and sizes into the
/// elements; what is still open, and what did not fit, goes on in the next line.
class LayoutLineBox {
public:
    explicit LayoutLineBox(LayoutBlockBox* block_box) : block_box(block_box) {}
    LayoutLineBox(const LayoutLineBox&) = delete;
    LayoutLineBox& operator=(const LayoutLineBox&) = delete;
    ~LayoutLineBox();

    /// These answer the inline box that is open afterwards, perhaps on a later line.
    LayoutInlineBox* AddElement(Element* element, const Box& box);
    LayoutInlineBox* AddBox(LayoutInlineBox* box);
    LayoutInlineBox* Close(LayoutInlineBox* overflow = nullptr);

    /// Continues an open box of an earlier line, and everything around it, on this one.
    void AddChainedBox(LayoutInlineBox* chained_box);
    void CloseInlineBox(LayoutInlineBox* inline_box);

    const Vector2f& GetPosition() const { return position; }
    /// Relative to the offset parent of the line's block box.
    Vector2f GetRelativePosition() const;
    const Vector2f& GetDimensions() const { return dimensions; }
    LayoutInlineBox* GetOpenInlineBox() const { return open_inline_box; }
    LayoutBlockBox* GetBlockBox() const { return block_box; }

    static void* operator new(std::size_t size);
    static void operator delete(void* chunk);

private:
    void AppendBox(LayoutInlineBox* box);
    void PlaceFor(LayoutInlineBox* box);
    bool Fits(LayoutInlineBox* box, float right_spacing) const;
    void AlignVertically();
    void AlignHorizontally();

    LayoutBlockBox* block_box;
    Vector2f position{-1, -1};
    bool placed = false;
    Vector2f dimensions{-1, -1};
    bool wrap_content = false;
    float total = 0;
    std::vector<LayoutInlineBox*> inline_boxes;
    LayoutInlineBox* open_inline_box = nullptr;
};

} // namespace Folio::Core
