/*
 * Fills a line with inline boxes, then aligns them and has them write their layout into the
 * elements. AddBox runs until a box or its rest comes back for the next line; Close ends the work.
 * The running width, total, is the cursor: it grows by left edges when a box is appended, by
 * content when it has flowed, and by right edges when it is closed. The innermost open box becomes
 * the parent of the next one, so boxes must be closed from the inside out.
 */
#include "document/layout/LayoutLineBox.h"

#include "document/elements/Element.h"
#include "document/elements/ElementUtilities.h"
#include "document/layout/LayoutBlockBox.h"
#include "document/layout/LayoutEngine.h"
#include "document/layout/LayoutInlineBox.h"
#include "document/style/Keywords.h"
#include "document/values/Assert.h"

#include <algorithm>

namespace Folio::Core {

LayoutLineBox::~LayoutLineBox() = default;

std::unique_ptr<LayoutInlineBox> LayoutLineBox::AddBox(std::unique_ptr<LayoutInlineBox> box)
{
    // Both values must be taken before the box is appended and the line placed, since those steps
    // change placed and open_inline_box.
    const bool first_box = !placed;
    const float right_spacing = GetRightSpacing(*box);
    if (placed && wrap_content && !HasRoomFor(*box, right_spacing))
        return box;

    AppendBox(std::move(box));
    if (!placed) {
        // The line waits for a box of known width: what has none yet needs no room of its own.
        if (open_inline_box->GetBox().GetSize().x < 0)
            return nullptr;
        PlaceFor(*open_inline_box, right_spacing);
    }

    const Box& open_box = open_inline_box->GetBox();
    const float content_left = open_inline_box->GetPosition().x + open_box.GetPosition().x;
    // -1 stands for no limit, so a line that is already too full must give 0 and not a negative
    // width.
    const float available_width = wrap_content ? std::max(dimensions.x - content_left, 0.0f) : -1;
    std::unique_ptr<LayoutInlineBox> overflow(open_inline_box->FlowContent(first_box, available_width, right_spacing));
    // open_box is a reference and shows the width after flowing. An unsized box still has -1,
    // which must not move the cursor back.
    total += std::max(open_box.GetSize().x, 0.0f);
    // The part that fitted is finished, and the rest will be closed in its place on a later line.
    if (overflow)
        open_inline_box = open_inline_box->GetParent();
    return overflow;
}

void LayoutLineBox::AppendBox(std::unique_ptr<LayoutInlineBox> box)
{
    // The parent is the box open until now, so this must come before open_inline_box changes.
    box->SetParent(open_inline_box);
    box->SetLine(this);
    // The position is that of the border edge, while total moves on to the content: from 40, with
    // margin 5, border 1 and padding 4, the box stands at 45 and its content starts at 50.
    box->SetHorizontalPosition(LayoutEngine::Round(total + box->GetBox().GetEdge(Box::MARGIN, Box::LEFT)));
    total += box->GetBox().GetCumulativeEdge(Box::CONTENT, Box::LEFT);
    open_inline_box = box.get();
    inline_boxes.push_back(std::move(box));
}

void LayoutLineBox::PlaceFor(const LayoutInlineBox& box, float right_spacing)
{
    const Vector2f& content = box.GetBox().GetSize();
    // A box that can be split asks only for its first part; FlowContent gets the right spacing and
    // deals with it there.
    const float needed_width = total + content.x + (box.CanOverflow() ? 0 : right_spacing);
    block_box->PositionLineBox(position, dimensions.x, wrap_content, {needed_width, content.y});
    dimensions.y = content.y;
    placed = true;
}

bool LayoutLineBox::HasRoomFor(const LayoutInlineBox& box, float right_spacing) const
{
    Element* element = box.GetElement();
    float needed_width = box.GetBox().GetPosition().x + std::max(box.GetBox().GetSize().x, 0.0f);
    // An element that opens here must not leave its edge behind when its first word goes to the next line.
    if (box.GetBox().GetSize().x < 0)
        needed_width += ElementUtilities::GetFirstWordWidth(element->GetFirstChild());
    else if (!ElementUtilities::CanBreakInOrRightAfter(element))
        needed_width += ElementUtilities::GetUnbreakableAdjustment(element);
    if (!box.CanOverflow())
        needed_width += right_spacing;
    // A box that fills the line exactly still fits.
    return total + needed_width <= dimensions.x;
}

/// The spacing that must fit behind the box on the same line: its own, and that of every element
/// that ends with it.
float LayoutLineBox::GetRightSpacing(const LayoutInlineBox& box) const
{
    float spacing = box.GetRightSpacing();
    if (!box.IsLastChild())
        return spacing;

    // A line that is already placed leaves the innermost open box out.
    const LayoutInlineBox* ending = open_inline_box;
    if (!placed && ending)
        spacing += ending->GetRightSpacing();
    while (ending && ending->IsLastChild()) {
        ending = ending->GetParent();
        if (ending)
            spacing += ending->GetRightSpacing();
    }
    return spacing;
}

// Goes up to the outermost box first, so that each new piece finds its parent's new piece as the
// open box and the nesting of the earlier line is repeated.
void LayoutLineBox::AddChainedBox(LayoutInlineBox* chained_box)
{
    if (chained_box->GetParent())
        AddChainedBox(chained_box->GetParent());
    AppendBox(std::make_unique<LayoutInlineBox>(chained_box));
}

void LayoutLineBox::CloseInlineBox(LayoutInlineBox* inline_box)
{
    FOLIO_ASSERT(open_inline_box == inline_box);
    open_inline_box = inline_box->GetParent();
    total += inline_box->GetRightSpacing();
}

void LayoutLineBox::Close()
{
    // A line that holds only boxes without a known width was never placed, but its boxes need a
    // position before they can be written out.
    if (!placed && !inline_boxes.empty()) {
        block_box->PositionLineBox(position, dimensions.x, wrap_content, {0, 0});
        placed = true;
    } else {
        // Content that sticks out widens the line, which keeps the shift for right or centred text
        // from becoming negative.
        dimensions.x = std::max(dimensions.x, total);
    }

    // Both alignments must come before the loop below: it reads the final positions, and
    // SizeElement changes the widths that the horizontal alignment asks for.
    AlignVertically();
    AlignHorizontally();

    // What is open goes on in the next line.
    boost::container::small_vector<const LayoutInlineBox*, 8> split_boxes;
    for (const LayoutInlineBox* box = open_inline_box; box; box = box->GetParent())
        split_boxes.push_back(box);

    // Children come behind their parents, whose size is the sum of theirs.
    for (auto box = inline_boxes.rbegin(); box != inline_boxes.rend(); ++box) {
        (*box)->PositionElement();
        (*box)->SizeElement(std::find(split_boxes.begin(), split_boxes.end(), box->get()) != split_boxes.end());
    }
}

void LayoutLineBox::AlignVertically()
{
    // Boxes with a parent are reached through it, except those aligned with the line, which only
    // add their height. With ascender 14, descender 6 and a top-aligned box of 30, the line
    // becomes 30 high.
    float ascender = 0, descender = 0, minimum_height = 0;
    for (const auto& box : inline_boxes) {
        float box_ascender, box_descender;
        if (box->IsAlignedWithLine()) {
            box->CalculateBaseline(box_ascender, box_descender);
            minimum_height = std::max(minimum_height, box->GetHeight());
        } else if (!box->GetParent()) {
            box->CalculateBaseline(box_ascender, box_descender);
            ascender = std::max(ascender, box_ascender - box->GetPosition().y);
            descender = std::max(descender, box->GetPosition().y + box_descender);
        }
    }
    dimensions.y = std::max(minimum_height, ascender + descender);

    // A second pass is needed because bottom alignment depends on the final height: in a line of
    // 30, a box of 10 gets its top at 20. Handing a top-aligned box its own ascender leaves its
    // top at 0.
    for (const auto& box : inline_boxes) {
        if (box->GetVerticalAlignProperty() == VERTICAL_ALIGN_TOP)
            box->OffsetBaseline(box->GetHeight() - box->GetBaseline());
        else if (box->GetVerticalAlignProperty() == VERTICAL_ALIGN_BOTTOM)
            box->OffsetBaseline(dimensions.y - box->GetBaseline());
        else if (!box->GetParent())
            box->OffsetBaseline(ascender);
    }
}

void LayoutLineBox::AlignHorizontally()
{
    const Element* block_element = block_box->GetParent()->GetElement();
    const bool mirrored = block_element->GetDirection() == DIRECTION_RTL;
    int align = block_element->GetTextAlign();
    // In a right-to-left block left and right change places; the other alignments stay as they
    // are.
    if (mirrored && align <= TEXT_ALIGN_RIGHT)
        align = align == TEXT_ALIGN_LEFT ? TEXT_ALIGN_RIGHT : TEXT_ALIGN_LEFT;

    float shift = 0;
    if (align == TEXT_ALIGN_RIGHT)
        shift = LayoutEngine::Round(dimensions.x - total);
    else if (align == TEXT_ALIGN_CENTER)
        shift = LayoutEngine::Round((dimensions.x - total) * 0.5f);

    if (!mirrored && shift == 0)
        return;
    for (const auto& box : inline_boxes) {
        const float x = box->GetPosition().x;
        // Mirroring measures from the other end: with a total of 100, a box without edges at 0 and
        // 30 wide moves to 70, and then by the shift.
        box->SetHorizontalPosition((mirrored ? total - x - box->GetFlowedWidth() : x) + shift);
    }
}

Vector2f LayoutLineBox::GetRelativePosition() const
{
    // Takes off the way from the offset root to the offset parent: a line at 120 with the parent
    // at 300 and the root at 250 gives 120 - 50 = 70.
    return position - (block_box->GetOffsetParent()->GetPosition() - block_box->GetOffsetRoot()->GetPosition());
}

} // namespace Folio::Core
