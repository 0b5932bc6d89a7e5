#include "document/media/ElementSpineTrack.h"

#include "document/media/ElementSpine.h"
#include "document/media/MediaCommands.h"
#include "document/media/SpineTrackControl.h"

#include <utility>

namespace Folio::Core {

void ElementSpineTrack::OnUpdate()
{
    if (!pendingAttributes.empty())
        OnAttributeChange(std::exchange(pendingAttributes, {}));
    mistakes.Report();
    Element::OnUpdate();
}

void ElementSpineTrack::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    if (detached)
        return;
    Element::OnAttributeChange(changed_attributes);
    auto* const spine = dynamic_cast<ElementSpine*>(GetParentNode());
    if (!spine || !spine->renderer)
        return AddPendingAttributes(changed_attributes);
    if (registeredRenderer != spine->renderer_serial)
        Register(*spine);
    SpineTrackControl::SendAttributes(
        *this, [&](const char* command, void* data) { spine->Send(command, data, mistakes); }, trackIndex,
        changed_attributes, {"animation", "interpose", "mix", "repeat", "reverse", "playing"});
}

void ElementSpineTrack::AddPendingAttributes(const AttributeNameList& names)
{
    pendingAttributes.insert(names.begin(), names.end());
}

void ElementSpineTrack::Register(ElementSpine& spine)
{
    registeredRenderer = spine.renderer_serial;
    trackIndex = spine.nextTrack++;
    registration = std::make_shared<ElementSpineTrack*>(this);
    const auto call_back = [weak = std::weak_ptr(registration)] {
        if (const auto alive = weak.lock())
            (*alive)->callback();
    };
    MediaCommands::SpineCallback on_end(call_back, trackIndex);
    spine.Send("callback", &on_end, mistakes);
}

void ElementSpineTrack::callback()
{
    SpineTrackControl::Finish(*this);
}

} // namespace Folio::Core
