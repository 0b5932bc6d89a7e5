#pragma once

#include "document/layout/Box.h"
#include "document/values/Vector2.h"

#include <cstddef>

namespace Folio::Core {

class Element;
class LayoutBlockBox;

/// Turns an element and everything below it into boxes.
///
/// An engine lives for one formatting run: it walks the elements, decides for each whether it
/// is skipped, placed absolutely, floated, stacked as a block or flowed in a line, and hands it
/// to the block box that is open. Floats, inline-blocks and absolute elements are formatted by
/// engines of their own, because their inside does not depend on where they end up.
///
/// Switching a scroll bar on leaves less room for what was already placed, so every step can
/// answer "again": the children are then formatted once more, from the first one. A box switches
/// its bar on only once in a run, which bounds the repeats.
class LayoutEngine {
public:
    LayoutEngine() = default;
    LayoutEngine(const LayoutEngine&) = delete;
    LayoutEngine& operator=(const LayoutEngine&) = delete;

    /// Lays the element out in a containing block of that size. Always true.
    bool FormatElement(Element* element, const Vector2f& containing_block);

    /// Fills the box from the element's style. A content size of -1 is still to be found out.
    /// Without an element the box takes the containing block as its content.
    static void BuildBox(Box& box, const Vector2f& containing_block, Element* element, bool inline_element);
    /// The same inside a block box, with the range that an automatic height must keep.
    static void BuildBox(Box& box, float& min_height, float& max_height, LayoutBlockBox* containing_box,
                         Element* element, bool inline_element);

    static float ClampWidth(float width, Element* element, float containing_block_width);
    static float ClampHeight(float height, Element* element, float containing_block_height);

    /// The room that a box offers its children: without its scroll bars, and with the height of
    /// the nearest box upwards that has one.
    static Vector2f GetContainingBlock(const LayoutBlockBox* containing_box);

    /// To whole pixels, halves away from zero.
    static float Round(float value);
    static Vector2f& Round(Vector2f& value);

    /// Storage for one layout object. They come and go by the thousand, so they share a pool.
    static void* AllocateLayoutChunk(std::size_t size);
    static void DeallocateLayoutChunk(void* chunk);

private:
    friend class LayoutBlockBox;

    /// Formats an element whose inside does not depend on where it ends up.
    void FormatInside(Element* element, const Vector2f& containing_block);
    /// Formats the children of the open block box and closes it; false when its parent starts again.
    bool FillBlockBox(Element* element);
    void FormatChildren(Element* element);
    bool FormatChild(Element* parent, int index);

    // False when the parent's children must be formatted again.
    bool FormatElement(Element* element);
    bool FormatElementBlock(Element* element);
    bool FormatElementInline(Element* element);
    void FormatElementReplaced(Element* element);
    /// True when the element was one with a meaning of its own: a line break.
    bool FormatElementSpecial(Element* element);

    static Vector2f FitIntrinsicSize(const Vector2f& intrinsic, const Box& box, Element* element,
                                     const Vector2f& containing_block);
    static void BuildBoxWidth(Box& box, Element* element, float containing_block_width);
    static void BuildBoxHeight(Box& box, Element* element, float containing_block_height);

    LayoutBlockBox* block_box = nullptr;
};

} // namespace Folio::Core
