/*
 * Passes an element's property access on to its style and turns property changes into work on the
 * element and its document. OnPropertyChange compares the changed names with fixed lists and, for
 * each match, either updates a value at once or leaves a mark. Marks for stacking are used up by
 * Render, which draws in order of z-index. Layout requests climb the parents to the document, and
 * LockDirty and UnlockDirty put a bracket around many changes so that the follow-up work is done
 * once at the end. An element may be without a parent or a document, so most steps check for them
 * first.
 */
#include "document/elements/Context.h"
#include "document/elements/DirtyGuard.h"
#include "document/elements/Element.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/ElementUtilities.h"
#include "document/layout/ElementScroll.h"
#include "document/layout/LayoutEngine.h"
#include "document/render/ElementBackground.h"
#include "document/render/ElementBorder.h"
#include "document/render/ElementDecoration.h"
#include "document/style/ElementDefinition.h"
#include "document/style/ElementStyle.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/text/FontFaceHandle.h"
#include "document/values/Log.h"

#include <algorithm>
#include <limits>

namespace Folio::Core {
namespace {

/// What an element does anew when one of these changes.
struct Reactions {
    const PropertyNameList visibility{VISIBILITY, DISPLAY};
    const PropertyNameList offset{POSITION, LEFT, RIGHT, TOP, BOTTOM};
    const PropertyNameList stacking_place{POSITION, FLOAT, DISPLAY};
    const PropertyNameList background{BACKGROUND_COLOR, OPACITY};
    // OPACITY stands here and in the background list, so a change of opacity alone makes both be
    // built anew.
    const PropertyNameList border{BORDER_TOP_WIDTH,    BORDER_RIGHT_WIDTH, BORDER_BOTTOM_WIDTH,
                                  BORDER_LEFT_WIDTH,   BORDER_TOP_COLOR,   BORDER_RIGHT_COLOR,
                                  BORDER_BOTTOM_COLOR, BORDER_LEFT_COLOR,  OPACITY};
    const PropertyNameList font{FONT_FAMILY, FONT_CHARSET, FONT_WEIGHT, FONT_STYLE, FONT_SIZE};
    const PropertyNameList clipping{CLIP, OVERFLOW_X, OVERFLOW_Y};
    const PropertyNameList perspective{PERSPECTIVE, PERSPECTIVE_ORIGIN_X, PERSPECTIVE_ORIGIN_Y};
    const PropertyNameList transform{TRANSFORM, TRANSFORM_ORIGIN_X, TRANSFORM_ORIGIN_Y, TRANSFORM_ORIGIN_Z};
};

} // namespace

// Access, all of it through the style

bool Element::SetProperty(const String& name, const String& value)
{
    return style.SetProperty(name, value);
}

bool Element::SetProperty(const String& name, const Property& property)
{
    return style.SetProperty(name, property);
}

void Element::RemoveProperty(const String& name)
{
    style.RemoveProperty(name);
}

void Element::ReportInvalidProperty()
{
    FOLIO_ERRORMSG("Invalid property name.");
}

float Element::ResolveProperty(const String& name, float base_value) const
{
    return style.ResolveProperty(name, base_value);
}

float Element::ResolveProperty(const Property* property, float base_value) const
{
    return style.ResolveProperty(property, base_value);
}

bool Element::IterateProperties(int& index, PseudoClassList& pseudo_classes, String& name, const Property*& property)
{
    return style.IterateProperties(index, pseudo_classes, name, property);
}

// Unlike the other accessors here, this one asks decoration and not style.
bool Element::IterateDecorators(int& index, PseudoClassList& pseudo_classes, String& name, Decorator*& decorator,
                                uintptr_t& decorator_data) const
{
    return decoration.IterateDecorators(index, pseudo_classes, name, decorator, decorator_data);
}

// The order is top, bottom, left, right, here and in the margin and padding calls below, not
// clockwise as in the border lists above. All four have the same type, so the compiler does not
// notice a swap.
void Element::GetBorderWidthProperties(const Property** top, const Property** bottom, const Property** left,
                                       const Property** right) const
{
    style.GetBorderWidthProperties(top, bottom, left, right);
}

void Element::GetMarginProperties(const Property** top, const Property** bottom, const Property** left,
                                  const Property** right) const
{
    style.GetMarginProperties(top, bottom, left, right);
}

void Element::GetPaddingProperties(const Property** top, const Property** bottom, const Property** left,
                                   const Property** right) const
{
    style.GetPaddingProperties(top, bottom, left, right);
}

void Element::GetDimensionProperties(const Property** width, const Property** height) const
{
    style.GetDimensionProperties(width, height);
}

void Element::GetLocalDimensionProperties(const Property** width, const Property** height) const
{
    style.GetLocalDimensionProperties(width, height);
}

void Element::GetOverflow(int* overflow_x, int* overflow_y) const
{
    style.GetOverflow(overflow_x, overflow_y);
}

// clang-format off
const Property* Element::GetLineHeightProperty() const { return style.GetLineHeightProperty(); }
const Property* Element::GetVerticalAlignProperty() const { return style.GetVerticalAlignProperty(); }
const Property* Element::GetPerspective() const { return style.GetPerspective(); }
const Property* Element::GetPerspectiveOriginX() const { return style.GetPerspectiveOriginX(); }
const Property* Element::GetPerspectiveOriginY() const { return style.GetPerspectiveOriginY(); }
const Property* Element::GetTransform() const { return style.GetTransform(); }
const Property* Element::GetTransformOriginX() const { return style.GetTransformOriginX(); }
const Property* Element::GetTransformOriginY() const { return style.GetTransformOriginY(); }
const Property* Element::GetTransformOriginZ() const { return style.GetTransformOriginZ(); }
// clang-format on

// Changes

void Element::OnPropertyChange(const PropertyNameList& changed_properties)
{
    // Built at the first call and then shared by all elements, so the lists do not depend on the
    // order in which globals of different files are initialised.
    static const Reactions reactions;
    const auto changed = [&](const PropertyNameList& names) { return changed_properties.Intersects(names); };

    // A layout that is due already goes only where a change was noted.
    if (!(IsLayoutDirty() && layout_memory.IsChangeNoted()) &&
        changed(StyleSheetSpecification::GetLayoutForcingProperties()))
        DirtyLayout();
    if (changed(reactions.visibility))
        UpdateVisibility();
    if (changed(reactions.offset)) {
        // Noted here whether or not the test for layout-forcing properties above led to
        // DirtyLayout.
        LayoutMemory::NoteChange(this);
        UpdateOffset();
        DirtyOffset();
        DirtyTransformState(true, true, true);
    }
    if (changed_properties.count(Z_INDEX))
        UpdateZIndex();
    // These decide where among its siblings an element is drawn.
    if (changed(reactions.stacking_place)) {
        stacking_category = -1;
        if (parent)
            parent->DirtyStackingContext();
    }
    if (changed(reactions.background))
        background.DirtyBackground();
    if (changed(reactions.border))
        border.DirtyBorder();
    if (changed(reactions.font))
        UpdateFont();
    if (changed(reactions.clipping))
        DirtyClipping();
    // The flags keep the kinds of change apart: perspective passes the first, a transform the
    // second, and a new offset above passes all three.
    if (changed(reactions.perspective))
        DirtyTransformState(true, false, false);
    if (changed(reactions.transform))
        DirtyTransformState(false, true, false);
}

// Having a place and being visible are kept apart. With "visibility" hidden, has_place stays true
// and only visible turns false, so the parent draws anew but its structure stays. With "display"
// none both turn false, whatever "visibility" says. Without a parent the two flags are still
// brought up to date.
void Element::UpdateVisibility()
{
    const bool was_visible = visible;
    const bool had_place = std::exchange(has_place, GetDisplay() != DISPLAY_NONE);
    visible = has_place && GetProperty<int>(VISIBILITY) == VISIBILITY_VISIBLE;
    if (!parent)
        return;
    if (visible != was_visible)
        parent->DirtyStackingContext();
    if (has_place != had_place && parent->affected_by_children)
        parent->DirtyStructure();
}

// A stacking context holds the elements below it, which its own parent then leaves alone. So whoever starts or stops
// being one changes what the context around it draws.
void Element::UpdateZIndex()
{
    const Property* property = GetProperty(Z_INDEX);
    const bool is_keyword = property->unit == Property::KEYWORD;
    // -1 stands for "a number, not a keyword", so no keyword of z-index may have that value.
    const int keyword = is_keyword ? property->Get<int>() : -1;
    const float greatest = std::numeric_limits<float>::max();

    const float former_z_index = z_index;
    const bool was_context = local_stacking_context;
    // Auto and the number 0 both give a z_index of 0, but 0 starts a stacking context and auto
    // does so only when one is forced. A value of 5 gives 5 and a context. Top and bottom become
    // the greatest float and its negative, so no finite number sorts beyond them.
    z_index = keyword == Z_INDEX_AUTO     ? 0
              : keyword == Z_INDEX_TOP    ? greatest
              : keyword == Z_INDEX_BOTTOM ? -greatest
                                          : property->Get<float>();
    local_stacking_context = keyword != Z_INDEX_AUTO || local_stacking_context_forced;

    // A new context is marked so that the next Render fills its list. One that ends is left empty
    // and unmarked, or it would go on drawing elements that now belong to the context around it.
    if (local_stacking_context != was_context) {
        stacking_context_dirty = local_stacking_context;
        stacking_context.clear();
    }
    if (parent && (z_index != former_z_index || local_stacking_context != was_context))
        parent->DirtyStackingContext();
}

void Element::UpdateFont()
{
    const auto line_height = [this] { return font_face_handle ? font_face_handle->GetLineHeight() : -1; };
    // Read before the exchange below, since the lambda looks at whichever face is current. -1
    // means that there is none, so going from no face to one with a line height of 20 counts as a
    // change, while two faces of height 20 do not.
    const int former_line_height = line_height();

    // The old face is held until the function ends, so its address cannot pass to a new one before
    // the two are compared.
    const auto former = std::exchange(font_face_handle, Adopt(ElementUtilities::GetFontFaceHandle(this)));
    const bool same_face = font_face_handle.Get() == former.Get();
    if (!same_face && line_height() != former_line_height)
        style.DirtyEmProperties();
}

// Update and rendering

// The list of children is read anew at each step: a handler may update the context itself, or empty it.
void Element::Update()
{
    // Marks lead from the root to every definition that has to be selected anew. OnUpdate relies on the new ones, and
    // what it changes itself shows in the same frame.
    if (!parent)
        style.UpdateDefinition();

    // Cleared before any handler runs, so that a request made during this pass is kept for the
    // next.
    update_requested = false;
    ReleaseElements(removed_children);
    // Handlers may add or remove children while the loop runs. The copy keeps that from shifting
    // the index.
    update_children = children;
    for (size_t i = 0; i < update_children.size(); ++i) {
        Element* const child = update_children[i];
        // Skipping a child skips its whole subtree, so something deep inside a child out of view
        // is reached only if that child itself has an update requested.
        if (!child->out_of_view || child->update_requested)
            child->Update();
    }

    UpdateTransformState();
    // Scroll bars are children outside the document.
    if (non_dom_child_count > 0)
        scroll->Update();
    // Comes after the children, so OnUpdate finds them already updated.
    OnUpdate();

    if (!parent)
        style.UpdateDefinition();
}

void Element::Render()
{
    if (stacking_context_dirty)
        BuildLocalStackingContext();

    ElementUtilities::ApplyTransform(*this, true);
    size_t next = 0;
    // Relies on the list being sorted by rising z_index. With -2, -1, 0 and 3, the first two are
    // drawn beneath this element's own box and the loop stops at 0. The other two follow after
    // OnRender.
    for (; next < stacking_context.size() && stacking_context[next]->z_index < 0; ++next)
        stacking_context[next]->Render();

    // A failed clip leaves out only the element's own box and content. The elements of its
    // stacking context are drawn all the same, as each sets its own clipping.
    if (ElementUtilities::SetClippingRegion(this)) {
        if (!is_bare && out_of_sight_at != arrangement)
            RenderBox();
        OnRender();
    }

    for (; next < stacking_context.size(); ++next)
        stacking_context[next]->Render();
    // Undoes ApplyTransform above. A return between the two would leave the transform in force for
    // whatever is drawn next.
    ElementUtilities::UnapplyTransform(*this);
}

void Element::RenderBox()
{
    // Most of a long page is never looked at.
    if (!IsBoxInClipRegion()) {
        // Remembers for which arrangement the box was out of sight. Render does not come here
        // again until arrangement differs, which saves the test in each frame.
        out_of_sight_at = arrangement;
        return;
    }
    background.RenderBackground();
    border.RenderBorder();
    decoration.RenderDecorators();
    // Asked only after all three have been drawn. Once it is true, Render passes over this method
    // altogether, so whatever gives the element something to draw has to reset it.
    is_bare = background.IsEmpty() && border.IsEmpty() && decoration.IsEmpty();
}

bool Element::IsBoxInClipRegion()
{
    // Decorators may reach beyond the boxes.
    if (decoration.HasDecorators())
        return true;
    const Vector2f offset = GetAbsoluteOffset(Box::BORDER);
    // One box in sight is enough. With an absolute offset of (10, 20), a box offset of (0, 30) and
    // a border size of 100 by 15, the area tested runs from (10, 50) to (110, 65).
    return std::any_of(boxes.begin(), boxes.end(), [&](const Box& box) {
        const Vector2f start = offset + box.GetOffset();
        return ElementUtilities::IsInClipRegion(*this, start, start + box.GetSize(Box::BORDER));
    });
}

// Layout

void Element::UpdateLayout()
{
    if (ElementDocument* document = GetOwnerDocument())
        document->FormatLayout();
}

void Element::DirtyLayout()
{
    // Noted before any return, so the change is on record even when no layout is asked for.
    LayoutMemory::NoteChange(this);
    if (parent && !parent->layout_affected_by_children)
        return;
    // The owner of a long list may let the layout wait for what nobody sees.
    for (Element* ancestor = parent; ancestor; ancestor = ancestor->parent) {
        // Starts over from the ancestor, which is noted as changed too. If its parent is not
        // affected by its children, the request ends there. Otherwise it climbs on and may still
        // reach the document.
        if (ancestor->out_of_view)
            return ancestor->DirtyLayout();
    }
    if (ElementDocument* document = GetOwnerDocument())
        document->DirtyLayout();
}

bool Element::IsLayoutDirty() const
{
    const ElementDocument* document = GetOwnerDocument();
    return document && document->IsLayoutDirty();
}

void Element::LockLayout(bool lock)
{
    if (ElementDocument* document = GetOwnerDocument())
        document->LockLayout(lock);
}

void Element::DirtyFont()
{
    for (size_t i = 0; i < children.size(); ++i)
        children[i]->DirtyFont();
}

// Formats this element alone, within the content area of its parent's first box. The parent must
// therefore have a box already, since front() on an empty list is undefined.
void Element::ForceLayout()
{
    if (!parent)
        return;
    const Vector2f containing_block = parent->boxes.front().GetSize(Box::CONTENT);
    // Needs its name: an unnamed guard would end on this line, before the formatting.
    const DirtyGuard guard(GetOwnerDocument());
    DirtyFont();
    LayoutEngine().FormatElement(this, containing_block);
}

// Structure

void Element::DirtyStructure(bool force)
{
    // Stops a call that comes back to this element while its own is still running.
    if (structure_dirtying)
        return;
    ElementDocument* document = GetOwnerDocument();
    // With force the document is not asked, so a tree that moves is always gone through. Otherwise
    // a false from AddDirtied ends the call here.
    if (!force && document && !document->AddDirtied(this))
        return;

    structure_dirtying = true;
    style.DirtyStructure();
    // Further down, places are as before, and only a tree that moves as a whole may change its document.
    if (force) {
        ForgetFormerAncestors();
        for (size_t i = 0; i < children.size(); ++i)
            children[i]->DirtyStructure(true);
        // Removed children stay in this list until the next Update and hold the same pointers to
        // former ancestors.
        for (size_t i = 0; i < removed_children.size(); ++i)
            removed_children[i]->DirtyStructure(true);
    }
    structure_dirtying = false;
}

// They may be gone before the next layout tells of new ones.
void Element::ForgetFormerAncestors()
{
    owner_document = nullptr;
    const Element* ancestor = parent;
    // Climbs to see whether offset_parent is still above. If it is the grandparent, the walk stops
    // there and the pointer stays. If the tree was taken out from under it, the walk ends at null
    // and the pointer is cleared.
    while (ancestor && ancestor != offset_parent)
        ancestor = ancestor->parent;
    if (!ancestor)
        offset_parent = nullptr;
}

void Element::LockDirty()
{
    ElementDocument* document = GetOwnerDocument();
    if (!document)
        return;
    // Calls may nest, and only the outermost locks the layout. After two calls of LockDirty, the
    // first UnlockDirty returns early and the second does the work and frees the layout.
    if (!document->LockedDirty())
        document->LockLayout(true);
    document->LockDirty(true);
}

void Element::UnlockDirty()
{
    ElementDocument* document = GetOwnerDocument();
    if (!document)
        return;
    if (!document->LockedDirty()) {
        Log::Message(Log::Warning, "UnlockDirty was called once too often on %s.", GetAddress().CString());
        return;
    }
    document->LockDirty(false);
    if (document->LockedDirty())
        return;

    {
        const DirtyGuard guard(document);
        // The list is moved out first, so a child appended meanwhile goes into a fresh list and
        // does not disturb the loop. The references keep the children alive until it ends.
        for (const ElementReference& child : std::exchange(document->appended_while_locked, {})) {
            // Some have left again.
            if (!child->parent)
                continue;
            child->style.OnParentChange();
            child->parent->DirtyStackingContext();
            child->parent->DirtyStructure();
        }
        // These marks go to the element on which the last UnlockDirty was called, which need not
        // be the one that locked first.
        DirtyStackingContext();
        DirtyStructure();
        DirtyLayout();
    }
    // Comes last, after the guard has ended, so that the layout is freed only when all marks are
    // set.
    document->LockLayout(false);
}

} // namespace Folio::Core
