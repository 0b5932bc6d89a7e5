/*
 * Works out what a single element needs from its surroundings: matches in the tree below it, a
 * font face, the area its ancestors leave visible, its place in the parent, its transform and the
 * width that must stay together on a line. Clipping runs through several methods: the region is
 * gathered from the ancestors, stored in the context and passed from there to the render
 * interface. IsInClipRegion later tests against the region stored in the context, so that has to
 * be set first. Elements keep their own clip region between calls, and it is used again only while
 * the arrangement counter stands still.
 */
#include "document/elements/ElementUtilities.h"

#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/ElementText.h"
#include "document/elements/Factory.h"
#include "document/layout/ElementScroll.h"
#include "document/layout/LayoutEngine.h"
#include "document/render/RenderInterface.h"
#include "document/style/ElementStyle.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontFaceHandle.h"
#include "document/text/Shape.h"
#include "document/transforms/TransformState.h"
#include "document/values/Math.h"
#include "document/values/StringUtilities.h"

#include <algorithm>
#include <bitset>
#include <utility>

namespace Folio::Core {

namespace {

/// Level by level, from the root on, until the visitor returns true.
template <typename Visitor>
Element* FindElement(Element* root, Visitor visit)
{
    // The list serves as the queue and keeps growing during the loop, hence the index instead of
    // an iterator. With children A and B under the root and C under A, the order is root, A, B, C.
    // The root must not be null, and the visitor must not change the tree, since the queue holds
    // plain pointers.
    ElementList queue(1, root);
    for (size_t next = 0; next < queue.size(); ++next) {
        Element* element = queue[next];
        if (visit(element))
            return element;
        for (int i = 0; i < element->GetNumChildren(); ++i)
            queue.push_back(element->GetChild(i));
    }
    return nullptr;
}

// Appends to the list without clearing it, and leaves out the root even if it matches.
template <typename Predicate>
void CollectDescendants(ElementList& elements, Element* root, Predicate matches)
{
    FindElement(root, [&](Element* element) {
        if (element != root && matches(element))
            elements.push_back(element);
        // Never reporting a find keeps the walk going through the whole tree.
        return false;
    });
}

// Names each distinct character once, in the order of first appearance: "ABA" gives
// "U+0041,U+0042". An empty text gives an empty list.
String CharsetOf(const WString& text)
{
    String charset;
    // One bit for each 16-bit code, so a repeated character is found without searching the list.
    std::bitset<0x10000> seen;
    for (WString::size_type i = 0; i < text.Length(); ++i) {
        if (seen[text[i]])
            continue;
        seen.set(text[i]);
        // The character at index 0 is always new, so it alone goes without the comma.
        charset += String(16, i == 0 ? "U+%04X" : ",U+%04X", text[i]);
    }
    return charset;
}

// The assertion fails for the one entry that equals the unit, so the message carries its name. A
// unit outside the table passes without a report.
void ReportUnitWithoutLength(Property::Unit unit)
{
    constexpr std::pair<Property::Unit, const char*> names[] = {
        {Property::UNKNOWN, "Property::UNKNOWN"},
        {Property::KEYWORD, "Property::KEYWORD"},
        {Property::STRING, "Property::STRING"},
        {Property::COLOUR, "Property::COLOUR"},
        {Property::ABSOLUTE_UNIT, "Property::ABSOLUTE_UNIT"},
        {Property::RELATIVE_UNIT, "Property::RELATIVE_UNIT"},
        {Property::PPI_UNIT, "Property::PPI_UNIT"},
    };
    for (const auto& [named_unit, name] : names) {
        const String message =
            "Switch case for unhandled ENUM has been hit!  This shouldn't happen!  ENUM Name: " + String(name);
        FOLIO_ASSERTMSG(unit != named_unit, message.CString());
    }
}

bool Overflows(Element& element)
{
    return element.GetClientWidth() < element.GetScrollWidth() || element.GetClientHeight() < element.GetScrollHeight();
}

// The ancestor's content box as it shows on the screen, so a turned ancestor clips by the upright
// rectangle around it.
ClipRegion ContentRegion(Element& element)
{
    const Vector2f start = element.GetAbsoluteOffset(Box::CONTENT);
    return ElementUtilities::GetScreenRegion(element, start, start + element.GetBox().GetSize(Box::CONTENT));
}

/// Border and padding as the style has them: what comes later on a line has no box in the first layout.
float GetLeftEdges(Element* element)
{
    const Property *border, *padding;
    element->GetBorderWidthProperties(nullptr, nullptr, &border, nullptr);
    element->GetPaddingProperties(nullptr, nullptr, &padding, nullptr);
    // Percentages refer to the width of the parent's box, so the element needs a parent.
    const float containing_width = element->GetParentNode()->GetBox().GetSize().x;
    // Each of the two is held at zero on its own, so a negative value can't eat into the other.
    return Math::Max(element->ResolveProperty(border, containing_width), 0.0f) +
           Math::Max(element->ResolveProperty(padding, containing_width), 0.0f);
}

/// Whether a line may break at the element or at the first thing in it.
bool BreaksAtStart(Element* element)
{
    // Follows the chain of first children only. A null element, such as a missing sibling, gives
    // false, which callers rely on.
    for (; element; element = element->GetFirstChild()) {
        if (element->GetDisplay() != DISPLAY_INLINE)
            return true;
        if (const auto* text_element = element->AsText()) {
            const WString& text = text_element->GetText();
            // White space anywhere in the text counts, not just at its start: in "ab cd" the line
            // may break after the first word.
            if (std::any_of(text.CString(), text.CString() + text.Length(), StringUtilities::IsWhitespace<word>))
                return true;
        }
    }
    return false;
}

/// What follows the element and everything in it, or null at the end of the document.
Element* NextAfter(Element* element)
{
    const Element* document = element->GetOwnerDocument();
    // Climbs until some ancestor has a next sibling. Stopping at the document keeps the search
    // from leaving it.
    while (element && element != document) {
        if (Element* sibling = element->GetNextSibling())
            return sibling;
        element = element->GetParentNode();
    }
    return nullptr;
}

/// Exactly the characters that the element's font has to hold, so that private ligatures get glyphs too.
WString GetDrawnCharacters(const ElementText& element, const FontFaceHandle& face)
{
    // The parts joined below may repeat characters at no cost, because CharsetOf lists each one
    // once.
    const WString text = element.GetShownText();
    const WString joined = face.Subst(text);
    // Such a text is drawn in runs, which may mirror its brackets, and which a selection ends inside a ligature.
    if (element.GetProperty<int>(UNICODE_BIDI) == UNICODE_BIDI_PLAINTEXT)
        return joined + text + fribidixx::mirror(text);
    return joined;
}

/// The parent's face, for an element that changes nothing about it; or null.
FontFaceHandle* GetInheritedFontFace(Element* element)
{
    static const PropertyNameList font_properties{FONT_FAMILY, FONT_CHARSET, FONT_STYLE, FONT_WEIGHT, FONT_SIZE};
    const Element* parent = element->GetParentNode();
    FontFaceHandle* face = parent ? parent->GetFontFaceHandle() : nullptr;
    // A single font property set on the element itself is enough to need a lookup of its own.
    if (!face || element->GetStyle()->GetLocalNames().Intersects(font_properties))
        return nullptr;
    // With an automatic charset the face depends on the characters of this very text, so the
    // parent's face may lack some of them.
    if (element->AsText() && element->GetProperty(FONT_CHARSET)->value.IsText("auto"))
        return nullptr;
    // The caller gets a reference of its own, just as it would from the database.
    return Share(face).Release();
}

} // namespace

// Lookups

Element* ElementUtilities::GetElementById(Element* root_element, const String& id)
{
    return FindElement(root_element, [&](Element* element) { return element->GetId() == id; });
}

void ElementUtilities::GetElementsByTagName(ElementList& elements, Element* root_element, const String& tag)
{
    CollectDescendants(elements, root_element, [&](Element* element) { return element->GetTagName() == tag; });
}

void ElementUtilities::GetElementsByClassName(ElementList& elements, Element* root_element, const String& class_name)
{
    CollectDescendants(elements, root_element, [&](Element* element) { return element->IsClassSet(class_name); });
}

// Fonts

FontFaceHandle* ElementUtilities::GetFontFaceHandle(Element* element)
{
    // Settles the common case without reading the properties or asking the database.
    if (FontFaceHandle* inherited = GetInheritedFontFace(element))
        return inherited;

    const String family = element->GetProperty<String>(FONT_FAMILY);
    const String charset = element->GetProperty<String>(FONT_CHARSET);
    const auto style = static_cast<Font::Style>(element->GetProperty<int>(FONT_STYLE));
    const auto weight = static_cast<Font::Weight>(element->GetProperty<int>(FONT_WEIGHT));
    const int size = Math::RealToInteger(element->ResolveProperty(FONT_SIZE, 0));
    const auto face_for = [&](const String& characters) {
        return FontDatabase::GetFontFaceHandle(family, characters, style, weight, size);
    };

    // A charset given in the style is taken as it stands, whatever the text contains.
    if (charset != "auto")
        return face_for(charset);
    // Elements without a text need the measures of the font alone.
    auto probe = Adopt(face_for("U+0041"));
    // The probe has to come first: which characters are drawn depends on the substitutions of the
    // font, and only a face can tell those. The final face is then asked for with exactly that
    // list.
    const auto* text_element = element->AsText();
    const String characters = probe && text_element ? CharsetOf(GetDrawnCharacters(*text_element, *probe)) : "";
    // With nothing to list, as for an empty text, the probe itself is the answer and its reference
    // passes to the caller. If the database had no face, this returns null.
    if (characters.Empty())
        return probe.Release();
    return face_for(characters);
}

int ElementUtilities::GetFontSize(Element* element)
{
    const FontFaceHandle* face = element->GetFontFaceHandle();
    return face ? face->GetSize() : 0;
}

int ElementUtilities::GetLineHeight(Element* element)
{
    const FontFaceHandle* face = element->GetFontFaceHandle();
    if (!face)
        return 0;

    const Property* property = element->GetLineHeightProperty();
    const auto value = property->Get<float>();
    // Physical units are all turned into inches first and then into pixels by the density of the
    // render interface.
    const auto inches = [element](float number) {
        return Math::Round(number * element->GetRenderInterface()->GetPixelsPerInch());
    };
    switch (property->unit) {
    // Plain numbers and em scale the line height of the face, not the font size: 1.5 with a face
    // line height of 20 gives 30.
    case Property::NUMBER:
    case Property::EM:
        return Math::Round(value * face->GetLineHeight());
    // Measured by the document's face. The element's own face stands in when there is no document
    // or the document has no face.
    case Property::REM: {
        const ElementDocument* document = element->GetOwnerDocument();
        const FontFaceHandle* document_face = document ? document->GetFontFaceHandle() : nullptr;
        return Math::Round(value * (document_face ? document_face : face)->GetLineHeight());
    }
    case Property::PX:
        return Math::Round(value);
    // 150 percent of a face line height of 20 is 150 * 20 * 0.01 = 30, the same as the number 1.5.
    case Property::PERCENT:
        return Math::Round(value * face->GetLineHeight() * 0.01f);
    case Property::INCH:
        return inches(value);
    case Property::CM:
        return inches(value * 0.39370078f);
    case Property::MM:
        return inches(value * 0.03937008f);
    // A point is 1/72 inch, so 12pt is 1/6 inch, or 16 pixels at 96 pixels per inch.
    case Property::PT:
        return inches(value * 0.013888889f);
    case Property::PC:
        return inches(value * 0.16666667f);
    // What is left has no length. It is reported, and the line height falls to 0.
    default:
        ReportUnitWithoutLength(property->unit);
        return 0;
    }
}

int ElementUtilities::GetStringWidth(Element* element, const WString& string)
{
    const FontFaceHandle* face = element->GetFontFaceHandle();
    return face ? face->GetStringWidth(string) : 0;
}

// Without a face GetLineHeight would return 0 and scrolling would stand still, so the font size
// takes its place.
int ElementUtilities::GetScrollStep(Element* element)
{
    return element->GetFontFaceHandle() ? GetLineHeight(element)
                                        : Math::RealToInteger(element->ResolveProperty(FONT_SIZE, 0));
}

void ElementUtilities::BindEventAttributes(Element* element)
{
    // The index carries the position from one call of IterateAttributes to the next and must not
    // be changed in the loop.
    int index = 0;
    String name, value;
    while (element->IterateAttributes(index, name, value)) {
        // Only names that begin with "on" pass; one with "on" further inside, such as "icon", does
        // not.
        if (name.Find("on") != 0)
            continue;
        // The factory may give no listener for a value, and then the attribute is passed over. The
        // event is named without its prefix: "onclick" listens for "click".
        if (EventListener* listener = Factory::InstanceEventListener(value, element))
            element->AddEventListener(name.Substring(2), listener);
    }
}

// Clipping

bool ElementUtilities::GetClippingRegion(Vector2i& clip_origin, Vector2i& clip_dimensions, Element* element)
{
    // The region is built from boxes and offsets, which have to be up to date before any of them
    // is read.
    element->UpdateLayout();
    const ClipRegion region =
        ClipRegionAbove(*element, element->GetClippingIgnoreDepth(), element->IsLayoutAffectedByChildren());
    clip_origin = region.origin;
    clip_dimensions = region.size;
    return region.clipped;
}

/// What the ancestors leave of the screen for an element that ignores the nearest `ignore_depth` of those that clip.
/// All elements below one ancestor share most of the answer, so each remembers its own.
ClipRegion ElementUtilities::ClipRegionAbove(Element& element, int ignore_depth, bool affected_by_children)
{
    // The recursion may ask an ancestor on behalf of a descendant with another depth or another
    // layout rule. Such an answer isn't the ancestor's own, so it is neither taken from memory nor
    // stored there.
    const bool is_remembered =
        ignore_depth == element.GetClippingIgnoreDepth() && affected_by_children == element.layout_affected_by_children;
    const uint64_t now = Element::arrangement;
    // The stored region holds only for the arrangement it was computed in.
    if (is_remembered && element.clip_region_known_at == now)
        return element.clip_region;

    ClipRegion region;
    Element* ancestor = element.parent;
    // A negative depth ignores every ancestor, which leaves the region as it was constructed.
    if (ancestor && ignore_depth >= 0) {
        const bool clips = ancestor->IsClippingEnabled();
        const int depth_above = ancestor->GetClippingIgnoreDepth();
        // An ancestor that ignores all clipping above itself shields its descendants from it as
        // well. Its own clipping still applies below.
        if (depth_above >= 0) {
            // Only an ancestor that clips uses up one level. With a depth of 1, the nearest
            // clipping ancestor is skipped, and the next one is asked with 0 and takes effect.
            const int depth_left = ignore_depth - (clips && ignore_depth > 0);
            // The larger depth wins, so an element never gets clipped by something that its
            // ancestor already ignores.
            region = ClipRegionAbove(*ancestor, Math::Max(depth_left, depth_above), affected_by_children);
        }
        // An ancestor restricts the region only once no levels are left to ignore. The overflow
        // test applies to layouts that depend on their children, where content that fits needs no
        // clipping.
        if (clips && ignore_depth == 0 && (!affected_by_children || Overflows(*ancestor)))
            region.Intersect(ContentRegion(*ancestor));
    }

    if (is_remembered) {
        element.clip_region = region;
        element.clip_region_known_at = now;
    }
    return region;
}

ClipRegion ElementUtilities::GetScreenRegion(Element& element, Vector2f start, Vector2f end)
{
    TransformState* transform;
    element.GetEffectiveTransformState(nullptr, nullptr, &transform);
    if (transform) {
        // The corners are copied before start and end are reused for the growing bounds.
        const Vector2f corners[] = {start, Vector2f(end.x, start.y), end, Vector2f(start.x, end.y)};
        // Starting from a real corner keeps the origin out of the bounds. A square from (0, 0) to
        // (10, 10) turned by 45 degrees about its first corner ends up between about (-7.07, 0)
        // and (7.07, 14.14).
        start = end = TransformPoint(element, corners[0]);
        for (const Vector2f& corner : corners) {
            const Vector2f point = TransformPoint(element, corner);
            start = Vector2f(Math::Min(start.x, point.x), Math::Min(start.y, point.y));
            end = Vector2f(Math::Max(end.x, point.x), Math::Max(end.y, point.y));
        }
    }

    // Turning leaves a point a hair beside its pixel, which must not cost the whole pixel.
    const auto pixels = [](const Vector2f& vector) {
        // A coordinate of 99.998 becomes about 100.002 and so counts as pixel 100, not 99.
        constexpr float hair = 1.0f / 256;
        return Vector2i(Math::RealToInteger(vector.x + hair), Math::RealToInteger(vector.y + hair));
    };
    // The size is converted from the exact difference, not taken from the two converted corners.
    return {true, pixels(start), pixels(end - start)};
}

bool ElementUtilities::IsInClipRegion(Element& element, const Vector2f& start, const Vector2f& end)
{
    ClipRegion clip;
    const Context* context = element.GetContext();
    // This is the region last stored in the context, not one worked out for this element. Without
    // a context, or with no clipping active, everything counts as visible.
    clip.clipped = context && context->GetActiveClipRegion(clip.origin, clip.size);
    if (!clip.clipped)
        return true;
    // Seen in depth, what stands far aside may well show in the middle.
    TransformState *local_perspective, *perspective;
    element.GetEffectiveTransformState(&local_perspective, &perspective, nullptr);
    // The flat rectangle says too little here, so the answer leans towards drawing.
    if (local_perspective || perspective)
        return true;
    clip.Intersect(GetScreenRegion(element, start, end));
    // Both sides must be positive: a region that merely touches the edge has nothing to show.
    return clip.size.x > 0 && clip.size.y > 0;
}

bool ElementUtilities::SetClippingRegion(Element* element, Context* context)
{
    RenderInterface* render_interface = nullptr;
    if (element) {
        render_interface = element->GetRenderInterface();
        // A context passed in takes precedence over the element's own.
        if (!context)
            context = element->GetContext();
    } else if (context) {
        // A context without a render interface of its own falls back on the general one.
        render_interface = context->GetRenderInterface() ? context->GetRenderInterface() : GetRenderInterface();
    }
    if (!render_interface || !context)
        return false;

    Vector2i origin(-1, -1), size(-1, -1);
    const bool clip = element && GetClippingRegion(origin, size, element);
    Vector2i active_origin(-1, -1), active_size(-1, -1);
    const bool active_clip = context->GetActiveClipRegion(active_origin, active_size);
    // The render interface is left alone if nothing changed. When neither the old nor the new
    // state clips, differing coordinates don't matter.
    if (clip != active_clip || (clip && (origin != active_origin || size != active_size))) {
        // The context has to be updated first, because ApplyActiveClipRegion reads the region back
        // from it.
        context->SetActiveClipRegion(origin, size);
        ApplyActiveClipRegion(context, render_interface);
    }
    return true;
}

void ElementUtilities::ApplyActiveClipRegion(Context* context, RenderInterface* render_interface)
{
    if (!render_interface)
        return;
    Vector2i origin, size;
    const bool clip = context->GetActiveClipRegion(origin, size);
    // The switch is passed on in both cases, so that an earlier scissor region is turned off when
    // clipping ends. The rectangle matters only while it is on.
    render_interface->EnableScissorRegion(clip);
    if (clip)
        render_interface->SetScissorRegion(origin.x, origin.y, size.x, size.y);
}

// Layout

bool ElementUtilities::FormatElement(Element* element, const Vector2f& containing_block)
{
    LayoutEngine layout_engine;
    return layout_engine.FormatElement(element, containing_block);
}

void ElementUtilities::BuildBox(Box& box, const Vector2f& containing_block, Element* element, bool inline_element)
{
    LayoutEngine::BuildBox(box, containing_block, element, inline_element);
}

bool ElementUtilities::PositionElement(Element* element, const Vector2f& offset, PositionAnchor anchor)
{
    Element* parent = element->GetParentNode();
    if (!parent)
        return false;

    const Box& parent_box = parent->GetBox();
    const ElementScroll* scroll = parent->GetElementScroll();
    const Vector2f parent_size = parent_box.GetSize(Box::CONTENT);
    // The vertical scroll bar takes away width and the horizontal one height.
    const Vector2f containing_block = parent_size - Vector2f(scroll->GetScrollbarSize(ElementScroll::VERTICAL),
                                                             scroll->GetScrollbarSize(ElementScroll::HORIZONTAL));
    Box box;
    BuildBox(box, containing_block, element);
    const Property* height;
    element->GetLocalDimensionProperties(nullptr, &height);
    // Without a height in the style the content is as tall as the space the scroll bars leave in
    // the parent.
    if (!height)
        box.SetContent(Vector2f(box.GetSize(Box::CONTENT).x, containing_block.y));
    element->SetBox(box);

    // What remains of the parent beside the element's margin box. With a parent width of 200, a
    // margin box of 50 and an offset of 10, anchoring to the right gives 200 - 50 - 10 = 140.
    const Vector2f room = parent_size - box.GetSize(Box::MARGIN);
    // Only RIGHT and BOTTOM are tested. Without them the offset counts from the left and the top,
    // and if both opposite bits are set, RIGHT and BOTTOM win.
    const Vector2f resolved(anchor & RIGHT ? room.x - offset.x : offset.x,
                            anchor & BOTTOM ? room.y - offset.y : offset.y);
    const Vector2f margin(box.GetEdge(Box::MARGIN, Box::LEFT), box.GetEdge(Box::MARGIN, Box::TOP));
    // The offset so far places the margin box, so the left and top margins are added to reach the
    // border inside it.
    element->SetOffset(parent_box.GetPosition(Box::CONTENT) + resolved + margin, parent);
    return true;
}

// Transforms

bool ElementUtilities::ApplyTransform(Element& element, bool apply)
{
    TransformState *local_perspective, *perspective, *transform;
    element.GetEffectiveTransformState(&local_perspective, &perspective, &transform);
    if (!local_perspective && !perspective && !transform)
        return false;
    const Context* context = element.GetContext();
    RenderInterface* render_interface = element.GetRenderInterface();
    if (!context || !render_interface)
        return false;

    Matrix4f matrix = Matrix4f::Identity();
    // Stays at identity unless the transform state supplies a matrix, so a perspective alone can
    // still be applied below.
    const bool transforms = transform && transform->GetRecursiveTransform(&matrix);
    bool projects = false;
    const auto project = [&](float distance, const Matrix4f& projection) {
        Matrix4f from_screen;
        // A projection needs a distance that isn't negative and a view whose projection can be
        // inverted. If either fails, the matrix stays as it was.
        projects = distance >= 0 && context->GetViewState().GetProjectionViewInv(from_screen);
        // Read from right to left: the element's transform, then the perspective, then the way
        // back out of the view's own projection.
        if (projects)
            matrix = from_screen * projection * matrix;
    };
    TransformState::LocalPerspective own_projection;
    TransformState::Perspective projection;
    // The element's local perspective goes first. The other one is tried only when the local one
    // is absent or yields nothing.
    if (local_perspective && local_perspective->GetLocalPerspective(&own_projection))
        project(own_projection.distance, own_projection.GetProjection());
    else if (perspective && perspective->GetPerspective(&projection))
        project(projection.distance, projection.GetProjection());

    // Nothing has been pushed or popped at this point, so false means the render interface is
    // unchanged.
    if (!transforms && !projects)
        return false;
    // The matrix is computed afresh for the pop. It matches the pushed one only if transform,
    // perspective and view stay the same in between, so each successful apply needs its
    // counterpart before they change.
    if (apply)
        render_interface->PushTransform(matrix);
    else
        render_interface->PopTransform(matrix);
    return true;
}

Vector2f ElementUtilities::TransformPoint(Element& element, const Vector2f& point)
{
    element.UpdateLayout();
    TransformState* transform;
    element.GetEffectiveTransformState(nullptr, nullptr, &transform);
    if (!transform)
        return point;
    // The point lies in the element's plane, at depth 0, and the depth it gains by turning is
    // dropped.
    const Vector3f transformed = transform->Transform(Vector3f(point.x, point.y, 0));
    return Vector2f(transformed.x, transformed.y);
}

void ElementUtilities::TransformPoint(Element& element, float& x, float& y)
{
    const Vector2f transformed = TransformPoint(element, Vector2f(x, y));
    x = transformed.x;
    y = transformed.y;
}

// Line breaks

bool ElementUtilities::CanBreakInOrRightAfter(Element* element)
{
    // The next sibling is considered only for an element without children. If there is no sibling,
    // BreaksAtStart gets null and answers false.
    return BreaksAtStart(element) || (!element->HasChildNodes() && BreaksAtStart(element->GetNextSibling()));
}

float ElementUtilities::GetUnbreakableAdjustment(Element* element)
{
    const ElementText* text = element->AsText();
    // The check for an empty text must precede the access to the last character.
    const bool ends_with_space = text && !text->GetText().Empty() &&
                                 StringUtilities::IsWhitespace(text->GetText()[text->GetText().Length() - 1]);
    // After "foo " the line may break at once, so nothing hangs on. After "foo" followed by "bar
    // baz" the width of "bar" has to stay with it.
    return ends_with_space ? 0 : GetFirstWordWidth(NextAfter(element));
}

float ElementUtilities::GetFirstWordWidth(Element* element)
{
    float width = 0;
    // Borders and paddings count only when text follows them.
    float pending = 0;
    // Walks in document order, into children first and then on to what follows, until something
    // that isn't inline or the end of the document.
    for (Element* next = element; next && next->GetDisplay() == DISPLAY_INLINE;
         next = next->HasChildNodes() ? next->GetFirstChild() : NextAfter(next)) {
        auto* text = next->AsText();
        if (!text) {
            pending += GetLeftEdges(next);
            continue;
        }
        // Leading white space is a place to break, so the walk ends before this text, and edges
        // still pending are dropped.
        if (!text->GetText().Empty() && StringUtilities::IsWhitespace(text->GetText()[0]))
            break;
        float token_width = 0;
        text->GenerateToken(token_width, 0);
        width += token_width + pending;
        // White space further on in the text ends the word inside it, so its first token is the
        // last to count. For "ab" followed by an element with a left padding of 4 around "c d",
        // the result is the width of "ab", plus 4, plus the width of "c".
        if (BreaksAtStart(next))
            break;
        // These edges are now part of the width and must not be added again with the next text.
        pending = 0;
    }
    return width;
}

} // namespace Folio::Core
