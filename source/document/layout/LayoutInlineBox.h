#pragma once

#include "document/layout/Box.h"
#include "document/layout/LayoutObject.h"
#include "document/style/Keywords.h"
#include "document/values/Vector2.h"

#include <boost/container/small_vector.hpp>

namespace Folio::Core {

class Element;
class LayoutLineBox;

/// One inline element, or the piece of it that stands on one line.
///
/// An element that wraps has one inline box a line, linked as a chain; only the first piece
/// has left edges and moves the element, the others add boxes to it. Vertical positions are
/// first measured from the baseline of the parent box (downwards), and from the top of the
/// line once OffsetBaseline has run.
class LayoutInlineBox : public LayoutObject {
public:
    LayoutInlineBox(Element* element, const Box& box);
    /// Continues the given box on a new line.
    explicit LayoutInlineBox(LayoutInlineBox* chained_from);
    LayoutInlineBox(const LayoutInlineBox&) = delete;
    LayoutInlineBox& operator=(const LayoutInlineBox&) = delete;
    virtual ~LayoutInlineBox() = default;

    /// Fits the content into the room left on the line; returns what must go to the next one.
    virtual LayoutInlineBox* FlowContent(bool first_box, float available_width, float right_spacing_width);
    /// Finds the vertical position, and how far box and children reach above and below the baseline.
    virtual void CalculateBaseline(float& ascender, float& descender);
    virtual void OffsetBaseline(float ascender);
    /// Whether the content may be split between lines.
    virtual bool CanOverflow() const;
    virtual void PositionElement();
    /// Split: the element goes on in the next line.
    virtual void SizeElement(bool split);

    /// Closes the last piece of the chain.
    void Close();
    void SetLine(LayoutLineBox* new_line) { line = new_line; }
    void SetParent(LayoutInlineBox* new_parent);
    bool IsLastChild() const;

    const Vector2f& GetPosition() const { return position; }
    void SetHorizontalPosition(float x) { position.x = x; }

    /// Keyword index of `vertical-align`, -1 for a length.
    int GetVerticalAlignProperty() const { return vertical_align; }
    /// Top and bottom align with the line, all others with the parent's baseline.
    bool IsAlignedWithLine() const { return vertical_align >= VERTICAL_ALIGN_TOP; }

    Element* GetElement() const { return element; }
    LayoutInlineBox* GetParent() const { return parent; }
    const Box& GetBox() const { return box; }
    /// Padding, border and margin behind the content.
    float GetRightSpacing() const;
    /// The content width, or what the content adds up to so far.
    float GetFlowedWidth() const;
    float GetHeight() const { return height; }
    float GetBaseline() const { return baseline; }

protected:
    /// An element like `span`, whose size is that of its content.
    bool IsUnsized() const;

    Element* element;
    Vector2f position{0, 0};
    Box box;
    float width = 0;
    float height = 0;
    int vertical_align = -1;
    float baseline = 0;
    LayoutInlineBox* parent = nullptr;
    LayoutLineBox* line = nullptr;
    boost::container::small_vector<LayoutInlineBox*, 4> children;
    LayoutInlineBox* chain = nullptr;
    bool chained = false;

private:
    float GetVerticalShift() const;
    /// What this box aligns with: the parent box, else the block that holds the line.
    Element* GetParentElement() const;
};

} // namespace Folio::Core
