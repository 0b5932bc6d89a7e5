#pragma once

#include "document/elements/Element.h"
#include "document/values/WString.h"

namespace Folio::Core {

/// What elements, contexts, the layout and the form controls all need to ask about an element: lookups in its tree, its
/// font, where it is clipped, how it is turned, and where its line may break.
class ElementUtilities {
public:
    enum PositionAnchor {
        TOP = 1 << 0,
        BOTTOM = 1 << 1,
        LEFT = 1 << 2,
        RIGHT = 1 << 3,
        TOP_LEFT = TOP | LEFT,
        TOP_RIGHT = TOP | RIGHT,
        BOTTOM_LEFT = BOTTOM | LEFT,
        BOTTOM_RIGHT = BOTTOM | RIGHT
    };

    // Lookups go level by level, through elements of the document only.

    /// The root itself counts too.
    static Element* GetElementById(Element* root_element, const String& id);
    static void GetElementsByTagName(ElementList& elements, Element* root_element, const String& tag);
    static void GetElementsByClassName(ElementList& elements, Element* root_element, const String& class_name);

    /// The face for the element's present style, with one reference for the caller.
    static FontFaceHandle* GetFontFaceHandle(Element* element);
    // Whole pixels; 0 without a font.
    static int GetFontSize(Element* element);
    static int GetLineHeight(Element* element);
    static int GetStringWidth(Element* element, const WString& string);
    /// How far the wheel and the arrows of a scroll bar move the content: a line, or what would be one in a font.
    static int GetScrollStep(Element* element);

    /// Attaches a listener for each attribute such as "onclick".
    static void BindEventAttributes(Element* element);

    /// False when nothing clips the element. An element whose layout is affected by its children is clipped only by
    /// ancestors that overflow.
    static bool GetClippingRegion(Vector2i& clip_origin, Vector2i& clip_dimensions, Element* element);
    /// Where a part of the element's plane shows on the screen; if it is turned, the upright rectangle around it.
    static ClipRegion GetScreenRegion(Element& element, Vector2f start, Vector2f end);
    /// False only when none of that part would show if it were drawn now.
    static bool IsInClipRegion(Element& element, const Vector2f& start, const Vector2f& end);
    /// Tells the render interface where to draw, if that changed. Without an element nothing is clipped.
    static bool SetClippingRegion(Element* element, Context* context = nullptr);
    static void ApplyActiveClipRegion(Context* context, RenderInterface* render_interface);

    static bool FormatElement(Element* element, const Vector2f& containing_block);
    static void BuildBox(Box& box, const Vector2f& containing_block, Element* element, bool inline_element = false);
    /// Sizes the element in its parent and places it there. Offsets from the right and the bottom count inwards.
    static bool PositionElement(Element* element, const Vector2f& offset, PositionAnchor anchor = TOP_LEFT);

    /// Puts the element's transform and perspective on the render interface, or takes them off again. False when there
    /// are none.
    static bool ApplyTransform(Element& element, bool apply = true);
    static bool UnapplyTransform(Element& element) { return ApplyTransform(element, false); }
    /// Where a point of the element's plane is after all transforms.
    static Vector2f TransformPoint(Element& element, const Vector2f& point);
    static void TransformPoint(Element& element, float& x, float& y);

    static bool CanBreakInOrRightAfter(Element* element);
    /// The width of what follows the element up to the next place where the line may break.
    static float GetUnbreakableAdjustment(Element* element);
    /// The same from the element itself on: its first word, with everything that hangs on to it.
    static float GetFirstWordWidth(Element* element);

private:
    static ClipRegion ClipRegionAbove(Element& element, int ignore_depth, bool affected_by_children);
};

} // namespace Folio::Core
