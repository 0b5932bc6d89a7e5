/*
 * Controls a skeleton renderer that the host creates for "src", and draws it centred in the
 * content box. A change of "src" replaces the renderer, and attributes go to it as commands
 * through Send. A command that the host refuses becomes an entry in a list of mistakes, and
 * OnUpdate reports those of the element. Clicks and rectangles are converted between y downwards
 * on the page and y upwards from the centre in the skeleton.
 */
#include "document/media/ElementSpine.h"

#include "document/elements/Event.h"
#include "document/media/MediaCommands.h"
#include "document/media/SpineTrackControl.h"
#include "document/style/StyleNames.h"

#include <stdexcept>
#include <utility>

namespace Folio::Core {

ElementSpine::~ElementSpine() noexcept(false)
{
    DestroyRenderer();
}

void ElementSpine::OnDetach()
{
    DestroyRenderer();
}

bool ElementSpine::GetIntrinsicDimensions(Vector2f& dimensions)
{
    const auto side = [this](const char* name) { return HasAttribute(name) ? GetAttribute<float>(name, -1) : 0; };
    dimensions = Vector2f(side("width"), side("height"));
    return true;
}

void ElementSpine::OnUpdate()
{
    mistakes.Report();
    Element::OnUpdate();
}

void ElementSpine::OnRender()
{
    if (!renderer)
        return;
    const Vector2f size = GetBox().GetSize(Box::CONTENT);
    if (LacksSize(size))
        mistakes.Add("it is invisible without a width and a height");
    host->RenderSpine(renderer, size, GetAbsoluteOffset(Box::CONTENT) + size * 0.5f);
}

void ElementSpine::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    if (detached)
        return;
    Element::OnAttributeChange(changed_attributes);
    if (changed_attributes.count("width") || changed_attributes.count("height"))
        DirtyLayout();
    if (changed_attributes.count("src")) {
        // The old renderer goes first, because CreateRenderer overwrites both the pointer and the
        // host that has to destroy it.
        DestroyRenderer();
        CreateRenderer();
    }
    // Comes after the exchange, so attributes changed together with "src" reach the new renderer.
    if (renderer)
        SpineTrackControl::SendAttributes(
            *this, [this](const char* command, void* data) { Send(command, data, mistakes); }, 0, changed_attributes,
            {"animation", "interpose", "repeat", "mix", "reverse", "playing"});
}

/// A size of 0 that somebody has set is no mistake: a script may let the element grow.
bool ElementSpine::LacksSize(const Vector2f& content) const
{
    const auto lacks = [this](float size, const char* attribute, const StyleName& property) {
        // Only a size that the style gives as a keyword, with no attribute, counts as lacking; a
        // length of 0 does not.
        return size <= 0 && !HasAttribute(attribute) && GetProperty(property)->unit == Property::KEYWORD;
    };
    return lacks(content.x, "width", WIDTH) || lacks(content.y, "height", HEIGHT);
}

void ElementSpine::CreateRenderer()
{
    const auto source = GetAttribute<String>("src", "");
    host = GetRenderInterface();
    if (host && !source.Empty())
        renderer = host->CreateSpineRenderer(source);
    if (!renderer)
        return;

    // Shared by all elements and never reset, so a renderer gets a number of its own even if it
    // lies at the address of an earlier one.
    static uint64_t last_serial = 0;
    renderer_serial = ++last_serial;
    nextTrack = 1;
    MediaCommands::SpineCallback on_end([this] { callback(); }, 0);
    Send("callback", &on_end, mistakes);
    Send("element", static_cast<Element*>(this), mistakes);
}

void* ElementSpine::Send(const char* command, void* data, Mistakes& sender_mistakes)
{
    try {
        return renderer ? host->SpineCommand(renderer, command, data) : nullptr;
    } catch (const std::invalid_argument& refusal) {
        sender_mistakes.Add(refusal.what());
        return nullptr;
    }
}

void ElementSpine::DestroyRenderer()
{
    // The pointer is null before the host is called, so a second call, as from the destructor
    // after OnDetach, does nothing.
    if (renderer)
        host->DestroySpineRenderer(std::exchange(renderer, nullptr));
}

void ElementSpine::callback()
{
    SpineTrackControl::Finish(*this);
}

void ElementSpine::ProcessEvent(Event& event)
{
    if (event == CLICK && event.GetParameter<int>("button", 0) == 0)
        SendClick(event);
    Element::ProcessEvent(event);
}

void ElementSpine::SendClick(const Event& event)
{
    const Vector2f point = Project(Vector2f(static_cast<float>(event.GetParameter<int>("mouse_x", 0)),
                                            static_cast<float>(event.GetParameter<int>("mouse_y", 0))));
    const Vector2f centre = GetAbsoluteOffset(Box::CONTENT) + GetBox().GetSize(Box::CONTENT) * 0.5f;
    // With the centre at (200, 150), a click at (250, 120) becomes (50, 30).
    MediaCommands::SpinePoint in_skeleton(point.x - centre.x, centre.y - point.y);
    if (IsPointWithinElement(point))
        Send("click", &in_skeleton, mistakes);
}

bool ElementSpine::GetRectangle(const String& name, Vector2f& position, Vector2f& size)
{
    const Vector2f content = GetBox().GetSize(Box::CONTENT);
    const auto* found =
        static_cast<const MediaCommands::SpineRectangle*>(Send("rect", const_cast<char*>(name.CString()), mistakes));
    if (!found)
        return false;
    // The lower left corner becomes the upper left one: in a content box of 200 x 100, a rectangle
    // at (-20, 10) of 40 x 30 gets the position (80, 10).
    position = Vector2f(found->x + content.x / 2, content.y / 2 - found->y - found->height);
    size = Vector2f(found->width, found->height);
    return true;
}

} // namespace Folio::Core
