#include "document/elements/ElementHandle.h"

#include "document/style/StyleNames.h"
#include "document/values/Math.h"

namespace Folio::Core {

namespace {

Property Pixels(float value)
{
    return Property(Math::RealToInteger(value), Property::PX);
}

void Move(Element& target, const Vector2f& position)
{
    target.SetProperty(LEFT, Pixels(position.x));
    target.SetProperty(TOP, Pixels(position.y));
}

/// The values of "left" and "top" that keep the target where it is. What they count from depends on its position, its
/// margins and the borders around it, so a try tells.
Vector2f FindPosition(Element& target)
{
    const auto offset = [&target] { return Vector2f(target.GetOffsetLeft(), target.GetOffsetTop()); };
    const Vector2f place = offset();
    // It outranks "left".
    target.SetProperty(RIGHT, "auto");
    Move(target, place);
    return place + place - offset();
}

/// An automatic margin would take up again what the new size leaves free, so it keeps the width that it has now.
void Resize(Element& target, const Vector2f& size)
{
    const Box box = target.GetBox();
    const Property* margins[4];
    target.GetMarginProperties(&margins[Box::TOP], &margins[Box::BOTTOM], &margins[Box::LEFT], &margins[Box::RIGHT]);
    bool automatic[4];
    for (int edge = Box::TOP; edge <= Box::LEFT; ++edge)
        automatic[edge] = margins[edge]->unit == Property::KEYWORD;

    const String* const names[] = {&MARGIN_TOP, &MARGIN_RIGHT, &MARGIN_BOTTOM, &MARGIN_LEFT};
    for (int edge = Box::TOP; edge <= Box::LEFT; ++edge) {
        if (automatic[edge])
            target.SetProperty(*names[edge], Pixels(box.GetEdge(Box::MARGIN, static_cast<Box::Edge>(edge))));
    }
    target.SetProperty(WIDTH, Pixels(Math::Max(size.x, 0.0f)));
    target.SetProperty(HEIGHT, Pixels(Math::Max(size.y, 0.0f)));
}

} // namespace

ElementHandle::ElementHandle(const String& tag) : Element(tag)
{
    SetProperty(DRAG, "drag");
}

void ElementHandle::ProcessEvent(Event& event)
{
    Element::ProcessEvent(event);
    if (event.GetTargetElement() != this)
        return;

    const Vector2i pointer(event.GetParameter<int>("mouse_x", 0), event.GetParameter<int>("mouse_y", 0));
    if (event == DRAGSTART) {
        drag_start = pointer;
        StartDrag();
    } else if (event == "drag") {
        Drag(pointer - drag_start);
    }
}

void ElementHandle::StartDrag()
{
    if (Element* target = FindTarget("move_target"))
        move_start = FindPosition(*target);
    if (Element* target = FindTarget("size_target"))
        size_start = target->GetBox().GetSize(Box::CONTENT);
}

void ElementHandle::Drag(const Vector2i& distance)
{
    const Vector2f moved(distance.x, distance.y);
    if (Element* target = FindTarget("move_target"))
        Move(*target, move_start + moved);
    if (Element* target = FindTarget("size_target"))
        Resize(*target, size_start + moved);

    Dictionary parameters;
    parameters.Set("handle_x", distance.x);
    parameters.Set("handle_y", distance.y);
    DispatchEvent("handledrag", parameters);
}

Element* ElementHandle::FindTarget(const String& attribute)
{
    const String name = GetAttribute<String>(attribute, "");
    return name.Empty() || !GetOwnerDocument() ? nullptr : GetElementById(name);
}

} // namespace Folio::Core
