#pragma once

#include "document/elements/Element.h"

namespace Folio::Core {

/// The tag "handle": dragging it moves the element named by its attribute "move_target", resizes the one named by
/// "size_target", or does both, and tells each step as "handledrag".
///
/// Targets are looked up at every step. They may vanish during a drag, and a handle that held on to its own parent
/// would keep both alive for ever.
class ElementHandle : public Element {
public:
    explicit ElementHandle(const String& tag);

    void ProcessEvent(Event& event) override;

private:
    Element* FindTarget(const String& attribute);
    void StartDrag();
    void Drag(const Vector2i& distance);

    Vector2i drag_start{0, 0};
    Vector2f move_start{0, 0};
    Vector2f size_start{0, 0};
};

} // namespace Folio::Core
