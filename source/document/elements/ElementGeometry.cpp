/*
 * Works out where an element is, how large its boxes are, how far it is scrolled and which
 * transforms apply to it. The layout delivers offsets and boxes through SetOffset, SetBox and
 * SetContentBox; these mark derived values stale, and readers bring them up to date on demand.
 * Absolute offsets add up along the offset parents, less the scrolling in between. Transforms
 * build on those offsets, and Project leads a point of the screen back into the element's plane
 * for hit tests. The shared counter arrangement tells remembered searches that something may have
 * changed.
 */
#include "document/elements/Context.h"
#include "document/elements/Element.h"
#include "document/layout/ElementScroll.h"
#include "document/layout/LayoutEngine.h"
#include "document/render/ElementBackground.h"
#include "document/render/ElementBorder.h"
#include "document/render/ElementDecoration.h"
#include "document/style/ElementStyle.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/transforms/Transform.h"
#include "document/transforms/TransformPrimitive.h"
#include "document/transforms/TransformState.h"
#include "document/values/Math.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Folio::Core {

uint64_t Element::arrangement = 1;

namespace {

bool IsKeyword(const Property* property)
{
    return property->unit == Property::KEYWORD;
}

bool IsNone(const Property* property)
{
    return !property || IsKeyword(property);
}

/// The order in which the members of a stacking context are drawn.
enum StackingCategory { BLOCKS, FLOATS, INLINES, POSITIONED, CATEGORIES };

} // namespace

// Offsets

void Element::SetOffset(const Vector2f& offset, Element* new_offset_parent, bool fixed)
{
    // A control also places a part that a script has put elsewhere. The part may outlive it there.
    if (new_offset_parent && !new_offset_parent->Holds(this))
        return;
    fixed = fixed || GetPosition() == POSITION_FIXED;
    if (offset != layout_offset || new_offset_parent != offset_parent || fixed != offset_fixed) {
        layout_offset = offset;
        offset_parent = new_offset_parent;
        offset_fixed = fixed;
        UpdateOffset();
        DirtyOffset();
        return;
    }

    // The same arguments can still give another place, for instance when the offset parent has a
    // new size and the element hangs on its right edge. So the offset is worked out again, and the
    // subtree hears of it only if it moved.
    const Vector2f old_layout_offset = layout_offset;
    UpdateOffset();
    if (layout_offset != old_layout_offset)
        DirtyOffset();
}

void Element::UpdateOffset()
{
    const int position = GetPosition();
    if (offset_parent && (position == POSITION_ABSOLUTE || position == POSITION_FIXED))
        UpdateAbsolutePosition();
    LayoutEngine::Round(layout_offset);
}

// These two take the boxes as they are. A layout that is due places the element again, and one that began here, while
// the element is told of its new style, would meet others that still have their old one.

// Not kept from the layout: that places an element before its offset parent has the size that percentages refer to.
Vector2f Element::GetPositionOffset() const
{
    if (!offset_parent || GetPosition() != POSITION_RELATIVE)
        return {0, 0};

    const Vector2f containing_block = offset_parent->boxes.front().GetSize(Box::CONTENT);
    // The near edge wins over the far one. "left" at 10 shifts by 10, and "right" at 10 alone
    // shifts by -10.
    const auto shift = [this](const String& near_edge, const String& far_edge, float size) {
        if (const Property* property = GetSetLength(near_edge))
            return LayoutEngine::Round(ResolveProperty(property, size));
        if (const Property* property = GetSetLength(far_edge))
            return -LayoutEngine::Round(ResolveProperty(property, size));
        return 0.0f;
    };
    return {shift(LEFT, RIGHT, containing_block.x), shift(TOP, BOTTOM, containing_block.y)};
}

void Element::UpdateAbsolutePosition()
{
    // Needs an offset parent. The element is placed in its padding area, so the border width is
    // added. With a padding width of 400, a border of 2, "right" at 10, a width of 100 and a
    // margin of 5, x is 400 + 2 - (10 + 100 + 5) = 287. An axis with neither side set keeps the
    // offset from the layout.
    const Box& containing_box = offset_parent->boxes.front();
    const Box& box = boxes.front();
    const Vector2f containing_block = containing_box.GetSize(Box::PADDING);
    const Vector2f size = box.GetSize(Box::BORDER);
    const Vector2f border(containing_box.GetEdge(Box::BORDER, Box::LEFT),
                          containing_box.GetEdge(Box::BORDER, Box::TOP));

    // Where both sides are set, the right one decides across, and the top one down.
    if (const Property* right = GetSetLength(RIGHT))
        layout_offset.x = containing_block.x + border.x -
                          (ResolveProperty(right, containing_block.x) + size.x + box.GetEdge(Box::MARGIN, Box::RIGHT));
    else if (const Property* left = GetSetLength(LEFT))
        layout_offset.x = border.x + ResolveProperty(left, containing_block.x) + box.GetEdge(Box::MARGIN, Box::LEFT);

    if (const Property* top = GetSetLength(TOP))
        layout_offset.y = border.y + ResolveProperty(top, containing_block.y) + box.GetEdge(Box::MARGIN, Box::TOP);
    else if (const Property* bottom = GetSetLength(BOTTOM))
        layout_offset.y =
            containing_block.y + border.y -
            (ResolveProperty(bottom, containing_block.y) + size.y + box.GetEdge(Box::MARGIN, Box::BOTTOM));
}

const Property* Element::GetSetLength(const String& name) const
{
    const Property* property = GetLocalProperty(name);
    return property && !IsKeyword(property) ? property : nullptr;
}

void Element::DirtyOffset()
{
    // Counted before the early return, so that a search remembered in GetEffectiveTransformState
    // lapses even if the flag was up already.
    ++arrangement;
    // Whatever lies below a stale offset is stale itself, so the rest has heard already.
    if (absolute_offset_dirty)
        return;

    absolute_offset_dirty = true;
    // A transform turns about a point of the screen, which has just moved.
    if (transform_state)
        perspective_dirty = transform_dirty = parent_transform_dirty = true;
    for (Element* child : children)
        child->DirtyOffset();
}

void Element::UpdateAbsoluteOffset()
{
    if (!absolute_offset_dirty)
        return;
    // The parent goes first to keep the rule of DirtyOffset: if an element were fresh below a
    // stale parent, the next change up there would stop at the flag and never reach it.
    if (parent)
        parent->UpdateAbsoluteOffset();

    absolute_offset_dirty = false;
    absolute_offset = layout_offset + GetPositionOffset();
    if (offset_parent) {
        offset_parent->UpdateAbsoluteOffset();
        absolute_offset += offset_parent->absolute_offset;
    }
    if (offset_fixed)
        return;
    // Takes off the scrolling of each ancestor up to and including the offset parent, whose own
    // offset already accounts for those further out. With the offset parent at 100, a layout
    // offset of 30 and 20 scrolled in between, the result is 110. Without an offset parent the
    // walk goes on to the root.
    for (const Element* ancestor = parent; ancestor; ancestor = ancestor->parent) {
        absolute_offset -= ancestor->scroll_offset + ancestor->content_offset;
        if (ancestor == offset_parent)
            break;
    }
}

Vector2f Element::GetRelativeOffset(Box::Area area)
{
    UpdateLayout();
    return layout_offset + GetPositionOffset() + boxes.front().GetPosition(area);
}

Vector2f Element::GetAbsoluteOffset(Box::Area area)
{
    UpdateLayout();
    UpdateAbsoluteOffset();
    return absolute_offset + boxes.front().GetPosition(area);
}

float Element::GetOffsetLeft()
{
    return GetRelativeOffset(Box::BORDER).x;
}

float Element::GetOffsetTop()
{
    return GetRelativeOffset(Box::BORDER).y;
}

float Element::GetOffsetWidth()
{
    return GetBox().GetSize(Box::BORDER).x;
}

float Element::GetOffsetHeight()
{
    return GetBox().GetSize(Box::BORDER).y;
}

// Boxes

void Element::SetBox(const Box& box)
{
    // An unchanged box raises no event and makes nothing stale. Otherwise exactly one box is left;
    // the list must never be empty, as boxes.front() is read without a check.
    if (box == boxes.front() && boxes.size() == 1)
        return;
    boxes.assign(1, box);
    OnBoxChange();
    DispatchEvent(RESIZE, Dictionary());
}

void Element::AddBox(const Box& box)
{
    boxes.push_back(box);
    DispatchEvent(RESIZE, Dictionary());
    OnBoxChange();
}

void Element::OnBoxChange()
{
    // Elements in it may be shifted by a share of its size.
    DirtyOffset();
    // It turns about a point of the box.
    if (transform_state)
        DirtyTransformState(true, true, false);
    background.DirtyBackground();
    border.DirtyBorder();
    decoration.ReloadDecorators();
}

const Box& Element::GetBox(int index)
{
    UpdateLayout();
    return boxes[Math::Clamp(index, 0, static_cast<int>(boxes.size()) - 1)];
}

int Element::GetNumBoxes()
{
    UpdateLayout();
    return static_cast<int>(boxes.size());
}

float Element::GetClientLeft()
{
    return GetBox().GetPosition(client_area).x;
}

float Element::GetClientTop()
{
    return GetBox().GetPosition(client_area).y;
}

float Element::GetClientWidth()
{
    UpdateLayout();
    return boxes.front().GetSize(client_area).x - scroll->GetScrollbarSize(ElementScroll::VERTICAL);
}

float Element::GetClientHeight()
{
    UpdateLayout();
    return boxes.front().GetSize(client_area).y - scroll->GetScrollbarSize(ElementScroll::HORIZONTAL);
}

// Scrolling

void Element::SetContentBox(const Vector2f& offset, const Vector2f& size)
{
    // Scroll bars may have come or gone, which changes what the element clips.
    ++arrangement;
    if (content_box_forced || (offset == content_offset && size == content_box))
        return;

    // Keeps the sum of both offsets, which is what UpdateAbsoluteOffset takes off, so the content
    // stays where it is seen. If the content offset goes from 0 to -20 at a scroll offset of 50,
    // the latter becomes 70, and 70 - 20 is 50 again.
    scroll_offset += content_offset - offset;
    content_offset = offset;
    content_box = size;
    decoration.ReloadDecorators();
    LimitScrollOffset();
}

void Element::LimitScrollOffset()
{
    scroll_offset.x = Math::Min(scroll_offset.x, GetScrollWidth() - GetClientWidth());
    scroll_offset.y = Math::Min(scroll_offset.y, GetScrollHeight() - GetClientHeight());
    DirtyOffset();
}

void Element::ForceContentBox(const Vector2f& offset, const Vector2f& size)
{
    // The flag is lowered for this one call, which SetContentBox would ignore otherwise, and
    // raised again to hold the box against later layouts.
    content_box_forced = false;
    SetContentBox(offset, size);
    content_box_forced = true;
}

float Element::GetScrollLeft()
{
    UpdateLayout();
    return scroll_offset.x;
}

float Element::GetScrollTop()
{
    UpdateLayout();
    return scroll_offset.y;
}

float Element::GetScrollWidth()
{
    UpdateLayout();
    // Never less than the client width, so the difference of the two, which limits the scrolling,
    // can't be negative. Content of 300 in a width of 400 gives 400 and a limit of 0.
    return Math::Max(content_box.x, GetClientWidth());
}

float Element::GetScrollHeight()
{
    UpdateLayout();
    return Math::Max(content_box.y, GetClientHeight());
}

void Element::SetScrollLeft(float left)
{
    // Working out the limit runs a layout that is due before the offset is touched. The bar and
    // the event follow even if the offset stays the same.
    ForceScrollLeft(Math::Clamp(left, 0.0f, GetScrollWidth() - GetClientWidth()));
    scroll->UpdateScrollbar(ElementScroll::HORIZONTAL);
    DispatchEvent("scroll", Dictionary());
}

void Element::SetScrollTop(float top)
{
    ForceScrollTop(Math::Clamp(top, 0.0f, GetScrollHeight() - GetClientHeight()));
    scroll->UpdateScrollbar(ElementScroll::VERTICAL);
    DispatchEvent("scroll", Dictionary());
}

void Element::ForceScrollLeft(float left)
{
    ScrollTo(Vector2f(left, scroll_offset.y));
}

void Element::ForceScrollTop(float top)
{
    ScrollTo(Vector2f(scroll_offset.x, top));
}

// Every layout puts the scroll bars, and so the content, where they mostly are already.
void Element::ScrollTo(Vector2f offset)
{
    // A script can ask for any number.
    const bool is_place = std::isfinite(offset.x) && std::isfinite(offset.y);
    // Round changes its argument in place, as in UpdateOffset, so the offset stored below is the
    // rounded one. A request that rounds to the present place leaves the subtree alone.
    if (!is_place || LayoutEngine::Round(offset) == scroll_offset)
        return;
    scroll_offset = offset;
    DirtyOffset();
}

void Element::ScrollIntoView(bool align_with_top)
{
    UpdateLayout();
    const float height = align_with_top ? 0 : boxes.back().GetOffset().y + boxes.back().GetSize(Box::BORDER).y;

    for (Element* ancestor = parent; ancestor; ancestor = ancestor->parent) {
        int overflow_x, overflow_y;
        ancestor->GetOverflow(&overflow_x, &overflow_y);
        const bool scrolls_x = overflow_x != OVERFLOW_VISIBLE;
        const bool scrolls_y = overflow_y != OVERFLOW_VISIBLE;
        if (!(scrolls_x && ancestor->GetScrollWidth() > ancestor->GetClientWidth()) &&
            !(scrolls_y && ancestor->GetScrollHeight() > ancestor->GetClientHeight()))
            continue;

        // Read again for each ancestor, because scrolling an inner one may have moved the element.
        // With the ancestor at 100, the element at 400, 50 scrolled and a client area starting at
        // 2, the target is 50 + 300 - 2 = 348. To line up the bottoms, with an element 40 high in
        // a client height of 200, another 160 comes off, which gives 188.
        const Vector2f distance = ancestor->GetAbsoluteOffset(Box::BORDER) - GetAbsoluteOffset(Box::BORDER);
        Vector2f target = ancestor->scroll_offset - distance - ancestor->GetBox().GetPosition(ancestor->client_area);
        if (!align_with_top)
            target.y -= ancestor->GetClientHeight() - height;
        if (scrolls_x)
            ancestor->SetScrollLeft(target.x);
        if (scrolls_y)
            ancestor->SetScrollTop(target.y);
    }
}

// Hits and stacking

bool Element::IsPointWithinElement(const Vector2f& point)
{
    // The point has to be in the element's own plane, as Project returns it. Edges count as
    // inside, and the infinite point that Project gives for an element seen from its edge is in no
    // box.
    const Vector2f origin = GetAbsoluteOffset(Box::BORDER);
    return std::any_of(boxes.begin(), boxes.end(), [&](const Box& box) {
        const Vector2f start = origin + box.GetOffset();
        const Vector2f end = start + box.GetSize(Box::BORDER);
        return point.x >= start.x && point.x <= end.x && point.y >= start.y && point.y <= end.y;
    });
}

void Element::SetOutOfView(bool is_out_of_view)
{
    if (std::exchange(out_of_view, is_out_of_view) != is_out_of_view && parent)
        parent->DirtyStackingContext();
}

void Element::ForceLocalStackingContext()
{
    local_stacking_context_forced = true;
    local_stacking_context = true;
    DirtyStackingContext();
}

void Element::DirtyStackingContext()
{
    Element* context_root = this;
    // The list is kept by elements with a local stacking context, so the nearest one, this element
    // included, has to be built again.
    while (context_root && !context_root->local_stacking_context)
        context_root = context_root->parent;
    if (context_root)
        context_root->stacking_context_dirty = true;
}

int Element::GetStackingCategory()
{
    // Kept until it is negative again, so a change of position, float or display has to reset it.
    // Position goes before float, and float before display.
    if (stacking_category < 0) {
        if (GetPosition() != POSITION_STATIC)
            stacking_category = POSITIONED;
        else if (GetFloat() != FLOAT_NONE)
            stacking_category = FLOATS;
        else
            stacking_category = GetDisplay() == DISPLAY_BLOCK ? BLOCKS : INLINES;
    }
    return stacking_category;
}

void Element::BuildLocalStackingContext()
{
    stacking_context_dirty = false;
    stacking_context.clear();
    BuildStackingContext(stacking_context);
    // Equal indices don't count as behind each other, so the stable sort keeps the order of the
    // categories among them: 0, 0, -1 becomes -1, 0, 0 with the zeros in their old order.
    const auto is_behind = [](const Element* a, const Element* b) { return a->z_index < b->z_index; };
    // Few pages use "z-index", and sorting would visit every element many times.
    if (!std::is_sorted(stacking_context.begin(), stacking_context.end(), is_behind))
        std::stable_sort(stacking_context.begin(), stacking_context.end(), is_behind);
}

void Element::BuildStackingContext(ElementList& new_stacking_context)
{
    for (int category = BLOCKS; category < CATEGORIES; ++category) {
        for (Element* child : children) {
            if (!child->visible || child->out_of_view || child->GetStackingCategory() != category)
                continue;
            new_stacking_context.push_back(child);
            // Without a context of its own, a child's descendants follow it directly in this list,
            // ordered by category among themselves. With one, they are left to the child's own
            // list. The subtree of a skipped child is left out with it.
            if (!child->local_stacking_context)
                child->BuildStackingContext(new_stacking_context);
        }
    }
}

// Clipping

void Element::SetLayoutAffectedByChildren(bool affected)
{
    layout_affected_by_children = affected;
    ++arrangement;
}

void Element::DirtyClipping()
{
    clipping_dirty = true;
    ++arrangement;
}

bool Element::IsClippingEnabled()
{
    UpdateClipping();
    return clipping_enabled;
}

int Element::GetClippingIgnoreDepth()
{
    UpdateClipping();
    return clipping_ignore_depth;
}

void Element::UpdateClipping()
{
    if (!clipping_dirty)
        return;

    int overflow_x, overflow_y;
    GetOverflow(&overflow_x, &overflow_y);
    clipping_enabled = overflow_x != OVERFLOW_VISIBLE || overflow_y != OVERFLOW_VISIBLE;

    const Property* clip = GetProperty(CLIP);
    // A number is taken as the depth itself, the keyword "none" becomes -1, and anything else 0.
    if (clip->unit == Property::NUMBER)
        clipping_ignore_depth = clip->Get<int>();
    else
        clipping_ignore_depth = IsKeyword(clip) && clip->Get<int>() == CLIP_NONE ? -1 : 0;
    clipping_dirty = false;
}

// Transforms

void Element::DirtyTransformState(bool perspective, bool transform, bool parent_transform)
{
    ++arrangement;
    // While the page is parsed, all transforms are still to be computed.
    if (style.AreUpdatesDeferred())
        return;
    // Both kinds of perspective depend on the size of the view, and one of them belongs to the transform.
    transform = transform || (perspective && transform_state);
    perspective_dirty = perspective_dirty || perspective;
    transform_dirty = transform_dirty || transform;
    parent_transform_dirty = parent_transform_dirty || parent_transform;
    // A new transform here leaves the children's own matrices as they are but changes what they
    // inherit, so it goes down the whole subtree as a parent transform.
    for (Element* child : children)
        child->DirtyTransformState(perspective, false, transform || parent_transform);
}

void Element::UpdateTransformState()
{
    if (!perspective_dirty && !transform_dirty && !parent_transform_dirty)
        return;

    if (IsNone(GetPerspective()) && IsNone(GetTransform())) {
        transform_state.reset();
    } else {
        if (!transform_state) {
            transform_state = std::make_unique<TransformState>();
            // The new state knows nothing yet, whatever an earlier one knew.
            perspective_dirty = transform_dirty = parent_transform_dirty = true;
        }
        // Fetched before the flags are read: it may run a layout, and DirtyOffset raises them when
        // that moves the element.
        const Vector2f position = GetAbsoluteOffset(Box::BORDER);
        const Vector2f size = boxes.front().GetSize(Box::BORDER);
        if (perspective_dirty)
            UpdatePerspective(position, size);
        if (transform_dirty)
            UpdateTransform(position, size);
        if (parent_transform_dirty)
            UpdateParentTransform();
    }
    perspective_dirty = transform_dirty = parent_transform_dirty = false;
}

void Element::UpdatePerspective(const Vector2f& position, const Vector2f& size)
{
    const Property* property = GetPerspective();
    const Context* context = GetContext();
    if (IsNone(property) || !context) {
        transform_state->SetPerspective(nullptr);
        return;
    }

    TransformState::Perspective perspective;
    perspective.distance = ResolveProperty(property, Math::Max(size.x, size.y));
    perspective.view_size = context->GetDimensions();
    perspective.vanish = position + size * 0.5f;
    // Without a distance the centre of the box stays the vanishing point. For a box 200 wide at
    // 100 that is 200, while an origin of 25% gives 100 + 50 = 150.
    if (perspective.distance > 0)
        perspective.vanish = position + Vector2f(ResolveOrigin(GetPerspectiveOriginX(), size.x),
                                                 ResolveOrigin(GetPerspectiveOriginY(), size.y));
    transform_state->SetPerspective(&perspective);
}

void Element::UpdateTransform(const Vector2f& position, const Vector2f& size)
{
    TransformState::LocalPerspective perspective;
    Matrix4f matrix = Matrix4f::Identity();
    bool has_perspective = false;
    bool has_matrix = false;

    const Property* property = GetTransform();
    if (!IsNone(property)) {
        const auto transform = property->Get<SharedConstReference<Transform>>();
        for (int i = 0; transform && i < transform->GetNumPrimitives(); ++i) {
            const Transforms::Primitive& primitive = transform->GetPrimitive(i);
            // The call stands first, because || would skip it once a perspective was found.
            has_perspective = primitive.ResolvePerspective(perspective.distance, *this) || has_perspective;

            Matrix4f step;
            if (primitive.ResolveTransform(step, *this)) {
                // Each step goes on the right, so the last one in the list is the first to meet a
                // point.
                matrix *= step;
                has_matrix = true;
            }
        }
    }

    const Context* context = GetContext();
    if (context)
        perspective.view_size = context->GetDimensions();
    transform_state->SetLocalPerspective(has_perspective && context ? &perspective : nullptr);

    if (has_matrix) {
        const Property* depth = GetTransformOriginZ();
        const Vector3f origin(position.x + ResolveOrigin(GetTransformOriginX(), size.x),
                              position.y + ResolveOrigin(GetTransformOriginY(), size.y),
                              depth ? ResolveProperty(depth, Math::Max(size.x, size.y)) : 0);
        // Takes the origin to zero, transforms, and takes it back. With the origin at 150, scaling
        // by 2 turns a point at 160 into 10, then 20, then 170; without the shifts it would land
        // at 320.
        matrix = Matrix4f::Translate(origin) * matrix * Matrix4f::Translate(-origin);
    }
    transform_state->SetTransform(has_matrix ? &matrix : nullptr);
}

void Element::UpdateParentTransform()
{
    Matrix4f matrix;
    for (Element* ancestor = parent; ancestor; ancestor = ancestor->parent) {
        // Brought up to date first, so that its recursive transform covers those above it as well.
        // The first ancestor that has one can therefore end the walk.
        ancestor->UpdateTransformState();
        if (ancestor->transform_state && ancestor->transform_state->GetRecursiveTransform(&matrix)) {
            transform_state->SetParentRecursiveTransform(&matrix);
            return;
        }
    }
    transform_state->SetParentRecursiveTransform(nullptr);
}

// The keywords have to be numbered 0, 1 and 2: a size of 200 then gives 0, 100 and 200. An unset
// origin means the centre.
float Element::ResolveOrigin(const Property* origin, float size) const
{
    if (!origin)
        return size * 0.5f;
    // Near edge, centre, far edge.
    if (IsKeyword(origin))
        return size * 0.5f * origin->Get<int>();
    return ResolveProperty(origin, size);
}

void Element::GetEffectiveTransformState(TransformState** local_perspective, TransformState** perspective,
                                         TransformState** transform)
{
    TransformState* found_local_perspective = nullptr;
    TransformState* found_perspective = nullptr;
    TransformState* found_transform = nullptr;

    // Most pages turn nothing, so an element remembers that there was nothing up to the root.
    const uint64_t searched_at = arrangement;
    // Stops at an ancestor known to have nothing from there up. The counter was copied beforehand:
    // if an update on the way raises it, the note made below is out of date at once and the next
    // call searches again.
    for (Element* element = this; element && element->untransformed_at != searched_at; element = element->parent) {
        element->UpdateTransformState();
        TransformState* state = element->transform_state.get();
        if (!state)
            continue;
        if (element == this && state->GetLocalPerspective(nullptr))
            found_local_perspective = state;
        // An element's "perspective" applies to what is inside it, not to itself, and the nearest
        // one wins. A perspective in the element's own transform goes before it.
        if (element != this && !found_perspective && !found_local_perspective && state->GetPerspective(nullptr))
            found_perspective = state;
        if (!found_transform && state->GetRecursiveTransform(nullptr))
            found_transform = state;
    }
    // An element with a state of its own isn't marked, even if nothing was found for it. It may
    // hold a perspective for its descendants, whose search would stop here and miss it.
    if (!found_local_perspective && !found_perspective && !found_transform && !transform_state)
        untransformed_at = searched_at;

    if (local_perspective)
        *local_perspective = found_local_perspective;
    if (perspective)
        *perspective = found_perspective;
    if (transform)
        *transform = found_transform;
}

Vector2f Element::Project(const Vector2f& point)
{
    const Context* context = GetContext();
    if (!context)
        return point;

    UpdateLayout();
    TransformState *local_perspective, *perspective, *transform;
    GetEffectiveTransformState(&local_perspective, &perspective, &transform);
    if (!local_perspective && !perspective && !transform && context->ShowsPagesFlat())
        return point;

    // The line of sight through the point, from the near end of the view to the far one.
    const Vector2f view(context->GetDimensions().x, context->GetDimensions().y);
    const auto unproject = [&](float depth) {
        // Maps the view to the range from -1 to 1, with y pointing up. In a view of 800 by 600 the
        // point (400, 150) becomes 400 / 400 - 1 = 0 and 450 / 300 - 1 = 0.5.
        const Vector3f device_point(point.x / (view.x * 0.5f) - 1, (view.y - point.y) / (view.y * 0.5f) - 1, depth);
        TransformState::LocalPerspective own_projection;
        if (local_perspective && local_perspective->GetLocalPerspective(&own_projection))
            return own_projection.Unproject(device_point);
        TransformState::Perspective projection;
        if (perspective && perspective->GetPerspective(&projection))
            return projection.Unproject(device_point);
        return context->GetViewState().Unproject(device_point);
    };
    const Vector3f near = unproject(-1);
    const Vector3f far = unproject(1);

    // The element's plane, by a corner and two sides.
    const auto on_plane = [transform](float x, float y) {
        const Vector3f corner(x, y, 0);
        return transform ? transform->Transform(corner) : corner;
    };
    const Vector3f corner = on_plane(0, 0);
    const Vector3f across = on_plane(view.x, 0) - corner;
    const Vector3f down = on_plane(0, view.y) - corner;

    // The hit is where near + t * (far - near) equals corner + u * across + v * down. Sorted by
    // the unknowns, near - corner is t * (near - far) + u * across + v * down, so the inverse of
    // these columns gives t, u and v. The fourth column only makes the matrix square.
    Matrix4f plane =
        Matrix4f::FromColumns(Vector4f(near - far, 0), Vector4f(across, 0), Vector4f(down, 0), Vector4f(0, 0, 0, 1));
    // No inverse means that the line of sight runs along the plane or that the plane has shrunk to
    // a line. ProcessTouchScroll tests for the infinite result and keeps its last point.
    if (!plane.Invert())
        return Vector2f(-std::numeric_limits<float>::infinity(), -std::numeric_limits<float>::infinity());

    const Vector3f steps = plane * Vector4f(near - corner, 1);
    Vector3f hit = corner + across * steps.y + down * steps.z;
    // Boxes and offsets are kept as they are before any transform, so the hit has to go back there
    // to be compared with them.
    if (transform)
        hit = transform->Untransform(hit);
    return Vector2f(hit.x, hit.y);
}

} // namespace Folio::Core
