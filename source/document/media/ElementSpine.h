#pragma once

#include "document/elements/Element.h"
#include "document/media/Mistakes.h"

#include <cstdint>

namespace Folio::Core {

/// The tag "spine": a skeletal animation, drawn with its origin in the centre of the content area.
///
/// "src" names the skeleton, without a file ending. The other attributes drive its track 0, and are lost when they
/// change while there is no skeleton:
///
///     animation   the name of the animation
///     playing     starts and pauses it; becomes 0 at its end, of which the page hears by "end"
///     repeat      lets it loop
///     reverse     lets it run backwards
///     interpose   plays another animation once and then starts its own again; reads as "" afterwards
///     mix         seconds of cross-fade between animations: "idle:walk:0.2,walk:idle:0.3"
///
/// For each attachment under a click the element gets "click_ATTACHMENT", "click_slot_SLOT" and "click_bone_BONE".
class ElementSpine : public Element {
public:
    explicit ElementSpine(const String& tag) : Element(tag) {}
    ~ElementSpine() noexcept(false) override;

    bool GetIntrinsicDimensions(Vector2f& dimensions) override;
    void ProcessEvent(Event& event) override;

    /// Around an attachment, from the top left of the content area. False when no slot shows it.
    bool GetRectangle(const String& name, Vector2f& position, Vector2f& size);

protected:
    void OnUpdate() override;
    void OnRender() override;
    void OnAttributeChange(const AttributeNameList& changed_attributes) override;
    void OnDetach() override;

private:
    friend class ElementSpineTrack;

    void CreateRenderer();
    void DestroyRenderer();
    /// To the skeleton, if there is one. The mistakes are those of the element that sends it.
    void* Send(const char* command, void* data, Mistakes& sender_mistakes);
    bool LacksSize(const Vector2f& content) const;
    void SendClick(const Event& event);
    void callback();

    void* renderer = nullptr;
    /// Made the renderer. An element outside the tree may find another.
    RenderInterface* host = nullptr;
    /// Tells renderers apart: a new one may have the address of the one before.
    uint64_t renderer_serial = 0;
    int nextTrack = 1;
    Mistakes mistakes{*this};
};

} // namespace Folio::Core
