#pragma once

#include "document/layout/Box.h"
#include "document/layout/LayoutBlockBoxSpace.h"
#include "document/values/Vector2.h"

#include <cstddef>
#include <memory>
#include <vector>

namespace Folio::Core {

class Element;
class LayoutEngine;
class LayoutInlineBox;
class LayoutLineBox;

/// One node of the tree of boxes that a formatting run builds.
///
/// A box either stacks blocks (one for each block element, and the root, which has none), or
/// holds the lines of the inline content between two of them. All positions are those of
/// border areas in one space for the whole run, with the root at (0, 0); a height of -1 is
/// automatic and not known before the box closes.
class LayoutBlockBox {
public:
    enum FormattingContext { BLOCK, INLINE };

    /// What closing a box asks of the layout engine.
    enum CloseResult {
        OK,
        LAYOUT_SELF,  ///< The box switched its scroll bar on and is empty again: format its children again.
        LAYOUT_PARENT ///< The same happened to its parent, and the closed box is gone.
    };

    /// A box that stacks blocks; parent and element are null for the root.
    LayoutBlockBox(LayoutEngine* layout_engine, LayoutBlockBox* parent, Element* element);
    /// A box for lines inside the parent.
    LayoutBlockBox(LayoutEngine* layout_engine, LayoutBlockBox* parent);
    LayoutBlockBox(const LayoutBlockBox&) = delete;
    LayoutBlockBox& operator=(const LayoutBlockBox&) = delete;
    ~LayoutBlockBox();

    /// Null when the parent's children must be formatted again.
    LayoutBlockBox* AddBlockElement(Element* element);
    LayoutInlineBox* AddInlineElement(Element* element, const Box& box);
    void AddBreak();
    bool AddFloatElement(Element* element);
    void AddAbsoluteElement(Element* element);
    void CloseAbsoluteElements();

    CloseResult Close();
    /// Ends the lines that a block child, or the end of this box, follows.
    CloseResult CloseInlineBlockBox();
    /// False when this box must be formatted again; the child is gone then.
    bool CloseBlockBox(LayoutBlockBox* child);
    LayoutInlineBox* CloseLineBox(LayoutLineBox* line, LayoutInlineBox* overflow, LayoutInlineBox* overflow_chain);

    void PositionBox(Vector2f& box_position, float top_margin = 0, int clear_property = 0) const;
    void PositionBlockBox(Vector2f& box_position, const Box& child_box, int clear_property) const;
    void PositionLineBox(Vector2f& box_position, float& box_width, bool& wrap, const Vector2f& dimensions) const;
    void PositionFloat(Element* element, float offset = 0);

    /// Switches the vertical scroll bar on and empties the box when the content passes its
    /// height; false then. A cursor of -1 stands for the box's own.
    bool CatchVerticalOverflow(float cursor = -1);

    Element* GetElement() const { return element; }
    LayoutBlockBox* GetParent() const { return parent; }
    const Vector2f& GetPosition() const { return position; }
    const LayoutBlockBox* GetOffsetParent() const { return offset_parent; }
    const LayoutBlockBox* GetOffsetRoot() const { return offset_root; }
    const Box& GetBox() const { return box; }
    Box& GetBox() { return box; }

    static void* operator new(std::size_t size);
    static void operator delete(void* chunk);

private:
    struct AbsoluteElement {
        Element* element;
        Vector2f position;
    };

    LayoutBlockBox* GetTrailingInlineContext() const;

    std::unique_ptr<LayoutBlockBoxSpace> own_space;
    LayoutBlockBoxSpace* space;
    LayoutEngine* layout_engine;
    Element* element;
    LayoutBlockBox* offset_root;
    LayoutBlockBox* offset_parent;
    LayoutBlockBox* parent;
    FormattingContext context;
    Vector2f position{0, 0};
    Box box;
    float min_height = 0;
    float max_height = 0;
    bool wrap_content = true;
    float box_cursor = 0;

    std::vector<std::unique_ptr<LayoutBlockBox>> block_boxes;
    std::vector<AbsoluteElement> absolute_elements;
    LayoutInlineBox* interrupted_chain = nullptr;
    int overflow_x = 0;
    int overflow_y = 0;
    bool vertical_overflow = false;

    std::vector<std::unique_ptr<LayoutLineBox>> line_boxes;
    std::vector<Element*> float_elements;
};

} // namespace Folio::Core
