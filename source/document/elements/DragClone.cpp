#include "document/elements/Context.h"

#include "document/elements/ElementDocument.h"
#include "document/elements/ElementText.h"
#include "document/elements/Factory.h"
#include "document/style/ElementStyle.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/values/Log.h"

#include <algorithm>
#include <utility>

// The clone that follows the pointer looks like the dragged element, and lies where that was grabbed. But it stands in
// a document of its own, where neither the page's rules nor percentages mean the same. So it is not styled anew: it
// takes over the style and the laid-out size that the element has in its own place.

namespace Folio::Core {
namespace {

Property Pixels(float value)
{
    return Property(value, Property::PX);
}

Vector2f GetContainingBlock(Element& element)
{
    const int position = element.GetPosition();
    if (Element* container = element.GetOffsetParent();
        container && (position == POSITION_ABSOLUTE || position == POSITION_FIXED))
        return container->GetBox().GetSize(Box::PADDING);
    Element* parent = element.GetParentNode();
    return parent ? parent->GetBox().GetSize() : Vector2f(0, 0);
}

/// What the clone finds around itself: the values that it inherits, and the size that percentages refer to.
SharedReference<Element> CreateSurroundings(Element& original)
{
    auto surroundings = Adopt(Factory::InstanceElement(nullptr, "*", "#surroundings", Dictionary()));
    if (const Element* parent = original.GetParentNode()) {
        for (const String& name : StyleSheetSpecification::GetRegisteredInheritedProperties())
            surroundings->SetProperty(name, *parent->GetProperty(name));
        surroundings->SetProperty(FONT_SIZE, Pixels(parent->ResolveProperty(FONT_SIZE, 0)));
    }
    const Vector2f size = GetContainingBlock(original);
    surroundings->SetProperty(DISPLAY, "block");
    surroundings->SetProperty(POSITION, "absolute");
    surroundings->SetProperty(LEFT, Pixels(0));
    surroundings->SetProperty(TOP, Pixels(0));
    surroundings->SetProperty(WIDTH, Pixels(size.x));
    surroundings->SetProperty(HEIGHT, Pixels(size.y));
    return surroundings;
}

/// The markup of a control doesn't tell what it shows in a part of its own, such as the chosen option of a select.
void FillPart(Element& copy, const Element& original)
{
    for (int i = 0; i < original.GetNumChildren(); ++i) {
        Element* child = original.GetChild(i);
        const ElementText* text = child->AsText();
        String content;
        const auto child_copy =
            Adopt(text ? copy.GetOwnerDocument()->CreateTextNode(text->GetText().ToUTF8(content)) : child->Clone());
        if (child_copy)
            copy.AppendChild(child_copy);
    }
}

/// Both trees come from the same markup. Where a script has made them differ, the copy goes its own way.
void CollectCopies(std::vector<ElementStyle::Copy>& copies, Element* copy, Element* original)
{
    copies.push_back({copy, original});
    const int children = std::min(copy->GetNumChildren(), original->GetNumChildren());
    const auto collect = [&copies](Element* copied_child, Element* child) {
        if (copied_child->GetTagName() == child->GetTagName())
            CollectCopies(copies, copied_child, child);
    };
    for (int i = 0; i < children; ++i)
        collect(copy->GetChild(i), original->GetChild(i));

    for (int i = 0;; ++i) {
        Element* copied_part = copy->GetChild(copy->GetNumChildren() + i);
        Element* part = original->GetChild(original->GetNumChildren() + i);
        if (!copied_part || !part)
            return;
        if (!copied_part->HasChildNodes() && part->IsVisible())
            FillPart(*copied_part, *part);
        collect(copied_part, part);
    }
}

/// Whether the clone's own style, ":drag" above all, says something else than the element's.
bool Differs(const Element& clone, const Element& original, std::initializer_list<const StyleName*> names)
{
    return std::any_of(names.begin(), names.end(), [&](const StyleName* name) {
        return !clone.GetProperty(*name)->HasSameValue(*original.GetProperty(*name));
    });
}

void KeepSize(Element& clone, Element& original)
{
    if (Differs(clone, original, {&WIDTH, &MIN_WIDTH, &MAX_WIDTH, &HEIGHT, &MIN_HEIGHT, &MAX_HEIGHT}) ||
        clone.ResolveProperty(FONT_SIZE, 0) != original.ResolveProperty(FONT_SIZE, 0))
        return;
    // A picture's size is that of its border area.
    Vector2f intrinsic;
    const bool is_replaced = original.GetIntrinsicDimensions(intrinsic);
    const Vector2f size = original.GetBox().GetSize(is_replaced ? Box::BORDER : Box::CONTENT);
    clone.SetProperty(WIDTH, Pixels(size.x));
    clone.SetProperty(HEIGHT, Pixels(size.y));
}

/// The origin is the pointer.
void Place(Element& clone, Element& original, const Vector2i& pointer)
{
    const Box& box = original.GetBox();
    const struct {
        const StyleName& name;
        Box::Edge edge;
    } margins[] = {
        {MARGIN_TOP, Box::TOP}, {MARGIN_RIGHT, Box::RIGHT}, {MARGIN_BOTTOM, Box::BOTTOM}, {MARGIN_LEFT, Box::LEFT}};
    for (const auto& [name, edge] : margins) {
        if (!Differs(clone, original, {&name}))
            clone.SetProperty(name, Pixels(box.GetEdge(Box::MARGIN, edge)));
    }
    clone.SetProperty(POSITION, "absolute");
    clone.SetProperty(RIGHT, "auto");
    clone.SetProperty(BOTTOM, "auto");
    clone.SetProperty(LEFT, Pixels(original.GetAbsoluteLeft() - box.GetEdge(Box::MARGIN, Box::LEFT) - pointer.x));
    clone.SetProperty(TOP, Pixels(original.GetAbsoluteTop() - box.GetEdge(Box::MARGIN, Box::TOP) - pointer.y));
}

} // namespace

void Context::CreateDragClone(Element* element, const Vector2i& grabbed_at)
{
    if (!cursor_proxy) {
        Log::Message(Log::Error, "Unable to create drag clone, no cursor proxy document.");
        return;
    }
    ReleaseDragClone();
    const auto clone = Adopt(element->Clone());
    if (!clone) {
        Log::Message(Log::Error, "Unable to duplicate drag clone.");
        return;
    }

    if (const ElementDocument* document = element->GetOwnerDocument()) {
        // Pictures are looked for beside the page, and "rem" refers to the document.
        cursor_proxy->source_url = document->GetSourceURL();
        cursor_proxy->SetStyleSheet(document->GetStyleSheet());
        cursor_proxy->SetProperty(FONT_SIZE, Pixels(document->ResolveProperty(FONT_SIZE, 0)));
    }
    const auto surroundings = CreateSurroundings(*element);
    cursor_proxy->AppendChild(surroundings);
    surroundings->AppendChild(clone);
    drag_clone = clone.Get();

    std::vector<ElementStyle::Copy> copies;
    CollectCopies(copies, clone, element);
    // What the element's handlers do must not be done twice, and they don't find their page from here.
    clone->GetEventDispatcher()->DetachPageEvents();
    ElementStyle::Imitate(copies, "drag");
    clone->ForceLocalStackingContext();
    KeepSize(*clone, *element);
    Place(*clone, *element, grabbed_at);
}

void Context::ReleaseDragClone()
{
    // Its surroundings go with it.
    if (std::exchange(drag_clone, nullptr))
        cursor_proxy->RemoveChild(cursor_proxy->GetFirstChild());
}

} // namespace Folio::Core
