#pragma once

#include "document/layout/Box.h"
#include "document/layout/LayoutObject.h"
#include "document/values/Vector2.h"

#include <boost/container/small_vector.hpp>

#include <memory>
#include <vector>

namespace Folio::Core {

class Element;
class ElementText;
class LayoutBlockBoxSpace;
class LayoutInlineBox;
class LayoutLineBox;

/// One node of the tree of boxes that a formatting run builds.
///
/// A box either stacks blocks (one for each block element, and the root, which has none), or
/// holds the lines of the inline content between two of them. All positions are those of
/// border areas in one space for the whole run, with the root at (0, 0); a height of -1 is
/// automatic and not known before the box closes.
///
/// A box whose element has not changed since it was last formatted in the same place is
/// unchanged from the start: it takes no children and only has to be closed.
class LayoutBlockBox : public LayoutObject {
public:
    enum FormattingContext { BLOCK, INLINE };

    /// What closing a box asks of the layout engine.
    enum CloseResult {
        OK,
        LAYOUT_SELF,  ///< The box switched its scroll bar on and is empty again: format its children again.
        LAYOUT_PARENT ///< The same happened to its parent, and the closed box is gone.
    };

    /// A box that stacks blocks; parent and element are null for the root.
    LayoutBlockBox(LayoutBlockBox* parent, Element* element);
    /// A box for lines inside the parent.
    explicit LayoutBlockBox(LayoutBlockBox* parent);
    LayoutBlockBox(const LayoutBlockBox&) = delete;
    LayoutBlockBox& operator=(const LayoutBlockBox&) = delete;
    ~LayoutBlockBox();

    /// Null when the parent's children must be formatted again.
    LayoutBlockBox* AddBlockElement(Element* element);
    LayoutInlineBox* AddInlineElement(Element* element, const Box& element_box);
    LayoutInlineBox* AddText(ElementText* text);
    /// An inline element is complete, though a block inside it may have ended its line before.
    void CloseInlineElement(LayoutInlineBox* inline_box);
    void AddBreak();
    void AddFloatElement(Element* element);
    void AddAbsoluteElement(Element* element);

    CloseResult Close();

    void PositionLineBox(Vector2f& line_position, float& line_width, bool& wrap, const Vector2f& dimensions) const;

    bool IsUnchanged() const { return unchanged; }
    Element* GetElement() const { return element; }
    LayoutBlockBox* GetParent() const { return parent; }
    const Vector2f& GetPosition() const { return position; }
    /// The box whose element the offsets of the elements in here are relative to.
    const LayoutBlockBox* GetOffsetParent() const { return offset_parent; }
    const LayoutBlockBox* GetOffsetRoot() const { return offset_root; }
    const Box& GetBox() const { return box; }
    Box& GetBox() { return box; }

private:
    struct AbsoluteElement {
        Element* element;
        Vector2f static_position;
    };

    void MeasureElement();
    void PlaceElement();
    static void MoveContent(Element* element, const Vector2f& distance);
    void PrepareScrollbars();

    /// The box for lines at the end of this one, or null.
    LayoutBlockBox* GetOpenLines() const;
    LayoutBlockBox& EnsureLines();
    LayoutInlineBox* AddInlineBox(std::unique_ptr<LayoutInlineBox> inline_box);
    void CloseLines();
    void CloseLineBox();
    void StartLineBox();

    void ApplyContentHeight();
    /// False when this box must be formatted again.
    bool SizeElement();
    /// False when this box must be formatted again; the child is gone then.
    bool CloseBlockBox(const LayoutBlockBox& child);
    /// Switches the vertical scroll bar on and empties the box when the content passes its height; false then.
    bool CatchVerticalOverflow(float content_height);
    void CloseAbsoluteElements();

    Vector2f PositionBox(float top_margin = 0, int clear_property = 0) const;
    Vector2f PositionBlockBox(const Box& child_box, int clear_property) const;
    void PositionFloat(Element* float_element, float vertical_offset = 0);

    Element* element = nullptr;
    LayoutBlockBox* parent;
    LayoutBlockBox* offset_root;
    LayoutBlockBox* offset_parent;
    FormattingContext context;
    Vector2f position{0, 0};
    Box box;
    float min_height = 0;
    float max_height = 0;
    bool wrap_content = true;
    /// Where the next content goes, from the top of the content area.
    float cursor = 0;

    // A box that stacks blocks
    std::unique_ptr<LayoutBlockBoxSpace> own_space;
    LayoutBlockBoxSpace* space;
    boost::container::small_vector<std::unique_ptr<LayoutBlockBox>, 4> block_boxes;
    std::vector<AbsoluteElement> absolute_elements;
    /// How many absolute elements the offset parent had before this box was filled.
    std::size_t earlier_absolute_elements = 0;
    /// The inline box that a block inside its element interrupted: it goes on in the next lines.
    LayoutInlineBox* interrupted_chain = nullptr;
    int overflow_x = 0;
    int overflow_y = 0;
    bool vertical_overflow = false;

    bool unchanged = false;
    /// Nothing in here depends on what lies around the box, or reaches out of it.
    bool self_contained = true;
    Vector2f containing_block{0, 0};
    float following_text = 0;

    // A box for lines; the last one is open
    boost::container::small_vector<std::unique_ptr<LayoutLineBox>, 4> line_boxes;
    /// Floats that were met on the open line, and wait for its end.
    std::vector<Element*> float_elements;
};

} // namespace Folio::Core
