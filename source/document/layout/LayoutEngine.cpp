#include "document/layout/LayoutEngine.h"

#include "document/elements/Element.h"
#include "document/elements/ElementText.h"
#include "document/layout/ElementScroll.h"
#include "document/layout/LayoutBlockBox.h"
#include "document/layout/LayoutBlockBoxSpace.h"
#include "document/layout/LayoutInlineBoxText.h"
#include "document/layout/LayoutLineBox.h"
#include "document/layout/LayoutMemory.h"
#include "document/layout/LayoutRun.h"
#include "document/layout/Pool.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/values/Assert.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace Folio::Core {

namespace {

constexpr std::size_t LAYOUT_CHUNK_SIZE =
    std::max({sizeof(LayoutBlockBox), sizeof(LayoutBlockBoxSpace), sizeof(LayoutLineBox), sizeof(LayoutInlineBox),
              sizeof(LayoutInlineBoxText)});

using LayoutPool = Pool<LAYOUT_CHUNK_SIZE>;

LayoutPool& GetLayoutPool()
{
    static LayoutPool pool(200);
    return pool;
}

constexpr float UNLIMITED = std::numeric_limits<float>::max();

bool IsAuto(const Property* property)
{
    return property->unit == Property::KEYWORD;
}

/// What the element itself declares: what it inherits or has by default does not limit it.
float ResolveLocal(Element* element, const StyleName& name, float containing_size, float otherwise)
{
    const Property* property = element->GetLocalProperty(name);
    return property ? element->ResolveProperty(property, containing_size) : otherwise;
}

/// Two margins on opposite sides.
struct Margin {
    Box::Edge edge;
    const Property* property;
};
using MarginPair = std::array<Margin, 2>;

/// Automatic margins are nothing at first.
void SetMargins(Box& box, Element* element, const MarginPair& margins, float containing_size)
{
    for (const Margin& margin : margins) {
        const bool automatic = IsAuto(margin.property);
        box.SetEdge(Box::MARGIN, margin.edge,
                    automatic ? 0 : element->ResolveProperty(margin.property, containing_size));
    }
}

float GetEdges(const Box& box, const MarginPair& margins)
{
    return box.GetCumulativeEdge(Box::CONTENT, margins[0].edge) + box.GetCumulativeEdge(Box::CONTENT, margins[1].edge);
}

/// Automatic margins take what content and edges leave of the room, in equal parts.
void ShareFreeSpace(Box& box, const MarginPair& margins, float room)
{
    const int shares = IsAuto(margins[0].property) + IsAuto(margins[1].property);
    if (shares == 0)
        return;
    const float share = (room - GetEdges(box, margins)) / shares;
    for (const Margin& margin : margins) {
        if (IsAuto(margin.property))
            box.SetEdge(Box::MARGIN, margin.edge, share);
    }
}

/// White space between two elements shows only when both stand in a line.
bool IsIdleWhitespace(Element* parent, int index)
{
    const ElementText* text = parent->GetChild(index)->AsText();
    if (!text || !text->ShowOnlyBetweenInlineElements())
        return false;
    const auto is_inline = [&](int sibling) {
        return sibling >= 0 && sibling < parent->GetNumChildren() &&
               parent->GetChild(sibling)->GetDisplay() == DISPLAY_INLINE;
    };
    return !is_inline(index - 1) || !is_inline(index + 1);
}

/// What flows with its line has no inside of its own, but may have had one as a block.
void StopScrolling(Element* element)
{
    for (const auto orientation : {ElementScroll::VERTICAL, ElementScroll::HORIZONTAL})
        element->GetElementScroll()->DisableScrollbar(orientation);
    element->SetContentBox({0, 0}, {0, 0});
}

} // namespace

void* LayoutObject::operator new(std::size_t size)
{
    return LayoutEngine::AllocateLayoutChunk(size);
}

void LayoutObject::operator delete(void* chunk)
{
    LayoutEngine::DeallocateLayoutChunk(chunk);
}

void* LayoutEngine::AllocateLayoutChunk(std::size_t size)
{
    FOLIO_ASSERTMSG(size <= LAYOUT_CHUNK_SIZE, "FOLIO_ASSERT(size <= LayoutChunk::size)");
    return GetLayoutPool().Allocate();
}

void LayoutEngine::DeallocateLayoutChunk(void* chunk)
{
    GetLayoutPool().Deallocate(chunk);
}

bool LayoutEngine::FormatElement(Element* element, const Vector2f& containing_block)
{
    const LayoutRun run(*element);
    // Elements around it that no layout has sized yet have a size of -1.
    FormatInside(element, {std::max(containing_block.x, 0.0f), std::max(containing_block.y, 0.0f)});
    return true;
}

void LayoutEngine::FormatInside(Element* element, const Vector2f& containing_block)
{
    LayoutBlockBox root(nullptr, nullptr);
    root.GetBox().SetContent(containing_block);
    block_box = root.AddBlockElement(element);
    FillBlockBox(element);
}

bool LayoutEngine::FillBlockBox(Element* element)
{
    if (block_box->IsUnchanged())
        return block_box->Close() == LayoutBlockBox::OK;

    FormatChildren(element);
    LayoutBlockBox::CloseResult result = block_box->Close();
    if (result == LayoutBlockBox::LAYOUT_SELF) {
        FormatChildren(element);
        result = block_box->Close();
    }
    if (result != LayoutBlockBox::OK)
        return false;
    element->OnLayout();
    return true;
}

void LayoutEngine::FormatChildren(Element* element)
{
    int i = 0;
    while (i < element->GetNumChildren())
        i = FormatChild(element, i) ? i + 1 : 0;
}

bool LayoutEngine::FormatChild(Element* parent, int index)
{
    Element* child = parent->GetChild(index);
    if (!IsIdleWhitespace(parent, index))
        return FormatElement(child);
    // It may have stood in a line before, and its underline would stay there.
    child->AsText()->ClearLines();
    return true;
}

bool LayoutEngine::FormatElement(Element* element)
{
    if (element->IsFormatLocked())
        return true;
    if (FormatElementSpecial(element))
        return true;

    const int display = element->GetDisplay();
    if (display == DISPLAY_NONE)
        return true;

    const int position = element->GetPosition();
    if (position == POSITION_ABSOLUTE || position == POSITION_FIXED) {
        block_box->AddAbsoluteElement(element);
        return true;
    }
    if (element->GetFloat() != FLOAT_NONE) {
        LayoutEngine().FormatInside(element, GetContainingBlock(block_box));
        block_box->AddFloatElement(element);
        return true;
    }

    switch (display) {
    case DISPLAY_BLOCK:
        return FormatElementBlock(element);
    case DISPLAY_INLINE:
        return FormatElementInline(element);
    case DISPLAY_INLINE_BLOCK:
        FormatElementReplaced(element);
        return true;
    default:
        FOLIO_ERROR;
        return true;
    }
}

bool LayoutEngine::FormatElementSpecial(Element* element)
{
    static const String line_break("br");
    if (element->GetTagName() != line_break)
        return false;
    block_box->AddBreak();
    element->OnLayout();
    return true;
}

bool LayoutEngine::FormatElementBlock(Element* element)
{
    LayoutBlockBox* parent = block_box;
    LayoutBlockBox* new_block_box = parent->AddBlockElement(element);
    if (!new_block_box)
        return false;

    block_box = new_block_box;
    const bool closed = FillBlockBox(element);
    block_box = parent;
    return closed;
}

bool LayoutEngine::FormatElementInline(Element* element)
{
    if (ElementText* text = element->AsText()) {
        block_box->CloseInlineElement(block_box->AddText(text));
        return true;
    }

    Box box;
    BuildBox(box, GetContainingBlock(block_box), element, true);
    if (box.GetSize().x < 0)
        StopScrolling(element);
    LayoutInlineBox* inline_box = block_box->AddInlineElement(element, box);
    for (int i = 0; i < element->GetNumChildren(); ++i) {
        if (!FormatChild(element, i))
            return false;
    }
    block_box->CloseInlineElement(inline_box);
    return true;
}

void LayoutEngine::FormatElementReplaced(Element* element)
{
    LayoutEngine().FormatInside(element, GetContainingBlock(block_box));
    block_box->CloseInlineElement(block_box->AddInlineElement(element, element->GetBox()));
}

Vector2f LayoutEngine::GetContainingBlock(const LayoutBlockBox* containing_box)
{
    const auto scrollbar_size = [](const LayoutBlockBox* box, ElementScroll::Orientation orientation) {
        return box->GetElement() ? box->GetElement()->GetElementScroll()->GetScrollbarSize(orientation) : 0;
    };

    const float width = containing_box->GetBox().GetSize().x - scrollbar_size(containing_box, ElementScroll::VERTICAL);

    const LayoutBlockBox* sized_box = containing_box;
    while (sized_box && sized_box->GetBox().GetSize().y < 0)
        sized_box = sized_box->GetParent();
    if (!sized_box)
        FOLIO_ERROR;
    const float height =
        sized_box ? sized_box->GetBox().GetSize().y - scrollbar_size(sized_box, ElementScroll::HORIZONTAL) : 0;

    return {std::max(width, 0.0f), std::max(height, 0.0f)};
}

void LayoutEngine::BuildBox(Box& box, const Vector2f& containing_block, Element* element, bool inline_element)
{
    if (!element) {
        box.SetContent(containing_block);
        return;
    }

    const auto set_edges = [&](Box::Area area, const Property* top, const Property* bottom, const Property* left,
                               const Property* right) {
        const auto resolve = [&](const Property* property) {
            return std::max(element->ResolveProperty(property, containing_block.x), 0.0f);
        };
        box.SetEdge(area, Box::TOP, resolve(top));
        box.SetEdge(area, Box::BOTTOM, resolve(bottom));
        box.SetEdge(area, Box::LEFT, resolve(left));
        box.SetEdge(area, Box::RIGHT, resolve(right));
    };
    const Property *top, *bottom, *left, *right;
    element->GetPaddingProperties(&top, &bottom, &left, &right);
    set_edges(Box::PADDING, top, bottom, left, right);
    element->GetBorderWidthProperties(&top, &bottom, &left, &right);
    set_edges(Box::BORDER, top, bottom, left, right);

    Vector2f content(-1, -1);
    const bool replaced = element->GetIntrinsicDimensions(content);
    if (replaced)
        content = FitIntrinsicSize(content, box, element, containing_block);

    if (inline_element) {
        if (replaced)
            content = {ClampWidth(content.x, element, containing_block.x),
                       ClampHeight(content.y, element, containing_block.y)};
        box.SetContent(content);
        element->GetMarginProperties(&top, &bottom, &left, &right);
        box.SetEdge(Box::MARGIN, Box::TOP, element->ResolveProperty(top, containing_block.x));
        box.SetEdge(Box::MARGIN, Box::BOTTOM, element->ResolveProperty(bottom, containing_block.x));
        box.SetEdge(Box::MARGIN, Box::LEFT, element->ResolveProperty(left, containing_block.x));
        box.SetEdge(Box::MARGIN, Box::RIGHT, element->ResolveProperty(right, containing_block.x));
    } else {
        box.SetContent(content);
        BuildBoxWidth(box, element, containing_block.x);
        BuildBoxHeight(box, element, containing_block.y);
    }
}

Vector2f LayoutEngine::FitIntrinsicSize(const Vector2f& intrinsic, const Box& box, Element* element,
                                        const Vector2f& containing_block)
{
    const Property *width, *height;
    element->GetDimensionProperties(&width, &height);

    Vector2f size = intrinsic;
    if (!IsAuto(width))
        size.x = element->ResolveProperty(width, containing_block.x);
    if (!IsAuto(height))
        size.y = element->ResolveProperty(height, containing_block.y);

    // One given side scales the other, if there is a proportion to keep.
    if (IsAuto(width) && !IsAuto(height) && intrinsic.y != 0)
        size.x = size.y / intrinsic.y * intrinsic.x;
    else if (IsAuto(height) && !IsAuto(width) && intrinsic.x != 0)
        size.y = size.x / intrinsic.x * intrinsic.y;

    // The size is that of the border area.
    const Vector2f edges = box.GetSize(Box::BORDER) - box.GetSize();
    return {Math::LimitLength(std::max(size.x - edges.x, 0.0f)), Math::LimitLength(std::max(size.y - edges.y, 0.0f))};
}

void LayoutEngine::BuildBox(Box& box, float& min_height, float& max_height, LayoutBlockBox* containing_box,
                            Element* element, bool inline_element)
{
    const Vector2f containing_block = GetContainingBlock(containing_box);
    BuildBox(box, containing_block, element, inline_element);

    min_height = max_height = box.GetSize().y;
    if (min_height < 0) {
        min_height = ResolveLocal(element, MIN_HEIGHT, containing_block.y, 0);
        max_height = ResolveLocal(element, MAX_HEIGHT, containing_block.y, UNLIMITED);
    }
}

void LayoutEngine::BuildBoxWidth(Box& box, Element* element, float containing_block_width)
{
    const Property *width_property, *left, *right;
    element->GetDimensionProperties(&width_property, nullptr);
    element->GetMarginProperties(nullptr, nullptr, &left, &right);
    const MarginPair margins = {{{Box::LEFT, left}, {Box::RIGHT, right}}};
    SetMargins(box, element, margins, containing_block_width);

    float width = box.GetSize().x;
    const bool fills_block = width < 0 && IsAuto(width_property);
    if (fills_block)
        width = std::max(containing_block_width - GetEdges(box, margins), 0.0f);
    else if (width < 0)
        width = element->ResolveProperty(width_property, containing_block_width);

    const float clamped_width = ClampWidth(width, element, containing_block_width);
    if (!fills_block || clamped_width != width)
        ShareFreeSpace(box, margins, containing_block_width - clamped_width);
    box.SetContent({clamped_width, box.GetSize().y});
}

void LayoutEngine::BuildBoxHeight(Box& box, Element* element, float containing_block_height)
{
    const Property *height_property, *top, *bottom;
    element->GetDimensionProperties(nullptr, &height_property);
    element->GetMarginProperties(&top, &bottom, nullptr, nullptr);
    const MarginPair margins = {{{Box::TOP, top}, {Box::BOTTOM, bottom}}};
    SetMargins(box, element, margins, containing_block_height);

    float height = box.GetSize().y;
    if (height < 0 && !IsAuto(height_property))
        height = element->ResolveProperty(height_property, containing_block_height);
    if (height >= 0) {
        height = ClampHeight(height, element, containing_block_height);
        ShareFreeSpace(box, margins, containing_block_height - height);
    }
    box.SetContent({box.GetSize().x, height});
}

float LayoutEngine::ClampWidth(float width, Element* element, float containing_block_width)
{
    return Math::Clamp(width, ResolveLocal(element, MIN_WIDTH, containing_block_width, 0),
                       ResolveLocal(element, MAX_WIDTH, containing_block_width, UNLIMITED));
}

float LayoutEngine::ClampHeight(float height, Element* element, float containing_block_height)
{
    return Math::Clamp(height, ResolveLocal(element, MIN_HEIGHT, containing_block_height, 0),
                       ResolveLocal(element, MAX_HEIGHT, containing_block_height, UNLIMITED));
}

float LayoutEngine::Round(float value)
{
    return std::round(value);
}

Vector2f& LayoutEngine::Round(Vector2f& value)
{
    value = {Round(value.x), Round(value.y)};
    return value;
}

} // namespace Folio::Core
