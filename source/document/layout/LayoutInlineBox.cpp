/*
 * Measures one inline element, or its piece on one line, and writes the result into the element.
 * The line box drives the steps: content is flowed, CalculateBaseline finds positions relative to
 * the parent's baseline, OffsetBaseline turns them into distances from the top of the line, and
 * PositionElement and SizeElement hand them over. Each step builds on the position and width that
 * the earlier ones left, so their order is fixed. Widths travel upwards, from a box to its parent.
 */
#include "document/layout/LayoutInlineBox.h"

#include "document/elements/Element.h"
#include "document/elements/ElementUtilities.h"
#include "document/layout/LayoutBlockBox.h"
#include "document/layout/LayoutEngine.h"
#include "document/layout/LayoutLineBox.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/text/FontFaceHandle.h"
#include "document/values/Assert.h"

#include <algorithm>

namespace Folio::Core {

LayoutInlineBox::LayoutInlineBox(Element* element, const Box& box) : element(element), box(box)
{
    if (box.GetSize().y > 0) {
        height = box.GetSize(Box::MARGIN).y;
        // The baseline is counted upwards from the bottom of the margin box, so what lies above it
        // is height - baseline.
        baseline = element->GetBaseline() + box.GetCumulativeEdge(Box::CONTENT, Box::BOTTOM);
    } else if (const FontFaceHandle* font = element->GetFontFaceHandle()) {
        height = ElementUtilities::GetLineHeight(element);
        // Half of the extra line height goes below the letters: a line height of 20, a font height
        // of 16 and a font baseline of 4 give 2 + 4 = 6.
        baseline = (height - font->GetLineHeight()) * 0.5f + font->GetBaseline();
    }

    const Property* align = element->GetVerticalAlignProperty();
    if (align->unit == Property::KEYWORD)
        vertical_align = align->Get<int>();
}

LayoutInlineBox::LayoutInlineBox(LayoutInlineBox* chained_from)
    : element(chained_from->element), box(chained_from->box), height(chained_from->height),
      vertical_align(chained_from->vertical_align), baseline(chained_from->baseline), chained(true)
{
    chained_from->chain = this;

    for (Box::Area area : {Box::MARGIN, Box::BORDER, Box::PADDING})
        box.SetEdge(area, Box::LEFT, 0);
    // Makes the piece unsized, so that its width is gathered afresh from the children on its own
    // line.
    box.SetContent({-1, -1});
}

void LayoutInlineBox::SetParent(LayoutInlineBox* new_parent)
{
    parent = new_parent;
    if (parent)
        parent->children.push_back(this);
}

void LayoutInlineBox::Close()
{
    // Only the last piece can be the open box of its line, whichever piece the caller holds.
    LayoutInlineBox* last_piece = this;
    while (last_piece->chain)
        last_piece = last_piece->chain;
    FOLIO_ASSERTMSG(last_piece->line, "FOLIO_ASSERT(line != NULL)");
    if (last_piece->line)
        last_piece->line->CloseInlineBox(last_piece);
}

LayoutInlineBox* LayoutInlineBox::FlowContent(bool, float, float)
{
    // An unsized box has -1 here, which must not enter the sum; it reports its width in
    // SizeElement.
    if (parent && box.GetSize().x > 0)
        parent->width += box.GetSize(Box::MARGIN).x;
    return nullptr;
}

void LayoutInlineBox::CalculateBaseline(float& ascender, float& descender)
{
    // Must be set before returning, as the caller reads position.y to place this box against its
    // own baseline.
    position.y = GetVerticalShift();

    ascender = IsUnsized() ? 0 : height - baseline;
    descender = IsUnsized() ? 0 : height - ascender;

    for (LayoutInlineBox* child : children) {
        if (child->IsAlignedWithLine())
            continue;
        float child_ascender, child_descender;
        child->CalculateBaseline(child_ascender, child_descender);
        // Positions count downwards, so a raised child reaches higher: an ascender of 12 at
        // position -5 needs 17 above this baseline.
        ascender = std::max(ascender, child_ascender - child->position.y);
        descender = std::max(descender, child->position.y + child_descender);
    }
}

float LayoutInlineBox::GetVerticalShift() const
{
    const FontFaceHandle* font = GetParentElement()->GetFontFaceHandle();

    switch (vertical_align) {
    case -1:
        return -element->ResolveProperty(VERTICAL_ALIGN, ElementUtilities::GetLineHeight(GetParentElement()));
    case VERTICAL_ALIGN_MIDDLE:
        // Puts the middle of the box half an x-height above the parent's baseline: height 30,
        // baseline 0 and x-height 8 give 15 - 4 = 11 downwards.
        return (height / 2 - baseline) - (font ? font->GetXHeight() / 2 : 0);
    case VERTICAL_ALIGN_SUB:
        return font ? LayoutEngine::Round(font->GetLineHeight() * 0.2f) : 0;
    case VERTICAL_ALIGN_SUPER:
        return font ? -LayoutEngine::Round(font->GetLineHeight() * 0.4f) : 0;
    case VERTICAL_ALIGN_TEXT_TOP:
        return font ? (height - baseline) - (font->GetLineHeight() - font->GetBaseline()) : 0;
    case VERTICAL_ALIGN_TEXT_BOTTOM:
        return font ? font->GetBaseline() - baseline : 0;
    case VERTICAL_ALIGN_TOP:
    case VERTICAL_ALIGN_BOTTOM:
        return position.y;
    default:
        return 0;
    }
}

void LayoutInlineBox::OffsetBaseline(float ascender)
{
    // Children go first: they need position.y as the distance between the two baselines, and the
    // last line turns it into the top of this box.
    for (LayoutInlineBox* child : children) {
        if (!child->IsAlignedWithLine())
            child->OffsetBaseline(position.y + ascender);
    }
    position.y += ascender - (height - baseline);
}

bool LayoutInlineBox::CanOverflow() const
{
    return box.GetSize().x < 0;
}

void LayoutInlineBox::PositionElement()
{
    if (IsUnsized())
        position.y -= box.GetCumulativeEdge(Box::CONTENT, Box::TOP);
    else
        position.y += box.GetEdge(Box::MARGIN, Box::TOP);

    if (!chained)
        element->SetOffset(line->GetRelativePosition() + position,
                           line->GetBlockBox()->GetOffsetParent()->GetElement());
}

void LayoutInlineBox::SizeElement(bool split)
{
    // The children have been sized by now, so width is complete and can be passed on to the
    // parent.
    if (IsUnsized()) {
        box.SetContent({width, static_cast<float>(ElementUtilities::GetLineHeight(element))});
        if (parent)
            parent->width += width;
    }

    Box element_box = box;
    if (split) {
        for (Box::Area area : {Box::MARGIN, Box::BORDER, Box::PADDING})
            element_box.SetEdge(area, Box::RIGHT, 0);
    }

    if (chained) {
        // Later pieces are boxes relative to the element's offset, which the first piece set when
        // its line closed.
        element_box.SetOffset(line->GetRelativePosition() + position - element->layout_offset);
        element->AddBox(element_box);
    } else {
        element->SetBox(element_box);
    }
    if (!chained || chain)
        element->OnLayout();
}

bool LayoutInlineBox::IsLastChild() const
{
    const Element* parent_element = element->GetParentNode();
    return !parent_element || parent_element->GetLastChild() == element;
}

float LayoutInlineBox::GetRightSpacing() const
{
    return box.GetCumulativeEdge(Box::CONTENT, Box::RIGHT);
}

float LayoutInlineBox::GetFlowedWidth() const
{
    if (!IsUnsized())
        return box.GetSize().x;
    // Sized children already added their width while flowing; unsized ones have not reported yet
    // and are asked here.
    float flowed = width;
    for (const LayoutInlineBox* child : children)
        flowed += child->IsUnsized() ? child->GetFlowedWidth() : 0;
    return flowed;
}

bool LayoutInlineBox::IsUnsized() const
{
    return box.GetSize() == Vector2f(-1, -1);
}

Element* LayoutInlineBox::GetParentElement() const
{
    return parent ? parent->element : line->GetBlockBox()->GetParent()->GetElement();
}

} // namespace Folio::Core
