#pragma once

#include "document/elements/Element.h"

#include <functional>
#include <initializer_list>

// What "spine" and "spinetrack" have in common: each drives one track of a skeleton through its attributes.
namespace Folio::Core::SpineTrackControl {

using SendCommand = std::function<void(const char* command, void* data)>;

/// Sends a command for each attribute of `order` that has changed.
void SendAttributes(Element& element, const SendCommand& send, int track, const AttributeNameList& changed,
                    std::initializer_list<const char*> order);

/// The track's animation has ended: "playing" becomes 0, and the page hears "end".
void Finish(Element& element);

} // namespace Folio::Core::SpineTrackControl
