#pragma once

#include "document/elements/Element.h"
#include "document/media/Mistakes.h"

#include <cstdint>
#include <memory>

namespace Folio::Core {

class ElementSpine;

/// The tag "spinetrack": one more track of the skeleton that its parent, a "spine" element, shows.
///
/// It has the parent's attributes, except "src" and the size, and sends "end" likewise. What changes while there is no
/// skeleton waits for one. Tracks are numbered from 1 in the order in which they first reach a skeleton.
class ElementSpineTrack : public Element {
public:
    explicit ElementSpineTrack(const String& tag) : Element(tag) {}

protected:
    void OnUpdate() override;
    void OnAttributeChange(const AttributeNameList& changed_attributes) override;

private:
    void AddPendingAttributes(const AttributeNameList& names);
    void Register(ElementSpine& spine);
    void callback();

    int trackIndex = -1;
    /// Its serial number.
    uint64_t registeredRenderer = 0;
    AttributeNameList pendingAttributes;
    /// The skeleton may outlive this element, so its callback holds this weakly.
    std::shared_ptr<ElementSpineTrack*> registration;
    Mistakes mistakes{*this};
};

} // namespace Folio::Core
