/*
 * Builds the boxes of a formatting run and writes sizes and offsets to their elements. The engine
 * adds content to a box in document order, then closes it: closing settles the height, stores the
 * size, advances the parent's cursor and finally formats the absolute elements collected there.
 * Inline content goes to a box for lines at the end of the block, which shares the block's float
 * space. When content passes the height of a box with automatic overflow, the box empties itself,
 * and null or a CloseResult other than OK tells the engine to start over. Pointers to the boxes
 * inside are dead from then on.
 */
#include "document/layout/LayoutBlockBox.h"

#include "document/elements/Element.h"
#include "document/elements/ElementUtilities.h"
#include "document/layout/ElementScroll.h"
#include "document/layout/LayoutBlockBoxSpace.h"
#include "document/layout/LayoutEngine.h"
#include "document/layout/LayoutInlineBoxText.h"
#include "document/layout/LayoutLineBox.h"
#include "document/style/Keywords.h"
#include "document/values/Assert.h"

#include <algorithm>
#include <limits>

namespace Folio::Core {

namespace {
// How far content may pass the width and still count as fitting. In SizeElement, at a width of
// 100, a line of 100.003 is taken as 100, while 100.01 overflows.
constexpr float HAIR = 1.0f / 256;
} // namespace

// The root has no element for offsets to refer to, so the first box below it becomes its own
// offset root and offset parent. The member order matters: own_space is declared before space,
// which is initialised from it.
LayoutBlockBox::LayoutBlockBox(LayoutBlockBox* parent, Element* element)
    : element(element), parent(parent),
      offset_root(parent && parent->offset_root->element ? parent->offset_root : this),
      offset_parent(parent && parent->offset_parent->element ? parent->offset_parent : this), context(BLOCK),
      own_space(std::make_unique<LayoutBlockBoxSpace>(this)), space(own_space.get())
{
    if (!parent)
        return;

    // Comes before PlaceElement, which asks this space whether floats from outside reach the box.
    space->ImportSpace(*parent->space);
    MeasureElement();
    PlaceElement();

    // Only after PlaceElement, as the element's own offset is relative to the offset parent around
    // it. The count below must then be that of the final offset parent, because a restart cuts its
    // list back to it.
    if (element->GetPosition() != POSITION_STATIC)
        offset_parent = this;
    earlier_absolute_elements = offset_parent->absolute_elements.size();
    wrap_content = element->GetWhitespace() != WHITE_SPACE_NOWRAP;
    if (!unchanged) {
        // Close stores the memory again only for a self-contained box. If this run gives the box
        // up halfway, no old result remains.
        element->layout_memory.Forget();
        PrepareScrollbars();
    }
}

// The height is automatic, without a maximum. The parent's space is shared, so its floats narrow
// these lines.
LayoutBlockBox::LayoutBlockBox(LayoutBlockBox* parent)
    : parent(parent), offset_root(parent->offset_root), offset_parent(parent->offset_parent), context(INLINE),
      box(Vector2f(LayoutEngine::GetContainingBlock(parent).x, -1)), max_height(std::numeric_limits<float>::max()),
      wrap_content(parent->wrap_content), space(parent->space)
{
    position = parent->PositionBlockBox(box, CLEAR_NONE);
    line_boxes.push_back(std::make_unique<LayoutLineBox>(this));
}

LayoutBlockBox::~LayoutBlockBox() = default;

void LayoutBlockBox::MeasureElement()
{
    containing_block = LayoutEngine::GetContainingBlock(parent);
    following_text = element->HasChildNodes() ? ElementUtilities::GetUnbreakableAdjustment(element) : 0;
    // The stored result holds only for the same containing block and the same following text. A
    // box taken over keeps limits of 0, which does no harm as Close skips its sizing.
    unchanged = element->layout_memory.IsCurrent(containing_block, following_text);
    if (unchanged)
        box = element->GetBox();
    else
        LayoutEngine::BuildBox(box, min_height, max_height, parent, element, false);
}

void LayoutBlockBox::PlaceElement()
{
    // The element that a run formats is placed by whoever asked for the run.
    if (!parent->element)
        return;

    position = parent->PositionBlockBox(box, element->GetClear());
    // Outside floats may differ at the next run, so a layout that they touch is neither reused nor
    // remembered.
    if (space->IsReachedFromOutside(position.y))
        self_contained = false;
    if (unchanged && (!self_contained || element->GetOffsetParent() != offset_parent->element)) {
        unchanged = false;
        LayoutEngine::BuildBox(box, min_height, max_height, parent, element, false);
    }

    const Vector2f former_offset = element->layout_offset;
    // Positions count from the root, offsets from the offset parent: a box at (15, 50) whose
    // offset parent is at (10, 20) gets (5, 30). The former offset had to be read first, since an
    // unchanged box isn't formatted inside and its content must be shifted by the difference.
    element->SetOffset(position - (offset_parent->position - offset_root->position), offset_parent->element);
    if (unchanged)
        MoveContent(element, element->layout_offset - former_offset);

    // With negative margins content may rise above the boxes around it, up to the floats there.
    if (box.GetEdge(Box::MARGIN, Box::TOP) < 0 || box.GetEdge(Box::MARGIN, Box::BOTTOM) < 0) {
        // Close then doesn't remember these boxes, so they are formatted anew next time.
        for (LayoutBlockBox* outer = parent; outer; outer = outer->parent)
            outer->self_contained = false;
    }
}

/// What has the same offset parent as the element moves with it only if told to.
void LayoutBlockBox::MoveContent(Element* element, const Vector2f& distance)
{
    if (distance == Vector2f(0, 0))
        return;
    for (Element* child : element->children) {
        // A child with another offset parent keeps its offset, and the descent stops there: if the
        // element is itself the offset parent, its content moves along anyway.
        if (child->offset_parent == element->offset_parent) {
            child->layout_offset += distance;
            MoveContent(child, distance);
        }
    }
}

void LayoutBlockBox::PrepareScrollbars()
{
    // Automatic overflow starts without bars, even if the last run had them, so content that
    // shrank can lose them. SizeElement and CatchVerticalOverflow switch them on again when
    // needed.
    element->GetOverflow(&overflow_x, &overflow_y);
    ElementScroll* scroll = element->GetElementScroll();
    const float width = box.GetSize(Box::PADDING).x;

    if (overflow_x == OVERFLOW_SCROLL)
        scroll->EnableScrollbar(ElementScroll::HORIZONTAL, width);
    else
        scroll->DisableScrollbar(ElementScroll::HORIZONTAL);

    if (overflow_y == OVERFLOW_SCROLL)
        scroll->EnableScrollbar(ElementScroll::VERTICAL, width);
    else
        scroll->DisableScrollbar(ElementScroll::VERTICAL);
}

LayoutBlockBox* LayoutBlockBox::AddBlockElement(Element* block_element)
{
    FOLIO_ASSERT(context == BLOCK);
    if (LayoutBlockBox* lines = GetOpenLines()) {
        LayoutInlineBox* open_inline_box = lines->line_boxes.back()->GetOpenInlineBox();
        // A failed Close has emptied this box and destroyed lines, so the inline box is kept only
        // on success. It stays valid, as closed lines remain in block_boxes.
        if (lines->Close() != OK)
            return nullptr;
        interrupted_chain = open_inline_box;
    }

    // The new box positions itself in its constructor, before it is in the list. PositionBox thus
    // still finds the previous sibling at the back, whose margin it needs.
    block_boxes.push_back(std::make_unique<LayoutBlockBox>(this, block_element));
    return block_boxes.back().get();
}

LayoutInlineBox* LayoutBlockBox::AddInlineElement(Element* inline_element, const Box& element_box)
{
    return EnsureLines().AddInlineBox(std::make_unique<LayoutInlineBox>(inline_element, element_box));
}

LayoutInlineBox* LayoutBlockBox::AddText(ElementText* text)
{
    return EnsureLines().AddInlineBox(std::make_unique<LayoutInlineBoxText>(text));
}

LayoutBlockBox& LayoutBlockBox::EnsureLines()
{
    if (LayoutBlockBox* lines = GetOpenLines())
        return *lines;
    block_boxes.push_back(std::make_unique<LayoutBlockBox>(this));
    LayoutBlockBox& lines = *block_boxes.back();
    // Text after a block inside an inline element still belongs to that element, so its chain is
    // continued on the first new line.
    if (interrupted_chain)
        lines.line_boxes.back()->AddChainedBox(interrupted_chain);
    interrupted_chain = nullptr;
    return lines;
}

LayoutInlineBox* LayoutBlockBox::AddInlineBox(std::unique_ptr<LayoutInlineBox> inline_box)
{
    // AddBox hands back what found no room, or null when all is placed. The rest goes to a fresh
    // line until nothing is left.
    while ((inline_box = line_boxes.back()->AddBox(std::move(inline_box)))) {
        CloseLineBox();
        StartLineBox();
    }
    return line_boxes.back()->GetOpenInlineBox();
}

void LayoutBlockBox::CloseInlineElement(LayoutInlineBox* inline_box)
{
    inline_box->Close();
    // A closed element must not go on in the next lines. If a block interrupted an inline box
    // inside another, closing the inner one leaves the outer to be continued.
    if (interrupted_chain && interrupted_chain->GetElement() == inline_box->GetElement())
        interrupted_chain = interrupted_chain->GetParent();
}

void LayoutBlockBox::AddBreak()
{
    const float line_height = ElementUtilities::GetLineHeight(element);
    LayoutBlockBox* lines = GetOpenLines();
    if (!lines) {
        // Without a line to end, the break is itself an empty line. If lines are open but the
        // current one has no height yet, their cursor moves instead.
        cursor += line_height;
    } else if (lines->line_boxes.back()->GetDimensions().y < 0) {
        lines->cursor += line_height;
    } else {
        lines->CloseLineBox();
        lines->StartLineBox();
    }
}

void LayoutBlockBox::AddFloatElement(Element* float_element)
{
    // A float met in the middle of a line waits, so that it doesn't push aside what already stands
    // there. CloseLineBox places it.
    if (LayoutBlockBox* lines = GetOpenLines())
        lines->float_elements.push_back(float_element);
    else
        PositionFloat(float_element);
}

void LayoutBlockBox::AddAbsoluteElement(Element* absolute_element)
{
    FOLIO_ASSERT(context == BLOCK);
    Vector2f static_position = PositionBox();
    if (const LayoutBlockBox* lines = GetOpenLines())
        static_position.y += lines->cursor + std::max(lines->line_boxes.back()->GetDimensions().y, 0.0f);
    offset_parent->absolute_elements.push_back({absolute_element, static_position});

    // The offset parent formats the element and has to meet it in every run. A box in between that
    // was reused would take no children, and the element would never be added.
    for (LayoutBlockBox* outer = this; outer != offset_parent; outer = outer->parent)
        outer->self_contained = false;
}

LayoutBlockBox::CloseResult LayoutBlockBox::Close()
{
    if (!unchanged) {
        // The lines are closed first, because their height moves the cursor that
        // ApplyContentHeight reads. If that fails, this box has already emptied itself.
        if (context == INLINE)
            CloseLines();
        else if (LayoutBlockBox* lines = GetOpenLines(); lines && lines->Close() != OK)
            return LAYOUT_SELF;

        ApplyContentHeight();
        if (element && !SizeElement())
            return LAYOUT_SELF;
    }

    // After a false this box is no more.
    if (parent && !parent->CloseBlockBox(*this))
        return LAYOUT_PARENT;

    // Absolute elements wait until the parent has accepted the box, so none are formatted for a
    // box that is thrown away.
    if (element && !unchanged) {
        CloseAbsoluteElements();
        if (self_contained)
            element->layout_memory.Remember(containing_block, following_text);
        // Only its own size matters from now on. The next block gets the memory while it is still in the cache.
        block_boxes.clear();
    }
    return OK;
}

void LayoutBlockBox::CloseLines()
{
    CloseLineBox();
    Vector2f content = box.GetSize();
    // The widest line widens the box, which lets the parent's SizeElement notice the overflow.
    for (const auto& line : line_boxes)
        content.x = std::max(content.x, line->GetDimensions().x);
    box.SetContent(content);
}

void LayoutBlockBox::CloseLineBox()
{
    LayoutLineBox& line = *line_boxes.back();
    line.Close();
    // Taken from the line's real position, as floats may have pushed it down: a line at 56, 16
    // high, in content that starts at 40 gives 32. A line without width takes no height.
    if (line.GetDimensions().x > 0)
        cursor = line.GetPosition().y - (position.y + box.GetPosition().y) + line.GetDimensions().y;

    // The parent's cursor still stands at the top of these lines, so this cursor is passed as the
    // distance down.
    for (Element* float_element : float_elements)
        parent->PositionFloat(float_element, cursor);
    float_elements.clear();
}

void LayoutBlockBox::StartLineBox()
{
    LayoutInlineBox* open_inline_box = line_boxes.back()->GetOpenInlineBox();
    line_boxes.push_back(std::make_unique<LayoutLineBox>(this));
    if (open_inline_box)
        line_boxes.back()->AddChainedBox(open_inline_box);
}

void LayoutBlockBox::ApplyContentHeight()
{
    if (box.GetSize().y >= 0)
        return;
    // With a cursor at 30 and a minimum of 50 the height is 50; floats that reach down to 80 make
    // it 80. A box for lines leaves floats to its parent, which owns the space.
    float height = Math::Clamp(cursor, min_height, max_height);
    if (element)
        height = std::max(height, space->GetDimensions().y);
    box.SetContent({box.GetSize().x, height});
}

bool LayoutBlockBox::SizeElement()
{
    Vector2f content = space->GetDimensions();
    for (const auto& child : block_boxes)
        content.x = std::max(content.x, child->box.GetSize(Box::MARGIN).x);
    content.y = std::max(content.y, cursor);
    // A line that fills a broken number of pixels may come out a hair wider, which is nothing to scroll for.
    if (content.x < box.GetSize().x + HAIR)
        content.x = std::min(content.x, box.GetSize().x);

    // Comes before the vertical check, since a horizontal bar takes away height and may itself
    // cause vertical overflow.
    if (content.x > box.GetSize().x && overflow_x == OVERFLOW_AUTO)
        element->GetElementScroll()->EnableScrollbar(ElementScroll::HORIZONTAL, box.GetSize(Box::PADDING).x);
    if (!CatchVerticalOverflow(content.y))
        return false;

    // Must be compared before SetBox replaces the old box.
    const bool resized = box != element->GetBox();
    element->SetBox(box);
    // Adds the padding to the extent of the content: 300 by 500 with 10 on each side gives 320 by
    // 520. FormatScrollbars comes last because it reads these sizes and the limited offset.
    element->SetContentBox(space->GetOffset(), content + box.GetSize(Box::PADDING) - box.GetSize());
    // A box that grew has less to scroll, also with the same content.
    if (resized)
        element->LimitScrollOffset();
    element->GetElementScroll()->FormatScrollbars();
    return true;
}

bool LayoutBlockBox::CloseBlockBox(const LayoutBlockBox& child)
{
    // Computed from where the child really stands, as shared margins or a clear may have moved it.
    // With content from 10, a border area at 50 that is 20 high and margins of 8, the cursor
    // becomes 42 - 10 + 36 = 68.
    const float child_top = child.position.y - child.box.GetEdge(Box::MARGIN, Box::TOP);
    cursor = child_top - (position.y + box.GetPosition().y) + child.box.GetSize(Box::MARGIN).y;
    return CatchVerticalOverflow(cursor);
}

bool LayoutBlockBox::CatchVerticalOverflow(float content_height)
{
    // The flag allows one restart at most; a second overflow is simply scrolled.
    if (vertical_overflow || overflow_y != OVERFLOW_AUTO)
        return true;

    ElementScroll* scroll = element->GetElementScroll();
    // An automatic height is limited by its maximum, and a negative limit means none. At 200 with
    // a horizontal bar of 16, content may be 184 high.
    const float height = box.GetSize().y < 0 ? max_height : box.GetSize().y;
    if (height < 0 || content_height <= height - scroll->GetScrollbarSize(ElementScroll::HORIZONTAL))
        return true;

    vertical_overflow = true;
    scroll->EnableScrollbar(ElementScroll::VERTICAL, box.GetSize(Box::PADDING).x);

    // Back to the state before the first child, floats included, but with the bar on. The boxes go
    // before the space, which those for lines point to.
    block_boxes.clear();
    own_space = std::make_unique<LayoutBlockBoxSpace>(this);
    space = own_space.get();
    cursor = 0;
    interrupted_chain = nullptr;
    // The elements behind these will come again.
    offset_parent->absolute_elements.resize(earlier_absolute_elements);
    return false;
}

void LayoutBlockBox::CloseAbsoluteElements()
{
    const Vector2f padding_size = box.GetSize(Box::PADDING);
    for (const AbsoluteElement& absolute : absolute_elements) {
        LayoutEngine().FormatInside(absolute.element, padding_size);

        const Box& absolute_box = absolute.element->GetBox();
        const Vector2f margin(absolute_box.GetEdge(Box::MARGIN, Box::LEFT),
                              absolute_box.GetEdge(Box::MARGIN, Box::TOP));
        // Turns a position in the run into one relative to this box: (30, 70) in a box at (10, 20)
        // gives (20, 50). The margin, known only after formatting, then leads to the border area.
        const Vector2f static_position = absolute.static_position - (position - offset_root->position);
        absolute.element->SetOffset(static_position + margin, element);
    }
    absolute_elements.clear();
}

Vector2f LayoutBlockBox::PositionBox(float top_margin, int clear_property) const
{
    Vector2f result = position + box.GetPosition();
    result.y += cursor;

    // Where two margins meet, the smaller one is part of the larger.
    if (!block_boxes.empty() && block_boxes.back()->context == BLOCK)
        result.y -= std::min(top_margin, block_boxes.back()->box.GetEdge(Box::MARGIN, Box::BOTTOM));

    // Only now: a margin that shrank may have brought the box beside a float that it must clear.
    const float top = result.y + top_margin;
    // The whole box moves down by as much as its border edge must: if that is at 40 and the float
    // ends at 60, by 20.
    result.y += space->ClearBoxes(top, clear_property) - top;
    return result;
}

Vector2f LayoutBlockBox::PositionBlockBox(const Box& child_box, int clear_property) const
{
    const Vector2f margin(child_box.GetEdge(Box::MARGIN, Box::LEFT), child_box.GetEdge(Box::MARGIN, Box::TOP));
    // The margin goes in twice for different ends: PositionBox only uses it to merge margins and
    // clear floats, and the sum here gives the border area.
    Vector2f result = PositionBox(margin.y, clear_property) + margin;
    return LayoutEngine::Round(result);
}

void LayoutBlockBox::PositionLineBox(Vector2f& line_position, float& line_width, bool& wrap,
                                     const Vector2f& dimensions) const
{
    wrap = wrap_content;
    space->PositionBox(line_position, line_width, PositionBox().y, dimensions);
}

void LayoutBlockBox::PositionFloat(Element* float_element, float vertical_offset)
{
    space->PositionBox(PositionBox().y + vertical_offset, float_element);
}

LayoutBlockBox* LayoutBlockBox::GetOpenLines() const
{
    // Only the last box can be open for lines, because AddBlockElement closes them before it adds
    // a block.
    return !block_boxes.empty() && block_boxes.back()->context == INLINE ? block_boxes.back().get() : nullptr;
}

} // namespace Folio::Core
