/*
 * Runs a slider made of a track, a bar and two arrows, which it creates as children of the parent
 * element. Initialise must succeed first; FormatElements then sizes and places the parts.
 * Dragging, clicks on the track and held arrows are turned into a proposed position by the On...
 * functions, and SetBarPosition takes over the result, moves the bar and tells the parent. The
 * state they share is bar_position, a fraction from 0 to 1, so it survives a change of size.
 * Update has to be called regularly for a held arrow to repeat.
 */
#include "document/layout/WidgetSlider.h"

#include "document/elements/Element.h"
#include "document/elements/Event.h"
#include "document/elements/Factory.h"
#include "document/layout/LayoutEngine.h"
#include "document/style/StyleNames.h"
#include "document/values/Assert.h"
#include "document/values/Log.h"

#include <algorithm>

namespace Folio::Core {

namespace {

// Waiting times before the first repeat of a held arrow and between later ones, in the unit of
// Clock::GetElapsedTime.
constexpr float FIRST_REPEAT = 0.5f;
constexpr float NEXT_REPEAT = 0.1f;

// Adding and removing listeners both go through these lists, so the two stay in step.
const char* const BAR_EVENTS[] = {"drag", "dragstart"};
const char* const ARROW_EVENTS[] = {"mousedown", "mouseup", "mouseout"};

} // namespace

WidgetSlider::WidgetSlider(Element* parent) : parent(parent) {}

WidgetSlider::~WidgetSlider() noexcept
{
    // Initialise sets the references only when all parts exist, and adds the listeners after that;
    // if it failed, there is nothing to remove.
    if (!track)
        return;
    for (const char* event : BAR_EVENTS)
        bar->RemoveEventListener(event, this);
    track->RemoveEventListener("click", this);
    for (const ElementReference& arrow : arrows) {
        for (const char* event : ARROW_EVENTS)
            arrow->RemoveEventListener(event, this);
    }
}

bool WidgetSlider::Initialise(Orientation new_orientation)
{
    // The orientation can be set once only. It stays set even when creating the parts fails below,
    // so a second attempt is refused as well.
    if (orientation != UNKNOWN || (new_orientation != VERTICAL && new_orientation != HORIZONTAL)) {
        FOLIO_ERROR;
        return false;
    }
    orientation = new_orientation;

    // The order counts, as the parts are picked by index below: the third becomes arrows[0] and
    // the fourth arrows[1].
    const char* const tags[] = {"slidertrack", "sliderbar", "sliderarrowdec", "sliderarrowinc"};
    SharedReference<Element> parts[4];
    std::transform(std::begin(tags), std::end(tags), parts,
                   [this](const char* tag) { return Adopt(Factory::InstanceElement(parent, "*", tag, Dictionary())); });
    // Nothing is appended before all four exist, so a failure leaves the parent without a partial
    // slider.
    if (!std::all_of(std::begin(parts), std::end(parts), [](Element* part) { return part; }))
        return false;
    for (Element* part : parts)
        parent->AppendChild(part, false);

    track = parts[0].Get();
    bar = parts[1].Get();
    arrows[0] = parts[2].Get();
    arrows[1] = parts[3].Get();

    bar->SetProperty(DRAG, "drag");
    for (const char* event : BAR_EVENTS)
        bar->AddEventListener(event, this);
    track->AddEventListener("click", this);
    for (const ElementReference& arrow : arrows) {
        for (const char* event : ARROW_EVENTS)
            arrow->AddEventListener(event, this);
    }
    return true;
}

// A part may be gone or have been moved elsewhere in the tree. Formatting, moving the bar and
// handling events do nothing unless all four are still children of the parent.
bool WidgetSlider::IsComplete() const
{
    const auto is_here = [this](const ElementReference& part) { return part && part->GetParentNode() == parent; };
    return is_here(track) && is_here(bar) && std::all_of(std::begin(arrows), std::end(arrows), is_here);
}

void WidgetSlider::Update()
{
    for (Arrow arrow : {DECREMENT, INCREMENT}) {
        float& timer = arrow_timers[arrow];
        // Zero or less means that the arrow is not held. The loop below ends above zero, so a held
        // arrow keeps running.
        if (timer <= 0)
            continue;
        const float now = Clock::GetElapsedTime();
        timer -= now - last_update_time;
        last_update_time = now;
        // Catches up after a long pause: a timer of 0.05 after 0.3 has passed is at -0.25, and
        // three steps bring it back to 0.05.
        while (timer <= 0) {
            timer += NEXT_REPEAT;
            StepArrow(arrow);
        }
    }
}

void WidgetSlider::StepArrow(Arrow arrow)
{
    SetBarPosition(arrow == DECREMENT ? OnLineDecrement() : OnLineIncrement());
}

// Every change of the position goes through here. The value is clamped, and the event is sent even
// if the position stays the same.
void WidgetSlider::SetBarPosition(float new_position)
{
    if (!IsComplete())
        return;
    bar_position = std::clamp(new_position, 0.0f, 1.0f);
    PositionBar();

    Dictionary parameters;
    parameters.Set("value", bar_position);
    // Sent last, so that a listener finds the bar already moved.
    parent->DispatchEvent(GetChangeEvent(), parameters);
}

void WidgetSlider::GetDimensions(Vector2f& dimensions) const
{
    if (orientation == UNKNOWN)
        FOLIO_ERRORMSG("Switch case for unhandled ENUM has been hit!  This shouldn't happen!  ENUM Name: UNKNOWN");
    else
        dimensions = orientation == VERTICAL ? Vector2f(256, 16) : Vector2f(16, 256);
}

void WidgetSlider::FormatElements(const Vector2f& containing_block, bool resize_element, float slider_length,
                                  float bar_length)
{
    if (!IsComplete())
        return;
    const EventDispatcher::Formatting formatting;
    const int axis = GetAxis();
    const auto build_box = [](Element* element, const Vector2f& block) {
        Box box;
        LayoutEngine::BuildBox(box, block, element, false);
        return box;
    };
    const auto set_length = [&](Box& box, float length) {
        Vector2f content = box.GetSize();
        content[axis] = length;
        box.SetContent(content);
    };

    // Width is used for both directions, so sizes relative to the height of the containing block
    // are resolved against its width, too.
    Box parent_box = build_box(parent, {containing_block.x, containing_block.x});
    // slider_length includes the edges of the parent, and the content gets what they leave.
    set_length(parent_box, slider_length - GetEdges(parent_box));
    if (resize_element)
        parent->SetBox(parent_box);
    const Vector2f content = parent_box.GetSize();

    Box track_box = build_box(*track, content);
    // A negative height means that none was determined; the track then fills the slider across.
    if (orientation == HORIZONTAL && track_box.GetSize().y < 0)
        track_box.SetContent({track_box.GetSize().x, content.y});
    // The track gets what its own edges and the arrows leave: of 200, with two arrows of 16 and no
    // edges, 168 remain.
    float track_length = content[axis] - GetEdges(track_box);
    for (const ElementReference& arrow : arrows) {
        Box arrow_box = build_box(*arrow, content);
        // An arrow without a definite size in both directions takes no content space.
        if (arrow_box.GetSize().x < 0 || arrow_box.GetSize().y < 0)
            arrow_box.SetContent({0, 0});
        arrow->SetBox(arrow_box);
        track_length -= arrow_box.GetSize(Box::MARGIN)[axis];
    }
    set_length(track_box, track_length);
    track->SetBox(track_box);

    // The parts follow each other along the axis.
    float position = 0;
    for (Element* part : {*arrows[DECREMENT], *track, *arrows[INCREMENT]}) {
        const Box& box = part->GetBox();
        Vector2f offset(box.GetEdge(Box::MARGIN, Box::LEFT), box.GetEdge(Box::MARGIN, Box::TOP));
        // In the example of 200 the parts start at 0, 16 and 184. Margins count in full and do not
        // collapse.
        offset[axis] += position;
        part->SetOffset(offset, parent);
        position += box.GetSize(Box::MARGIN)[axis];
    }

    // The bar comes last because it is measured against the finished box of the track.
    FormatBar(bar_length);
}

void WidgetSlider::FormatBar(float bar_length)
{
    const int axis = GetAxis();
    const Vector2f parent_content = parent->GetBox().GetSize();
    Box bar_box;
    LayoutEngine::BuildBox(bar_box, parent_content, *bar, false);
    Vector2f content = bar_box.GetSize();

    const Property *width, *height;
    bar->GetLocalDimensionProperties(&width, &height);
    if (orientation == HORIZONTAL && !height)
        content.y = parent_content.y;

    // bar_length is the share of the track that the bar covers; a negative one keeps the length
    // that BuildBox found.
    if (bar_length >= 0) {
        const float room = track->GetBox().GetSize()[axis] - GetEdges(bar_box);
        // A length set on the bar itself wins over the share. Otherwise a room of 168 and a share
        // of 0.25 give 42, which a minimum of 50 raises to 50.
        if (!(orientation == VERTICAL ? height : width)) {
            const float minimum = bar->ResolveProperty(orientation == VERTICAL ? MIN_HEIGHT : MIN_WIDTH, room);
            const float maximum = bar->ResolveProperty(orientation == VERTICAL ? MAX_HEIGHT : MAX_WIDTH, room);
            content[axis] = std::max(room * bar_length, minimum);
            // A maximum of 0 or less counts as no limit.
            if (maximum > 0)
                content[axis] = std::min(content[axis], maximum);
        }
        // Applied after the minimum, which could have made the bar longer than the track.
        content[axis] = std::min(content[axis], room);
    }

    bar_box.SetContent(content);
    bar->SetBox(bar_box);
    PositionBar();
}

void WidgetSlider::PositionBar()
{
    const int axis = GetAxis();
    const Box& bar_box = bar->GetBox();
    // Only what the bar leaves free can be travelled, so that position 1 puts its end, and not its
    // start, at the end of the track: a track of 168 and a bar of 42 leave 126, and position 0.5
    // is 63 into the track.
    const float traversable = track->GetBox().GetSize()[axis] - bar_box.GetSize(Box::BORDER)[axis];

    Vector2f offset(bar_box.GetEdge(Box::MARGIN, Box::LEFT), bar_box.GetEdge(Box::MARGIN, Box::TOP));
    offset[axis] = track->GetRelativeOffset()[axis] + traversable * bar_position;
    bar->SetOffset(offset, parent);
}

void WidgetSlider::VisitParts(const PartVisitor& visit) const
{
    for (const Element* part : GetParts()) {
        if (part)
            visit(*part);
    }
}

void WidgetSlider::ProcessEvent(Event& event)
{
    if (!IsComplete())
        return;
    const Element* target = event.GetTargetElement();
    // Remembers where on the bar it was gripped, so that it does not jump to the pointer: pointer
    // 40 and bar 32 give 8, which DragBar takes off again.
    if (bar == target && event == "dragstart")
        bar_drag_anchor = GetPointer(event) - Math::RealToInteger(bar->GetAbsoluteOffset()[GetAxis()]);
    else if (bar == target && event == "drag")
        DragBar(event);
    else if (track == target && event == "click")
        ClickTrack(event);

    for (Arrow arrow : {DECREMENT, INCREMENT}) {
        if (arrows[arrow] != target)
            continue;
        if (event == "mousedown") {
            // The first step is made at once, and the longer first wait keeps a short press from
            // repeating.
            arrow_timers[arrow] = FIRST_REPEAT;
            last_update_time = Clock::GetElapsedTime();
            StepArrow(arrow);
        } else if (event == "mouseup" || event == "mouseout") {
            // Leaving the arrow ends the repeat as well, since the button may be released
            // elsewhere.
            arrow_timers[arrow] = -1;
        }
    }
}

void WidgetSlider::DragBar(Event& event)
{
    const int axis = GetAxis();
    const float traversable = track->GetBox().GetSize()[axis] - bar->GetBox().GetSize()[axis];
    // A bar that fills the track cannot move, and the division below needs a length above zero.
    if (traversable <= 0)
        return;
    const float origin = track->GetAbsoluteOffset()[axis] + bar_drag_anchor;
    // With the origin at 105, the pointer at 155 and 100 to travel, the proposal is 0.5;
    // OnBarChange may still alter it.
    SetBarPosition(OnBarChange(std::clamp((GetPointer(event) - origin) / traversable, 0.0f, 1.0f)));
}

void WidgetSlider::ClickTrack(Event& event)
{
    const int axis = GetAxis();
    const float click_position =
        (GetPointer(event) - track->GetAbsoluteOffset()[axis]) / track->GetBox().GetSize()[axis];
    // The bar moves towards the click: at 0.5, a click at 0.3 of the track asks for a page back.
    // Equal positions also go back.
    SetBarPosition(bar_position >= click_position ? OnPageDecrement(click_position) : OnPageIncrement(click_position));
}

float WidgetSlider::GetPointer(Event& event) const
{
    return event.GetParameter<float>(orientation == VERTICAL ? "mouse_y" : "mouse_x", 0);
}

float WidgetSlider::GetEdges(const Box& box) const
{
    const bool vertical = orientation == VERTICAL;
    return box.GetCumulativeEdge(Box::CONTENT, vertical ? Box::TOP : Box::LEFT) +
           box.GetCumulativeEdge(Box::CONTENT, vertical ? Box::BOTTOM : Box::RIGHT);
}

} // namespace Folio::Core
